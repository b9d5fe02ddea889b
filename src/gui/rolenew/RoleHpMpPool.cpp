// The pools that refill HP and MP in the field: what is left in them, from which share on they are used, and more of them.
#include "controls/Price.h"
#include "core/config/HpMpConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

class RoleHpMpPool final : public UIer {
public:
    RoleHpMpPool() : UIer("JueSeXiTong.ChuLiang") {
        setLayerType(LT_DIALOG);
        // Both pools go through the same code. part() picks the panel, and the controls inside
        // have the same names in both.
        for (int pool : {RoleController::HpPool, RoleController::MpPool}) {
            auto& rate = getControl<Slider>(part(pool), "Slider_BiLi");
            // While the slider moves just the text follows; the server is told once it is let go.
            // c10222 takes both rates, so the untouched one is sent along as it stands.
            rate.onChange([this](float) { showRates(); });
            rate.onEnd([this](float) { role_.c10222(chosen(RoleController::HpPool), chosen(RoleController::MpPool)); });
            rate.setPercent(
                static_cast<float>(pool == RoleController::HpPool ? role_.roleOtherVo.hp_pool_rate : role_.roleOtherVo.mp_pool_rate));
            // One for each pool, shared by the button and the answer below, so that an answer for
            // HP doesn't count as one for MP.
            const AskOnce ask(*this);
            setControlTouch(getControl(part(pool), "Button_GouMai"), [this, pool, ask] {
                // When showItemSourceTips returns true for the price, no purchase is asked for.
                if (!GM::showItemSourceTips({priceOf(pool)})) ask([&] { role_.c10552(pool, 1); });
            });
            on([pool, ask](const msg::s10552& d) {
                // The message comes for either pool, and buy_type tells which one was filled.
                if (d.buy_type() == pool) ask.answered();
            });
        }
        show();
        showRates();
        on([this](const msg::s10229&) { show(); });
        on(EVENT_ROLE_HP_MP_POOL, &RoleHpMpPool::show);
        on(EVENT_ROLE_ASSETS_CHANGE, &RoleHpMpPool::show);
    }

private:
    Node& part(int pool) { return getControl(pool == RoleController::HpPool ? "Panel_QiXue" : "Panel_FaLi"); }
    // Rounded to the nearest whole percent, 49.6 to 50. The text and the request both use it, so
    // the rate shown is the rate sent.
    int chosen(int pool) { return static_cast<int>(std::lround(getControl<Slider>(part(pool), "Slider_BiLi").percent())); }

    // The amount added and its price come from this one row, chosen by the role's level, so they
    // belong together.
    const Value& fillingOf(int pool) const { return HpMpConfig::getConfigByLevType(role_.roleBaseVo.lev, pool); }
    Price priceOf(int pool) const { return {"coin_bind", fillingOf(pool)["coin_bind"].toInt64()}; }

    // Leaves the sliders alone, so news about the pools or the assets can't disturb a rate that is
    // being chosen.
    void show() {
        for (int pool : {RoleController::HpPool, RoleController::MpPool}) {
            setText(
                part(pool), "Text_ShengYu", getShortNum(pool == RoleController::HpPool ? role_.leftHpPoolNum : role_.leftMpPoolNum, true));
            setText(part(pool), "Text_ZengJia", "+" + getShortNum(fillingOf(pool)["val"].toInt64(), true));
            showPrice(getControl(part(pool), "Price"), priceOf(pool));
        }
    }
    void showRates() {
        for (int pool : {RoleController::HpPool, RoleController::MpPool})
            setText(part(pool), "Text_BiLi", fmt::format("低于{}%时自动回复", chosen(pool)));
    }

    RoleController& role_ = RoleController::getInstance();
};

WINDOW("rolenew.RoleHpMpPool", RoleHpMpPool)
