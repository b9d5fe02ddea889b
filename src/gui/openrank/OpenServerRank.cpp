// The six contests of the days after a server's opening: the window with a page for each, and the board that a page opens.
#include <algorithm>

#include "controls/Countdown.h"
#include "controls/RankList.h"
#include "controls/RewardIcons.h"
#include "core/config/CareerConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/ItemSourceConfig.h"
#include "core/config/PetConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/role/RankController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "engine/base/Format.h"
#include "rank.pb.h"

using namespace GameConfig;

namespace {

// Texts of the section "rank": the contest's name, the title of its board, what it counts (0: nobody's value is told there), and how a
// value is written (0: as it is).
struct Contest {
    // The two keys are not interchangeable: event is for times, prizes and claims at the opening
    // controller, board for requests and answers about ranks.
    int event, board, name, title, value, form;
};
// The order here is the order of the tabs: the first entry is tab 1, and a page finds its contest
// by that number alone. An entry that is moved moves its tab too.
constexpr Contest kContests[] = {{openServerID::openLevel, RankType::openLevel, 17, 2, 11, 23},
    {openServerID::openMount, RankType::openMount, 19, 3, 12, 24}, {openServerID::openPet, RankType::openPet, 46, 4, 47, 48},
    {openServerID::openRecharge, RankType::openRecharge, 20, 29, 0, 25}, {openServerID::openGem, RankType::openGem, 21, 27, 30, 23},
    {openServerID::openFight, RankType::openFight, 22, 1, 10, 0}};
// Kept out of the table, so it gets no tab; only the board window can show it. Its event and its
// value text stay 0.
constexpr Contest kDailyRecharge = {.board = RankType::dailyRecharge, .title = 29};

OpenServerController& opening() { return OpenServerController::getInstance(); }
std::string word(int number) { return number ? Language::get("rank", number) : ""; }

// Most forms take the value and its extra number as they are. For levels the value is first turned
// into a level text, and for pets it is a pet's number that is replaced by the name. A contest
// with form 0, such as openFight, shows the bare number.
std::string valueText(const Contest& contest, int64_t value, int64_t extra) {
    if (contest.board == RankType::openLevel) return fill(word(contest.form), RoleController::getTextLev(static_cast<int>(value)));
    if (contest.board == RankType::openPet) return ::fill(word(contest.form), PetConfig::getPetNameByNumber(value), extra);
    return contest.form ? fill(word(contest.form), value, extra) : std::to_string(value);
}

}  // namespace

// Holds a tab for each contest and keeps the locks and red dots of the tabs up to date. The state
// comes from the opening controller, and its events trigger the redraws.
class OpenServerRankUI final : public BaseWindow {
public:
    // It opens on the contest that runs, the later one of two.
    explicit OpenServerRankUI(const Args& args) : BaseWindow(176, args) {
        for (const auto event : {EVENT_OPEN_RANK_INFO, EVENT_OPEN_SERVER_RANK_GET_REWARD}) on(event, &OpenServerRankUI::showDots);
        on(EVENT_OPEN_SERVER_DAY, &OpenServerRankUI::showLocks);
        // Sent after the listeners are set, so that no event it leads to is missed.
        opening().c13666();
        int first = args.tag().first(), tab = 0;
        for (const Contest& contest : kContests) {
            navList[++tab] = "openrank.OpenServerRankTab";
            // Each running contest overwrites the one before: with tabs 2 and 3 running, 3 stays.
            // If none runs, the tab from the arguments is kept.
            if (opening().getOpenActivityRankTime(contest.event) > 0) first = tab;
        }
        showLocks();
        showDots();
        focusOn(first);
    }

private:
    // The page gets only its tab number, counted from 1.
    Args pageArgs(int tab) override { return Args(tab); }
    void showLocks() {
        size_t tab = 0;
        for (const Contest& contest : kContests) {
            // The day for the lock's tip is taken from the first entry of the contest's opening
            // group.
            const int day = opening().days.table()["openGroup"][contest.event].at(0).at(0).toInt();
            // A contest without time left is locked. The buttons count from 0 here, while the red
            // dots below count from 1.
            NewFunctionManager::setLockStatus(*tabBtns.at(tab++), !opening().getOpenActivityRankTime(contest.event),
                {.lockTips = fill(Language::get("openServer", 3), day), .showType = Feature::SmallLock});
        }
    }
    void showDots() {
        int tab = 0;
        for (const Contest& contest : kContests) setRedPointVisible(++tab, opening().isHaveRewardCanGet(contest.event).isDue);
    }
};

