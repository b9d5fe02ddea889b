// Bosses for one player alone, each in a dungeon of its own that takes tickets.
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossPage.h"

// Builds the list once from the private boss table, then keeps the counters, the red dot and the
// ticket icon current through events. The day's entries come from the controller and may not have
// arrived yet, so what depends on them first checks today(). The button passes through the VIP
// check, the entries left and a dialog that states the price; the dungeon is requested only from
// that dialog's callback.
class BossPrivate final : public BossPage {
public:
    explicit BossPrivate(const Args& args) : BossPage("DaBaoXiTong.GeRenBoss", args, nullptr) {
        on(EVENT_DUNG_COUNT, &BossPrivate::showTimes);
        // The bag can change while the dialog is open, so its icon is brought up to date. The test
        // of today() must stay, as tickets() reads through it.
        on(EVENT_ROLE_BAG_CHANGE, [this] {
            if (icon_ && today()) icon_->setLimit(tickets());
        });
        on(EVENT_MAINUI_RED_TIPS, &BossPrivate::showDot);
        std::vector<Entry> entries;
        for (const auto& [monBid, row] : BossConfig::getPrivateBosses().entries())
            entries.push_back({.bid = static_cast<int>(parseWhole(monBid, 0)), .conf = row});
        const auto levOf = [](const Entry& boss) { return boss.conf["lev"].toInt(); };
        std::ranges::stable_sort(entries, {}, levOf);
        // Picks the first boss above the role's level: with levels 10, 20, 30 and a role of 20
        // this is index 2. If the role outlevels them all, the index equals the size and is cut
        // back to the last boss.
        const auto next = std::ranges::upper_bound(entries, Hooks::roleLevel(), {}, levOf);
        const auto first = static_cast<size_t>(next - entries.begin());
        showEntries(entries, std::min(first, entries.size() - 1));
        setVip(BossConfig::getMisc()["privateEnterVip"].toInt());
        showTimes();
        showDot();
        DungController::getInstance().c11130(GameConfig::DungeonType::privateboss);
    }

private:
    static std::optional<BossController::Entries> today() { return BossController::privateEntries(); }
    // Dereferences today() unchecked, so callers, those of tickets() included, must make sure that
    // it holds a value.
    static BossConfig::Ticket ticket() { return BossConfig::getPrivateTicket(today()->next()); }
    static ItemCounts tickets() { return {RoleBagController::getInstance().getBagItemNumByBid(ticket().bid), ticket().num}; }

    void showTimes() {
        if (const auto entries = today()) setCounters(fill("进入次数：<font color='#7CE8B4'>%d/%d</font>", entries->left, entries->most));
    }
    void showDot() { GM::updateRedPoint(&getControl("Button_qianwang"), BossController::getInstance().redPointInfo[BossConfig::Private]); }

    void go(const Entry& boss) override {
        enum { WithGold = 31607, WithTickets = 31608 };
        const int vip = BossConfig::getMisc()["privateEnterVip"].toInt();
        if (RoleController::getInstance().roleBaseVo.vip_lv < vip) return Message::showMsg(fill(Language::get("boss", 12), vip));
        if (!today()) return;  // the server has yet to tell
        if (today()->left <= 0) return Message::showMsg(Language::get("boss", 13));
        const auto [own, need] = tickets();
        // Gold covers just the missing share of the price: at 200 gold for 4 tickets, owning 1
        // costs 200 * 3 / 4 = 150. Multiplying first keeps the integer division from losing the
        // fraction too early.
        const int64_t gold = own < need ? ticket().gold * (need - own) / need : 0;
        auto* dialog = SysDialogNewBox::show({.msgId = own < need ? WithGold : WithTickets,
            .params = {std::to_string(own < need ? gold : need)},
            .callback = [monBid = boss.bid, dungBid = boss.conf["dungBid"].toInt()] {
                DungController::getInstance().c11100(dungBid, monBid);
            }});
        if (!dialog) return;
        auto icon = std::make_unique<ItemIcon>(ticket().bid, ItemMarks{.Limit = tickets()});
        icon->setItemTipEx(390);
        // Has to be taken before the move below, which leaves the pointer empty.
        icon_ = icon.get();
        dialog->addItemIcon(std::move(icon));
    }

    Weak<ItemIcon> icon_;  // of the tickets, while the player is asked
};

WINDOW("boss.BossPrivate", BossPrivate)
