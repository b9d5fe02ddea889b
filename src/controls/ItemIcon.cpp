/*
 * Draws an item as a quality frame with its picture, and lays marks over it: counts, stars,
 * badges, a lock, effects. A bid is looked up in the configuration, which gives the quality and
 * the picture; the setters then add what the caller knows. Most marks are children made at first
 * need, found again by name and afterwards hidden or changed, so one icon can be refreshed for one
 * item after another. The line at the bottom is a single text that several setters share, so the
 * last one called decides what it says. A tap runs the callback, then shows the tips.
 */
#include "controls/ItemIcon.h"

#include "core/config/DecorationConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/GuideManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimerTool.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Widgets.h"

namespace {

constexpr Color kEnough{0, 255, 0}, kMissing{217, 50, 50}, kWhite{255, 255, 255}, kOutline{12, 59, 71};
constexpr int kFlash = 9196;
constexpr int kMostStars = 5;  // a row across the icon

std::string colored(Color color, std::string_view text) { return fmt::format("<font color='{}'>{}</font>", colorToString(color), text); }

// Only the first number tells whether it is enough; the part after the slash is green in both
// cases.
std::string ofMost(const ItemCounts& counts, bool enough) {
    return colored(enough ? kEnough : kMissing, std::to_string(counts.Own)) + colored(kEnough, fmt::format("/{}", counts.Need));
}

}  // namespace

// A picture over the icon, made when it first shows.
struct ItemIcon::Mark {
    // showMark finds the picture again by `name`, so two marks must not share one.
    const char *name, *picture;
    Vec2 at, anchor{.5f, .5f};
    float scale = 1;
    int opacity = 255;
};

ItemIcon::ItemIcon(int bid, const ItemMarks& marks)
    : Node({GameConfig::ItemWidth, GameConfig::ItemHeight}), frame_(make<Image>()), item_(make<Image>()) {
    setAnchor(.5f, .5f);
    setName("ButtonFrame");
    frame_->setName("Frame");
    item_->setName("Item");
    frame_->bind({});
    item_->bind({});
    // With bid 0 the icon stays blank until a refresh.
    if (bid) refresh(bid, marks);
}

ItemIcon& ItemIcon::in(Node& place, int bid, const ItemMarks& marks) {
    for (const auto& child : place.children())
        if (auto* icon = dynamic_cast<ItemIcon*>(child.get())) {
            // An icon that is already there is used again, with the scale it has. Marks that are
            // not given stay as they were.
            icon->refresh(bid, marks);
            return *icon;
        }
    auto* icon = place.make<ItemIcon>(bid, marks);
    // Fits a new icon to the width of its place: one twice as wide as the icon scales it by 2. A
    // place without a width leaves the scale at 1.
    if (place.size().width > 0) icon->setScale(place.size().width / icon->size().width);
    icon->bind({});
    return *icon;
}

ItemIcon& ItemIcon::in(Node& place, const BagItem& item) {
    ItemIcon& icon = in(place, item.bid);
    icon.refresh(item);
    return icon;
}

void ItemIcon::refresh(int bid, const ItemMarks& marks) {
    // Remembers whether the item has changed, so that an unknown one is logged once and not at
    // every refresh.
    const bool isOther = std::exchange(bid_, bid) != bid;
    if (tips_) tips_->bid = bid;
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    if (!info) {  // a stand-in
        if (isOther) Logger::warn("物品找不到配置，bid:", bid);
        item_->setPicture(fmt::format("icon/item/{}.png", bid));
        // Ends here for an unknown item: none of the marks passed in are applied.
        return setQuality(0);
    }
    setQuality(info->quality);
    item_->setPicture(ResPathManager::getItemImageByBid(bid));
    // An existing label has to be emptied for an item without a level, or it would show that of
    // the item before.
    if (info->showLev || child("Level"))
        text("Level", 18, {224, 201, 76}, {89, 21, 11}).setText(info->showLev ? std::to_string(info->showLev) : "");
    // The marks from Num to EquipLev write to the same line, so the later one wins: Num 5 together
    // with a Cost of 3 owned and 4 needed ends as a red 4.
    if (marks.Num) setNumStr(*marks.Num);
    if (marks.Limit) setLimit(*marks.Limit);
    if (marks.MaxLimit) setMaxLimit(*marks.MaxLimit);
    if (marks.Cost) setCost(*marks.Cost);
    if (marks.EquipLev) setEquipLv(*marks.EquipLev);
    if (marks.EquipStar) setEquipStar(*marks.EquipStar);
    if (marks.stage) setEquipStage(*marks.stage);
    if (marks.Bind) setIsBind(*marks.Bind);
    if (marks.Cond) setMatchCondition(*marks.Cond);
}

