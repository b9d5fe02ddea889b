// The server's rankings: the first three of a board on banners, the others in a list, and the own place below.
#include <ranges>

#include "controls/RankList.h"
#include "controls/Tabber.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MountConfig.h"
#include "core/config/PetConfig.h"
#include "core/config/RuneConfig.h"
#include "core/figure/TitleItem.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RankController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "rank.pb.h"

namespace RankType = GameConfig::RankType;

namespace {

// Shows one ranking board at a time. Selecting a tab sets board_ and the headings and starts
// ranks_, which calls back through ask() for the pages it needs. A page comes from pages_ or from
// the server, whose answer is stored and drawn only if that board and page are still wanted.
// show() then splits it: the first three places go to the banners, the others to the list, and the
// own place below.
constexpr int kFlowerRule = 55101, kWinners = 3;

// A board with its texts: its name, what it counts, and what stands beside the names.
struct Text {
    const char* section;
    int number;
};
// The name serves as the tab's caption and beside the own place, the other two as column headings.
// What secondText returns has to fit the heading given in second.
struct Board {
    int type;
    Text name, value, second;
};
// The position in this table is the tab's index, both when the buttons are made and when one is
// selected. A further board also needs cases in valueText and secondText, unless the plain number
// and the career suit it.
constexpr Board kBoards[] = {
    {RankType::Fight, {"rank", 1}, {"rank", 10}, {"faction", 20}},
    {RankType::Level, {"rank", 2}, {"rank", 11}, {"rank", 33}},
    {RankType::Mount, {"rank", 3}, {"rank", 12}, {"rank", 31}},
    {RankType::Pet, {"rank", 4}, {"rank", 13}, {"rank", 32}},
    {RankType::RuneTower, {"rank", 5}, {"rank", 14}, {"rank", 10}},
    {RankType::Achieve, {"rank", 6}, {"rank", 15}, {"rank", 33}},
    {RankType::Wing, {"rank", 7}, {"rank", 36}, {"rank", 33}},
    {RankType::Effciency, {"rank", 8}, {"rank", 37}, {"rank", 10}},
    {RankType::SendFlowers, {"rank", 9}, {"rank", 42}, {"rank", 41}},
    {RankType::GetFlowers, {"rank", 39}, {"rank", 45}, {"rank", 44}},
};
const std::string& word(const Text& text) { return Language::get(text.section, text.number); }

// Turns the sort key into what the board displays. Most boards need only the value, the mount
// board also the extra number, and the pet board the extra number alone. For RankType::Effciency
// the value is multiplied by 60 before it is shortened, so 50 goes in as 3000.
std::string valueText(int board, int64_t value, int64_t extra) {
    switch (board) {
        case RankType::Mount: return fill(Language::get("rank", 24), value, extra);
        case RankType::Pet: return fill(Language::get("pet", 12), extra);
        case RankType::RuneTower: return RuneConfig::getRuneTowerName(value);
        case RankType::Effciency: return fill(Language::get("rank", 38), getShortNum2(value * 60));
        default: return std::to_string(value);
    }
}

// Fills the column beside the names by board. A role without a guild gets a fixed text on the
// fight board, and boards without a case of their own show the career.
std::string secondText(int board, const msg::Ranked& ranked) {
    switch (board) {
        case RankType::Fight: return ranked.guild_name().empty() ? Language::get("rank", 34) : ranked.guild_name();
        case RankType::Mount: return MountConfig::getMountNameByStage(ranked.sort_key());
        case RankType::Pet: return PetConfig::getPetNameByNumber(ranked.sort_key());
        case RankType::RuneTower:
        case RankType::Effciency: return std::to_string(ranked.power());
        case RankType::SendFlowers:
        case RankType::GetFlowers: return std::to_string(ranked.sort_key_extra());
        default: return CareerConfig::getCareerName(ranked.career(), ranked.career_sub());
    }
}

void showValue(Label& label, int board, int64_t value, int64_t extra) {
    // Levels are written by RoleController, which may leave a mark on the label. The other boards
    // use the same labels and therefore clear it.
    if (board == RankType::Level) return RoleController::showRoleLev(&label, static_cast<int>(value));
    label.setMark("");  // of a level on the board before
    label.setText(valueText(board, value, extra));
}

// Both the board and the career of the first place must match a row of the table.
int titleOf(int board, int career) {  // 0: its first place wears none
    for (const Value& row : GetConfig("rank")["rankTitle"].items())
        if (row["type_code"].toInt() == board && row["career"].toInt() == career) return row["titleBid"].toInt();
    return 0;
}

}  // namespace

class NorRankTab final : public UIer {
public:
    NorRankTab() : UIer("PaiHangXiTong.PaiHangBang") {
        setControlTouch("Button_ShuoMing", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kFlowerRule))); });
        on(EVENT_RANK, &NorRankTab::onRankDataUpdate);
        // Called with each index of kBoards. The tabs are registered in the order of creation,
        // which has to be that of the table for a selected index to find its board.
        const auto make = [this](int index) {
            auto button = button_->clone();
            setText(*button, "Text_name", word(kBoards[index].name));
            tabber_.addBtn(*button);
            return button;
        };
        // Selecting the first tab is handed over as the closing step, after the buttons are made.
        // Through it board_ gets its first value and the first page is asked for.
        getControl<ListView>("ListView_Zuo")
            .fill(
                std::size(kBoards), make, [this] { tabber_.focusOn(0); }, 1, 1);
    }

