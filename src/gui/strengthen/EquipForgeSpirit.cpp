// Cast souls. They belong to the places of worn pieces: floors of the mystery dungeon open a place, then each level makes what is worn
// there stronger, and each rank adds an attribute.
#include "core/config/DungConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgePage.h"

namespace {

// Passed to setControlOpen() for Btn_PeiYang, so that button follows the open state of this
// function instead of being switched by show().
constexpr int kProtectSoul = 483;
constexpr Color kMissing{255, 84, 84};

// The place itself is the index into posRank. The cast would turn -1, the place when nothing is
// chosen, into a huge index, so show() and showRanks() test the place before they come here.
const Value& placeRow(int pos) { return GetConfig("castSoul")["posRank"].at(static_cast<size_t>(pos)); }
// The leading :: keeps the lookup away from std::fill, which also takes three arguments and can be
// found through the std::string ones. A text without a level just leaves lev at 0.
std::string rankText(int text, int rank, int lev = 0) { return ::fill(Language::get("equip", text), GameConfig::CharNum(rank), lev); }
// Tenths are kept and a trailing zero is dropped: 125 gives "12.5" and 120 gives "12". The percent
// sign is left to the caller or the text.
std::string percent(const Value& thousandths) { return fmt::format("{:g}", thousandths.toDouble() / 10); }

// Takes a row of a place or of a rank, since both carry unlockFloor. Where no mountain belongs to
// the floor, the text is filled with an empty name and the box of that floor is not looked up.
std::string floorText(const Value& row) {
    const int floor = row["unlockFloor"].toInt();
    const Value& mountain = DungConfig::getMysteryClass(floor);
    return fill(Language::get("equip", 40), mountain ? mountain["name"].text() + DungConfig::getBox("demon")[floor]["name"].text() : "");
}

}  // namespace

// Lists the places that have a soul and lets the chosen one be raised. The data lives in
// EquipController: requests go out from here, and the events that follow redraw the page from
// _soulData. A tap on a place that can be opened asks for its opening instead of choosing it.
// show() draws the chosen place and hands its ranks to showRanks().
class EquipForgeSpirit final : public ForgePage {
public:
    EquipForgeSpirit() : ForgePage("QiangHuaXiTong.ZhuHun", {.piece = "Image_item"}), rank_(takeRow("Panel_ShuXing1")) {
        setControlOpen("Btn_PeiYang", kProtectSoul);
        // Both buttons send the same request, which names just the place. Whether a level or a
        // rank is due shows only in which of the two show() makes visible.
        for (const char* button : {"Btn_ZhuHun", "Btn_ShengJie"}) setControlTouch(button, [this] { forge().c11381(chosen().pos); });
        on(EVENT_CASTSOUL_INFO, [this] {
            refresh();
            // A choice already made stays. The isHaveOpened() test also has to come before
            // min_element, whose result is dereferenced and so needs at least one soul in the map.
            if (chosen().pos >= 0 || !forge().isHaveOpened()) return;
            pick(std::ranges::min_element(forge()._soulData, {}, [](const auto& soul) { return sortOf(soul.first); })->first);
        });
        // Ends the wait that choosable() began with asked(); the opening itself is reported by
        // EVENT_CASTSOUL_UNLOCK.
        on([this](const msg::s11380&) { answered(); });
        on(EVENT_CASTSOUL_UNLOCK, [this](const int& pos) {
            opened(pos);
            Message::showMsg(fill(Language::get("equip", 46), placeRow(pos)["pos_name"].text()));
        });
        on(EVENT_CASTSOUL_UPLV_UPGRADE, [this] { refresh(); });
        // Sent last, when the handlers above are in place to hear what it brings.
        forge().c11383();
    }

private:
    static EquipController& forge() { return EquipController::getInstance(); }
    static int sortOf(int pos) { return placeRow(pos)["show_sort"].toInt(); }
    // A place without an entry gives a default Soul, so callers can read its fields without a
    // test, even for the place -1. The result is a copy: changing it does not touch _soulData.
    static EquipController::Soul soulAt(int pos) {
        const auto soul = forge()._soulData.find(pos);
        return soul == forge()._soulData.end() ? EquipController::Soul() : soul->second;
    }

