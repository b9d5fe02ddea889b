// Setting gems: the chosen hole of the worn piece takes one of those in the bag that fit it. What is done with a gem that is set
// already, EquipGemOperation offers.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/EquipController.h"
#include "equip.pb.h"
#include "gui/strengthen/GemPage.h"

// Lists the gems that fit the chosen hole and sends the one that is tapped. The choice is a pair,
// the piece in shown_ and the hole in hole_, and show() keeps it while the same piece stays. A tap
// on a hole leads to chooseHole(), which may open EquipGemOperation, tell why the hole is closed,
// or make it the chosen one. Answers come back through changed().
class EquipGemSet final : public GemPage {
public:
    explicit EquipGemSet(const Args& args) : GemPage("QiangHuaXiTong.XiangQian", placeOf(args)), gem_(takeRow("PanelBaoShiHang")) {
        for (int hole = 1; hole <= kHoles; ++hole) setControlTouch(holeAt(hole), [this, hole] { chooseHole(hole); });
        // Only setting a gem is asked from this page, so only this answer releases ask. The next
        // two answer requests of the panels opened from here, and are heard to celebrate the
        // change.
        on([this](const msg::s11302& d) { ask.answered(), changed(d); });
        on([this](const msg::s11303& d) { changed(d); });
        on([this](const msg::s11304& d) { changed(d); });
    }

private:
    bool isDue(const Place& at) const override { return EquipController::checkGemSet(*at.piece); }
    Place first(const std::vector<Place>& places) const override { return firstDue(places); }

    void show(const Place& at) override {
        getControl("PanelYouBian").setVisible(at.piece);
        getControl("PanelXinXi").setVisible(at.piece);
        if (!at.piece) return;
        const BagItem& piece = *at.piece;
        const ItemInfoVo& info = ItemConfig::infoOf(piece.bid);
        // Has to come before the marks and the list, which read hole_. For the same piece the
        // player's hole stays, also after a gem was set.
        if (std::exchange(shown_, piece.id) != piece.id) hole_ = firstHole(piece);
        showHoles(piece);
        for (int hole = 1; hole <= kHoles; ++hole) {
            getControl(holeAt(hole), "ImageXuanZhong").setVisible(hole == hole_);
            GM::updateRedPoint(&holeAt(hole), EquipController::checkGemHole(piece, hole));
        }

        auto sums = EquipConfig::getEquipGemTotalAttrs(piece.jewels);
        // The same sum as on the refining page: 200 with a bonus of 10% becomes 220, cut to a
        // whole number.
        for (auto& [code, sum] : sums) sum = sum * (100 + percentAt(at.pos, piece.jinglian_jewel.lev)) / 100;
        AttrLines::show(getControl("ColumnShuXing"), sums);
        getControl("TextWuShuXing").setVisible(sums.empty());

        // The gem now in the hole, or 0 for none; it decides between setting and replacing in the
        // texts and buttons below.
        const int set = EquipController::gemIn(piece, hole_);
        const std::string kind = EquipConfig::getGemPosName(info.type, hole_);
        auto gems = EquipConfig::getGemsByGemType(EquipConfig::getGemPosType(info.type, hole_));
        // A gem is not offered as a replacement for itself. With an empty hole set is 0 and
        // matches no gem.
        std::erase_if(gems, [set](const EquipConfig::HeldGem& gem) { return gem.bid == set; });
        setText("TextKeXiang", fmt::format("可镶嵌的{}", kind));
        setText("TextBaoShiKong", fmt::format("背包中没有{}{}", set ? "其他" : "", kind));
        getControl("TextBaoShiKong").setVisible(gems.empty());
        getControl<ListView>("ListViewBaoShi")
            .fill(
                *gem_, gems,
                [this, set](Node& row, const EquipConfig::HeldGem& gem) {
                    ItemIcon::in(getControl(row, "Slot"), gem.bid, {.Num = gem.quantity}).setItemTipEx(kUi);
                    showItemName(getControl<Label>(row, "TextMing"), gem.bid);
                    AttrLines::show(getControl(row, "ColumnBaoShi"), gem.row["attr"]);
                    getControl<Button>(row, "ButtonXiangQian").setTitle(set ? "替  换" : "镶  嵌");
                    // The bid is copied, since the reference to the gem is good only while the row
                    // is filled. Piece and hole are read from the fields at the tap.
                    setControlTouch(getControl(row, "ButtonXiangQian"), [this, bid = gem.bid] {
                        ask([&] { EquipController::getInstance().c11302(shown_, hole_, bid); });  // another row comes under the finger then
                    });
                },
                &EquipConfig::HeldGem::bid);
    }

    // Where something can be done, or else the first one.
    static int firstHole(const BagItem& piece) {
        // Holes are tried in rising order, so the lowest with something to do wins. Hole 1 is the
        // answer when there is none.
        for (int hole = 1; hole <= kHoles; ++hole)
            if (EquipController::checkGemHole(piece, hole)) return hole;
        return 1;
    }

    // Needs a worn piece. A filled hole opens its panel and still becomes the chosen one, so the
    // list behind offers replacements. A closed hole changes nothing but the message.
    void chooseHole(int hole) {
        const BagItem& piece = *chosen().piece;
        if (EquipController::gemIn(piece, hole)) UIManager::addPanel(*this, create("strengthen.EquipGemOperation", Args(piece.id, hole)));
        else if (!isOpen(piece, hole)) {
            const ItemInfoVo& info = ItemConfig::infoOf(piece.bid);
            const Value& needs = EquipConfig::getGemPosActCondition(info.type, hole);
            const int stage = needs["eqmStage"].toInt();
            // The stage is named first if the piece falls short of it: a piece of stage 5 at a
            // hole for stage 6 reads "6阶装备开启此孔". With the stage reached, VIP is what is left to
            // name.
            return Message::showMsg(
                info.itemStage < stage ? fmt::format("{}阶装备开启此孔", stage) : fmt::format("VIP{}开启此孔", needs["vip"].toInt()));
        }
        hole_ = hole;
        refresh();
    }

    // One template for the three answers, which share these accessors. An answer for a piece that
    // is no longer shown, or with code 0, is passed over.
    template <class Answer> void changed(const Answer& d) {
        if (d.code() && d.eqm_item_id() == shown_) succeed();
    }

    std::unique_ptr<Node> gem_;
    int64_t shown_ = 0;  // the piece
    // Counted from 1 to kHoles; show() sets it anew for another piece.
    int hole_ = 1;
};

WINDOW("strengthen.EquipGemSet", EquipGemSet)