private:
    // board_ has to be set before ranks_.show(), because a page that is already known is drawn
    // within that call and show() and fillRow() read board_.
    void onSelectRank(int index) {
        board_ = &kBoards[index];
        getControl<Label>("Text_zhanli").setText(word(board_->value));
        setText("Text_zhiye1", word(board_->second));
        getControl("Button_ShuoMing").setVisible(board_->type == RankType::SendFlowers || board_->type == RankType::GetFlowers);
        ranks_.show(board_->type);
    }

    // What has come once is not asked for again while the window is open.
    void ask(int board, int page) {
        const auto known = pages_.find({board, page});
        // A known page is drawn at once; otherwise the drawing waits for onRankDataUpdate.
        if (known != pages_.end()) show(known->second);
        else RankController::getInstance().c11800(board, page);
    }

    void onRankDataUpdate(const msg::s11800& d) {
        // Stored before the check, so an answer that comes after the player has moved to another
        // board isn't drawn there, yet is at hand when that board is chosen again.
        pages_[{d.type(), d.page()}] = d;
        if (ranks_.isCurrent(d.type(), d.page())) show(d);
    }

    void show(const msg::s11800& d) {
        // Later pages don't contain the first places and must leave the banners as they are.
        if (d.page() == 1) showWinners(d);
        setText("Text_xuhao1", rankText(d.my_rank()));
        setText("Text_neirong", word(board_->name));
        showValue(getControl<Label>("Text_zhanli1"), d.type(), d.my_value(), d.my_value_extra());
        // The first three already stand on the banners: a page with places 1 to 10 adds only 4 to
        // 10 to the list.
        ranks_.add(d.type(), d.page(), d.total_page(),
            d.rank_lists() | std::views::filter([](const msg::Ranked& r) { return r.rank_num() > kWinners; }));
    }

    // Banner i takes entry i of the first page, so the entries have to arrive in order of place.
    // With two entries the third banner shows its question mark and a placeholder name.
    void showWinners(const msg::s11800& d) {
        for (int i = 0; i < kWinners; ++i) {
            Node& banner = getControl(fmt::format("Image_num{}", i + 1));
            const bool isTaken = i < d.rank_lists_size();
            for (const char* part : {"FntVip", "Image_juese", "Text_con", "Text_shuzi"}) getControl(banner, part).setVisible(isTaken);
            getControl(banner, "Image_wenhao").setVisible(!isTaken);
            // Removes the tap handler of the board shown before; otherwise an empty banner would
            // still open the player who stood there.
            banner.onTap(nullptr);
            if (isTaken) showWinner(banner, d.type(), d.rank_lists(i));
            else setText(banner, "Text_name", Language::get("faction", 55));
        }
        // The title depends on the career of the first place; an empty board passes 0, for no
        // title.
        TitleItem::in(getControl("PanelChengHao"), d.rank_lists_size() ? titleOf(d.type(), d.rank_lists(0).career()) : 0);
    }

    void showWinner(Node& banner, int board, const msg::Ranked& ranked) {
        setText(banner, "FntVip", std::to_string(ranked.vip_lv()));
        ResPathManager::getRoleHead({.career = ranked.career(),
            .face_id = ranked.face_id(),
            .rid = ranked.rid(),
            .srv_id = ranked.srv_id(),
            .imageHead = &getControl<Image>(banner, "Image_juese")});
        setText(banner, "Text_name", ranked.name());
        // On the pet board the banner names the pet; on the others it repeats the heading of the
        // value.
        setText(banner, "Text_con", board == RankType::Pet ? PetConfig::getPetNameByNumber(ranked.sort_key()) : word(board_->value));
        showValue(getControl<Label>(banner, "Text_shuzi"), board, ranked.sort_key(), ranked.sort_key_extra());
        visitOnTouch(banner, ranked);
    }

    void fillRow(Node& row, const msg::Ranked& ranked) {
        showRankPlace(row, ranked.rank_num());
        if (ranked.vip_lv() > 0) getControl<Image>(row, "vip").setPicture(ResPathManager::getVipIcon(ranked.vip_lv()));
        setText(row, "Text_juese", ranked.name());
        setText(row, "Text_zhiye", secondText(board_->type, ranked));
        showValue(getControl<Label>(row, "Text_zhanli"), board_->type, ranked.sort_key(), ranked.sort_key_extra());
        visitOnTouch(row, ranked);
    }

    // Keeps copies of the two ids, so the handler doesn't depend on the message. Touching the own
    // entry does nothing, and both ids are compared because rid alone doesn't settle who it is.
    void visitOnTouch(Node& control, const msg::Ranked& ranked) {
        setControlTouch(control, [rid = ranked.rid(), srvId = ranked.srv_id()] {
            RoleController& role = RoleController::getInstance();
            if (rid != role.roleBaseVo.rid || srvId != role.roleBaseVo.srv_id) role.c10209(rid, srvId);
        });
    }

    // The pattern for the tabs. Like tabber_ and ranks_, it is set up before the constructor's
    // body runs, which already uses it to fill the tab list.
    const std::unique_ptr<Node> button_ = takeRow("Button_LeiBie");
    Tabber tabber_{this, &NorRankTab::onSelectRank};
    const Board* board_ = nullptr;  // none until all buttons stand
    std::map<std::pair<int, int>, msg::s11800> pages_;  // all that have come, by board and page
    // The list holds only the current board's rows. Its two callbacks draw a row and fetch a page,
    // so the paging itself stays in RankList.
    RankList<msg::Ranked> ranks_{getControl<ListView>("ListView_PaiHang"), takeRow("Button_renwu"),
        [this](Node& row, const msg::Ranked& ranked) { fillRow(row, ranked); }, [this](int board, int page) { ask(board, page); }};
};

WINDOW("rank.NorRankTab", NorRankTab)