    // Listed by soul, not by piece, so a row may have no piece; showRow() and show() must test
    // at.piece.
    bool lists(const Place& at) const override { return forge()._soulData.contains(at.pos); }
    void order(std::vector<Place>& places) const override {
        std::ranges::sort(places, {}, [](const Place& at) { return sortOf(at.pos); });
    }
    Place first(const std::vector<Place>&) const override { return {}; }  // the souls' arrival chooses
    bool isDue(const Place& at) const override { return forge()._castSoulRedPoint.contains(at.pos); }
    // Returning false keeps the current choice while the request to open the place is under way.
    bool choosable(const Place& at) override {
        if (soulAt(at.pos).canOpen) return asked(), forge().c11380(at.pos), false;
        return true;
    }

    void showRow(Node& row, const Place& at) override {
        const auto soul = soulAt(at.pos);
        if (at.piece && soul.isOpened) return showPiece(row, at, rankText(42, soul.rank, soul.lev));
        // What is missing is told in this order: the place waits for a tap, its floor has not been
        // reached, or nothing is worn there. An opened place without a piece ends at the last one.
        showWaiting(row, fill(Language::get("equip", 38), placeRow(at.pos)["pos_name"].text()),
            soul.canOpen   ? Language::get("equip", 39)
                : at.piece ? floorText(placeRow(at.pos))
                           : Language::get("equip", 47),
            kMissing);
    }

    void show(const Place& at) override {
        const auto soul = soulAt(at.pos);
        // Casting needs both an opened place and a piece in it; nearly all that follows depends on
        // this.
        const bool isCast = soul.isOpened && at.piece;
        const Value &rank = EquipConfig::getCastSoulCnf(at.pos, soul.rank), &now = EquipConfig::getCastSoulNeed(at.pos, soul.rank, soul.lev);
        // The top level of the present rank, not of the soul: with maxLev 10, rank 2 level 10 is a
        // top even if rank 3 exists.
        const bool isTop = isCast && soul.lev >= rank["maxLev"].toInt();
        getControl("TextKong").setVisible(false);
        setText("HuoNum1", std::to_string(RoleController::getInstance().roleAssetsVo.virtual_soul));
        for (const char* control : {"TextZhuangBeiDengJi", "PanelShuLianDu", "Panel_Xia1", "Panel_Effect"})
            getControl(control).setVisible(isCast);
        // The condition for opening. A place that is open but empty shows neither this panel nor
        // Panel_Xia1.
        getControl("Panel_Xia2").setVisible(at.pos >= 0 && !soul.isOpened);
        getControl("Panel_ShuXing2").setVisible(!isCast);
        getControl("Btn_ZhuHun").setVisible(!isTop);
        getControl<Button>("Btn_ZhuHun").setEnabled(isCast);
        getControl("Btn_ShengJie").setVisible(isTop);
        // The place -1 empties the list of ranks when there is nothing to cast.
        showRanks(isCast ? at.pos : -1, soul.rank);
        if (!isCast) {
            getControl("Image_item").removeChildren();  // its lock shows
            setText(getControl("Panel_Xia2"), "TiaoJian_0", at.pos < 0 ? "" : floorText(placeRow(at.pos)));
            return;
        }

        // At the top level the table of ranks decides: with a row for the next rank a rank step is
        // due, without one the soul is finished.
        const bool isLast = isTop && !EquipConfig::getCastSoulCnf(at.pos, soul.rank + 1), isRankStep = isTop && !isLast;
        // A rank step leads to level 1 of the next rank. With maxLev 10, rank 2 level 10 is
        // compared with rank 3 level 1, and rank 2 level 4 with rank 2 level 5.
        const Value& next = isTop ? EquipConfig::getCastSoulNeed(at.pos, soul.rank + 1, 1)
                                  : EquipConfig::getCastSoulNeed(at.pos, soul.rank, soul.lev + 1);
        // The pair of numbers counts ranks in a rank step and levels otherwise: "2" and "3" in the
        // first example, "4" and "5" in the second.
        const int step = isRankStep ? soul.rank : soul.lev;
        setText("TextZhuangBeiDengJi", rankText(42, soul.rank, soul.lev));
        auto& bar = getControl<ProgressBar>("LoadingBarJinDuTiao");
        // Level 1 counts as an empty bar, while level 5 of 10 gives 50. The fallback 1 keeps the
        // division from zero where the row has no maxLev.
        bar.setPercent(soul.lev <= 1 ? 0 : static_cast<float>(soul.lev * 100) / static_cast<float>(rank["maxLev"].toInt(1)));
        bar.setText(fmt::format("{}/{}", soul.lev, rank["maxLev"].toInt()));
        setText("HuoNum", std::to_string(now["virtualSoul"].toInt64()));
        setText("Text_DengJI", Language::get("equip", isRankStep ? 48 : 49));
        setText("DengJiNum1", std::to_string(step));
        setText("DengJiNum2", std::to_string(step + 1));
        setText("ShuXingNum1", percent(now["levBaseAttr"]) + "%");
        setText("ShuXingNum2", percent(next["levBaseAttr"]) + "%");
        for (const char* control : {"DengJiNum2", "ShuXingNum2", "Image_214", "Image_214_0", "Text_XiaoHao", "Image_Huo", "HuoNum"})
            getControl(control).setVisible(!isLast);
        getControl("YiManJi").setVisible(isLast);
    }