// The page of one contest: own rank, time left, prizes by tier and ways to improve. The rank
// arrives with s11805, the state of the prize is read from the opening controller, and the prizes
// and ways are built once from the configuration.
class OpenServerRankTab final : public UIer {
public:
    // Tab 1 becomes index 0. The clamp raises 0 to 1 and lowers 9 to 6, so the index stays inside
    // the table.
    explicit OpenServerRankTab(const Args& args)
        : UIer("KaiFuPaiHang.KaiFuHuoDong"), contest_(kContests[std::clamp<size_t>(args.get<int>(0, 1), 1, std::size(kContests)) - 1]) {
        setText("Text_2_0", word(contest_.name));
        on(EVENT_OPEN_SERVER_RANK, &OpenServerRankTab::updateMyRank);
        for (const auto event : {EVENT_OPEN_RANK_INFO, EVENT_OPEN_SERVER_RANK_GET_REWARD}) on(event, &OpenServerRankTab::showClaim);
        // Tells ask_ that the claim was answered. The claim button sends its request through the
        // same ask_.
        on([this](const msg::s13667&) { ask_.answered(); });
        // The board window is opened by board and not by tab, because it also serves a board that
        // has no tab.
        setControlTouch(
            "Button_chakan", [this] { UIManager::addPanel(*this, create("openrank.OpenServerRankList", Args(contest_.board))); });
        setControlTouch("Button_lingqu", [this] { ask_([this] { opening().c13667(contest_.event); }); });
        RankController::getInstance().c11805(contest_.board);
        countDown(
            *this, static_cast<int>(opening().getOpenActivityRankTime(contest_.event)),
            [this](int left) { setText("Text_time", TimeUtils::sec2CHHourMinSec(left)); }, [this] { setText("Text_time", word(26)); });
        // Has to run before showClaim(), which goes through the rows that are created here.
        initRewardList();
        initSource();
        showClaim();
    }

private:
    void updateMyRank(const msg::s11805& own) {
        // The event also brings answers for other boards, for instance those asked for by another
        // page.
        if (own.type() != contest_.board) return;
        setText("Text_Paiming", rankText(own.my_rank()));
        setText("Text_DengJi", valueText(contest_, own.my_value(), own.my_value_extra()));
        for (const char* text : {"Text_Paiming", "Text_DengJi"}) getControl(text).setVisible(true);
    }

    // Once a prize was claimed, the button stays grey for as long as the page is there.
    void showClaim() {
        const auto reward = opening().isHaveRewardCanGet(contest_.event);
        auto& claim = getControl<Button>("Button_lingqu");
        if (reward.isDue) claim.setVisible(true);
        claim.setEnabled(reward.isDue);
        int tier = 0;
        // Rows count from 1, as reward.index does here. With index 3 and the prize claimed, only
        // the third row gets the mark. The counter stands first in the condition so that it moves
        // on for each row.
        for (Node* row : getControl<ListView>("ListView_1").items())
            getControl(*row, "Image_yiling").setVisible(++tier == reward.index && reward.isGet == 1);
    }

    void initRewardList() {
        constexpr int kFromHere = 316, kDear = 9002;
        constexpr double kFlash = 4;
        getControl<ListView>("ListView_1")
            .fill(*takeRow("Image_JiangLi"), GetConfig("open")["rank"][contest_.event][0].items(), [this](Node& row, const Value& tier) {
                getControl<RichText>(row, "Text_TiaoJian").setText(tier["desc"].text());
                for (ItemIcon* icon : RewardIcons::in(getControl(row, "Panel_daoju"), Reward::list(tier["item"]), kFromHere)) {
                    icon->addFlashEffect(kFlash);
                    // Equipment, titles and pet images get a quality effect on top of the flash
                    // that each icon has.
                    if (ItemConfig::isEquipItem(icon->bid()) || ItemConfig::isTitleItem(icon->bid()) || ItemConfig::isPetImage(icon->bid()))
                        icon->setQualityEffect(kDear);
                }
            });
    }

