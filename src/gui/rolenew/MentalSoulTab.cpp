// The spirit stones in the role window: seven slots, their bag, and what the stones cost and bring.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/SparkFlight.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "mental.pb.h"

// Shows the worn stones and the bag side by side, both read from the controller. Opening draws
// what is already there and then sends c12330; later events redraw the slots or the bag through
// their own Refresh. A touch on a stone opens its tips with the slot it is worn in, or 0 from the
// bag. The attribute panel is filled separately, by the reply to c12331.
class MentalSoulTab final : public UIer {
public:
    MentalSoulTab() : UIer("ShenShiXiTong.ShenShiJieMian") {
        for (int i = 1; i <= kSlots; ++i) setControlTouch(slot(i), [this, i] { touch(i); });
        setControlTouch("Button_ShuXingJiaCheng", [this] { openAttrs(!getControl("Panel_DiBan").isVisible()); });
        setControlTouch("Panel_ZheDang", [this] { openAttrs(false); });
        setControlTouch("Button_YiJianFenJie", [this] { spirits_.c12341(); });
        setControlOpen("Button_ShenShiNingJu", kExchange);
        for (const auto& [button, item] :
            {std::pair("Button_jia_JingHua", 50108), {"Button_jia_SuiPian", 50109}, {"Button_jia_LianShenShi", 50110}})
            setControlTouch(button, [item] { ItemTips{.bid = item, .uiId = kRole}.show(); });
        on(EVENT_SPIRIT_UPDATE, bag_);
        on(EVENT_SPIRIT_EQUIPED_UPDATE, slots_);
        // The three amounts are written by showSlots, so a change of assets redraws the slots and
        // not the bag.
        on(EVENT_ROLE_ASSETS_CHANGE, slots_);
        on(EVENT_SPIRIT_ATTR, [this](const msg::s12331& d) { showAttrs(d); });
        on(EVENT_SPIRIT_DECOMPOSE, [this] { sparks_.play(); });
        showSlots();
        showBag();
        spirits_.c12330();
    }

private:
    static constexpr int kSlots = 7, kRole = 308, kTips = 478, kExchange = 493;

    // --- The slots

    Node& slot(int i) { return getControl(fmt::format("Image_{}", i)); }
    // Null when the list has no entry for this slot. The pointer leads into equipSpiritList, so it
    // must not be kept once that list may change.
    const MentalController::Slot* at(int i) const {
        const auto found = std::ranges::find(spirits_.equipSpiritList, i, &MentalController::Slot::index);
        return found == spirits_.equipSpiritList.end() ? nullptr : &*found;
    }

    void showSlots() {
        const RoleAssetsVo& assets = RoleController::getInstance().roleAssetsVo;
        setText("Text_ShenShiJingHua", std::to_string(assets.spirit_essence));
        setText("Text_ShenShiSuiPian", std::to_string(assets.spirit_pieces));
        setText("Text_LianShenShi", std::to_string(assets.spirit_stones));
        // Without any slot data the amounts are still shown, but the slots keep their look;
        // otherwise all seven would appear sealed.
        if (spirits_.equipSpiritList.empty()) return;
        for (int i = 1; i <= kSlots; ++i) {
            const MentalController::Slot* held = at(i);
            const bool isOpen = held && held->isOpen;
            // A sealed slot is drawn as an empty one, whatever its entry holds.
            const Spirit spirit = isOpen ? held->spirit : Spirit();
            getControl(slot(i), "Image_fengyin").setVisible(!isOpen);
            SpiritIcon::in(getControl(slot(i), "Image_bg"), spirit.index);
            // The red point marks an open slot that is empty or whose stone can rise.
            GM::updateRedPoint(&slot(i), isOpen && (!spirit || MentalController::canRise(spirit)));
            auto& name = getControl<Label>(slot(i), "Text_Name");
            showSpiritName(name, spirit.conf());
            // What follows is for sealed slots, whose name label tells the level that opens them.
            // It has to come after showSpiritName, which uses the same label.
            if (isOpen) continue;
            const int lev = SpiritConfig::getHoleCnf()[i]["open_lev"].toInt();
            // With a topLev of 100, level 120 gives text 17 with 20, and level 80 gives text 14
            // with 80.
            name.setText(lev > GameConfig::topLev ? fill(Language::get("spirit", 17), lev % GameConfig::topLev)
                                                  : fill(Language::get("spirit", 14), lev));
        }
    }

    void touch(int i) {
        const MentalController::Slot* held = at(i);
        if (!held || !held->isOpen) return;
        if (held->spirit) return void(UIManager::loadUILayer(kTips, held->spirit, i, false));
        // An empty slot tells why it is empty. The heart slot gives text 23 if a heart is held and
        // 21 if not; the others give 20 for an empty bag and 22 otherwise.
        const int hint = i == SpiritConfig::HeartSlot ? (spirits_.isHaveSpiritHeart() ? 23 : 21) : spirits_.spirit_list.empty() ? 20 : 22;
        Message::showMsg(Language::get("spirit", hint));
    }

    // --- The bag

    void showBag() {
        std::vector<Spirit> cells = spirits_.spirit_list;
        // Pads with empty cells but never cuts: 12 stones in a bag of 30 make 30 cells, 40 stones
        // make 40.
        cells.resize(std::max<size_t>(cells.size(), SpiritConfig::getBagSize()));
        cells_.fill(std::move(cells), [this](Node& cell, const Spirit& spirit) {
            // The stone is copied into the handler, as the cell's reference does not outlive the
            // filling.
            setControlTouch(cell, [spirit] {
                if (spirit) UIManager::loadUILayer(kTips, spirit, 0, false);
            });
            SpiritIcon* icon = SpiritIcon::in(cell, spirit.index);
            if (!icon) return;
            icon->setGoodSpirit(spirits_.checkSpiritList(spirit.type(), spirit.qlty()));
            // The selected mark is no choice of the player here: it shows the result of
            // isHaveOtherCanPut for the type.
            icon->setSelected(spirits_.isHaveOtherCanPut(spirit.type()));
        });
    }

    // --- What all worn ones give

    void openAttrs(bool isOpen) {
        getControl("Panel_DiBan").setVisible(isOpen);
        getControl("Panel_ZheDang").setVisible(isOpen);
        // Closing only hides the panels. Opening asks for the figures each time, and showAttrs
        // writes them when the answer comes.
        if (!isOpen) return;
        Neter::untilAnswered([this] {
            spirits_.c12331();
            return this;
        });
    }
    void showAttrs(const msg::s12331& d) {
        std::map<int, int64_t> sums;
        // Entries with the same code are added up: 10 and 5 for one code show as 15. The map also
        // puts the codes in rising order.
        for (const msg::SpiritAttr& attr : d.spirit_attrs()) sums[attr.code()] += attr.val();
        setText("FntFightNum", std::to_string(d.power()));
        AttrLines::show(getControl("ListView_1"), sums);
        getControl("Text_Wu").setVisible(sums.empty());
    }

    MentalController& spirits_ = MentalController::getInstance();
    // The constructor hands both to on(), so they must be members with initialisers, ready before
    // its body runs.
    const Refresh slots_{*this, [this] { showSlots(); }}, bag_{*this, [this] { showBag(); }};
    CellList cells_{getControl<ListView>("ListView_BeiBao"), takeRow("Panel_BeiBao")};
    SparkFlight sparks_{layout(), {-415, -225}};  // onto the essence
};

WINDOW("rolenew.MentalSoulTab", MentalSoulTab)
