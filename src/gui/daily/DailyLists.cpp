// The two lists of activities, those of the whole day and those with hours of their own, above the rewards for the points that they
// bring.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/ItemIcon.h"
#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/GuideManager.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/story/TaskLogic.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

// Shows the activities of one list, two to a line, with a bar of point rewards, and does so for
// two windows that differ only in the list and the activity pointed at. The events and a timer all
// lead to show, which sorts the ids afresh, fills the lines through showCell and then sets the
// bar. What is shown comes from DailyController and the configuration; the window itself keeps
// just the sorted ids. Touches go back to the controller, which starts an activity or claims a
// reward.
constexpr int kUi = 190, kCalendar = 333, kSources = 492;
constexpr int kBounty = 2, kBountyGuide = 3017;
constexpr size_t kPlain = 2;  // the first rewards for points don't call
using State = DailyController::State;

}  // namespace

class DailyList : public UIer {
protected:
    // Only the two windows below can construct it. The members, boxes_ among them, are ready
    // before this body runs, so show can be called from here.
    DailyList(DailyConfig::List list, int pointedAt)
        : UIer("RiChangXiTong.MeiRiBiZuo"), list_(list), pointedAt_(pointedAt), row_(takeRow("Panel_1")) {
        setControlOpen("Button_ZhouLi", kCalendar);
        setControlTouch("Button_Jia", &DailyList::addTime);
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_DAILY_ACT_POINT, EVENT_DAILY_ACT_REWARD}) on(event, refresh);
        on(EVNET_ACTIVITY_ICON, refresh);
        on(EVENT_ROLE_LEVEL_UP, refresh);
        on(EVENT_ROLE_OFFLINE_LEFTTIME, &DailyList::showTime);
        // The timer repeats the whole of show, sorting included, so a cell can change its place
        // when an activity opens or ends.
        every(60, [refresh](double) { refresh(); });  // hours begin and end
        show();
        showTime();
        if (const auto at = std::ranges::find(ids_, pointedAt_); at != ids_.end())
            getControl<ListView>("ListView").jumpToItem((at - ids_.begin()) / 2);
    }

