// The divine weapons: feeds them with materials, by hand or by itself until something ends it.
#include "controls/AttrLines.h"
#include "controls/AutoRun.h"
#include "controls/LevelBar.h"
#include "controls/MaterialChoice.h"
#include "controls/Tabber.h"
#include "core/config/GameDataConfig.h"
#include "core/config/GodWeaponConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/SkillConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

namespace {

// Shows one of three weapons at a time, with its progress, attributes, skills and power, and feeds
// it materials. The tab buttons set type_, from which nearly everything else is looked up. Feeding
// only sends c11355; the screen changes when EVENT_GODWEAPON_INFO or EVENT_ROLE_BAG_CHANGE leads
// to showChanges(). The automatic run repeats the same step as the manual button, and stops when
// the chosen material runs out or the weapon reaches its top level.
constexpr int kUi = 308;
constexpr int kWeapons = 3, kSkills = 4;
constexpr const char* kSkillTips = "newSkill.NewSkillTips";
constexpr double kAutoPause = .2;

// Indexed by type - 1, so the rows must keep the order of the weapon numbers. The field goods is
// what checkBuySource() offers.
constexpr struct {
    const char* picture;
    float scale;
    int goods;
} kLooks[kWeapons] = {{"qitian_zhanshi5", 1.35f, 3002}, {"qitian_zhanshi7", 1, 3003}, {"qitian_zhanshi3", 1, 0}};

int64_t held(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }

}  // namespace

