// The gift for a wedding in the days after the server's opening.
#include "controls/RewardIcons.h"
#include "core/pop/EventIcon.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "gui/activity/ActivityPage.h"

// Offers one gift through one button whose meaning follows the controller's _marryStatus: go and
// marry, claim, or disabled once claimed. The status event runs show() again to update the button,
// while marryOrClaim() reads the status afresh at each touch.
class OpenServerMarryCourtesy final : public ActivityPage {
public:
    OpenServerMarryCourtesy() : ActivityPage("KuaFuHuoDong.XinHunHaoLi", 0) {
        setDialog();
        EventIcon::calm("BtnXinHunHaoLi", {"openEffect"});
        setControlTouch("Button_9", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRule))); });
        setControlTouch("Button_1", &OpenServerMarryCourtesy::marryOrClaim);
        RewardIcons::in(*this, "Image_Item{}", Reward::list(GetConfig("open")["misc"]["openMarryAward"]), kWindow);
        // The controller gives the time left, while countDown() takes the moment of the end: 60
        // left at 1000 gives 1060.
        countDown(GM::getCurServerTime() + opening_.getOpenActivityTime(GameConfig::openServerID::marryCourtesy));
        on(EVENT_OPEN_MARRY_STATUS_REFRESH, &OpenServerMarryCourtesy::show);
        show();
    }

private:
    static constexpr int kWindow = 564, kRule = 56401;

    void show() {
        const int status = opening_._marryStatus;
        auto& button = getControl<Button>("Button_1");
        // Until the player is married the title from the layout stands. Nothing here sets it back,
        // so the status is expected to move forward only.
        if (status != OpenServerController::NotMarried) button.setTitle(Language::get("rechargeAct", 2));
        button.setEnabled(status != OpenServerController::GiftClaimed);
    }
    void marryOrClaim() {
        constexpr int kMarriage = 243;
        // A claimed gift is not asked for again, because show() has disabled the button by then.
        if (opening_._marryStatus == OpenServerController::NotMarried) UIManager::loadUILayer(kMarriage);
        else opening_.c14127();
    }

    OpenServerController& opening_ = OpenServerController::getInstance();
};

WINDOW("openserver.OpenServerMarryCourtesy", OpenServerMarryCourtesy)
