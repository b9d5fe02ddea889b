// UI id 576: what a season of the peak duel brings, by points and in the end, and the ranking of the corps.
#include "controls/RankList.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Format.h"
#include "gui/arena/ContestPages.h"

namespace {

// Gathers three pages under one window, each fed by the controller of the peak duel. The reward
// page redraws itself on events and the goal page gets its count of fights when it is built. The
// ranking is fetched in pieces: RankList asks for a page, the request goes out as a range of
// ranks, and the answer is put back in its place by its first rank.
constexpr int kUi = 576, kRedTip = 170;
constexpr int kPage = 6, kRanked = 50;  // rows that are asked for at once, and of all
constexpr int kViolets = 1;
enum Words { Reach = 9, Points = 10, AtTheEnd = 23 };
std::string word(int number) { return Language::get("topduel", number); }
TopDuelController& duel() { return TopDuelController::getInstance(); }

}  // namespace

class TopDuelReward final : public BaseWindow {
public:
    explicit TopDuelReward(const Args& args) : BaseWindow(kUi, args) {
        navList = {{1, "topduel.TopDuelExploitReward"}, {2, "topduel.TopDuelSeasonGoal"}, {3, "topduel.TopDuelCorpsRank"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tip) {
            // The event reports red tips of other features too, hence the test of the id.
            if (tip.id == kRedTip) showDot();
        });
    }
    void ready() override {
        // The base goes first, and the dot is set on top of what it has prepared.
        BaseWindow::ready();
        showDot();
    }

private:
    // The 1 is the number that navList gives to the page of exploit rewards.
    void showDot() { setRedPointVisible(1, duel().hasExploitReward()); }
};

class TopDuelExploitReward final : public ExploitPage {
public:
    TopDuelExploitReward()
        : ExploitPage(TopDuelController::kContest, kUi, word(Reach),
              [](int exploit) { duel().c12214(TopDuelController::ExploitReward, exploit); }) {
        setText("Text_gongxun_0", word(Points));
        // Both events matter, because the list depends on the exploit reached as well as on the
        // rewards held in exploit_rws.
        on(EVENT_TOPDUEL_REWARD, &TopDuelExploitReward::refreshList);
        on(EVENT_TOPDUEL_INFO, &TopDuelExploitReward::refreshList);
        refreshList();
    }

private:
    void refreshList() { show(duel().topDuelInfo.exploit_val(), duel().exploit_rws); }
};

class TopDuelSeasonGoal final : public SeasonGoalPage {
public:
    TopDuelSeasonGoal() : SeasonGoalPage(TopDuelController::kContest, kUi, duel().topDuelInfo.total_fight_cnt(), kViolets) {
        setText("Text_jiesuan", word(AtTheEnd));
    }
};

class TopDuelCorpsRank final : public UIer {
public:
    TopDuelCorpsRank() : UIer("DianFengDuiJue.ZhanDuiPaiMing") {
        on([this](const msg::s12225& d) {
            setText("BitmapFontLabel_paiming", rankText(d.my_rank_num()));
            setText("Text_fenshu", std::to_string(d.my_scores()));
            // The page is derived from the first rank in the answer: rank 13 gives (13 - 1) / 6 +
            // 1 = 3. An empty list counts as page 1.
            const int first = d.rank_list_size() ? d.rank_list(0).rank_num() : 0;
            // Fewer than 6 rows mean that nothing follows, so this page becomes the last.
            // Otherwise the end is taken from the 50 ranks, rounded up to 9 pages.
            const bool isLast = d.rank_list_size() < kPage;
            const int page = first ? (first - 1) / kPage + 1 : 1;
            ranks_.add(0, page, isLast ? page : (kRanked + kPage - 1) / kPage, d.rank_list());
        });
        // Comes after the handler is in place, so that the answer to the first request finds it.
        ranks_.show(0);
    }

private:
    void showRow(Node& row, const msg::TopDuelRank& d) {
        showRankPlace(row, d.rank_num());
        // Keeps what follows the last underscore, so an id ending in _12 is shown as S12. Without
        // an underscore, rfind gives npos, adding 1 wraps to 0, and the whole id stays.
        setText(row, "Text_zhandui", fmt::format("S{}、{}", d.msrv_id().substr(d.msrv_id().rfind('_') + 1), d.name()));
        setText(row, "Text_duizhang", d.leader_name());
        setText(row, "Text_zhanli", std::to_string(d.power()));
        const Value& dan = duel().kContest.danByScore(d.scores());
        // Scores that match no dan are shown with the name of dan 1.
        setText(row, "Text_duanwei", (dan ? dan : duel().kContest.dan(1))["danName"].text());
        setText(row, "Text_rank", std::to_string(d.scores()));
    }

    // Turns a page into its first rank and a number of rows; page 3 asks for 6 rows from rank 13.
    // The handler above reverses this sum, so both must use kPage.
    RankList<msg::TopDuelRank> ranks_{getControl<ListView>("ListView_PaiHang"), takeRow("Image_Item"),
        [this](Node& row, const msg::TopDuelRank& d) { showRow(row, d); },
        [](int, int page) { duel().c12225((page - 1) * kPage + 1, kPage); }};
};

WINDOW("topduel.TopDuelReward", TopDuelReward)
WINDOW("topduel.TopDuelExploitReward", TopDuelExploitReward)
WINDOW("topduel.TopDuelSeasonGoal", TopDuelSeasonGoal)
WINDOW("topduel.TopDuelCorpsRank", TopDuelCorpsRank)
