// Refining: materials raise a level of the worn piece, and each level makes all of its gems give more.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/LevelBar.h"
#include "controls/MaterialChoice.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "engine/base/Format.h"
#include "gui/strengthen/GemPage.h"

namespace {

// The number stands in the text of kTooLow as well, so the two must change together.
constexpr int kRefineStage = 7, kRisen = 9188;

}  // namespace

// Refines the chosen piece with the material chosen in materials_. A request carries the piece,
// the material and a count; show() then redraws the gems, the attributes and the level from the
// piece. Pieces below kRefineStage stay in the list but cannot be chosen.
class EquipGemRefine final : public GemPage {
public:
    EquipGemRefine() : GemPage("QiangHuaXiTong.ZhuangBeiJingLian") {
        setControlTouch("Btn_ShengJi", [this] { refine(1); });
        // The other button spends one; this one offers as many as are held of the chosen material,
        // counted at the tap.
        setControlTouch("Btn_ZiDong", [this] { refine(materials_.held()); });
    }

private:
    // Reads the piece without a test, so a caller that may have none, such as show(), has to check
    // at.piece first.
    static bool isHighEnough(const Place& at) { return ItemConfig::infoOf(at.piece->bid).itemStage >= kRefineStage; }
    bool isDue(const Place& at) const override { return EquipController::checkEquipRefine(*at.piece); }
    // As if tapped, but once.
    Place first(const std::vector<Place>& places) const override { return std::exchange(hasBegun_, true) ? Place() : places.front(); }
    // A refused tap leaves the choice as it was and says why.
    bool choosable(const Place& at) override {
        if (!isHighEnough(at)) Message::showMsg(kTooLow);
        return isHighEnough(at);
    }

    void showRow(Node& row, const Place& at) override {
        GemPage::showRow(row, at);
        getControl<ItemIcon>(row, "ButtonFrame").setString(fmt::format("+{}", at.piece->jinglian_jewel.lev));
        getControl(row, "PanelBaoShi").setVisible(isHighEnough(at));
        getControl(row, "TextTips").setVisible(!isHighEnough(at));
    }

    void show(const Place& at) override {
        const bool isFit = at.piece && isHighEnough(at);  // a lower one may have been put on since
        for (const char* control : {"PanelYouBian", "PanelJingYan", "PanelJingLian"}) getControl(control).setVisible(isFit);
        getControl("TextMeiYou").setVisible(!isFit);
        if (!isFit) return;
        // What the gems give by themselves; the bonus of refining is added in showAttrs().
        const auto sums = EquipConfig::getEquipGemTotalAttrs(at.piece->jewels);
        showHoles(*at.piece);
        showAttrs(*at.piece, sums);
        // Both exchanges must run in each pass. Written straight into the condition below, the
        // second would be skipped for another piece, sums_ would stay old, and the next refresh
        // would take the gems for changed.
        const bool isOther = std::exchange(shown_, at.piece->id) != at.piece->id, hasOtherGems = std::exchange(sums_, sums) != sums;
        // The materials are offered anew for another piece or other gems. A refresh after refining
        // leaves them alone, and with them what the player has chosen.
        if (isOther || hasOtherGems) {
            std::vector<int> bids;
            for (const Value& cost : EquipConfig::getJewelRefineCostData(at.pos).items()) bids.push_back(cost["item_bid"].toInt());
            materials_.show(bids);
        }
        level_.show({.of = at.piece->id, .lev = at.piece->jinglian_jewel.lev, .exp = at.piece->jinglian_jewel.exp});
    }

    // With a sum of 200, 10% now and 15% at the next level, a line reads 220 and "↑10". Both are
    // cut to whole numbers by the integer division, so small sums may show a rise of 0.
    void showAttrs(const BagItem& piece, const std::map<int, int64_t>& sums) {
        const int lev = piece.jinglian_jewel.lev;
        const int64_t percent = percentAt(piece.pos, lev), more = percentAt(piece.pos, lev + 1) - percent;
        std::vector<AttrLines::Line> lines;
        for (const auto& [code, sum] : sums) {
            const auto text = [code](int64_t value) {
                return GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), static_cast<double>(value));
            };
            lines.push_back(
                {GameDataConfig::getGameDat("role_attr", code), text(sum * (100 + percent) / 100), "↑" + text(sum * more / 100)});
        }
        // The bonus gets a line of its own only when there are gems for it to act on. Without them
        // lines stays empty, which the text for no gems below relies on.
        if (!lines.empty()) lines.push_back({Language::get("equip", 55), fmt::format("{}%", percent), fmt::format("↑{}%", more)});
        // At the highest level there is no next one to compare with, so the rises computed above
        // are taken away again.
        if (EquipController::isRefineMax(piece))
            for (AttrLines::Line& line : lines) line.next.clear();
        getControl("TextBaoShiKong").setVisible(lines.empty());
        AttrLines::show(getControl("ListView_ShuXing"), lines);
    }

    void refine(int64_t count) {
        // The piece is read at the tap, and nothing is sent when none is chosen.
        if (const Place at = chosen(); at.piece) EquipController::getInstance().c11315(at.piece->id, materials_.chosen(), count);
    }

    static constexpr const char* kTooLow = "7阶装备才可精炼";
    // Mutable because first() is const and still has to remember that it has picked: its first
    // call gives the front place, later ones an empty Place.
    mutable bool hasBegun_ = false;
    int64_t shown_ = 0;  // the piece
    std::map<int, int64_t> sums_;  // of its gems, without refining
    MaterialChoice materials_{
        *this, "Image_item", kUi, [this](const std::string& name) { setText("Text_title", fill(Language::get("wing", 14), name)); }};
    LevelBar level_{*this,
        {.need = [this](int lev) { return EquipConfig::getJewelRefineData(chosen().pos, lev)["exp"].toInt64(); },
            .pace = {.percent = 10},
            .level = [this](int lev) { setText("Text_dengji", fill(Language::get("equip", 54), lev)); },
            .flash = kRisen}};
};

WINDOW("strengthen.EquipGemRefine", EquipGemRefine)
