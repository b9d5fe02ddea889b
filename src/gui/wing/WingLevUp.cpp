// Raises the level of the wings with materials, one by one or all that are held.
#include "controls/AttrLines.h"
#include "controls/LevelBar.h"
#include "controls/MaterialChoice.h"
#include "core/config/SkillConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/item/ItemTips.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/skill/SkillTip.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/WingController.h"
#include "ctrl/items/ShopController.h"
#include "engine/base/Format.h"
#include "gui/wing/WingModel.h"
#include "wing.pb.h"

namespace {

// Shows the level, attributes, skills, power and look of the wings and sends the requests that
// feed them. A press on a feeding button changes nothing on the page by itself: it sends a
// request, or offers a way to the item when none is held. The page is redrawn when messages and
// events come in, each event renewing only its own part and message 13901 renewing everything. A
// rise in level comes back through the level bar, which starts the burst over the model.
constexpr int kUi = 434, kGoods = 3008, kRedTip = 136, kBurst = 9195, kFlash = 9188;

}  // namespace

class WingLevUp final : public UIer {
public:
    WingLevUp() : UIer("ChiBangXiTong.ChiBangJiChu"), skill_(takeRow<Button>("Button_jineng")) {
        setControlTouch("Btn_ShengJi", [this] { feed(false); });
        setControlTouch("Btn_ZiDong", [this] { feed(true); });
        setControlTouch("Button_xianyu", [] { AttrMediController::getInstance().c10580(AttrMediController::Wing); });
        on([this](const msg::s13901&) { showAll(); });
        // Runs for each 13902 message, also for one that follows a single feed, which does not
        // pass through askAll_.
        on([this](const msg::s13902&) { askAll_.answered(); });
        // With false the bar is not told to take its new state at once, as it is in showAll.
        on(EVENT_WING_LEV_UP, [this] { showLevel(false); });
        on(EVENT_WING_ADVANCED, [this] { showPower(); });
        on(EVENT_WING_STATE_CHANGE, [this] { showLook(); });
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == kRedTip) showDot();
        });

        std::vector<int> materials;
        for (const Value& row : WingConfig::getWingLevUpCost().items()) materials.push_back(row["itemBid"].toInt());
        materials_.show(materials);
        showAll();
    }

private:
    void showAll() {
        showLevel(true);
        showPower();
        showLook();
        showDot();
    }

    void showLook() {
        const int bid = wings_.wingInfo.show_bid;
        setText("Text_Name", WingConfig::getWingDataByBid(bid)["name"].text());
        showWingModel(getControl("Panel_ZhanShi"), bid);
    }
    void showPower() { setText("BitmapFontLabel_1", std::to_string(wings_.wingInfo.power)); }
    void showDot() {
        GM::updateRedPoint(&getControl("Button_xianyu"), AttrMediController::getInstance().isRedByType(AttrMediController::Wing));
    }

    void showLevel(bool atOnce) {
        const WingController::WingInfo& info = wings_.wingInfo;
        // The gain is what the next level's row adds to this one. At the last level there is no
        // next row to compare with.
        AttrLines::show(getControl("ListView_ShuXing"),
            AttrLines::gains(WingConfig::getWingLevDataByLev(info.lev)["attr"], WingConfig::getWingLevDataByLev(info.lev + 1)["attr"]));
        level_.show({.lev = info.lev, .exp = info.exp}, atOnce);
        getControl<ListView>("ListView_jineng").fill(*skill_, WingConfig::getShowWingSkill().items(), [&](Node& cell, const Value& skill) {
            const int bid = skill["skillBid"].toInt();
            // A skill without a row still gets its cell, with the icon for resource 0.
            const SkillRow* row = SkillConfig::getSkillByBid(bid);
            auto& icon = getControl<Image>(cell, "Image_jineng");
            icon.setPicture(ResPathManager::getSkillIcon(row ? row->resId : 0, true));
            // With an unlockLev of 30 the icon is grey at level 29 and coloured from level 30 on.
            icon.setGrey(info.lev < skill["unlockLev"].toInt());
            setControlTouch(cell, [bid] { SkillTip{.skillBid = bid, .skillType = SkillTip::Wing}.show(); });
        });
    }

    void feed(bool isAll) {
        const int bid = materials_.chosen();
        const int64_t held = materials_.held();
        // Nothing held: no feeding request goes out. The shop's week item is offered first, and
        // only if that returns false do the tips of the chosen material open.
        if (held < 1) {
            if (!ShopController::getInstance().offerWeekItem(kGoods)) ItemTips{.bid = bid, .uiId = kUi}.show();
            return;
        }
        if (!isAll) return wings_.c13902(bid, 1);
        // The whole stock goes in one request: 37 held sends a count of 37. The lambda refers to
        // locals of feed, so it has to run before feed returns.
        askAll_([&] { wings_.c13902(bid, held); });
    }

    void playBurst() {
        Node& panel = getControl("Panel_ZhanShi");
        // Made on the first burst only and then kept. A change of look leaves it in the panel,
        // since showWingModel takes out just the child with its own name.
        if (!burst_) {
            burst_ = panel.add(FrameAnimator::create(kBurst), 99);
            burst_->setScale(1.5f);
            burst_->setPosition(panel.size().width / 2, 80);
        }
        burst_->setVisible(true);
        // The end hides the animation but does not remove it, so the next burst can show it and
        // play it again.
        burst_->play({.loop = 0, .onComplete = [this] { burst_->setVisible(false); }, .setChange = true});
    }

    WingController& wings_ = WingController::getInstance();
    std::unique_ptr<Node> skill_;
    Weak<FrameAnimator> burst_;
    const AskOnce askAll_{*this};
    MaterialChoice materials_{
        *this, "Image_item", kUi, [this](const std::string& name) { setText("Text_title", fill(Language::get("wing", 14), name)); }};
    LevelBar level_{*this,
        {.need =
                [](int lev) {
                    // The need is this level's expMax, but 0 if no row follows. If the table ended
                    // at level 100, level 99 would give the expMax of row 99 and level 100 would
                    // give 0.
                    return WingConfig::getWingLevDataByLev(lev + 1) ? WingConfig::getWingLevDataByLev(lev)["expMax"].toInt64() : 0;
                },
            .pace = {.percent = 10},
            .level = [this](int lev) { setText("Text_dengji", fmt::format("Lv.{}", lev)); },
            .risen = [this] { playBurst(); },
            .flash = kFlash}};
};

WINDOW("wing.WingLevUp", WingLevUp)
