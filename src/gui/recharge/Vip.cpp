// The role's VIP, and what each level gives.
#include "core/config/VipConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/VipController.h"

// Shows the role's VIP level, experience and remaining time, and the benefits of one level picked
// from a list. show() redraws it all from vip_ and chosen_ at the start, on a VIP update and after
// a tap on a level; a timer refreshes just the time line in between.
class Vip final : public UIer {
public:
    // Without VIP the first level is picked, because the list starts at 1 and the jump after
    // show() needs chosen_ - 1 to be a valid index.
    Vip() : UIer("ChongZhiXiTong.VipYe"), level_(takeRow<Button>("Btn_Vip")), chosen_(std::max(vip_._data.vipLv, 1)) {
        setControlOpen("Button_XuFei", kRenewal);
        // The list ends at the first level without a config entry, so a gap would cut it short.
        for (int lev = 1; VipConfig::getVip(lev); ++lev) levels_.push_back(lev);
        show();
        getControl<ListView>("ListView_Vip").jumpToItem(static_cast<size_t>(chosen_ - 1));
        every(1, [this](double) { showTimeLeft(); });
        on(EVENT_VIP_INFO_UPDATE, &Vip::show);
    }

private:
    void show() {
        const int lev = vip_._data.vipLv;
        const int64_t exp = vip_._data.vipExp, most = VipConfig::getVip(lev)["expMax"].toInt64();
        getControl<Image>("Image_Vip").setPicture(ResPathManager::getVipIcon(lev));
        getControl<Image>("Image_Vip").setGrey(vip_.getRoleVipLev() == 0);
        setText("Text_Vip", lev ? fmt::format("VIP{}", lev) : "尚未开通VIP");
        getControl<Button>("Button_XuFei").setTitle(lev ? "续  费" : "开  通");
        auto& bar = getControl<ProgressBar>("Bar_JingYan");
        // 150 of 600 fills 25 percent. An expMax of 0 marks the highest level and gives a full bar
        // without a division by zero.
        bar.setPercent(most > 0 ? static_cast<float>(100 * exp) / static_cast<float>(most) : 100);
        bar.setText(most > 0 ? fmt::format("{}/{}", exp, most) : "已达最高等级");
        showTimeLeft();
        getControl<ListView>("ListView_Vip").fill(*level_, levels_, [this](Button& row, int level) {
            setText(row, "Text_Vip", fmt::format("VIP{}", level));
            getControl<Image>(row, "Image_Vip").setPicture(ResPathManager::getVipIcon(level));
            row.setSelected(level == chosen_);
            setControlTouch(row, [this, level] { chosen_ = level, show(); });
        });
        setText("Text_TeQuan", fmt::format("VIP{}特权", chosen_));
        getControl<Image>("Image_TeQuan").setPicture(ResPathManager::getVipIcon(chosen_));
        getControl<RichText>("Text_NeiRong").setText(VipConfig::getBenefits(chosen_));
    }

    void showTimeLeft() {
        const int64_t left = vip_._data.vipTime - GM::getCurServerTime();
        // Expiry is tested first, so left is formatted only for a VIP that is still running.
        setText("Text_ShiJian",
            vip_.isVipExpire()                               ? "已过期"
                : vip_._data.vipState == VipController::None ? ""
                                                             : fmt::format("还剩{}", TimeUtils::sec2DayHourMin(left)));
    }

    static constexpr int kRenewal = 423;
    // Must stay declared before chosen_, whose initial value is read from it.
    VipController& vip_ = VipController::getInstance();
    const std::unique_ptr<Button> level_;
    std::vector<int> levels_;
    int chosen_;
};

WINDOW("recharge.Vip", Vip)
