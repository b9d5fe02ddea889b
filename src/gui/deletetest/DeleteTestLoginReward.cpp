// The rewards of the closed test for logins on several days: each is shown, and claimed where that can be done here.
#include "controls/Goals.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/TitleConfig.h"
#include "core/figure/DrawObject.h"
#include "core/figure/TitleItem.h"
#include "core/pop/Refresh.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/DeleteTestController.h"
#include "engine/base/Format.h"

// Shows one of three login rewards at a time, chosen by the day buttons, with its figure, texts
// and claim button. Choosing a day runs showDay, which swaps the panel and the figure and ends in
// showState. The events call showState alone, so counts, dots and the button follow the server
// without the figure being built again. DeleteTestController holds the day reached and the days
// claimed.
class DeleteTestLoginReward final : public UIer {
public:
    explicit DeleteTestLoginReward(const Args& args) : UIer("ShanCe.DengLuHuoDong") {
        for (int i = 0; i < kRewards; ++i) days_.addBtn(dayButton(i));
        // A tag of 3 asks for the last reward, at index 2; otherwise the window opens on the one
        // that matters next. The buttons must have been added before.
        days_.focusOn(args.tag().first() == kRewards ? kRewards - 1 : nextReward());
        const Refresh refresh(*this, [this] { showState(); });
        on(EVENT_DEL_TEST_LOGIN_GET, refresh);
        on([refresh](const msg::s14137&) { refresh(); });  // after midnight, too, and a lost connection
    }

private:
    static constexpr int kRewards = 3;

    Button& dayButton(int index) { return getControl<Button>(fmt::format("Button_{}", index + 1)); }
    const Value& reward(int index) const { return test_.rewards().at(static_cast<size_t>(index)); }
    bool isReached(const Value& reward) const { return reward["day"].toInt() <= test_.day; }

    // The first one that can be claimed or is still to come, else the last.
    int nextReward() const {
        // Passes over rewards that are reached but not due. On day 2, with the first one claimed
        // and the second one due, it stops at index 1. The bound keeps it at the last index when
        // nothing is left.
        int next = 0;
        while (next < kRewards - 1 && isReached(reward(next)) && !test_.isDue(reward(next))) ++next;
        return next;
    }

    void showDay(int index) {
        for (int i = 0; i < kRewards; ++i) getControl(fmt::format("Panel_{}", i + 1)).setVisible(i == index);
        const Value& shown = reward(index);
        Node& stage = getControl("Panel_Show");
        // The stage is shared by all days, so the figure of the day before has to go first.
        stage.removeChildren();
        addFigure(stage, shown["day"].toInt(), shown["res"].at(0).toInt());
        setText("Text_13", shown["text"].text());
        setText("Text_Tips", Language::get("deleteTest", shown["type"].toInt()));
        showState();
    }

    // The day decides which kind of figure the id is looked up as. An id that its table lacks
    // leaves the stage empty.
    static void addFigure(Node& stage, int day, int id) {
        enum { Wing = 2, Title = 3 };  // by their days; a mount on any other
        const auto add = [&stage](int kind, DrawObjectType part, int resId, double scale, Vec2 shift) {
            auto* figure = stage.add(DrawObject::create(kind));
            figure->set(part, resId);
            figure->setScale(static_cast<float>(scale));
            figure->bind({.shift = shift});
        };
        if (day == Wing) {
            constexpr int kLarge = 200;  // from a wing's set to its large model
            if (const Value& wing = GetConfig("wing")["wingData"][id])
                add(GameConfig::ObjectType::WING, DrawObjectType::WING, wing["resId"].toInt() + kLarge, 0.8, {});
        } else if (day == Title) {
            const Value& row = TitleConfig::getTitleInfoByBid(id);
            if (!row) return;
            auto* title = stage.make<TitleItem>();
            title->setTitle(row);
            title->setScale(1.5f);
            title->bind({.shift = {0, -20}});
        } else if (const Value& mount = GetConfig("mount")["mountData"][id]) {
            // The model made for showing is preferred; 0 means that there is none, and the
            // ordinary one is used.
            const int large = mount["showResId"].toInt();
            add(GameConfig::ObjectType::MOUNT, DrawObjectType::CLOTH, large ? large : mount["resId"].toInt(), mount["showZoom"].toDouble(),
                {-50, 20});
        }
    }

    void showState() {
        // The dots cover all the days, while everything below concerns only the chosen one.
        for (int i = 0; i < kRewards; ++i) GM::updateRedPoint(&dayButton(i), test_.isDue(reward(i)));
        const Value& shown = reward(days_.curIndex());
        const int day = shown["day"].toInt();
        // For the reward of day 3 on day 1 the text says 2; once reached, it is empty.
        setText("Text_DaoJiShi", isReached(shown) ? "" : fill(Language::get("deleteTest", 3), day - test_.day));
        auto& claim = getControl<Button>("Button_LingQu");
        claim.setVisible(isReached(shown) && test_.isClaimedHere(shown));
        // The state can take the day as reached because the button is hidden until it is. The
        // claim carries the day of the reward, not its index.
        showClaimButton(claim, {.num = day, .state = goalState(true, test_.dayGet.contains(day))},
            {.claim = [this](int ofDay) { test_.c14138(ofDay); }});
    }

    DeleteTestController& test_ = DeleteTestController::getInstance();
    Tabber days_{this, &DeleteTestLoginReward::showDay};
};

WINDOW("deletetest.DeleteTestLoginReward", DeleteTestLoginReward)
