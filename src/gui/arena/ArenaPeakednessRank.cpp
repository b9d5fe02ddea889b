// The rankings of the peak arena: UI id 531 for the own server, the third tab of 530 for all.
#include "controls/RankList.h"
#include "core/pop/UIer.h"
#include "ctrl/contests/PeakednessController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

// The list counts pages, the server counts rows. The constructor and add() convert between the two
// with this size, so both must use the same one.
constexpr int kPage = 10;  // rows that are asked for at once

}  // namespace

// Holds what both rankings share. A subclass gives the layout and the request to send, and passes
// each answer to add(), which fills the list and the line of the own role.
class PeakRankPage : public UIer {
protected:
    using Ask = void (PeakednessController::*)(int startIndex, int num);
    // Pages count from 1 and so do rows: page 3 asks from row (3 - 1) * 10 + 1 = 21, for ten rows.
    PeakRankPage(std::string_view layout, Ask ask)
        : UIer(layout),
          ranks_(
              getControl<ListView>("ListView_PaiHang"), takeRow("Panel_Hang"),
              [this](Node& row, const msg::PeakRank& d) { showRow(row, d); },
              [ask](int, int page) { (PeakednessController::getInstance().*ask)((page - 1) * kPage + 1, kPage); }) {
        ranks_.show(0);
    }
    // A template because the two rankings answer with different message types that have the same
    // fields.
    template <class Answer> void add(const Answer& d) {
        setText("Text_WoDe", rankText(d.my_rank()));
        // Only the rank comes with the answer. The own score is read from the controller.
        setText("Text_FenShu", std::to_string(PeakednessController::getInstance().peakednessInfo.scores()));
        // Turns rows back into pages: a start index of 21 is page 3, and 47 rows in total make (47
        // + 9) / 10 = 5 pages. A total of 0 gives 0 pages.
        ranks_.add(0, (d.start_index() - 1) / kPage + 1, (d.total_num() + kPage - 1) / kPage, d.rank_list());
    }

private:
    void showRow(Node& row, const msg::PeakRank& d) {
        showRankPlace(row, d.rank_num());
        // Shows what follows the last underscore of the server id, so an id ending in _12 becomes
        // S12. Without an underscore rfind gives npos, npos + 1 wraps to 0, and the whole id is
        // shown.
        setText(row, "Text_name", fmt::format("S{}、{}", d.srv_id().substr(d.srv_id().rfind('_') + 1), d.name()));
        RoleController::showRoleLev(&getControl<Label>(row, "Text_lev"), d.lev(), true);
        setText(row, "Text_zhanli", std::to_string(d.power()));
        setText(row, "Text_duanwei", PeakednessController::getRankByScore(d.scores()));
        setText(row, "Text_rank", std::to_string(d.scores()));
    }

    RankList<msg::PeakRank> ranks_;
};

class ArenaPeakednessSingleRank final : public PeakRankPage {
public:
    ArenaPeakednessSingleRank() : PeakRankPage("DianFengJingJi.DanFuPaiMing", &PeakednessController::c12287) {
        on(EVENT_PEAKEDNESS_SINGLE_SERVER_RANK, [this](const msg::s12287& d) { add(d); });
    }
};

class ArenaPeakednessMultipleRank final : public PeakRankPage {
public:
    ArenaPeakednessMultipleRank() : PeakRankPage("DianFengJingJi.PaiMing", &PeakednessController::c12288) {
        on(EVENT_PEAKEDNESS_MULTIPLE_SERVER_RANK, [this](const msg::s12288& d) { add(d); });
    }
};

WINDOW("arena.ArenaPeakednessSingleRank", ArenaPeakednessSingleRank)
WINDOW("arena.ArenaPeakednessMultipleRank", ArenaPeakednessMultipleRank)
