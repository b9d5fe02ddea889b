// The eight slots of runes: which are open, what they hold, and how the chosen rune rises.
#include "controls/AttrLines.h"
#include "controls/RuneIcon.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/ui/Button.h"
#include "rune.pb.h"

// Shows the rune slots on one side and the chosen rune on the other. The controller's runeList
// holds the truth, with an entry for each open slot, while chosen_ only remembers a slot number.
// Server messages and events all end in show(), which first makes sure that chosen_ points at a
// rune and then redraws everything. Taps go through touch(), and a rise goes through raise() and
// ask_ until s12317 answers.
class RuneAttr final : public UIer {
public:
    RuneAttr() : UIer("FuWenXiTong.FuWenXiangQiang") {
        for (int pos = 1; pos <= kSlots; ++pos) setControlTouch(slot(pos), [this, pos] { touch(pos); });
        setControlTouch("Button_ZongLan", [this] { UIManager::addPanel(*this, create("rune.RuneALLList")); });
        setControlTouch("Button_ShuXingJiaCheng", [this] { UIManager::addPanel(*this, create("rune.RuneTotalAttrs")); });
        // Hands over both the slot and the type of the rune in it, while an empty slot in touch()
        // hands over the slot alone.
        setControlTouch("ButtonTiHuan", [this] { UIManager::loadUILayer(kBag, chosen_, chosen().type); });
        setControlTouch("Button_ShengJi", &RuneAttr::raise);
        // The two moves cancel out, so the arrow does not drift however long it runs.
        getControl("Image_JianTou").run(Act::forever(Act::sequence(Act::moveBy(.5, {0, 5}), Act::moveBy(.5, {0, -5}))));
        const Refresh refresh(*this, [this] { show(); });
        on([refresh](const msg::s12304&) { refresh(); });
        on([refresh](const msg::s12305&) { refresh(); });
        on([refresh](const msg::s12311&) { refresh(); });
        on([refresh](const msg::s12316&) { refresh(); });
        on([this, refresh](const msg::s12307& d) {
            // A rune that was just put in becomes the chosen one. Without a rune in the message
            // the choice stays, and show() replaces it if its slot is now empty.
            if (d.pos().rune().id()) chosen_ = d.pos().pos();
            refresh();
        });
        on([this](const msg::s12317&) { ask_.answered(); });
        on(EVENT_RUNE_ATTR_UPDATE, refresh);
        on(EVENT_ROLE_ASSETS_CHANGE, refresh);
        show();
    }

private:
    static constexpr int kSlots = 8, kUi = 131, kBag = 329, kEssence = 22000, kEssenceGoods = 3001;

    Node& slot(int pos) { return getControl(fmt::format("Image_FuWenCao{}", pos)); }
    // Gives an empty Rune, which tests false, for a slot that is closed and for 0; callers test
    // the result instead of searching themselves.
    Rune chosen() const {
        const auto found = runes_.runeList.find(chosen_);
        return found == runes_.runeList.end() ? Rune() : found->second;
    }

    // What can be replaced comes first, then what can rise.
    int bestToChoose() const {
        // Empty slots are passed over before the test is asked, so fits() sees only real runes.
        // The result is a slot number, or 0 if nothing fits.
        const auto first = [this](auto fits) {
            const auto found = std::ranges::find_if(runes_.runeList, [&](const auto& entry) { return entry.second && fits(entry.second); });
            return found == runes_.runeList.end() ? 0 : found->first;
        };
        if (const int pos = first([this](const Rune& rune) { return runes_.isHaveCanChangeRune(rune); })) return pos;
        if (const int pos = first([this](const Rune& rune) { return runes_.canRise(rune); })) return pos;
        // With nothing to improve, the first slot that holds a rune will do; if all are empty,
        // chosen_ becomes 0 and the right side is hidden.
        return first([](const Rune&) { return true; });
    }

    void show() {
        // Must come before the slots are drawn, as each compares its number with chosen_. A choice
        // that still holds a rune is kept, so a refresh does not move the player elsewhere.
        if (!chosen()) chosen_ = bestToChoose();
        for (int pos = 1; pos <= kSlots; ++pos) showSlot(pos);
        // Empty slots that are open count too, so the size is the number of open slots, not of
        // runes.
        const std::string tip = RuneConfig::getNextRunePosTip(static_cast<int>(runes_.runeList.size()));
        setText("Text_KaiQi", tip);
        getControl("Panel_You").setVisible(static_cast<bool>(chosen()));
        getControl("Text_TiShi").setVisible(!chosen());
        if (chosen()) showChosen(chosen());
    }

