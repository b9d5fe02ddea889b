// The divine weapons: feeds them with materials, by hand or by itself until something ends it.
#include <cmath>

#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/GameDataConfig.h"
#include "core/config/GodWeaponConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/SkillConfig.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/role/Services.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/SoundController.h"
#include "ctrl/RoleBagController.h"
#include "ctrl/RoleController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

namespace {

constexpr int kUi = 308, kWeekShop = 337;
constexpr int kWeapons = 3, kMaterials = 3, kSkills = 4;
constexpr const char* kSkillTips = "newSkill.NewSkillTips";
constexpr double kAutoPause = .2;
constexpr double kBarTick = .025, kBarTime = .5;             // of the bar on its way to a new state
constexpr int kBarSteps = 20;

constexpr struct { const char* picture; float scale; int shopRow; } kLooks[kWeapons] = {
    {"qitian_zhanshi5", 1.35f, 3002}, {"qitian_zhanshi7", 1, 3003}, {"qitian_zhanshi3", 1, 0}};

int64_t held(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
int64_t valueOf(const Value& attrs, int code) {
    for (const Value& attr : attrs.items())
        if (attr.at(0).toInt() == code) return attr.at(1).toInt64();
    return 0;
}
std::string attrText(int code, int64_t value) { return GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), static_cast<double>(value)); }

}  // namespace