    void initSource() {
        const Value& ways = GetConfig("open")["rankShow"][contest_.event];
        setText("Text_2_0_0", ways["upWord"].text());
        // The sample is taken out of the layout once and kept until the loop ends; each way gets a
        // clone of it.
        const auto sample = takeRow("Button_Up");
        for (const Value& id : ways["upList"].items()) {
            const Value& way = ItemSourceConfig::getWayById(id.toInt());
            // Ways whose link leads nowhere get no button at all.
            if (!GameLinkUtil::leadsAnywhere(way["link"])) continue;
            Node& button = *getControl("Grid_TuJing").add(sample->clone());
            getControl<Image>(button, "Image_TuBiao").setPicture("UIImages/" + way["icon"].text() + ".png");
            setText(button, "Text_TuJing", way["name"].text());
            setControlTouch(button, [way] {
                // The level is compared at the touch, so a level gained while the page is open
                // counts. With openLev 30, a role of level 30 is let through and one of 29 gets
                // the message.
                if (Hooks::roleLevel() < way["openLev"].toInt()) Message::showMsg(Language::get("common", 4));
                else GameLinkUtil::link(way["link"]);
            });
        }
    }

    // A reference into a constant table, so it stays valid for as long as the page lives.
    const Contest& contest_;
    const AskOnce ask_{*this};
};

// Shows one board page by page, with the player's own place beside it. ranks_ asks for pages
// through the function it was given, and onRankDataUpdate() hands it those that arrive.
class OpenServerRankList final : public UIer {
public:
    explicit OpenServerRankList(const Args& args) : UIer("KaiFuPaiHang.PaiHang"), contest_(of(args.get<int>())) {
        setDialog();
        const auto& role = RoleController::getInstance().roleBaseVo;
        setText("Text_Title", word(contest_.title));
        setText("Text_zhanli", word(contest_.value));
        setText("Text_juese1", role.name);
        setText("Text_zhiye1", CareerConfig::getCareerName(role.career, role.career_sub));
        // A contest with value 0 hides the heading and the own value; setRankItem() does the same
        // in each row.
        for (const char* text : {"Text_zhanli", "Text_zhanli1"}) getControl(text).setVisible(contest_.value);
        on(EVENT_RANK, &OpenServerRankList::onRankDataUpdate);
        ranks_.show(contest_.board);
    }

private:
    // Any board that is not in the table is taken as the daily recharge, so contest_.board can
    // differ from the number passed in.
    static const Contest& of(int board) {
        const auto contest = std::ranges::find(kContests, board, &Contest::board);
        return contest == std::end(kContests) ? kDailyRecharge : *contest;
    }

    void onRankDataUpdate(const msg::s11800& d) {
        // Pages of another board must not get into this list.
        if (d.type() != contest_.board) return;
        setText("Text_xuhao1", rankText(d.my_rank()));
        setText("Text_zhanli1", valueText(contest_, d.my_value(), d.my_value_extra()));
        ranks_.add(d.type(), d.page(), d.total_page(), d.rank_lists());
    }

    void setRankItem(Node& row, const msg::Ranked& ranked) {
        showRankPlace(row, ranked.rank_num());
        setText(row, "Text_juese", ranked.name());
        setText(row, "Text_zhiye", CareerConfig::getCareerName(ranked.career(), ranked.career_sub()));
        setText(row, "Text_zhanli", valueText(contest_, ranked.sort_key(), ranked.sort_key_extra()));
        getControl(row, "Text_zhanli").setVisible(contest_.value);
    }

    const Contest& contest_;
    // The row function reads contest_, which is declared first and so is set before the list
    // exists.
    RankList<msg::Ranked> ranks_{getControl<ListView>("ListView_PaiHang"), takeRow("Button_renwu"),
        [this](Node& row, const msg::Ranked& ranked) { setRankItem(row, ranked); },
        [](int board, int page) { RankController::getInstance().c11800(board, page); }};
};

WINDOW("openrank.OpenServerRankUI", OpenServerRankUI)
WINDOW("openrank.OpenServerRankTab", OpenServerRankTab)
WINDOW("openrank.OpenServerRankList", OpenServerRankList)
