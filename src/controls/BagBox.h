// A scrolling board of cells that hold items. Each shows the item that is there now, also after its record has changed.
//
//     auto* box = getControl("FileNode_GeZi").make<BaseBagBox>(BagBoxKind{
//         .getAllBagData = [] { return DecorationController::getInstance().getBagList(0, 0, 0); },
//         .onSelectGrid = [](const BagItem& item) { ItemTips{.bid = item.bid, .item = item, .uiId = 2005}.show(); },
//     });
//     on([box](const msg::s13959&) { box->refresh(); });   // the role and its bags it follows by itself
//
// One over a store of the role's own: getControl("FileNode_GeZi").make<RoleBagBox>("bag", kUi).
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/item/BagItem.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIer.h"

class ItemIcon;

struct BagBoxKind {
    std::function<std::vector<const BagItem*>()> getAllBagData;  // by cell; nothing: an empty one
    std::function<void(const BagItem& item)> onSelectGrid;  // it was touched
    std::function<void(ItemIcon& icon, const BagItem& item)> setCreatingItemIcon = {};  // marks beyond those of its record
    std::function<bool(const BagItem& item)> isMarked = {};  // by a frame around it; as it stands, the one touched last
    int perLine = 5;
    int cells = 0;  // at least so many
    std::string bagCode = {};  // its cells beyond the volume are locked; a touch offers to unlock them
};

class BaseBagBox : public UIer {
public:
    explicit BaseBagBox(BagBoxKind kind);
    const Refresh refresh{*this, [this] { show(); }};

private:
    void show();
    std::unique_ptr<Node> makeLine(int line);
    void showCell(Node& cell, int at);
    void onBagGridClick(int at);
    const BagItem* itemAt(int at) const { return at < static_cast<int>(items_.size()) && items_[at] ? &*items_[at] : nullptr; }
    bool isLocked(int at) const;

    const BagBoxKind kind_;
    const std::unique_ptr<Node> line_;
    std::vector<std::optional<BagItem>> items_;  // as they are shown: the controllers' own may go meanwhile
    int lines_ = 0;
    struct Selected {
        int at;
        int64_t id;
        bool operator==(const Selected&) const = default;
    } selected_{-1, 0};
};

// A store of RoleBagController, by its code. A touch shows the tips with the opener's buttons.
class RoleBagBox final : public BaseBagBox {
public:
    RoleBagBox(const std::string& bagCode, int fromUI, int perLine = 5);
};
