// UI id 493: spirit stones for pieces, and composed from others. One that was bought is presented.
#include "controls/AttrLines.h"
#include "controls/CellList.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/AskOnce.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "mental.pb.h"

// Sells spirit stones for pieces, sets composing beside it as the second tab, and presents a
// single stone in a window of its own. The exchange list draws one cell for each offer and sends
// c12342 through ask_ when its button is touched. It reads pieces and role level while drawing, so
// changes of either draw it again. The presenting window needs only a config id, from which it
// takes the quality, name and attributes.
class MentalExchangeAndComposeUI final : public BaseWindow {
public:
    explicit MentalExchangeAndComposeUI(const Args& args) : BaseWindow(493, args) {
        navList = {{1, "rolenew.MentalExchange"}, {2, "rolenew.MentalCompose"}};
    }
};

class MentalExchange final : public UIer {
public:
    MentalExchange() : UIer("ShenShiXiTong.DuiHuanJieMian") {
        setControlOpen("Button_HuoDeSuiPian", 516, Args(Tag{1, 4}));
        // The reply to c12342 tells ask_ that its request is over.
        on([this](const msg::s12342&) { ask_.answered(); });
        on(EVENT_ROLE_ASSETS_CHANGE, refresh_);
        on(EVENT_ROLE_LEVEL_UP, refresh_);
        show();
    }

private:
    void show() {
        const RoleController& role = RoleController::getInstance();
        const int64_t held = role.roleAssetsVo.spirit_pieces;
        setText(getControl("Panel_Xia"), "Text_ShuLiang", std::to_string(held));
        // The amount and the level are copied in for one drawing, so all cells are judged by the
        // same figures.
        cells_.fill(SpiritConfig::getExchangeList(), [this, held, lev = role.roleBaseVo.lev](Node& cell, const SpiritConfig::Offer& offer) {
            const Value& row = SpiritConfig::getSpiritCnf(offer.id);
            SpiritIcon::in(getControl(cell, "Image_Kuang"), offer.id);
            showSpiritName(getControl<Label>(cell, "Text_Name"), row);
            const std::vector<AttrLines::Line> attrs = AttrLines::of(SpiritConfig::getAttrs(row));
            // The cell has room for one attribute, so only the first is shown; a stone without any
            // leaves both texts empty.
            setText(cell, "Text_Word_Zhi", attrs.empty() ? "" : attrs[0].name + "：");
            setText(cell, "Text_Zhi", attrs.empty() ? "" : "+" + attrs[0].value);

            // The level decides whether the button or the required level is seen, the pieces only
            // how the button looks. At level 90 with 30 pieces, an offer for level 80 at 50 pieces
            // shows a dimmed button with a red price.
            const bool isOld = lev >= offer.lev, isHeld = held >= offer.piece;
            setText(cell, "Text_DengJi", fill(Language::get("spirit", 15), RoleController::getTextLev(offer.lev)));
            getControl(cell, "Text_DengJi").setVisible(!isOld);
            auto& button = getControl<Button>(cell, "Button_DuiHuan");
            button.setVisible(isOld);
            button.setBright(isHeld);
            setText(button, "Text_ShuLiang", std::to_string(offer.piece));
            getControl<Label>(button, "Text_ShuLiang").setTextColor(isHeld ? GameConfig::WHITE : GameConfig::RED);
            // Only the offer's id is kept, by value, since the touch comes long after the cell was
            // filled.
            setControlTouch(button, [this, id = offer.id] { ask_([this, id] { MentalController::getInstance().c12342(id); }); });
        });
    }

    const Refresh refresh_{*this, [this] { show(); }};
    CellList cells_{getControl<ListView>("ListView_DuiHuan"), takeRow("Panel_Position")};
    const AskOnce ask_{*this};
};

// UI id 494. Args: the id of its row.
class SpiritGet final : public UIer {
public:
    explicit SpiritGet(const Args& args) : UIer("ShenShiXiTong.HuoDeShenShi") {
        constexpr int kGlow = 9119;  // of quality 0; 2 to 4 have one
        setDialog();
        // Has an index but no id of its own: it stands for a config row, not for a stone in the
        // bag.
        const Spirit spirit{.index = args.get<int>()};
        Node& place = getControl("Panel_ShenShi");
        if (spirit.qlty() >= 2 && spirit.qlty() <= 4) {
            // A stone of quality 3 plays 9119 + 3 = 9122.
            auto* glow = place.make<FrameAnimator>(kGlow + spirit.qlty());
            glow->bind({});
            glow->play();
        }
        if (SpiritIcon* icon = SpiritIcon::in(place, spirit.index)) icon->setScale(1.3f);
        showSpiritName(getControl<Label>("Text_Name"), spirit.conf(), true);
        AttrLines::show(getControl("Column_ShuXing"), SpiritConfig::getAttrs(spirit.conf()));
        setControlTouch("Button_QueDing", &SpiritGet::close);
    }
};

WINDOW("rolenew.MentalExchangeAndComposeUI", MentalExchangeAndComposeUI)
WINDOW("rolenew.MentalExchange", MentalExchange)
WINDOW("rolenew.SpiritGet", SpiritGet)