    void showSlot(int pos) {
        Node& slot = this->slot(pos);
        // Three states: no entry means closed and shows the seal, an entry with an empty rune
        // shows the plus, and one with a rune shows its icon.
        const auto found = runes_.runeList.find(pos);
        const bool isOpen = found != runes_.runeList.end();
        const Rune rune = isOpen ? found->second : Rune();
        getControl<Image>(slot, "Image_Feng").setPicture(ResPathManager::getRunePosIcon(pos));
        getControl(slot, "Image_Feng").setVisible(!isOpen);
        getControl(slot, "Button_Jia").setVisible(isOpen && !rune);
        getControl(slot, "Image_XuanZhong").setVisible(pos == chosen_);
        Node& place = getControl(slot, "Panel_FuWen");
        place.setVisible(static_cast<bool>(rune));
        const bool hasBetter = runes_.isHaveCanChangeRune(rune);
        if (rune) RuneIcon::in(place, rune.runeId()).setArrowUp(hasBetter);
        // The dot calls for filling an open slot or raising its rune. If a better rune is at hand
        // the icon's arrow says so, and the dot stays off even if the rune could rise.
        GM::updateRedPoint(&slot, isOpen && (!rune || (!hasBetter && runes_.canRise(rune))));
    }

    void showChosen(const Rune& rune) {
        const Value &row = rune.conf(), &next = rune.nextConf();
        RuneIcon::in(getControl("Image_FuWen_Bg"), rune.runeId(), RuneIcon::Nameless);
        showRuneName(getControl<Label>("Text_Word_Name"), row);
        AttrLines::show(getControl("ListViewAttr"), row["attr"]);
        // At the top there is no next row, so the rune's own attributes stand in on the right.
        AttrLines::show(getControl("ListViewAttrPre"), row["attr"], (next ? next : row)["attr"]);
        getControl("Image_JianTou").setVisible(runes_.isHaveCanChangeRune(rune));
        getControl<Button>("Button_ShengJi").setEnabled(static_cast<bool>(next));
        GM::updateRedPoint(&getControl("Button_ShengJi"), runes_.canRise(rune));

        // The price of the next level stands in the row of the present one. Holding 500 of 500 is
        // enough and shows green.
        const int64_t held = RoleController::getInstance().roleAssetsVo.rune_exp, needed = row["nextExp"].toInt64();
        auto& owned = getControl<Label>("Text_JingHua_yongyou");
        // At the top a fixed text replaces the amount, in green, and the part after the slash
        // stays empty.
        owned.setText(next ? std::to_string(held) : Language::get("rune", 1));
        owned.setTextColor(!next || held >= needed ? GameConfig::GREEN : GameConfig::RED);
        setText("Text_JingHua_xuyao", next ? fmt::format("/{}", needed) : "");
    }

    void touch(int pos) {
        const auto found = runes_.runeList.find(pos);
        if (found == runes_.runeList.end()) return Message::showMsg(RuneConfig::getRuneTowerPosTip(pos));
        // The cast drops the result of loadUILayer so that the call can be returned from a void
        // function.
        if (!found->second) return void(UIManager::loadUILayer(kBag, pos));
        chosen_ = pos;
        show();
    }

    void raise() {
        const Rune rune = chosen();
        if (!rune) return Message::showMsg(Language::get("rune", 2));
        // Keeps the rune's id rather than its slot, so the request names this rune even if the
        // choice moves on.
        if (runes_.canRise(rune)) ask_([this, id = rune.id] { runes_.c12317(id); });
        else if (!ShopController::getInstance().offerWeekItem(kEssenceGoods)) ItemTips{.bid = kEssence, .uiId = kUi}.show();
    }

    RuneController& runes_ = RuneController::getInstance();
    int chosen_ = 0;  // the number of its slot
    const AskOnce ask_{*this};
};

// What all of them give, rune by rune.
class RuneTotalAttrs final : public UIer {
public:
    RuneTotalAttrs() : UIer("FuWenXiTong.ShuXingJiaCheng") {
        setDialog();
        const RuneController& runes = RuneController::getInstance();
        setText("FntFightNum", std::to_string(runes.fightNum));
        std::vector<std::pair<const Value*, AttrLines::Line>> lines;
        // Each attribute becomes a line of its own: a rune with two attributes fills two rows
        // under the same name, and nothing is added up across runes.
        for (const auto& [pos, rune] : runes.runeList)
            for (const AttrLines::Line& line : AttrLines::of(rune.conf()["attr"])) lines.emplace_back(&rune.conf(), line);
        getControl("Text_Wu").setVisible(lines.empty());
        getControl<ListView>("ListView_1").fill(*takeRow("Panel_attr"), lines, [this](Node& row, const auto& line) {
            showRuneName(getControl<Label>(row, "TextName"), *line.first);
            setText(row, "TextAttrName", line.second.name);
            setText(row, "TextAttrNum", "+" + line.second.value);
        });
    }
};

// These are the names that create() looks windows up by; the button for the totals uses the second
// one.
WINDOW("rune.RuneAttr", RuneAttr)
WINDOW("rune.RuneTotalAttrs", RuneTotalAttrs)