void ItemIcon::refresh(const BagItem& item) {
    refresh(item.bid,
        {.Num = item.quantity, .EquipStar = item.chuanqi_star + item.star, .stage = item.stage, .Bind = item.bind});  // it has one of the two
    // Level 0 must not get through: setEquipLv would clear the line and with it the quantity just
    // written.
    if (item.strengthen_level) setEquipLv(item.strengthen_level);
    // At the highest level of its stage a text takes the place of the "+" and the number.
    if (item.stage && item.strengthen_level && item.strengthen_level >= DecorationConfig::getStageMaxLev(item.stage))
        setString(Language::get("rolebag", 15));
    // The expiry of this very item goes before the dates that the configuration gives for its
    // kind.
    if (const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid))
        setTimeState(item.expire_ts ? 0 : info->beginDate, item.expire_ts ? item.expire_ts : info->endDate);
}

// --- Below

void ItemIcon::setNumStr(int64_t num, bool force) { itemNum_ = num, showBelow(force || num > 1 ? getShortNum(num, true) : ""); }
// The line is read as markup, so plain text is escaped first.
void ItemIcon::setString(std::string_view text) { showBelow(escapeMarkup(text)); }
void ItemIcon::setLimit(const ItemCounts& counts) { showBelow(ofMost(counts, counts.Own >= counts.Need)); }
// Unlike setLimit, one is enough for green: 3 of 5 is green here and red there.
void ItemIcon::setMaxLimit(const ItemCounts& counts) { showBelow(ofMost(counts, counts.Own > 0)); }
void ItemIcon::setCost(const ItemCounts& counts, bool force) {
    showBelow(force || counts.Need > 1 ? colored(counts.Own >= counts.Need ? kEnough : kMissing, std::to_string(counts.Need)) : "", true);
}
void ItemIcon::setEquipLv(int level) {
    // For equipment the level shown comes from EquipConfig and may differ from the one passed in.
    if (ItemConfig::isEquipItem(bid_)) level = EquipConfig::getEquipShowStrengthenLev({.bid = bid_, .strengthen_level = level});
    showBelow(level > 0 ? fmt::format("+{}", level) : "");
}

void ItemIcon::showBelow(std::string_view markup, bool inMiddle) {
    if (!below_) {
        // An empty text makes no label, but it does clear one that exists.
        if (markup.empty()) return;
        below_ = make<RichText>("", 18, kWhite);
        TextStyle style = below_->defaults();
        style.outline = 2;
        style.outlineColor = kOutline;
        below_->setDefaults(style);
    }
    below_->setText(markup);
    const float bottom = 14 - below_->size().height / 2;
    below_->bind(inMiddle ? Binding{.bottom = bottom} : Binding{.right = 5, .bottom = bottom});
}

// --- Marks

Image* ItemIcon::showMark(const Mark& mark, bool shown) {
    auto* image = child<Image>(mark.name);
    if (!image && shown) {
        image = make<Image>(mark.picture);
        image->setName(mark.name);
        image->setAnchor(mark.anchor);
        image->setPosition(mark.at);
        image->setScale(mark.scale);
        image->setOpacity(mark.opacity);
    }
    if (image) image->setVisible(shown);
    return image;
}

// A ribbon across the top left corner; without a text it hides.
void ItemIcon::showBadge(const Mark& mark, std::string_view text) {
    Image* badge = showMark(mark, !text.empty());
    if (!badge || text.empty()) return;
    auto* words = badge->child<Label>("Text");
    if (!words) {
        words = badge->make<Label>("", 20, GameConfig::DEFAULT);
        words->setName("Text");
        words->setRotation(-45);
        words->setAnchor(.5f, .5f);
        badge->setPicture(mark.picture, true);  // now: it says where they stand
        words->setPosition(badge->size().width * 0.31f, badge->size().height * 0.69f);  // the middle of the ribbon
    }
    words->setText(text);
}

// Size, colours and place apply to a new label only; a known one comes back as it is.
Label& ItemIcon::text(const char* name, int size, Color color, Color outline) {
    if (auto* known = child<Label>(name)) return *known;
    auto* made = make<Label>("", size, color);
    made->setName(name);
    made->setOutline(2, outline);
    made->setZ(1);
    made->bind({.left = 5, .top = 5});
    return *made;
}

void ItemIcon::setQuality(int quality) { frame_->setPicture(ResPathManager::getItemQualityImage(quality)); }

void ItemIcon::setEquipStar(int count) {
    // The tips get the full number, while the icon shows five at most.
    equipStar_ = count;
    count = std::min(count, kMostStars);
    // Makes only the stars that are still missing. After 5 and then 3, all five remain and the
    // last two are hidden.
    for (int i = stars_ + 1; i <= count; ++i) {
        auto* star = make<Image>("UIImages/common_icon_xiaoxing_xiao.png");
        star->setTag(i);
        star->setPosition(18.0f * i - 5, 70);
    }
    stars_ = std::max(stars_, count);
    for (int i = 1; i <= stars_; ++i) childTagged(i)->setVisible(i <= count);
}

void ItemIcon::setEquipStage(int stage) {
    if (!stage && !child("Stage")) return;
    Label& words = text("Stage", 14, kWhite, kOutline);
    words.setText(stage ? strVertical(fill(Language::get("itemtips", 1), numToChar(stage))) : "");
    // Moves the label from the left corner, where text() puts a new one, to the right.
    words.bind({.right = 7, .top = 3});
}

