// What the role may need, what it is for, and where to get it.
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/config/StrongConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"

// Lists the resources that StrongConfig gives for the role's level, each with its icon, its use
// and its source. If there are none, a text names the level at which the first one appears. show()
// does all of it, on opening and again at each level-up, reusing row_ as the pattern for the rows.
class PowerResource final : public UIer {
public:
    PowerResource() : UIer("ZhanLiXiTong.ZiYuan"), row_(takeRow("Panel_Hang")) {
        on(EVENT_ROLE_LEVEL_UP, &PowerResource::show);
        show();
    }

private:
    void show() {
        constexpr int kUi = 205;
        const auto assets = StrongConfig::getAssets(RoleController::getInstance().roleBaseVo.lev);
        getControl<ListView>("ListView_ZiYuan")
            .fill(
                *row_, assets,
                [this](Node& entry, const Value& asset) {
                    const int bid = asset["bid"].toInt();
                    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
                    ItemIcon::in(getControl(entry, "Slot_Item"), bid).setItemTipEx(kUi);
                    setText(entry, "Text_Name", asset["name"].text());
                    // The asset's own text comes first. The item's descTop stands in only if that
                    // is empty and the item is known; otherwise the line stays empty.
                    setText(entry, "Text_Desc", asset["desc"].text().empty() && item ? item->descTop : asset["desc"].text());
                    setText(entry, "Text_Desc2", "获取：" + asset["desc2"].text());
                    // The label always has its prefix, so the asset's text is tested for
                    // emptiness, not the label's.
                    getControl(entry, "Text_Desc2").setVisible(!asset["desc2"].text().empty());
                },
                [](const Value& asset) { return asset["bid"].toInt(); });

        // A beginner needs none of them yet.
        const auto later = StrongConfig::getAssets(INT_MAX);
        // Takes the entry with the lowest level: of 30, 20 and 45 the text names 20. An empty
        // table yields end(), which must not be dereferenced and gets a text of its own.
        const auto next = std::ranges::min_element(later, {}, [](const Value& asset) { return asset["lev"].toInt(); });
        getControl("Text_Kong").setVisible(assets.empty());
        setText("Text_Kong",
            next == later.end() ? "暂无可获取的资源" : fmt::format("{}级后，这里会告诉你各种资源从何而来", (*next)["lev"].toInt()));
    }

    std::unique_ptr<Node> row_;
};

WINDOW("power.PowerResource", PowerResource)
