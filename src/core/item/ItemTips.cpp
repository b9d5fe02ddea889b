/*
 * Opens the tips window of an item and keeps the handlers for its buttons. ItemTips travels to the
 * window as positional arguments and is put together again by `of`; curNum is not among them.
 * Features register conditions and actions by code, and the buttons' table rows are then matched
 * against these.
 */
#include "core/item/ItemTips.h"

#include <algorithm>
#include <map>

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "engine/base/Logger.h"

namespace {

constexpr int kItemTips = 335;

// One map for each handler type, created at first use, because registrations run during static
// initialization, whose order between .cpp files is not fixed.
template <class Handler> std::map<int, Handler>& handlers() {
    static std::map<int, Handler> all;
    return all;
}

}  // namespace

ItemTips ItemTips::of(const Args& args) {
    // The second argument may be a plain BagItem or an optional one.
    const auto* item = args.find<BagItem>(1);
    return {.bid = args.get<int>(0),
        .item = item ? *item : args.get<std::optional<BagItem>>(1),
        .uiId = args.get<int>(2),
        .exData = args.get<ItemTipsEx>(3),
        .custom = args.get<ItemTipsCustom>(4)};
}

std::unique_ptr<UIer> ItemTips::create() const { return UIer::create(UIManager::moduleOf(kItemTips), args()); }

void ItemTips::show() const {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    if (!info) return Logger::debug("物品找不到配置，bid:", bid);
    if (UIer* window = UIManager::loadUILayer(kItemTips, args())) window->setZ(GameConfig::UILevel::TIPS);
}

// Gives true so that a static variable can hold the result. A second handler for the same code
// replaces the first.
bool ItemTipsButtons::addCondition(int code, Condition condition) { return handlers<Condition>()[code] = std::move(condition), true; }
bool ItemTipsButtons::addAction(int code, Action action) { return handlers<Action>()[code] = std::move(action), true; }

bool ItemTipsButtons::isShown(const ItemTips& tips, const Value& button) {
    if (!handlers<Action>().contains(button["funcId"].toInt())) return false;
    // All conditions, pairs of code and value, must hold; a button without any is shown.
    return std::ranges::all_of(button["condition"].items(), [&](const Value& condition) {
        const auto known = handlers<Condition>().find(condition.at(0).toInt());
        if (known == handlers<Condition>().end()) return Logger::debug("未支持的限制条件类型", condition.at(0).toText()), false;
        return known->second(tips, condition.at(1).toInt());
    });
}

bool ItemTipsButtons::run(const ItemTips& tips, const Value& button) {
    const auto known = handlers<Action>().find(button["funcId"].toInt());
    // An unknown action gives true, so the tips close.
    if (known == handlers<Action>().end()) return Logger::debug("未支持的功能ID:", button["funcId"].toText()), true;
    return known->second(tips, button);
}