void ItemIcon::setIsBind(int bind) {
    showMark({.name = "Lock", .picture = "UIImages/role_lock.png", .at = {12, 15}, .scale = .5f, .opacity = 204}, bind == 1);
}
void ItemIcon::setHL(bool selected) {
    showMark({.name = "Selected", .picture = "UIImages/common_box_xuanzhong.png", .at = {40, 40}}, selected);
}
void ItemIcon::openSourceTag(bool shown) {
    showMark({.name = "Plus", .picture = "UIImages/skill_button_add.png", .at = {40, 40}, .scale = .75f}, shown);
}
void ItemIcon::setGray(bool grey) { item_->setGrey(grey); }

void ItemIcon::setMatchCondition(bool matches) {
    // Null while the item matches and no veil was made before.
    if (Image* veil = showMark({.name = "Useless", .picture = "UIImages/role_item_useless.png", .at = {40, 40}, .opacity = 102}, !matches))
        veil->setSize(60, 60);
}

void ItemIcon::setConditionEnabled(bool canUse) {
    showMark({.name = "Forbidden", .picture = "UIImages/common_icon_jinyong_xiao.png", .at = {78, 4}, .anchor = {1, 0}}, !canUse);
}

void ItemIcon::setBadEquip(int code) {
    // 1 and 2 show the arrow, -1 and 0 hide it, and other codes leave it as it is.
    if (code >= -1 && code <= 2)
        showMark({.name = "Better",
                     .picture = "UIImages/common_tubiao_jiantou_shenlv.png",
                     .at = {80, child("Stage") ? 2.f : 50.f},
                     .anchor = {1, 0}},
            code > 0);
}

void ItemIcon::setTimeState(int64_t beginTime, int64_t endTime) {
    // Without an end the begin is the limit: with 100 and 0, the time counts as over at 101. With
    // both 0 the badge hides.
    const bool isLimited = beginTime || endTime, isOver = GM::getCurServerTime() > (endTime ? endTime : beginTime);
    showBadge({.name = "Time", .picture = "UIImages/common_tubiao_zihong.png", .at = {2, 79}, .anchor = {0, 1}, .scale = .75f},
        isLimited ? Language::get("common", isOver ? 7 : 6) : "");
}

void ItemIcon::setCanEquipState(bool isMissed) {
    // Looks like the time badge and lies in the same place, but has its own name, so each is shown
    // and hidden by itself.
    showBadge({.name = "Missed", .picture = "UIImages/common_tubiao_zihong.png", .at = {2, 79}, .anchor = {0, 1}, .scale = .75f},
        isMissed ? "未达成" : "");
}

void ItemIcon::showName(std::string_view words) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid_);
    auto* name = child<Label>("Name");
    if (!name) {
        name = make<Label>("", 20);
        name->setName("Name");
        name->setAnchor(.5f, .5f);
        name->setPosition(size().width / 2, -12);
    }
    name->setTextColor(GameConfig::ColorMap::item(info ? info->quality : 0));
    // Without words the configured name is used; for an unknown item the text is then empty.
    name->setText(words.empty() && info ? std::string_view(info->name) : words);
}

void ItemIcon::setQualityEffect(int effectId) {
    auto* effect = child<FrameAnimator>("Effect");
    // An id of 0 or less, or an item without configuration, takes the effect away.
    if (effectId <= 0 || !ItemConfig::getItemByBid(bid_)) {
        if (effect) effect->removeFromParent();
        return;
    }
    if (effect) effect->updateShow(effectId);
    else {
        effect = make<FrameAnimator>(effectId);
        effect->setName("Effect");
        effect->bind({});
    }
    effect->play();
}

void ItemIcon::addFlashEffect(double period) {
    Node* former = child("Flash");
    if (former && !period) former->removeFromParent();
    // A flash that is already running keeps its first period; to change it, call with 0 and then
    // with the new one.
    if (former || !period) return;
    auto* flash = make<FrameAnimator>(kFlash);
    flash->setName("Flash");
    flash->bind({});
    const auto once = [flash] { flash->play({.loop = 0, .setChange = true}); };
    once();
    TimerTool::add(*flash, period, [once](double) { once(); });
}

// --- Touches

void ItemIcon::setItemTipEx(int fromUI, std::optional<BagItem> item, const ItemTipsCustom& custom, ItemTipsEx exData) {
    // Takes the bid as it is now. A later refresh corrects the bid in the tips but not `item`, so
    // call this again when the icon gets another bag item.
    tips_ = {.bid = bid_, .item = std::move(item), .uiId = fromUI, .exData = std::move(exData), .custom = custom};
    setTouchable(true);
}

void ItemIcon::tapped() {
    // The callback may destroy this icon, so its name is copied beforehand and `self` tells
    // whether the members can still be used.
    const Weak<ItemIcon> self = this;
    const std::string pressed = name();
    if (const auto callback = callback_) callback();
    if (self && tips_) {
        // A copy takes the number and the stars as they stand at the tap, so changes made after
        // setItemTipEx show as well.
        ItemTips tips = *tips_;
        tips.exData.itemNum = itemNum_;
        tips.exData.equipStar = equipStar_;
        tips.show();
    }
    GuideManager::nextGuide(pressed);
}
