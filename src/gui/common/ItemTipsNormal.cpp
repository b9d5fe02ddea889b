// The tips of most items: what they are for, what they hold, how long they last and how often a day they may be used.
#include "core/config/TitleConfig.h"
#include "core/figure/TitleItem.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemTipsBase.h"

namespace {

constexpr int64_t kDay = 86400, kHour = 3600, kMinute = 60;
constexpr float kTitleHeight = 120, kTitleScale = 1.2f;

}  // namespace

class ItemTipsNormal final : public ItemTipsBase {
public:
    // checkTitle() comes before initItemDesc() because both append to the list, and the title is
    // to stand above the texts.
    explicit ItemTipsNormal(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
        initTop();
        initItemType();
        checkTitle();
        checkUseCount();
        initItemDesc();
        showTimeLeft();
    }

private:
    void checkTitle() {
        const Value& row = TitleConfig::getTitleInfoByBid(tips().bid);
        // Both must hold: the item counts as a title, and the title table has a row for it.
        if (!ItemConfig::isTitleItem(tips().bid) || !row) return;
        // The width can be 0 because pushNode() makes the node as wide as the list; only the
        // height matters.
        auto* title = pushNode(std::make_unique<Node>(Size{0, kTitleHeight})).make<TitleItem>();
        title->setTitle(row);
        title->setScale(kTitleScale);
        title->bind({});
    }

    void checkUseCount() {
        if (!info().dvTimeCtn) return;
        const auto& counts = RoleBagController::getInstance().itemUseCounts;
        const auto used = counts.find(tips().bid);
        getControl("Panel_Xia").setVisible(true);
        // An item missing from the map has not been used, so a limit of 5 reads "0/5".
        setText("Text_CiShu", fmt::format("{}/{}", used == counts.end() ? 0 : used->second, info().dvTimeCtn));
    }

    void showTimeLeft() {
        const bool isTimed = item() && item()->expire_ts > 0;
        // The expiry of the held piece replaces both dates of its kind.
        const int64_t begin = isTimed ? 0 : info().beginDate, end = isTimed ? item()->expire_ts : info().endDate;
        auto& text = getControl<Label>("Text_GuoQi_ShiJian");
        text.setVisible(begin || end);
        const int64_t left = end - GM::getCurServerTime();
        // Also taken when there are no dates at all: the end is then 0 and the text lands on a
        // label hidden above.
        if (left <= 0) return text.setText(Language::get("itemtips", 24));
        const int64_t unit = left >= kDay ? kDay : left >= kHour ? kHour : kMinute;
        // Rounds up in the largest unit that fits: 90000 seconds are shown as 2 days, 3600 as 1
        // hour and 20 as 1 minute, so a running item never shows 0.
        text.setText(fill(Language::get("itemtips", unit == kDay ? 25 : unit == kHour ? 26 : 27), (left + unit - 1) / unit));
        // The colour turns red for the last minute, exactly 60 seconds included.
        text.setTextColor(left > kMinute ? GameConfig::YEYYLOW : GameConfig::RED);
    }
};

WINDOW("common.ItemTipsNormal", ItemTipsNormal)
