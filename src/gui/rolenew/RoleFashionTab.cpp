/*
 * Lists the fashions of one type that the role may see, shows the selected one on the figure or as
 * a picture, and asks the server to activate it or to change what is worn. selected_ is 0 or a key
 * of cells_, which leads from a fashion to its row in the list. A tap changes selected_ and
 * redraws through updateSelect. The buttons send requests and leave the state alone; the events
 * that follow redraw from RoleController. The list must be built before onFashionInfoUpdate, which
 * walks cells_.
 */
#include "gui/rolenew/RoleFashionTab.h"

#include <cmath>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "gui/common/RoleFigure.h"
#include "role.pb.h"

namespace Look = GameConfig::Look;

namespace {

constexpr int kDecompose = 453;  // windows
constexpr int kFromList = 0, kFromWorn = 320, kFromActivate = 451;  // where item tips are opened
// The window has this many check boxes in a row of the list, and this many attribute lines and
// boxes for worn fashions.
constexpr int kMarks = 5, kSlots = 3;
constexpr int kLooks[] = {Look::Weapon, Look::Cloth, Look::OffHand};  // the role's looks for the figure types

const RoleController& own() { return RoleController::getInstance(); }

int activations(int fashion) { return own().getFashionNum(fashion); }
bool isWorn(int fashion) { return own().wearFashionLs.contains(fashion); }
int64_t heldItems(const FashionRow& fashion) { return RoleBagController::getInstance().getBagItemNumByBid(fashion.actItem); }
// Whether a red point is due: an item is held and a grade is left. With a maxNum of 5, a fashion
// activated 5 times gets none, however many items there are.
bool isActivatable(int id) {
    const FashionRow* fashion = RoleFashionConfig::getFashion(id);
    return fashion && heldItems(*fashion) > 0 && activations(id) < fashion->maxNum;
}

}  // namespace

// The order matters: the first FigureTypes entries are worn by the figure, the others are shown as
// a picture. An index counted from 1 finds its code one place earlier, so index 4 is 151.
const int RoleFashionTab::FashionType[] = {121, 132, 142, 151, 161};

// An item that is no fashion becomes 0 here, so later code need only test item_ for 0. other_ is
// made inside Panel_RenWu, which owns it, and lies there beside the figure.
RoleFashionTab::RoleFashionTab(int fashionIndex, int item)
    : UIer("JueSeXiTong.ShiZhuang"),
      fashionIndex_(fashionIndex),
      item_(ItemConfig::isFashion(item) ? item : 0),
      row_(takeRow("ButtonZhuangBei")),
      model_(showRoleFigure(getControl("Panel_RenWu"))),
      other_(*getControl("Panel_RenWu").make<Image>()) {
    const Size panel = getControl("Panel_RenWu").size();
    other_.setPosition(panel.width / 2, panel.height / 2 + 100);
    // Up and down by the same 20, so the picture doesn't drift however long it floats.
    other_.run(Act::forever(Act::sequence(Act::moveBy(1, {0, 20}), Act::moveBy(1, {0, -20}))));
    initOtherModel();

    setControlTouch("Btn_ShiZhuangChuan", &RoleFashionTab::onPutOn);
    setControlTouch("Btn_ShiZhuangJiHuo", &RoleFashionTab::onActive);
    setControlTouch("Btn_JiaCheng", [] { UIManager::addTipLayer(create("rolenew.RoleFashionBagTips")); });
    setControlTouch("Btn_FenJie", [] { UIManager::loadUILayer(kDecompose); });
    auto& hides = getControl<CheckBox>("CheckBox_YinCang");
    hides.setChecked(own().fashionHide == 1);
    // Set after setChecked, so that filling in the present state can't send it to the server.
    hides.onChange([](bool checked) { RoleController::getInstance().c11340(checked); });

    // In this order, because onFashionInfoUpdate marks the rows that initFashionsByType puts into
    // cells_.
    initFashionsByType();
    onFashionInfoUpdate();
    on([this](const msg::s11341&) { ask_.answered(); });
    on(EVENT_ROLE_FASHION_UPDATE, Refresh(*this, [this] { onFashionInfoUpdate(); }));
    on(EVENT_ROLE_MODEL_UPDATE, [this](Appearances changes) {
        // Looks other than weapon, cloth and off-hand are dropped from this handler's own copy of
        // the changes before the figure is dressed.
        std::erase_if(changes, [](const Appearance& look) { return std::ranges::count(kLooks, look.key) == 0; });
        RoleModelUtil::dress(model_, own().roleBaseVo.career, changes);
    });
    // A change in the bag can alter what may be activated but not what is worn, so the red points
    // are enough.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &RoleFashionTab::onRoleBagUpdate);
}