class RoleWeaponTab final : public UIer {
public:
    // After the window's tab: an item whose weapon is shown first, 0 for none; and the weapon itself, of which 0 is the third.
    explicit RoleWeaponTab(const Args& args) : UIer("JueSeXiTong.ShenBingChuShi") {
        for (int type = 1; type <= kWeapons; ++type) {
            weapons_.addBtn(weaponButton(type));
            // Every button starts out as sealed, until showWeapons() knows the real levels.
            showLevel(type, 0);
        }
        setControlTouch("Btn_JieSuoChuiLian", &RoleWeaponTab::onUnlockUpgrade);
        setControlTouch("Button_yijian", [this] { auto_.toggle(); });
        // Weapon numbers count from 1 and tab indexes from 0; onWeaponSelected() adds the 1 back.
        weapons_.focusOn(firstWeapon(args) - 1);

        const Refresh refresh(*this, [this] { showChanges(); });
        on(EVENT_GODWEAPON_INFO, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        // If the weapons are known, only the buttons still need drawing. If not, they are asked
        // for, and showChanges() draws once an event finds them there.
        if (role_.godWeaponMap) showWeapons();
        else role_.c11354();
    }

private:
    Node& weaponButton(int type) { return getControl(fmt::format("Btn_Zuo{}", type)); }
    // The index is the level itself, so row 0 belongs to the sealed weapon. A level past the end
    // gives a value that tests false, which show() takes as the sign of the top.
    static const Value& levelRow(int type, int64_t lev) { return GodWeaponConfig::getWeapon(type)["list"].at(static_cast<size_t>(lev)); }

    static int firstWeapon(const Args& args) {
        // A given index wins over the item. Everything outside 1 to 3 ends as 3, not just 0.
        if (const auto* index = args.find<long long>(2)) return *index >= 1 && *index <= kWeapons ? static_cast<int>(*index) : kWeapons;
        // Returns the lowest weapon number with a wanted material, or 0 if there is none.
        const auto firstWith = [](auto isWanted) {
            for (int type = 1; type <= kWeapons; ++type)
                for (const Value& bid : GodWeaponConfig::getWeapon(type)["item"].items())
                    if (isWanted(bid.toInt())) return type;
            return 0;
        };
        if (const int type = firstWith([item = args.get<int>(1)](int bid) { return bid == item; })) return type;
        // Without a matching item, the first weapon that the bag holds material for is shown; max
        // turns a 0 from the search into weapon 1.
        return std::max(firstWith([](int bid) { return held(bid) > 0; }), 1);
    }

    // --- The chosen weapon

    void onWeaponSelected(int index) {
        // Has to be set before show(), because the level rows, the bar's need and the picture are
        // all looked up by type_.
        type_ = index + 1;
        show();
        std::vector<int> bids;
        for (const Value& bid : GodWeaponConfig::getWeapon(type_)["item"].items()) bids.push_back(bid.toInt());
        materials_.show(bids);
    }

    void show() {
        const GodWeaponVo weapon = role_.getGodWeapon(type_);
        // If the last row is 10, a weapon at level 10 is at the top because row 11 is missing. A
        // sealed weapon never counts as top.
        const bool isSealed = weapon.lev <= 0, isTop = !isSealed && !levelRow(type_, int64_t{weapon.lev} + 1);
        // At the top the bar is set at once and without the sound.
        isSealed ? showSealed(weapon) : showProgress(weapon, isTop);
        // Nothing is left to gain here, so a run that is still on must end, besides the buttons
        // being disabled below.
        if (isTop) auto_.stop();
        getControl("Row_JinDu").setVisible(!isSealed);
        getControl("Row_JieFeng").setVisible(isSealed);
        getControl("HuoDe").setVisible(isSealed);
        setText(getControl("Btn_JieSuoChuiLian"), "Text", Language::get("rolebag", isSealed ? 19 : 20));
        for (const char* button : {"Btn_JieSuoChuiLian", "Button_yijian"}) getControl<Button>(button).setEnabled(!isTop);
        refreshAttr(weapon.lev, isTop);
        refreshSkills(weapon.lev);
        showPicture();

        RoleController::Attributes sum;
        // getPowerByArgs takes amounts by attribute name, so the numeric code is translated first.
        // Adding instead of assigning keeps an attribute that is listed twice: 50 and 50 count as
        // 100.
        for (const Value& attr : levelRow(type_, weapon.lev)["attr"].items())
            sum[GameDataConfig::getGameInfo("role_attr", attr.at(0).toInt())["atom"].text()] += static_cast<double>(attr.at(1).toInt64());
        setText("BitmapFontLabel_2", std::to_string(role_.getPowerByArgs(sum)));
    }

    void showSealed(const GodWeaponVo& weapon) {
        std::string done = "0%";
        // Until the weapons are known, or if this one is not among them, the text stays at 0% and
        // the bar is left alone.
        if (role_.godWeaponMap && role_.godWeaponMap->contains(type_)) {
            const Value& row = levelRow(type_, weapon.lev);
            const int64_t most = row["maxExp"].toInt64();
            // Whole-number division rounds down: 50 of 120 shows 41%. A maxExp that is not
            // positive would mean dividing by zero or nonsense, so a marker with the level is
            // shown instead: ErrExp if the row exists, ErrLev if it does not.
            done = most > 0 ? fmt::format("{}%", 100 * weapon.exp / most) : fmt::format("{}{}", row ? "ErrExp" : "ErrLev", weapon.lev);
            showProgress(weapon, false);
        }
        setText("JieFengBaiFen", done);
        setText("HuoDe", fill(Language::get("rolebag", 7), GodWeaponConfig::getWeapon(type_)["name"].text()));
    }

    void showProgress(const GodWeaponVo& weapon, bool atOnce) {
        // The sound depends on what the bar returns, and is held back when the bar is set at once.
        if (level_.show({.of = type_, .lev = weapon.lev, .exp = weapon.exp}, atOnce) && !atOnce)
            SoundController::getInstance().playEffect("jindu_1");
    }

    void showPicture() {
        Node& panel = getControl("Panel_ShenBing");
        const std::string name = fmt::format("weapon{}", type_);
        // Each picture is made the first time its weapon is chosen and then kept under its name;
        // later choices only switch which one is visible.
        if (!panel.child(name)) {
            const auto& look = kLooks[type_ - 1];
            auto* picture = panel.make<Image>(fmt::format("UIImages/{}.png", look.picture));
            picture->setName(name);
            picture->setScale(look.scale);
            picture->bind({});
            // The pulse is relative to the picture's own scale: 1.35 swells to about 1.42 and
            // returns.
            picture->run(Act::forever(Act::sequence(Act::scaleTo(1, look.scale * 1.05f), Act::scaleTo(1, look.scale))));
        }
        // Hides every other child of the panel, so anything else placed in it would vanish as
        // well.
        for (const auto& picture : panel.children()) picture->setVisible(picture->name() == name);
    }

    // What it gives and the next level would give; or what unsealing it would.
    void refreshAttr(int lev, bool isTop) {
        const Value &now = levelRow(type_, lev)["attr"], &next = levelRow(type_, lev + 1)["attr"];
        // Level 0 shows row 1 alone, level 4 shows rows 4 and 5, and the top level shows its own
        // row alone.
        AttrLines::show(getControl("ListView_ShuXing"), lev > 0 ? now : next, lev > 0 && !isTop ? next : Value());
    }

    void refreshSkills(int lev) {
        for (int i = 1; i <= kSkills; ++i) {
            // Controls count from 1, the list from 0. A weapon with fewer than four skills leaves
            // the remaining slots hidden.
            const Value& skill = GodWeaponConfig::getWeapon(type_)["skill"].at(static_cast<size_t>(i) - 1);
            Node& slot = getControl(fmt::format("Btn_JieJiImage{}", i));
            slot.setVisible(static_cast<bool>(skill));
            if (!skill) continue;
            const int id = skill.at(0).toInt(), opensAt = skill.at(1).toInt();
            const SkillRow* row = SkillConfig::getSkillByBid(id);
            getControl<Image>(slot, "Icon").setPicture(ResPathManager::getSkillIcon(row ? row->resId : 0, true));
            // A skill that opens at level 3 is locked at 2 and free at 3.
            getControl(slot, "Lock").setVisible(lev < opensAt);
            setText(slot, "Name", fill(Language::get("rolebag", 5), opensAt));
            setControlTouch(slot, [id] { UIManager::addTipLayer(create(kSkillTips, Args(id))); });
        }
    }

    // --- Feeding

    void onUnlockUpgrade() {
        // Runs for a tap on the button and for each step of the automatic run.
        const int bid = materials_.chosen();
        if (!bid) return Logger::debug("未选择物品");
        // Feeds a single item per call; larger amounts come from repeating the step.
        if (materials_.held() > 0) return role_.c11355(bid, 1);
        // Stops the run before the offer appears; otherwise the next step would bring up the offer
        // again.
        auto_.stop();
        checkBuySource(bid);
    }

    void checkBuySource(int bid) {
        // The item's tips are the fallback for when the shop has nothing to offer.
        if (!ShopController::getInstance().offerWeekItem(kLooks[type_ - 1].goods)) ItemTips{.bid = bid, .uiId = kUi}.show();
    }

    // --- Changes

    void showLevel(int type, int lev) {
        auto& label = getControl<Label>(weaponButton(type), "JieShu");
        label.setText(lev > 0 ? fill(Language::get("rolebag", 5), lev) : Language::get("rolebag", 4));
        label.setTextColor(lev > 0 ? Color{124, 232, 180} : Color{255, 110, 85});
    }
    void showWeapons() {
        for (int type = 1; type <= kWeapons; ++type) {
            showLevel(type, role_.getGodWeapon(type).lev);
            GM::updateRedPoint(&weaponButton(type), role_.isGodWeaponDue(type));
        }
    }
    void showChanges() {
        // A bag change can arrive before the weapons are known; drawing then would only show
        // made-up levels.
        if (!role_.godWeaponMap) return;
        showWeapons();
        show();
    }

    RoleController& role_ = RoleController::getInstance();
    int type_ = 1;
    // The need is looked up through type_ at the time of the call, so one bar serves all three
    // weapons.
    LevelBar level_{
        *this, {.need = [this](int lev) { return levelRow(type_, lev)["maxExp"].toInt64(); }, .text = "JinDuBi", .pace = {.seconds = .5}}};
    MaterialChoice materials_{
        *this, "Button_ShiTou", kUi, [this](const std::string& name) { setText("ShiYongShi", fill(Language::get("rolebag", 6), name)); }};
    // The two texts swap with the state of the run, whether a tap or the code itself stopped it.
    AutoRun auto_{*this,
        {.step = [this] { onUnlockUpgrade(); },
            .pause = kAutoPause,
            .changed =
                [this](bool isOn) {
                    getControl("Text_1").setVisible(!isOn);
                    getControl("Text_2").setVisible(isOn);
                }}};
    Tabber weapons_{this, &RoleWeaponTab::onWeaponSelected};
};

WINDOW("rolenew.RoleWeaponTab", RoleWeaponTab)
