/*
 * The common frame of the item tips: a head, a list of lines, a foot and a column of buttons.
 * Derived windows fill the head with initTop() and the list through the push methods. ready() then
 * adds the buttons and fits the height to the list, so lines pushed later are not counted. The
 * buttons come from the table by buttonsId_, and ItemTipsButtons decides which are shown and what
 * they do.
 */
#include "gui/common/ItemTipsBase.h"

#include <algorithm>

#include "controls/ItemIcon.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/item/Reward.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"

namespace {

// The limits hold for the window without the dismantling line, whose height adaptHeight() adds
// after clamping.
constexpr float kMinHeight = 380, kMaxHeight = 660, kGodEquip = 24;  // the last: a line for equipment that can be dismantled
constexpr float kEdge = 26, kGap = 6;
constexpr int kChooseGift = 665, kGem = 100, kPink = 5;

}  // namespace

ItemTipsBase::ItemTipsBase(std::string_view layoutKey, const Args& args)
    : UIer(layoutKey),
      tips_(args.get<ItemTips>()),
      info_(&ItemConfig::infoOf(tips_.bid)),
      buttonsId_(args.get<int>(1)),
      list_(getControl<ListView>("ListView_Zhong")) {
    setLayerType(LT_DIALOG);
    setControlTouch(list_, &ItemTipsBase::onTouchEnded);
    setControlTouch("ButtonClose", &ItemTipsBase::onTouchEnded);
    getControl("ButtonClose").setVisible(!tips_.custom.showMode);
}

// adaptHeight() counts what the list holds at this moment, so a derived window has to push its
// lines before.
void ItemTipsBase::ready() {
    addOperBtns();
    adaptHeight();
}

void ItemTipsBase::onTouchEnded() {
    // The compared piece is a child of the main tips. A touch on it is passed up, so that both
    // close together and the callback of the main one runs.
    if (auto* compared = dynamic_cast<ItemTipsBase*>(parent())) return compared->onTouchEnded();
    // Copied first, because it runs after close(), when tips_ may no longer exist.
    const auto closed = tips_.exData.closeCallBack;
    close();
    if (closed) closed();
}

// --- The head

ItemIcon& ItemTipsBase::initTop() { return initTop(info_->name.empty() ? std::to_string(tips_.bid) : info_->name, info_->quality); }

// A held item draws its icon from its own data. Without one there is only the kind, and the
// opener's exData gives number and star.
ItemIcon& ItemTipsBase::initTop(const std::string& name, int quality) {
    Node& place = getControl("Image_Box_Bg");
    ItemIcon& icon = item() ? ItemIcon::in(place, *item())
                            : ItemIcon::in(place, tips_.bid, {.Num = exData().itemNum, .EquipStar = exData().equipStar});
    auto& title = getControl<Label>("Text_Title");
    title.setText(name);
    title.setTextColor(GameConfig::ColorMap::item(quality));
    getControl<Image>("Image_Title_Bg").setPicture("UIImages/" + GameConfig::ColorMap::image(quality), true);
    // Not each layout has this label. It is hidden for items that ask for no level.
    if (auto* level = find<Label>("Text_DengJi")) {
        level->setVisible(info_->condition.lv > 0);
        level->setText(fill(Language::get("itemtips", 36), info_->condition.lv));
    }
    return icon;
}

void ItemTipsBase::initItemType() {
    // A type without a name in the table shows its number instead.
    const std::string& name = GameDataConfig::getGameDat("item_type", info_->type);
    setText("Text_LeiXing", name.empty() ? std::to_string(info_->type) : name);
}

// Unknown scores leave the numbers blank and show the two panels in their place.
void ItemTipsBase::showScores(int64_t equip, int64_t total, bool isKnown) {
    setText("FNT_ZhuangBei_PingFen", isKnown ? std::to_string(equip) : "");
    setText("FNT_ZongHe_PingFen", isKnown ? std::to_string(total) : "");
    getControl("Panel_Zhuangbei_PingFen").setVisible(!isKnown);
    getControl("Panel_ZongHe_PingFen").setVisible(!isKnown);
}

// --- The list

Node& ItemTipsBase::pushNode(std::unique_ptr<Node> node) {
    // The row takes the list's width here; its height is what adaptHeight() adds up later.
    node->setWidth(list_.size().width);
    return *list_.push(std::move(node));
}
void ItemTipsBase::pushGap(float height) { pushNode(std::make_unique<Node>(Size{0, height})); }

Label& ItemTipsBase::pushText(std::string_view text, Color color, int fontSize) {
    // pushNode() gives back the node made here, so the cast only restores its type.
    return static_cast<Label&>(pushNode(std::make_unique<Label>(text, fontSize, color)));
}

RichText& ItemTipsBase::pushRichText(std::string_view markup, Color color, int fontSize) {
    return static_cast<RichText&>(pushNode(std::make_unique<RichText>(markup, fontSize, color)));
}

void ItemTipsBase::pushTitle(std::string_view text) {
    // A title that opens the list needs no gap above it.
    if (!list_.items().empty()) pushGap(kGap);
    pushText(text, kTitle);
}

// `form` is the id of the text in "itemtips" that takes the attribute's name and its formatted
// value.
std::string ItemTipsBase::attrText(int code, double value, int form) {
    const Value& attr = GameDataConfig::getGameInfo("role_attr", code);
    return ::fill(Language::get("itemtips", form), attr["elemDesc"].text(), GameDataConfig::formatAttrNum(attr, value));
}