void RoleFashionTab::resetFishionType(int fashionIndex) {
    fashionIndex_ = fashionIndex;
    // The item directs the first list alone; a type chosen later begins with its own best fashion.
    item_ = 0;
    initOtherModel();
    initFashionsByType();
    onFashionInfoUpdate();
}

void RoleFashionTab::initOtherModel() {
    model_.setVisible(showsFigure());
    // Takes away the name label of a bubble too, so a head frame never carries one. The picture
    // stays hidden until updateOtherModel has something to show.
    other_.removeChildren();
    other_.setVisible(false);
}

// --- The list

void RoleFashionTab::initFashionsByType() {
    // cells_ holds bare pointers to the rows of the former type. It is emptied first, so that
    // later walks meet no fashion of that type.
    cells_.clear();
    selected_ = 0;

    std::vector<const FashionRow*> fashions;
    for (int id : RoleFashionConfig::getFashionByType(FashionType[fashionIndex_ - 1])) {
        const FashionRow* fashion = RoleFashionConfig::getFashion(id);
        // A fashion with `show` set stays out of the list until it has been activated or its item
        // is held. One without a career suits all careers.
        const bool isKnown = !fashion->show || activations(id) > 0 || heldItems(*fashion) > 0;
        if (isKnown && (!fashion->career || fashion->career == own().roleBaseVo.career)) fashions.push_back(fashion);
    }
    // By index, and by id where the index is the same, so the order doesn't change from one time
    // to the next.
    std::ranges::sort(fashions, {}, [](const FashionRow* fashion) { return std::pair(fashion->index, fashion->id); });
    auto& list = getControl<ListView>("ListViewQiangHuaLieBiao");
    list.fill(
        *row_, fashions,
        [this](Node& cell, const FashionRow* fashion) {
            cells_[fashion->id] = &cell;
            setText(cell, "TextMingZi", fashion->name);
            ItemIcon::in(getControl(cell, "ImageZhuangBei"), fashion->actItem).setItemTipEx(kFromList);
            setControlTouch(cell, [this, id = fashion->id] { onTouchFashion(id); });
        },
        &FashionRow::id);
    list.jumpToPercent(0);
    if (!fashions.empty()) chooseFirst();
    after(0, [this, &list] {  // when the page has its size
        // selected_ is looked at again because a tap may have cleared it in the meantime, and at()
        // throws for an id that isn't there.
        if (selected_) list.showItem(static_cast<size_t>(list.indexOf(*cells_.at(selected_))));
    });
    updateSelect();
}

// Selects by rank: the fashion of item_, then one that can be activated, then a worn one, then the
// first of the list. A fashion that isn't listed, for instance one for another career, is passed
// over for the next rank. The list must not be empty.
void RoleFashionTab::chooseFirst() {
    const auto& items = getControl<ListView>("ListViewQiangHuaLieBiao").items();
    const auto choose = [&](auto isChosen) {
        // Goes by the rows, since cells_ is ordered by id and its first entry needn't be the top
        // row. The inner loop finds the id that belongs to a row.
        for (Node* cell : items)
            for (const auto& [id, known] : cells_)
                if (known == cell && isChosen(id)) return selected_ = id, true;
        return false;
    };
    if (item_ && choose([this](int id) { return RoleFashionConfig::getFashion(id) == RoleFashionConfig::getFashionByItem(item_); })) return;
    if (!choose(isActivatable) && !choose(isWorn)) choose([](int) { return true; });
}

void RoleFashionTab::onTouchFashion(int id) {
    // A second tap on the same fashion selects nothing, which puts the figure back into its own
    // looks.
    selected_ = selected_ == id ? 0 : id;
    updateSelect();
}

