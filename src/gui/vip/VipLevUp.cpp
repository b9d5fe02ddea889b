// Celebrates a higher VIP level, until the player taps.
#include "core/config/VipConfig.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"

// Fills the dialog from two levels in its Args, the former and the new one, and runs two
// animations on it. Nothing changes after construction.
class VipLevUp final : public UIer {
public:
    explicit VipLevUp(const Args& args) : UIer("VipXiTong.ShengJi") {
        const int before = args.get<int>(0), now = args.get<int>(1, 1);
        setDialog(.85f);
        // From level 0 there is no former icon to compare with.
        for (const char* former : {"Image_Qian", "Text_Jian"}) getControl(former).setVisible(before > 0);
        getControl<Image>("Image_Qian").setPicture(ResPathManager::getVipIcon(before));
        getControl<Image>("Image_Hou").setPicture(ResPathManager::getVipIcon(now));
        getControl<RichText>("Text_TeQuan").setText(VipConfig::getBenefits(now));
        getControl("Image_Guang").run(Act::forever(Act::rotateBy(12, 360)));
        // The scaling of zero duration sets the small starting size for the growth.
        getControl("Image_Hou").run(Act::sequence(Act::scaleTo(0, {.4f, .4f}), Act::ease(Act::scaleTo(.35, {1, 1}), Ease::BackOut)));
    }
};

WINDOW("vip.VipLevUp", VipLevUp)
