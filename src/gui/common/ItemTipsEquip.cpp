/*
 * Fills the tips of a piece, or of a kind that nobody holds, from the head through the demands,
 * scores and sections to the foot. What only a held piece has, such as its strengthened name and
 * the worn mark, is set when item() is not null; the rest comes from info(), tips() and exData().
 * EquipSections works out the section texts and push() puts them on the list, while the jewel
 * section is built here from clones of hole_.
 */
#include "gui/common/ItemTipsEquip.h"

#include "controls/ItemIcon.h"
#include "core/config/CareerConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

constexpr int kGems = 130;  // the feature of that number

}  // namespace

// hole_ is taken from the layout once and kept as the pattern for the jewel rows.
ItemTipsEquip::ItemTipsEquip(const Args& args, std::string_view layout) : ItemTipsBase(layout, args), hole_(takeRow("PanelJewelAttr")) {
    ItemIcon& icon = initTop();
    icon.setEquipStar(item() ? item()->chuanqi_star : exData().equipStar);
    if (item()) {
        const int lev = EquipConfig::getEquipShowStrengthenLev(*item());
        // The name is put together from suit, kind and level: level 5 appends "+5", while level 0
        // appends nothing.
        setText("Text_Title", EquipConfig::getEquipSuitName(*item()) + info().name + (lev > 0 ? fmt::format("+{}", lev) : ""));
        getControl("Image_yizhuangbei").setVisible(RoleBagController::getInstance().getEquiped(item()->id));
        if (!exData().isWearEquip) setConditions(icon);
    }
    initAttrCondition();
    const auto scores = EquipSections::scores(tips());
    showScores(scores.equip, scores.total, scores.isKnown);
    initEquipAttr();
    initBottom();
}

// Needs a held piece, since it dereferences item(). Whether the piece is a bad one is asked only
// when the career fits.
void ItemTipsEquip::setConditions(ItemIcon& icon) {
    const bool fits = EquipController::isEquipCareerMatchEx(&info());
    icon.setConditionEnabled(fits);
    if (fits) icon.setBadEquip(RoleBagController::getInstance().isBadEquip(*item()));
}

// At most two attributes that it asks for. They are always the own role's, whoever holds the piece.
void ItemTipsEquip::initAttrCondition() {
    // Holds the demands that the role fails, with the value needed and the difference; they are
    // matched to the labels by attribute code below.
    const auto missing = EquipController::getEquipAttrCond(info());
    for (size_t i = 0; i < 2; ++i) {
        const Value& needs = info().condition.attr.at(i);
        const int code = needs.at(0).toInt();
        auto &name = getControl<Label>(fmt::format("Text_SuoXu_ShuXing{}", i + 1)),
             &value = getControl<Label>(fmt::format("Num_SuoXu_ShuXing{}", i + 1));
        // With fewer than two demands the spare labels are hidden; their texts are still set, but
        // nobody sees them.
        name.setVisible(static_cast<bool>(needs));
        value.setVisible(static_cast<bool>(needs));
        name.setText(fill(Language::get("itemtips", 17), GameDataConfig::getGameDat("role_attr", code)));
        value.setText(needs.at(1).toText());
        for (const auto& one : missing)
            if (one.code == code) {
                // Replaces the plain number with a text that holds both the need and the
                // difference, and turns the pair red.
                value.setText(fill(Language::get("itemtips", 28), one.need, one.diff));
                name.setTextColor(GameConfig::RED);
                value.setTextColor(GameConfig::RED);
            }
    }
}

// The order of these calls is the order of the sections on the list, as each one appends at the
// end.
void ItemTipsEquip::initEquipAttr() {
    push(EquipSections::baseAttr(tips()));
    push(EquipSections::kingEquipAttr(tips()));
    push(EquipSections::chuanqiAttr(tips()));
    push(EquipSections::chuanqiPreview(tips()));
    if (Hooks::isFunctionOpenById(kGems)) updateJewelAttr();
    push(EquipSections::refineAttr(tips()));
    push(EquipSections::washAttr(tips()));
    push(EquipSections::castSoulAttr(tips()));
    push(EquipSections::suitAttr(tips()));
}

// An empty title is how a section says that it has nothing to show; its lines are then skipped
// too.
void ItemTipsEquip::push(const TipsSection& section) {
    if (section.title.empty()) return;
    pushTitle(section.title);
    for (const auto& line : section.lines) pushText(line.text, line.color);
}

void ItemTipsEquip::updateJewelAttr() {
    pushTitle(Language::get("itemtips", 4));
    for (const auto& hole : EquipSections::holes(tips())) {
        Node& row = pushNode(hole_->clone());
        auto& icon = getControl<Image>(row, "ImageIcon");
        auto& name = getControl<Label>(row, "TextName");
        // A hole has four states: open and empty shows no icon, closed and empty a lock, filled
        // and open the gem, filled and closed the gem in grey with the "TextLost" note.
        icon.setVisible(hole.bid || hole.isClosed);
        if (hole.bid) {
            const ItemInfoVo* gem = ItemConfig::getItemByBid(hole.bid);
            // A gem that the item table does not know is named by its number, so the row does not
            // stay blank.
            name.setText(gem ? gem->name : std::to_string(hole.bid));
            name.setTextColor(GameConfig::BLUE);
            icon.setPicture("UIImages/" + EquipConfig::getGemMiniIconById(hole.bid) + ".png");
            icon.setGrey(hole.isClosed);
        } else if (hole.isClosed) {
            icon.setPicture("UIImages/common_tubiao_xiaosuo.png");
            icon.setScale(0.8f);
        }
        getControl(row, "TextVip").setVisible(hole.vip > 0);
        setText(row, "TextVip", fmt::format("v{}", hole.vip));
        getControl(row, "TextLost").setVisible(hole.bid && hole.isClosed);
        setText(row, "TextLost", fmt::format("（{}）", Language::get("strengthen", 23)));
        // Attributes become labels inside this row's own panel, not lines of the list, so they
        // stay beside their gem.
        for (const auto& attr : hole.attrs) getControl(row, "Panel_Attr").make<Label>(attr.text, 20, attr.color);
    }
}

void ItemTipsEquip::initBottom() {
    const auto& condition = info().condition;
    auto& career = getControl<Label>("Text_ZhiYe");
    // Career 0 means no particular career, which has a text of its own.
    career.setText(condition.career ? CareerConfig::getCareerName(condition.career, condition.careerSub) : Language::get("itemtips", 50));
    if (!EquipController::isEquipCareerMatch(&info())) {
        career.setTextColor(GameConfig::RED);
        // With career 0 the text alone would not tell what is missing, so careerSub is added: 3
        // appends "(3转)".
        if (!condition.career) career.setText(fmt::format("{}({}转)", career.text(), condition.careerSub));
    }
    setText("Text_BuWei", ItemConfig::getEquipPosNameByType(info().type));
    setText("Text_JieShu", fill(Language::get("itemtips", 1), info().itemStage));
}

WINDOW("common.ItemTipsEquip", ItemTipsEquip)