void RoleFashionTab::updateSelect() {
    for (const auto& [id, cell] : cells_) getControl(*cell, "imgSelect").setVisible(id == selected_);
    GM::updateRedPoint(&getControl("Btn_ShiZhuangJiHuo"), selected_ && isActivatable(selected_));
    updateBtnFashionPutOn();
    const FashionRow* fashion = RoleFashionConfig::getFashion(selected_);
    if (!showsFigure()) {
        if (fashion) updateOtherModel(*fashion);
        return;
    }
    // Just the figure types come this far, and the dereference of fashionPart relies on it.
    if (fashion) return model_.set(*fashionPart(fashion->type), fashion->panelId);
    Appearances now;  // back from all that was tried on
    for (int look : kLooks) now.push_back({look, own().getAnimateByKey(look)});
    RoleModelUtil::dress(model_, own().roleBaseVo.career, now);
}

void RoleFashionTab::updateOtherModel(const FashionRow& fashion) {
    other_.setVisible(true);
    // Before the new picture, because the one before may have been widened below for a long name.
    other_.setOwnSize();
    other_.setPicture(fashionPicture(fashion), true);
    if (fashion.type != kFashionBubble) return;
    // The label is made for the first bubble and reused for the next ones, until initOtherModel
    // removes it.
    auto* name = other_.child<Label>("fashionName");
    if (!name) {
        name = other_.make<Label>("", 22);
        name->setName("fashionName");
        name->bind({});
    }
    name->setText(fashion.name);
    // After setText, as the width of the name is needed: a name of 100 on a picture of 120 widens
    // the bubble to 160, while a short name leaves it as it is.
    other_.setWidth(std::max(other_.size().width, name->size().width + 60));
    // The colour for bubbles without one of their own. An image with sub_id 0 and at least three
    // parts of a colour replaces it.
    name->setTextColor({240, 250, 255});
    for (const Value& image : RoleFashionConfig::getOtherFashionImgs(fashion.resId).items())
        if (const Value& color = image["fontColor"]; image["sub_id"].toInt() == 0 && color.size() >= 3) {
            const auto part = [&](size_t at) { return static_cast<uint8_t>(color.at(at).toInt()); };
            return name->setTextColor({part(0), part(1), part(2)});
        }
}

// --- What the server tells

void RoleFashionTab::onFashionInfoUpdate() {
    updateFashionList();
    updateFashionAttr();
    updateLevel();
    updatePower();
    updateWorn();
    updateBtnFashionPutOn();
}

void RoleFashionTab::onRoleBagUpdate() {
    for (const auto& [id, cell] : cells_) GM::updateRedPoint(cell, isActivatable(id));
    if (selected_) GM::updateRedPoint(&getControl("Btn_ShiZhuangJiHuo"), isActivatable(selected_));
}

void RoleFashionTab::updateFashionList() {
    onRoleBagUpdate();
    for (const auto& [id, cell] : cells_) {
        getControl(*cell, "ImageYiZhuangBei").setVisible(isWorn(id));
        // Three activations tick the first three boxes. A count above kMarks ticks them all and
        // shows no more than that.
        for (int mark = 1; mark <= kMarks; ++mark)
            getControl<CheckBox>(*cell, fmt::format("CheckBox_{}", mark)).setChecked(mark <= activations(id));
    }
}

void RoleFashionTab::updateFashionAttr() {
    int line = 0;
    for (const auto& [code, value] : RoleFashionConfig::getFashionAttrByMap(own().activeFashionLs)) {
        // Attributes beyond the third line are logged and left out, since the window has no label
        // for them.
        if (++line > kSlots) {
            Logger::debug("RoleFashionTab-updateFashionAttr-属性显示不全");
            continue;
        }
        const std::string& name = GameDataConfig::getGameDat("role_attr", code);
        setText(fmt::format("Text_JiaCheng{}", line), name.empty() ? std::to_string(code) : name);
        setText(fmt::format("Text_Num{}", line), std::to_string(value));
    }
    while (++line <= kSlots) {
        setText(fmt::format("Text_JiaCheng{}", line), "");
        setText(fmt::format("Text_Num{}", line), "");
    }
}

