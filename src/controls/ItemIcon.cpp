#include "controls/ItemIcon.h"

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/UIManager.h"
#include "engine/base/Logger.h"

namespace {

constexpr int kItemTips = 335;
constexpr int kMostStars = 5;                                // a row across the icon
constexpr const char* kEnough = "#00FF00";
constexpr const char* kMissing = "#D93232";

}  // namespace

ItemIcon::ItemIcon(int bid, const ItemMarks& marks) : Node({GameConfig::ItemWidth, GameConfig::ItemHeight}), frame_(make<Image>()), item_(make<Image>()) {
    setAnchor(.5f, .5f);
    setName("ButtonFrame");
    frame_->setName("Frame");
    item_->setName("Item");
    frame_->bind({});
    item_->bind({});
    if (bid) refresh(bid, marks);
}

ItemIcon& ItemIcon::in(Node& place, int bid, const ItemMarks& marks) {
    for (const auto& child : place.children())
        if (auto* icon = dynamic_cast<ItemIcon*>(child.get())) {
            icon->refresh(bid, marks);
            return *icon;
        }
    auto* icon = place.make<ItemIcon>(bid, marks);
    if (place.size().width > 0) icon->setScale(place.size().width / icon->size().width);
    icon->bind({});
    return *icon;
}

void ItemIcon::refresh(int bid, const ItemMarks& marks) {
    bid_ = bid;
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    if (!item) return Logger::debug("物品找不到配置，bid:", bid);
    frame_->setPicture(ResPathManager::getItemQualityImage(item->quality));
    item_->setPicture(ResPathManager::getItemImageByBid(bid));
    if (marks.Num) setNumStr(*marks.Num);
    if (marks.Limit) setLimit(*marks.Limit);
    if (marks.EquipLev) setEquipLv(*marks.EquipLev);
    if (marks.EquipStar) setEquipStar(*marks.EquipStar);
    if (marks.Bind) setIsBind(*marks.Bind);
}

void ItemIcon::setNumStr(int64_t num, bool force) { showBelow(force || num > 1 ? getShortNum(num) : ""); }
void ItemIcon::setEquipLv(int level) { showBelow(level > 0 ? fmt::format("+{}", level) : ""); }

void ItemIcon::setLimit(const ItemCounts& counts) {
    showBelow(fmt::format("<font color='{}'>{}</font><font color='{}'>/{}</font>", counts.Own < counts.Need ? kMissing : kEnough, counts.Own, kEnough, counts.Need));
}

void ItemIcon::showBelow(std::string_view markup) {
    if (!below_) {
        if (markup.empty()) return;
        below_ = make<RichText>("", 18, Color{255, 255, 255});
        TextStyle style = below_->defaults();
        style.outline = 2;
        style.outlineColor = {12, 59, 71};
        below_->setDefaults(style);
    }
    below_->setText(markup);
    below_->bind({.right = 5, .bottom = 14 - below_->size().height / 2});
}

void ItemIcon::setEquipStar(int count) {
    count = std::min(count, kMostStars);
    for (int i = stars_ + 1; i <= count; ++i) {
        auto* star = make<Image>("UIImages/common_icon_xiaoxing_xiao.png");
        star->setTag(i);
        star->setPosition(18.0f * i - 5, 70);
    }
    stars_ = std::max(stars_, count);
    for (int i = 1; i <= stars_; ++i) childTagged(i)->setVisible(i <= count);
}

void ItemIcon::setIsBind(int bind) {
    if (!lock_) {
        if (bind != 1) return;
        lock_ = make<Image>("UIImages/role_lock.png");
        lock_->setOpacity(204);
        lock_->setScale(.5f);
        lock_->setPosition(12, 15);
    }
    lock_->setVisible(bind == 1);
}

void ItemIcon::tapped() {
    const Weak<ItemIcon> self = this;
    if (const auto callback = callback_) callback();
    if (self && tipsFrom_) showTips(bid_, *tipsFrom_);
}

void ItemIcon::openTips(int bid, const Args& args) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    if (UIer::isDefined(UIManager::moduleOf(kItemTips))) UIManager::loadUILayer(kItemTips, args);
    else if (item) Message::showMsg(item->descTop.empty() ? item->name : item->name + "：" + item->descTop);
}
