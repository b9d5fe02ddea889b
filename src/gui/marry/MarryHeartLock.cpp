// The heart lock: activated with the item that a bride price brings, then raised with marriage stones. Ten levels are a stage, one
// flower around it each.
#include "controls/AutoRun.h"
#include "controls/ItemPrice.h"
#include "controls/LevelBar.h"
#include "core/config/MarryConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "gui/marry/AttrRow.h"

// Activates the heart lock and then raises it, by single taps or by an automatic run. Both ways go
// through raise(), which sends one portion of stones; the reply 13052 tells auto_ whether to go
// on. EVENT_MARRY_HEARTLOCK_UPDATE redraws the whole page through show(), while a change in the
// bag refreshes only the buttons. Level 0 stands for a lock that is not yet active, and it decides
// which controls are visible and which item is asked for.
class MarryHeartLock final : public UIer {
public:
    MarryHeartLock() : UIer("JieHunXiTong.XinSuo"), row_(takeRow("Panel_2")) {
        // The same button activates the lock when the item is at hand and otherwise leads to the
        // sources of whatever material() names.
        setControlTouch("Button_17", [this] { canActivate() ? marriage_.c13051() : showSources(); });
        setControlTouch("Btn_ZiDong_0", [this] {
            // A single tap ends a running automatic raise first, so that the two do not send
            // portions side by side.
            auto_.stop();
            raise();
        });
        setControlTouch("Btn_ZiDong", [this] { auto_.toggle(); });
        // Any code but 1 ends the run, so a refused raise is not sent over and over.
        on([this](const msg::s13052& d) { d.code() == 1 ? auto_.answered() : auto_.stop(); });
        on(EVENT_MARRY_HEARTLOCK_UPDATE, &MarryHeartLock::show);
        on(EVENT_ROLE_BAG_CHANGE, &MarryHeartLock::showButtons);
        show();
    }

private:
    static constexpr int kUi = 243, kSources = 492, kLock = 23351;

    static int64_t held(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
    bool canActivate() const { return !marriage_.isActHeartLock() && held(kLock) > 0; }
    // What the player lacks next: the lock item before activation, stones after it.
    int material() const { return marriage_.isActHeartLock() ? stone_ : kLock; }
    void showSources() const { UIManager::loadUILayer(kSources, material()); }

    void show() {
        const int lev = marriage_.heartLockLev(), top = MarryConfig::getHeartLockTop();
        const bool isActive = lev > 0;
        for (const char* name : {"Image_16", "Image_Xi", "Image_jiewei"}) getControl(name).setVisible(isActive);
        for (const char* name : {"Image_WeiJiHuo", "Image_item"}) getControl(name).setVisible(!isActive);
        if (!isActive) ItemPrice::in(getControl("Image_item"), {.bid = kLock, .num = 1}, kUi);
        setText("TongXinSuoLv", fmt::format("同心锁 {}级", lev));
        setText("Text_Stage", numToChar(MarryConfig::getHeartLockStage(lev)) + "\n阶");
        // Compares with the level inside the message, not with heartLockLev(): at 3, flowers 1 to
        // 3 keep their colour and 4 to 10 turn grey.
        for (int i = 1; i <= 10; ++i) getControl<Image>(fmt::format("Image_{}", i)).setGrey(i > marriage_.heartLockInfo.lev());

        // At the top there is no next level to look up, so an empty Value stands in for it.
        const Value next = lev < top ? MarryConfig::getHeartLockAttr(lev + 1) : Value();
        showAttrRows(getControl<ListView>("ListView_1"), *row_, MarryConfig::getHeartLockAttr(lev), next);
        showCouple(lev);
        ItemPrice::in(getControl("Image_Box_Bg"), {.bid = stone_, .num = 1}, kUi);
        level_.show({.lev = lev, .exp = marriage_.heartLockInfo.exp()});
        // raise() does not look at the top level itself, so the run has to be ended here.
        if (lev >= top) auto_.stop();
        showButtons();
    }

    // What both locks give together, and what they will when both have reached the next stage.
    void showCouple(int lev) {
        // The lower of the two locks sets the stage: with levels 23 and 12, the 12 counts. The
        // preview then takes the first level of the following stage for both partners, or stays
        // empty when that level lies beyond the top.
        const int objLev = marriage_.objHeartLockLev, stage = MarryConfig::getHeartLockStage(std::min(lev, objLev));
        const int next = MarryConfig::getHeartLockLev(stage + 1, 1);
        const Value now = MarryConfig::getCoupleAttr(lev, objLev);
        getControl("Image_weijiacheng").setVisible(!now);
        const Value then = next <= MarryConfig::getHeartLockTop() ? MarryConfig::getCoupleAttr(next, next) : Value();
        // While the couple has no bonus yet, the row starts from 0 and borrows the attribute code
        // of the next stage, so that the gain can still be shown.
        showAttrRow(getControl("Panel_4"), now ? now.at(0) : Value::list({then.at(0)["code"], 0}), then.at(0));
    }

    void showButtons() {
        const int lev = marriage_.heartLockLev();
        const bool canRise = lev > 0 && lev < MarryConfig::getHeartLockTop();
        for (const char* name : {"Btn_ZiDong", "Btn_ZiDong_0"}) getControl<Button>(name).setEnabled(canRise);
        GM::updateRedPoint(&getControl("Btn_ZiDong_0"), canRise && held(stone_) > 0);
        setText(getControl("Button_17"), "Text_47", canActivate() ? "激  活" : "我要获得");
        GM::updateRedPoint(&getControl("Button_17"), canActivate());
    }

    // A tenth of what the level takes, as far as the stones last.
    void raise() {
        if (held(stone_) < 1) {
            auto_.stop();
            return showSources();
        }
        // Divides the level's experience by that of one stone to get stones per level, then sends
        // a tenth. If a level takes 5000 and a stone gives 10, that is 500 stones and a portion of
        // 50; with 30 held, 30 are sent. A level of 9 stones would give 0 and is raised to 1. The
        // check above is needed for clamp too, whose lower bound of 1 must not exceed the number
        // held.
        const int64_t level = MarryConfig::getHeartLockExp(marriage_.heartLockLev()) /
            MarryConfig::getMiscCnfByKey("marry_stone_exp").toInt(10);
        marriage_.c13052(static_cast<int>(std::clamp<int64_t>(level / 10, 1, held(stone_))));
    }

    MarryController& marriage_ = MarryController::getInstance();
    const int stone_ = MarryConfig::getMiscCnfByKey("marry_stone_bid").toInt();
    const std::unique_ptr<Node> row_;
    // Level 0 is looked up as level 1, so the bar has a requirement to show before activation.
    LevelBar level_{*this, {.need = [](int lev) { return MarryConfig::getHeartLockExp(std::max(lev, 1)); }, .pace = {.percent = 10}}};
    AutoRun auto_{*this,
        {.step = [this] { raise(); },
            .pause = .2,
            .changed = [this](bool isOn) { setText(getControl("Btn_ZiDong"), "Text", isOn ? "停  止" : "自动提升"); },
            .waits = true}};
};

WINDOW("marry.MarryHeartLock", MarryHeartLock)