void RoleFashionTab::updateLevel() {
    setText("DengJi", fill(Language::get("rolebag", 1), own().fashionLev));
    const Value& level = RoleFashionConfig::getFashionBag(own().fashionLev);
    const int64_t most = level["expMax"].toInt64(), exp = own().fashionExp;
    // Three cases: no row for the level gives an empty bar, a row without expMax a full one, any
    // other the share rounded down. 199 of 200 is 99.5 and shows as 99, so the bar isn't full too
    // early.
    getControl<ProgressBar>("JinDu_ShiZhuang")
        .setPercent(!level ? 0
                : most     ? std::floor(100 * static_cast<float>(exp) / static_cast<float>(most))
                           : 100);
    setText("JinDuBi", !level ? std::to_string(own().fashionLev) : most ? fmt::format("{}/{}", exp, most) : "");
}

// The power of the fashion level plus that of the present grade of each activated fashion. Ids
// without a row in the config add nothing.
void RoleFashionTab::updatePower() {
    int64_t power = RoleFashionConfig::getFashionBag(own().fashionLev)["power"].toInt64();
    for (const auto& [id, count] : own().activeFashionLs)
        if (const FashionRow* fashion = RoleFashionConfig::getFashion(id)) power += fashion->grade(count).power;
    setText("BitmapFontLabel_2", std::to_string(power));
}

// The middle slot alone serves the types that show no figure.
void RoleFashionTab::updateWorn() {
    std::vector<const FashionRow*> worn;
    for (int id : own().wearFashionLs) {
        const FashionRow* fashion = RoleFashionConfig::getFashion(id);
        // Counted from 1, with 0 for an unknown fashion. A type that isn't in the list comes out
        // as 6, which fits neither test below.
        const int index = fashion ? static_cast<int>(std::ranges::find(FashionType, fashion->type) - FashionType) + 1 : 0;
        if (index && (showsFigure() ? index <= FigureTypes : index == fashionIndex_)) worn.push_back(fashion);
    }
    // The empty entry in front moves the one worn fashion to slot 2, the box that stays visible:
    // [A] becomes [none, A, none].
    if (!showsFigure()) worn.insert(worn.begin(), nullptr);
    // Pads with null or cuts to exactly kSlots, which makes worn[slot - 1] valid in the loop.
    worn.resize(kSlots);
    for (int slot = 1; slot <= kSlots; ++slot) {
        Node& box = getControl(fmt::format("ShiZhuangDi{}", slot));
        box.setVisible(showsFigure() || slot == 2);
        Node& place = getControl(box, "Image");
        place.removeChildren();
        const FashionRow* fashion = worn[slot - 1];
        if (!fashion) continue;
        ItemIcon& icon = ItemIcon::in(place, fashion->actItem);
        icon.setName("icon");
        icon.setCallBack(
            [bid = fashion->actItem, id = fashion->id] { ItemTips{.bid = bid, .uiId = kFromWorn, .custom = {.fashionId = id}}.show(); });
    }
}

void RoleFashionTab::updateBtnFashionPutOn() {
    // Must agree with onPutOn: text 23 goes with taking off, 22 with putting on and with no
    // selection.
    setText(getControl("Btn_ShiZhuangChuan"), "Text", Language::get("rolebag", selected_ && isWorn(selected_) ? 23 : 22));
}

// --- Buttons

void RoleFashionTab::onPutOn() {
    if (!selected_) return Message::showMsg(Language::get("rolebag", 29));
    RoleController::getInstance().c11343(selected_, isWorn(selected_) ? RoleController::TakeOff : RoleController::PutOn);
}

void RoleFashionTab::onActive() {
    const FashionRow* fashion = RoleFashionConfig::getFashion(selected_);
    if (!fashion) return Message::showMsg(Language::get("rolebag", 29));
    // Asked before the limit, so a fully activated fashion whose item isn't held opens the item's
    // tips and not message 24.
    if (heldItems(*fashion) < 1) return ItemTips{.bid = fashion->actItem, .uiId = kFromActivate}.show();
    if (activations(selected_) >= fashion->maxNum) return Message::showMsg(Language::get("rolebag", 24));
    ask_([fashion] { RoleController::getInstance().c11342(fashion->actItem, 1); });
}
