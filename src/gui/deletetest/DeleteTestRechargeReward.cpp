// Tells that what is recharged during the closed test comes back at the launch.
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"

class DeleteTestRechargeReward final : public UIer {
public:
    DeleteTestRechargeReward() : UIer("ShanCe.ChongZhiFanLi") {
        setControlTouch("Button_ChongZhi", [this] {
            constexpr int kRecharge = 303;
            UIManager::loadUILayer(kRecharge, Tag{1});
            close();
        });
    }
};

WINDOW("deletetest.DeleteTestRechargeReward", DeleteTestRechargeReward)
