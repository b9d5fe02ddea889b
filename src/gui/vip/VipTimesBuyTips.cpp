// Offers one more run of a dungeon for gold, and tells how many a better VIP level has.
#include "controls/Price.h"
#include "core/pop/UIManager.h"
#include "ctrl/role/VipController.h"

class VipTimesBuyTips final : public UIer {
public:
    explicit VipTimesBuyTips(const Args& args) : UIer("VipXiTong.CiShu"), offer_(args.get<VipTimesOffer>()) {
        addAlertBackground();
        const bool isMore = offer_.nextMax > offer_.curMax;
        setText("Text_MiaoShu", offer_.str);
        setText("Text_CiShu", fmt::format("今日还可购买：{}/{}", std::max(offer_.curTimes, 0), offer_.curMax));
        getControl("Text_XiaJi").setVisible(isMore);
        setText("Text_XiaJi", fmt::format("VIP{}每日可购买{}次", offer_.nextLev, offer_.nextMax));
        showPrice(getControl("JiaGe"), "gold", offer_.gold);
        getControl("Button_GouMai").setVisible(offer_.curTimes > 0);
        setControlTouch("Button_Vip", [this] {
            close();  // it lies over all windows
            UIManager::loadUILayer(303, Tag{4});
        });
        setControlTouch("Button_GouMai", [this] {
            if (offer_.buy) offer_.buy();
            close();
        });
    }

private:
    const VipTimesOffer offer_;
};

WINDOW("vip.VipTimesBuyTips", VipTimesBuyTips)