private:
    // What can be done now is in front.
    void sort() {
        ids_ = DailyConfig::getActListByIndex(list_);
        std::erase_if(ids_, [this](int id) { return !daily_.isListed(id); });
        // The pair compares the state first and the configured sort number only within the same
        // state. The order of the values in State therefore decides what comes in front, and
        // changing it rearranges both lists. Full ties keep the order of the configuration.
        std::ranges::stable_sort(
            ids_, {}, [this](int id) { return std::pair(daily_.stateOf(id), DailyConfig::getDataById(id)["sort"].toInt()); });
    }

    void show() {
        sort();
        std::vector<std::pair<int, int>> lines;
        // Five ids make the lines (a, b), (c, d) and (e, 0), where 0 stands for no second
        // activity.
        for (size_t i = 0; i < ids_.size(); i += 2) lines.emplace_back(ids_[i], i + 1 < ids_.size() ? ids_[i + 1] : 0);
        getControl<ListView>("ListView").fill(*row_, lines, [this](Node& row, const std::pair<int, int>& line) {
            showCell(getControl(row, "Panel_pos1"), line.first);
            showCell(getControl(row, "Panel_pos2"), line.second);
        });

        std::vector<Goal> goals;
        for (const Value& step : DailyConfig::getActData().items()) {
            const int point = step["point"].toInt();
            const GoalState state = goalState(daily_._actPoint >= point, daily_._actGetReward.contains(point));
            // At this point goals.size() is still the index of the goal being added, so the goals
            // at 0 and 1 stay calm and those from index 2 on flash while they are Early.
            goals.push_back({.num = point,
                .state = state,
                .rewards = {Reward::of(step["reward"])},
                .caption = fill(Language::get("daily", 13), point),
                .flashes = goals.size() >= kPlain && state == GoalState::Early});
        }
        boxes_.show(daily_._actPoint, goals);
        setText("Text_huoyuedu", std::to_string(daily_._actPoint));
    }

    void showCell(Node& cell, int id) {
        const Value& row = DailyConfig::getDataById(id);
        // An id without a row hides its cell and ends here. Visibility is set both ways because a
        // cell can show another activity after the next sort.
        cell.setVisible(static_cast<bool>(row));
        if (!row) return;
        const State state = daily_.stateOf(id);
        // Being used up outranks being locked: such a cell gets neither the lock nor the grey
        // picture, nor the text on what unlocks it.
        const bool isUsedUp = daily_.isUsedUp(id), isLocked = state == State::Locked && !isUsedUp,
                   isOpen = state == State::Open || state == State::Done;
        // The count is capped so that neither text goes past its maximum. With 3 times, 10 points
        // and a count of 5, the cell shows 3 of 3 and 30 of 30. Where times is 0, another text
        // replaces the count.
        const int times = row["times"].toInt(), done = std::min(daily_.countOf(id), times), point = row["point"].toInt();
        const std::string after = row["btnDoneTxt"].text();  // what the button offers when the rewards are used up

        setText(cell, "Text_ShangJin", row["name"].text());
        ItemIcon::in(getControl(cell, "Image_RenWu"), row["icon"].toInt());
        getControl(cell, "Image_Suo").setVisible(isLocked);
        getControl(cell, "Image_ShuangBei").setVisible(list_ == DailyConfig::Need && Hooks::checkIsDoubleDung(row["dungType"].toInt()));
        // Locked comes first, whatever the list. The pressed look marks what is open now, and only
        // in the list with hours, where that tells activities apart.
        getControl<Image>(cell, "Button_ShangJin")
            .setPicture(isLocked                           ? "UIImages/common_huise_bg.png"
                    : list_ == DailyConfig::Time && isOpen ? "UIImages/common_list_sijiao_down.png"
                                                           : "UIImages/common_list_sijiao_up.png");
        GM::updateRedPoint(&getControl(cell, "Image_RenWu"), daily_.isDue(id));

        setText(cell, "Text_CiShu", times ? fill(Language::get("daily", 1), done, times) : Language::get("daily", 6));
        setText(cell, "Text_HuoYue", fill(Language::get("daily", 2), done * point, times * point));
        getControl(cell, "Text_HuoYue").setVisible(point && state != State::OtherDay);
        for (const char* text : {"Text_CiShu", "Text_HuoYue"})
            getControl<Label>(cell, text).setTextColor(isUsedUp ? GameConfig::GREEN : GameConfig::DEFAULT);

        // The stamp and the button exclude each other. A used up activity with a text of its own
        // for the button gets no stamp, so that the button can still offer something, unless the
        // activity is over.
        const bool isStamped = (isUsedUp && after.empty() && state != State::OtherDay) || state == State::Over;
        getControl(cell, "Image_ZhuangTai").setVisible(isStamped);
        getControl<Image>(cell, "Image_ZhuangTai")
            .setPicture(isUsedUp ? "UIImages/word_richang_yiwancheng.png" : "UIImages/word_richang_yijieshu.png");
        auto& go = getControl<Button>(cell, "Button_QianWang");
        go.setVisible(isOpen && !isStamped && DailyController::leadsAnywhere(id));
        go.setTitle(isUsedUp ? after : row["btnTxt"].text());
        setControlTouch(go, [this, id] { daily_.go(id); });
        // Reads the visibility that go was given above, so it has to stay below that call.
        getControl(cell, "Text_ZhuZhan").setVisible(isUsedUp && go.isVisible());
        setText(cell, "Text_ZhuZhan", row["doneTip"].text());
        auto& when = getControl<Label>(cell, "Text_KaiQi");
        // Explains why there is no button: a lock, a later hour or another day. The stamp takes
        // precedence and hides it.
        when.setVisible(!isStamped && (isLocked || state == State::Later || state == State::OtherDay));
        when.setText(isLocked ? lockText(row) : whenText(id, state));
        when.setTextColor(isLocked ? GameConfig::RED : GameConfig::ORANGE);

        setControlTouch(cell, [id] { UIManager::addTipLayer(UIer::create("daily.DailyTips", Args(id))); });
        // Called for false as well, since that is what takes the frame off a cell that no longer
        // deserves it.
        frame(cell, id == pointedAt_ || (id == kBounty && isFirstBounty()));
    }

    // A text of the activity's own wins; without one, the level it needs is named.
    static std::string lockText(const Value& row) {
        const std::string& own = row["textLimit"].text();
        return own.empty() ? fill(Language::get("daily", 3), RoleController::getTextLev(row["lev"].toInt())) : own;
    }

    // Outside of OtherDay it names the next start. On another day it gives a date while the server
    // has not passed the activity's own opening day, and otherwise the weekdays on which it takes
    // place.
    static std::string whenText(int id, State state) {
        if (state != State::OtherDay) return fill(Language::get("daily", 4), DailyController::nextStart(id));
        const Value& row = DailyConfig::getDataById(id);
        // With an own day of 3 on server day 1, the date is that of now plus 2 * 86400 seconds. An
        // own day of 0 goes on to the weekdays once the server counts from 1.
        if (const int own = row["openDay"].toInt(), day = Hooks::openServerDays(); day <= own)
            return fill(
                Language::get("daily", 14), TimeUtils::convertTimeStampToDateStr3(GM::getCurServerTime() + (own - day) * int64_t{86400}));
        std::string days;
        for (const Value& day : row["week"].items()) days += (days.empty() ? "" : "、") + std::string(GameConfig::WeekDayCN(day.toInt()));
        return fill(Language::get("daily", 5), days);
    }

    // --- A frame that pulses around what the player shall see
    bool isFirstBounty() const {
        // All four must hold: the bounty is open, has not been done today, its guide is not
        // complete and no reward task has been taken.
        return daily_.isOpen(kBounty) && !daily_.countOf(kBounty) && !GuideManager::checkGuildComplete(kBountyGuide) &&
            TaskLogic::getTasksByType(GameConfig::TaskType::Reward).empty();
    }

    static void frame(Node& cell, bool isShown) {
        constexpr const char* kFrame = "Image_ZhiYin";
        // The frame is found by its name, so a cell has at most one. One that should stay is left
        // alone, and its pulse goes on undisturbed through each refresh.
        Node* old = cell.child(kFrame);
        if (old && !isShown) old->removeFromParent();
        if (old || !isShown) return;
        auto* image = cell.make<Image>("UIImages/yindao_dianji.png");
        image->setName(kFrame);
        image->setInsets({25, 25, 25, 25});
        image->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        image->run(Act::forever(Act::sequence(Act::scaleTo(0.5, 1.01f), Act::scaleTo(0.5, 0.99f))));
    }

    // --- Time to hang up while offline
    void showTime() {
        // Less than 0 leaves the text empty, whereas 0 is shown as a time.
        const int64_t left = RoleController::getInstance().offLineLeftTime;
        setText("Text_shijian", left < 0 ? "" : TimeUtils::sec2HourMin(left));
    }

    void addTime() {
        // Uses a card from the bag if the player holds one, by the id of that bag item and not by
        // the kind of item. Without one, it opens the window for the sources of the card.
        const int card = DailyConfig::getAutoBotItem();
        if (const BagItem* held = RoleBagController::getInstance().getBagItemByBid(card))
            RoleBagController::getInstance().c10510(GameConfig::BagCode::Bag, held->id);
        else UIManager::loadUILayer(kSources, card);
    }

    DailyController& daily_ = DailyController::getInstance();
    const DailyConfig::List list_;
    const int pointedAt_;
    const std::unique_ptr<Node> row_;
    std::vector<int> ids_;
    // The goals are identified by their points, so a claim sends the point value and not the place
    // in the bar.
    GoalBar boxes_{getControl("Bar_JiangLi"), {.uiId = kUi, .claim = [this](int point) { daily_.c13632(point); }}, GoalBar::ByValue};
};

struct DailyNeed final : DailyList {
    explicit DailyNeed(const Args& args) : DailyList(DailyConfig::Need, args.get<int>(1)) {}
};
struct DailyTime final : DailyList {
    // 0 means that no activity is pointed at.
    DailyTime() : DailyList(DailyConfig::Time, 0) {}
};

WINDOW("daily.DailyNeed", DailyNeed)
WINDOW("daily.DailyTime", DailyTime)