class RoleWeaponTab final : public UIer {
public:
    // After the window's tab: an item whose weapon is shown first, 0 for none; and the weapon itself, of which 0 is the third.
    explicit RoleWeaponTab(const Args& args) : UIer("JueSeXiTong.ShenBingChuShi"), attrNow_(takeRow("Panel_ShuXing1")), attrNew_(takeRow("Panel_ShuXing2")) {
        for (int slot = 1; slot <= kMaterials; ++slot) materials_.addBtn(materialSlot(slot));
        for (int type = 1; type <= kWeapons; ++type) {
            weapons_.addBtn(weaponButton(type));
            showLevel(type, 0);
        }
        setControlTouch("Btn_JieSuoChuiLian", &RoleWeaponTab::onUnlockUpgrade);
        setControlTouch("Button_yijian", [this] { setAutoUpgrade(!autoTimer_); });
        weapons_.focusOn(firstWeapon(args) - 1);

        const Refresh refresh(*this, [this] { showChanges(); });
        on(EVENT_GODWEAPON_INFO, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        if (role_.godWeaponMap) showWeapons();
        else role_.c11354();
    }

private:
    struct BarState {
        int type = 0, lev = 0;
        int64_t exp = 0;
        bool operator==(const BarState&) const = default;
    };

    Node& weaponButton(int type) { return getControl(fmt::format("Btn_Zuo{}", type)); }
    Node& materialSlot(int slot) { return getControl(fmt::format("Button_ShiTou{}", slot)); }
    static const Value& levelRow(int type, int64_t lev) { return GodWeaponConfig::getWeapon(type)["list"].at(static_cast<size_t>(lev)); }

    static int firstWeapon(const Args& args) {
        if (const auto* index = args.find<long long>(2)) return *index >= 1 && *index <= kWeapons ? static_cast<int>(*index) : kWeapons;
        const auto firstWith = [](auto isWanted) {
            for (int type = 1; type <= kWeapons; ++type)
                for (const Value& bid : GodWeaponConfig::getWeapon(type)["item"].items())
                    if (isWanted(bid.toInt())) return type;
            return 0;
        };
        if (const int type = firstWith([item = args.get<int>(1)](int bid) { return bid == item; })) return type;
        return std::max(firstWith([](int bid) { return held(bid) > 0; }), 1);
    }

    // --- The chosen weapon

    void onWeaponSelected(int index) {
        type_ = index + 1;
        show();
        refreshMaterialList();
    }

    void show() {
        const GodWeaponVo weapon = role_.getGodWeapon(type_);
        const bool isSealed = weapon.lev <= 0, isTop = !isSealed && !levelRow(type_, int64_t{weapon.lev} + 1);
        if (isSealed) showSealed(weapon);
        else showUnsealed(weapon, isTop);
        getControl("Row_JinDu").setVisible(!isSealed);
        getControl("Row_JieFeng").setVisible(isSealed);
        getControl("HuoDe").setVisible(isSealed);
        setText(getControl("Btn_JieSuoChuiLian"), "Text", Language::get("rolebag", isSealed ? 19 : 20));
        for (const char* button : {"Btn_JieSuoChuiLian", "Button_yijian"}) getControl<Button>(button).setEnabled(!isTop);
        refreshAttr(weapon.lev, isTop);
        refreshSkills(weapon.lev);
        showPicture();

        RoleController::Attributes sum;
        for (const Value& attr : levelRow(type_, weapon.lev)["attr"].items())
            sum[GameDataConfig::getGameInfo("role_attr", attr.at(0).toInt())["atom"].text()] += static_cast<double>(attr.at(1).toInt64());
        setText("BitmapFontLabel_2", std::to_string(role_.getPowerByArgs(sum)));
    }

    void showSealed(const GodWeaponVo& weapon) {
        endsAuto_ = true;
        TimerTool::remove(barTimer_);
        std::string done = "0%";
        if (role_.godWeaponMap && role_.godWeaponMap->contains(type_)) {
            const Value& row = levelRow(type_, weapon.lev);
            if (const int64_t most = row["maxExp"].toInt64(); most > 0) {
                done = fmt::format("{}%", 100 * weapon.exp / most);
                const BarState now{type_, 0, weapon.exp};
                if (shown_.type == type_ && shown_ != now) SoundController::getInstance().playEffect("jindu_1");
                shown_ = now;
            } else
                done = fmt::format("{}{}", row ? "ErrExp" : "ErrLev", weapon.lev);
        }
        setText("JieFengBaiFen", done);
        setText("HuoDe", fill(Language::get("rolebag", 7), GodWeaponConfig::getWeapon(type_)["name"].text()));
    }

    void showUnsealed(const GodWeaponVo& weapon, bool isTop) {
        const BarState now{type_, weapon.lev, weapon.exp};
        if (levelRow(type_, weapon.lev)["maxExp"].toInt64() > 0) {
            endsAuto_ = false;
            const BarState before = std::exchange(shown_, now);
            if (before.type != type_) showBar(now);
            else if (before != now) actionExpBar(before);
            else if (!barTimer_) showBar(now);
        } else {
            TimerTool::remove(barTimer_);
            endsAuto_ = endsAuto_ || isTop;
            getControl<ProgressBar>("Bar_exp").setPercent(isTop ? 100 : 0);
            setText("JinDuBi", isTop ? "MAX" : "");
            shown_ = now;
        }
        if (endsAuto_ && autoTimer_) {
            endsAuto_ = false;
            setAutoUpgrade(false);
        }
    }

    void showBar(const BarState& state) {
        TimerTool::remove(barTimer_);
        setText("JinDuBi", fmt::format("{}/{}", state.exp, levelRow(state.type, state.lev)["maxExp"].toInt64()));
        fillBar(state.lev, static_cast<double>(state.exp));
    }
    void fillBar(int lev, double exp) {
        const double most = static_cast<double>(levelRow(type_, lev)["maxExp"].toInt64());
        getControl<ProgressBar>("Bar_exp").setPercent(most > 0 ? std::floor(static_cast<float>(exp / most * 100)) : 0);
    }

    // From a former state of the same weapon to the one that it is in now, through the levels between.
    void actionExpBar(const BarState& from) {
        if (barTimer_) showBar(from);
        SoundController::getInstance().playEffect("jindu_1");
        int64_t gain = shown_.exp - from.exp;
        for (int lev = from.lev; lev < shown_.lev; ++lev) gain += levelRow(type_, lev)["maxExp"].toInt64();
        barTimer_ = every(kBarTick, [this, lev = from.lev, exp = static_cast<double>(from.exp), step = static_cast<double>(gain) / kBarSteps, time = 0.](double elapsed) mutable {
            time += elapsed;
            exp += step;
            for (double most; (most = static_cast<double>(levelRow(type_, lev)["maxExp"].toInt64())) > 0 && exp > most; ++lev) exp -= most;
            if (time > kBarTime) showBar(shown_);
            else fillBar(lev, exp);
        });
    }

    void showPicture() {
        Node& panel = getControl("Panel_ShenBing");
        const std::string name = fmt::format("weapon{}", type_);
        if (!panel.child(name)) {
            const auto& look = kLooks[type_ - 1];
            auto* picture = panel.make<Image>(fmt::format("UIImages/{}.png", look.picture));
            picture->setName(name);
            picture->setScale(look.scale);
            picture->bind({});
            picture->run(Act::forever(Act::sequence(Act::scaleTo(1, look.scale * 1.05f), Act::scaleTo(1, look.scale))));
        }
        for (const auto& picture : panel.children()) picture->setVisible(picture->name() == name);
    }

    // What it gives and the next level would give; or what unsealing it would.
    void refreshAttr(int lev, bool isTop) {
        const Value& now = levelRow(type_, lev)["attr"];
        const bool compares = lev > 0 && !isTop;
        const auto show = [&](Node& row, const Value& attr) {
            const int code = attr.at(0).toInt();
            setText(row, compares ? "ShuXing" : "BaoJiLv", GameDataConfig::getGameDat("role_attr", code));
            if (compares) setText(row, "ShuXingNumPro", attrText(code, valueOf(now, code)));
            setText(row, compares ? "ShuXingNumBian" : "BaoJiLvNum", attrText(code, attr.at(1).toInt64()));
        };
        // The two kinds of rows are known apart.
        getControl<ListView>("ListView_ShuXing").fill(compares ? *attrNow_ : *attrNew_, (isTop ? now : levelRow(type_, lev + 1)["attr"]).items(), show, [compares](const Value& attr) {
            return std::pair(attr.at(0).toInt(), compares);
        });
    }

    void refreshSkills(int lev) {
        for (int i = 1; i <= kSkills; ++i) {
            const Value& skill = GodWeaponConfig::getWeapon(type_)["skill"].at(static_cast<size_t>(i) - 1);
            Node& slot = getControl(fmt::format("Btn_JieJiImage{}", i));
            slot.setVisible(static_cast<bool>(skill));
            if (!skill) continue;
            const int id = skill.at(0).toInt(), opensAt = skill.at(1).toInt();
            const SkillRow* row = SkillConfig::getSkillByBid(id);
            getControl<Image>(slot, "Icon").setPicture(ResPathManager::getSkillIcon(row ? row->resId : 0, true));
            getControl(slot, "Lock").setVisible(lev < opensAt);
            setText(slot, "Name", fill(Language::get("rolebag", 5), opensAt));
            if (isDefined(kSkillTips)) setControlTouch(slot, [id] { UIManager::addTipLayer(create(kSkillTips, Args(id))); });
        }
    }

    // --- Materials

    void refreshMaterialList() {
        const Value& items = GodWeaponConfig::getWeapon(type_)["item"];
        int first = 1;
        for (int slot = 1; slot <= kMaterials; ++slot) {
            Node& place = materialSlot(slot);
            bids_[slot - 1] = items.at(static_cast<size_t>(slot) - 1).toInt();
            if (const int bid = bids_[slot - 1]) {
                ItemIcon& icon = ItemIcon::in(place, bid);
                icon.setName("icon");
                icon.setNumStr(held(bid), true);
                if (held(bid) > 0) first = slot;
            } else if (Node* icon = place.child("icon"))
                icon->removeFromParent();
        }
        chosenSlot_ = 0;
        materials_.focusOn(first - 1);
    }

    void onMaterialSelected(int index) {
        const int bid = bids_[index];
        if (chosenSlot_ == index + 1) {
            if (bid) showItemTips(bid);
            return;
        }
        chosenSlot_ = index + 1;
        Node& slot = materialSlot(chosenSlot_);
        if (mark_) mark_->moveTo(slot, 1);
        else {
            mark_ = slot.add(std::make_unique<Image>("UIImages/common_box_xuanzhong.png", Size{slot.size().width + 12, slot.size().height + 12}), 1);
            mark_->setName("selectedBg");
            mark_->bind({});
        }
        const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
        setText("ShiYongShi", bid ? fill(Language::get("rolebag", 6), item ? item->name : std::to_string(bid)) : "");
    }

    static void showItemTips(int bid) { ItemTips{.bid = bid, .uiId = kUi}.show(); }

    // --- Feeding

    void onUnlockUpgrade() {
        const int bid = chosenSlot_ ? bids_[chosenSlot_ - 1] : 0;
        if (!bid) return Logger::debug("未选择物品");
        if (held(bid) > 0) return role_.c11355(bid, 1);
        setAutoUpgrade(false);
        checkBuySource(bid);
    }

    void setAutoUpgrade(bool on) {
        TimerTool::remove(autoTimer_);
        getControl("Text_1").setVisible(!on);
        getControl("Text_2").setVisible(on);
        if (!on) return;
        autoTimer_ = every(kAutoPause, [this](double) { onUnlockUpgrade(); });
        onUnlockUpgrade();
    }

    void checkBuySource(int bid) {
        const int row = kLooks[type_ - 1].shopRow;
        auto* shop = ShopService::get();
        if (row && shop && shop->isWeekItemCanBuy(row)) shop->quickBuy(kWeekShop, row);
        else showItemTips(bid);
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
        for (int slot = 1; slot <= kMaterials; ++slot)
            if (auto* icon = materialSlot(slot).child<ItemIcon>("icon")) icon->setNumStr(held(icon->bid()), true);
        if (!role_.godWeaponMap) return;
        showWeapons();
        show();
    }

    RoleController& role_ = RoleController::getInstance();
    std::unique_ptr<Node> attrNow_, attrNew_;
    int type_ = 1, bids_[kMaterials] = {}, chosenSlot_ = 0;  // 0: none
    Node* mark_ = nullptr;
    BarState shown_;                                         // or on its way there
    Timer barTimer_, autoTimer_;
    bool endsAuto_ = false;                                  // the next sight of an unsealed weapon ends the feeding
    Tabber weapons_{this, &RoleWeaponTab::onWeaponSelected}, materials_{this, &RoleWeaponTab::onMaterialSelected, true};
};

WINDOW("rolenew.RoleWeaponTab", RoleWeaponTab)
