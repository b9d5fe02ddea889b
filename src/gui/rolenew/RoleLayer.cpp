// The role window. After its Tag it takes an item, which the pages of
// fashions and weapons then show first, and a weapon.
#include "core/config/Hooks.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "ctrl/growth/DragonVeinController.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TitleController.h"

namespace {

enum Tab { Info = 1, Fashion, Weapon, MentalSoul, Dragon };
constexpr int kDuePoints = 30;  // attribute points that are worth a red dot

const std::map<int, std::string> kPages{{Info, "rolenew.RoleInfoTab"}, {Fashion, "rolenew.RoleFashion"}, {Weapon, "rolenew.RoleWeaponTab"},
    {MentalSoul, "rolenew.MentalSoulTab"}, {Dragon, "rolenew.DragonVein"}};

}  // namespace

class RoleLayer final : public BaseWindow {
public:
    explicit RoleLayer(const Args& args) : BaseWindow(308, args) {
        navList = kPages;
        showInfoDot({});
        setRedPointVisible(Fashion, role_.fashionRedPoint);
        if (isOpen("Button3")) setRedPointVisible(Weapon, role_.wadpondRedPoint);
        on(EVENT_ROLE_ADDPOINT_INFO, [this] { showInfoDot({}); });
        on(EVENT_ROLE_TOUXIAN_CHANGE, [this](int touxian) { showInfoDot(touxian); });
        on(EVENT_BAG_FASHION_UPDATE, [this](bool due) { setRedPointVisible(Fashion, due); });
        on(EVENT_GODWEAPON_INFO, [this] { setRedPointVisible(Weapon, role_.wadpondRedPoint); });
        showDragonDot();
        on(EVENT_DRAGON_INFO_UPDATE, &RoleLayer::showDragonDot);
        const Refresh spirits(*this, [this] { showSpiritDot(); });
        on(EVENT_SPIRIT_EQUIPED_UPDATE, spirits);
        on(EVENT_ROLE_ASSETS_CHANGE, spirits);
        showSpiritDot();
    }

private:
    // `touxian`: the new rank title, which the role's looks may not tell yet.
    void showInfoDot(std::optional<int> touxian) {
        if (isOpen("Dian"))
            setRedPointVisible(Info, role_.leftRolePoint >= kDuePoints || TitleController::getInstance().getTouxianRedPoint(touxian));
    }
    void showDragonDot() { setRedPointVisible(Dragon, DragonVeinController::getInstance().checkRedPoint()); }
    void showSpiritDot() {
        const MentalController& spirits = MentalController::getInstance();
        if (isOpen("Button4")) setRedPointVisible(MentalSoul, spirits.checkRedPoint() || spirits.checkGrid());
    }
    RoleController& role_ = RoleController::getInstance();
};

WINDOW("rolenew.RoleLayer", RoleLayer)
