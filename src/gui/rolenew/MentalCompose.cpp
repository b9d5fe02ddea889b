// One or two spirit stones become a new one, which keeps what they have learned. The best of the needed kinds are taken, worn ones too.
#include "controls/AttrLines.h"
#include "controls/GroupList.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "mental.pb.h"

// Lets the player pick a recipe from a grouped list, previews the stone it would make and asks the
// server to make it. Picking goes through choose into show, which looks up the best stones held
// and rebuilds materials_. The compose button then checks those same ids and sends them through
// ask_. Changes of stones, assets or role level run show again, so materials_ follows what is
// held.
class MentalCompose final : public UIer {
public:
    MentalCompose()
        : UIer("ShenShiXiTong.ShenShiHeCheng"),
          groups_(*getControl("PanelGroupList").make<GroupList<SpiritConfig::ComposeGroup>>(getControl("PanelGroupList"))) {
        setControlTouch("Button_HeCheng", &MentalCompose::compose);
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_SPIRIT_UPDATE, refresh);
        on(EVENT_ROLE_ASSETS_CHANGE, refresh);
        on(EVENT_ROLE_LEVEL_UP, refresh);
        on([this](const msg::s12344&) { ask_.answered(); });
        groups_.fillGroup = [this](Node& row, const SpiritConfig::ComposeGroup& group) { setText(row, "Text_dai", group.name); };
        groups_.fillChild = [this](Node& row, const Value& recipe) { setText(row, "Text_erjicaidan", recipe["minor_name"].text()); };
        // Opening a group drops the recipe chosen before, so nothing can be composed until one of
        // its children is picked.
        groups_.groupSelected = [this](Node&, const SpiritConfig::ComposeGroup&) { choose({}); };
        groups_.childSelected = [this](Node&, const Value& recipe) { choose(recipe); };
        groups_.init(SpiritConfig::getSpiritComposeGroup());
        // Draws the window once without a recipe, which hides the level row and the price.
        choose({});
    }

private:
    static constexpr int kUi = 493;

    void choose(const Value& recipe) {
        recipe_ = recipe;
        show();
    }

    void show() {
        const bool isChosen = static_cast<bool>(recipe_);
        int64_t essence = 0;
        // The ids are collected anew on each pass, since a stone used before may be gone or
        // outdone by a better one.
        materials_.clear();
        for (size_t i = 0; i < 2; ++i) {
            const Value& kind = recipe_["cost_spirits"].at(i);
            const int type = kind.at(0).toInt(), quality = kind.at(1).toInt();
            Spirit spirit = MentalController::getInstance().getHeightLevSpirit(type, quality);
            const bool isHeld = static_cast<bool>(spirit);
            // A needed stone that is not held still gets its config id, so its icon can be drawn,
            // while its own id stays 0 and marks the gap for compose().
            if (!isHeld && kind) spirit.index = SpiritConfig::getSpiritId(type, quality);
            SpiritIcon* icon = showStone(i ? "Image_XiaoHao2" : "Image_XiaoHao1", spirit);
            // A slot without an icon adds neither an id nor essence, so it does not count as a
            // missing stone.
            if (!icon) continue;
            // Reads as 1 of 1 when the stone is held and 0 of 1 when it is not.
            icon->setLimit({isHeld, 1});
            materials_.push_back(spirit.id);
            essence += SpiritConfig::getCanAddExp(type, quality, spirit.lev());
        }
        // The experience of all materials together decides the level of the result, so the preview
        // can stand above level 1.
        const Value& made = SpiritConfig::getExpCanUpLevData(recipe_["spirit_id"].toInt(), essence);
        showStone("Panel_yulan", {.index = SpiritConfig::getSpiritId(made["type"].toInt(), made["qlty"].toInt(), made["lev"].toInt())});
        setText(getControl("Panel_yulan"), "Text_Ming", fmt::format("{} Lv.{}", recipe_["minor_name"].text(), made["lev"].toInt()));
        auto gains = AttrLines::of(SpiritConfig::getAttrs(made));
        for (AttrLines::Line& gain : gains) gain.value = "+" + gain.value;
        AttrLines::show(getControl("Column_ShuXing"), gains);

        getControl("Row_DengJi").setVisible(isChosen);
        auto& level = getControl<Label>("Text_YaoQiuDengJi");
        RoleController::showRoleLev(&level, requiredLevel());
        level.setTextColor(isOld() ? GameConfig::GREEN : GameConfig::RED);

        Node& price = getControl(getControl("Image_ZiChan"), "Panel_FuWen");
        price.setVisible(isChosen);
        setText(getControl("Image_ZiChan"), "Text_Ming", asset()["elemDesc"].text());
        if (isChosen) ItemIcon::in(price, asset()["itemBid"].toInt(), {.Limit = {{held(), cost()}}}).setItemTipEx(kUi);
    }

    SpiritIcon* showStone(const char* slot, const Spirit& spirit) {
        auto& name = getControl<Label>(getControl(slot), "Text_Ming");
        name.setVisible(static_cast<bool>(spirit));
        showSpiritName(name, spirit.conf(), true);
        SpiritIcon* icon = SpiritIcon::in(getControl(getControl(slot), "Panel_FuWen"), spirit.index);
        if (icon) icon->setLvVisible(false), icon->setItemTips();
        // Null when there was nothing to draw; show() relies on this to skip the slot.
        return icon;
    }

    int requiredLevel() const { return recipe_["required_lev"].toInt(); }
    bool isOld() const { return RoleController::getInstance().roleBaseVo.lev >= requiredLevel(); }
    const Value& asset() const { return GameDataConfig::getAssetsByCode(recipe_["cost_assets"].at(0).toInt()); }
    // The asset's "atom" text is the key under which the role keeps the amount.
    int64_t held() const { return RoleController::getInstance().roleAssetsVo[asset()["atom"].text()]; }
    // cost_assets holds the asset's code first and its amount second; asset() reads the first.
    int64_t cost() const { return recipe_["cost_assets"].at(1).toInt64(); }

    // The checks run in order and the first that fails gives the message: no recipe, role level
    // too low, a missing stone, too little of the asset.
    void compose() {
        const Spirit made{.index = recipe_["spirit_id"].toInt()};
        if (!recipe_) return Message::showMsg(Language::get("spirit", 24));
        if (!isOld()) return Message::showMsg(Language::get("spirit", 25));
        // Materials of {812, 0} stop here, as the second stone is missing. The text is the same as
        // for a missing asset, filled with the type name of the stone to be made.
        if (std::ranges::count(materials_, 0)) return Message::showMsg(fill(Language::get("spirit", 26), made.kind()["type_name"].text()));
        if (held() < cost()) return Message::showMsg(fill(Language::get("spirit", 26), asset()["elemDesc"].text()));
        ask_([this, made] { MentalController::getInstance().c12344(made.index, materials_); });
    }

    GroupList<SpiritConfig::ComposeGroup>& groups_;
    Value recipe_;
    std::vector<int64_t> materials_;  // ids, 0 for one that is missing
    const AskOnce ask_{*this};
};

WINDOW("rolenew.MentalCompose", MentalCompose)