// Experience pills give more with the level: their text has a place for that.
void ItemTipsBase::initItemDesc() {
    // Gift contents and gem attributes come ahead of the three descriptions. Both methods add
    // nothing for other kinds of items, so they can be called for any.
    checkGiftDesc();
    checkGemAttr();
    for (const std::string* text : {&info_->descTop, &info_->descMid, &info_->descBottom})
        if (text->find("%s") != std::string::npos)
            pushRichText(fill(*text, getShortNum(ItemConfig::getExpByLev(Hooks::roleLevel(), tips_.bid), true)));
        else if (!text->empty()) pushRichText(*text);
}

void ItemTipsBase::checkGiftDesc() {
    // A gift without an opening text lists nothing, even if its contents are known.
    if (!ItemConfig::isGiftItem(tips_.bid) || info_->openDesc.empty()) return;
    const auto gifts = Reward::list(ItemConfig::getGiftByBid(tips_.bid));
    if (gifts.empty()) return;
    pushRichText(info_->openDesc);
    const bool isChoice = info_->type == kChooseGift;
    for (const Reward& gift : gifts) {
        const ItemInfoVo& one = ItemConfig::infoOf(gift.bid);
        // In a gift to choose from, a single piece shows just its name, and three show "name*3".
        // Other gifts give the number even for one.
        pushText(isChoice && gift.num < 2 ? one.name : fmt::format("{}*{}", one.name, gift.num),
            isChoice ? GameConfig::ColorMap::item(one.quality) : GameConfig::GREEN);
    }
}

void ItemTipsBase::checkGemAttr() {
    if (info_->type != kGem) return;
    const Value& gem = EquipConfig::getGemDataById(tips_.bid);
    // Checked before the title is pushed, so a gem missing from the table leaves no empty section.
    if (!gem) return;
    pushTitle(Language::get("itemtips", 42));
    for (const Value& attr : gem["attr"].items()) pushText(attrText(attr["code"].toInt(), attr["value"].toDouble()), GameConfig::GREEN);
    pushGap(1);
}

// The head stays above, the foot below, and the list between them grows with what it holds, as far as the screen allows.
void ItemTipsBase::adaptHeight() {
    const bool canDismantle = ItemConfig::isEquipItem(tips_.bid) && info_->quality == kPink;
    if (auto* line = find("Text_GodEquip")) line->setVisible(canDismantle);
    const Node* foot = find("Panel_Xia");
    const float above = getControl("Panel_Shang").size().height, more = canDismantle ? kGodEquip : 0;
    // A hidden foot takes no room. With neither a foot nor the dismantling line, only the edge of
    // 26 is left below.
    const float below = kEdge + more + (foot && foot->isVisible() ? foot->size().height + kGap : 0);
    float content = 0;
    for (const Node* one : list_.items()) content += one->size().height + kGap;
    // The loop adds a gap after each line, so one too many comes off. With a head of 120 and lines
    // of 40 and 60, content is 112: 120 + 106 + 26 = 252, which is raised to 380. A sum of 700 is
    // cut to 660.
    setHeight(std::clamp(above + content - kGap + below, kMinHeight, kMaxHeight) + more);
    // The list is held by its edges, so it fills whatever the clamped height leaves between head
    // and foot.
    list_.bind({.left = kEdge, .right = kEdge, .top = above, .bottom = below});
}

// --- The buttons

void ItemTipsBase::addOperBtns() {
    Node* column = find("Panel_You");
    if (!column) return;
    std::vector<Value> buttons;
    // Without an id or in showMode the set stays empty, which hides the whole column further down.
    if (buttonsId_ && !tips_.custom.showMode) {
        const Value& all = MainUIConfig::getItemTipButton(buttonsId_);
        if (!all) Logger::debug("ItemTipsBase-addOperBtns配置错误，不存在的buttonsId", buttonsId_);
        std::ranges::copy_if(
            all.items(), std::back_inserter(buttons), [this](const Value& button) { return ItemTipsButtons::isShown(tips_, button); });
    }
    // The highest `sort` comes first, and buttons with the same one keep the order of the table.
    std::ranges::stable_sort(buttons, std::greater(), [](const Value& button) { return button["sort"].toInt(); });  // the first is the lowest
    column->setVisible(!buttons.empty());
    auto& sample = getControl("Panel_Button");
    auto& list = getControl<ListView>("ListView_Button");
    // One sample's height for each button and 20 for the frame: three buttons of 60 give 200.
    column->setHeight(sample.size().height * static_cast<float>(buttons.size()) + 20);
    // The sample is visible only while the rows are made from it. It is hidden again at the end,
    // or it would stand there as a button of its own.
    sample.setVisible(true);
    list.fill(sample, buttons, [this](Node& row, const Value& button) {
        auto& control = getControl<Button>(row, "Button_MuBan");
        const std::string &normal = button["normalImg"].text(), &pressed = button["pressImg"].text();
        // A button without a picture keeps that of the layout, and one without a pressed picture
        // uses the normal one for both.
        if (!normal.empty())
            control.setPictures("UIImages/" + normal + ".png", "UIImages/" + (pressed.empty() ? normal : pressed) + ".png");
        setText(row, "Text_MuBan", button["label"].text());
        // `button` is captured as a copy, because the vector it comes from ends with this method.
        setControlTouch(control, [this, button] {
            if (!Hooks::isFunctionOpenById(button["openId"].toInt())) return Message::showMsg("功能未开启");
            const Weak<ItemTipsBase> self = this;
            // The action may itself close these tips, so `self` is tested after run() and not
            // before. If run() returns false, the tips stay open.
            if (ItemTipsButtons::run(tips_, button) && self) close();
        });
    });
    sample.setVisible(false);
}