    // The attributes of all ranks of that place; -1: of none.
    void showRanks(int pos, int reached) {
        std::vector<int> ranks;
        // The test of pos comes first in the condition, so placeRow() is not reached with -1.
        // Ranks that bring neither a base bonus nor an attribute of their own are left out.
        for (int rank = 1; pos >= 0 && rank <= placeRow(pos)["maxRank"].toInt(); ++rank)
            if (const Value& row = EquipConfig::getCastSoulCnf(pos, rank); row["eqmBaseAttr"].toInt() || row["rankAttr"]["code"])
                ranks.push_back(rank);
        auto& list = getControl<ListView>("ListView_26");
        list.fill(*rank_, ranks, [this, pos, reached](Node& cell, int rank) {
            const Value &row = EquipConfig::getCastSoulCnf(pos, rank),
                        &attr = GameDataConfig::getGameInfo("role_attr", row["rankAttr"]["code"].toInt());
            const bool isReached = rank <= reached;
            setText(cell, "JieShu", rankText(44, rank));
            setText(cell, "ShuXing",
                row["eqmBaseAttr"].toInt()
                    ? fill(Language::get("equip", 45), percent(row["eqmBaseAttr"]))
                    : attr["elemDesc"].text() + "：" + GameDataConfig::formatAttrNum(attr, row["rankAttr"]["value"].toDouble()));
            setText(cell, "TiaoJian", floorText(row));
            for (const char* control : {"WeiJieSuo", "TiaoJian"}) getControl(cell, control).setVisible(!isReached);
            getControl(cell, "ShuXingJiHuo").setVisible(isReached);
        });
        // Back to the top for another place only; a refresh after a level leaves the list where
        // the player scrolled it.
        if (std::exchange(listed_, pos) != pos) list.jumpToPercent(0);
    }

    const std::unique_ptr<Node> rank_;
    // The place whose ranks are listed, -1 for none, as showRanks() gets it.
    int listed_ = -1;
};

WINDOW("strengthen.EquipForgeSpirit", EquipForgeSpirit)
