// In which the leader gives a reward of the guild to one of its members: that of the war (UI id 562, with the kind of the reward), or
// that of the king palace.
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/guild/KingPalaceController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/PlayerMenu.h"

// Lists the guild's members and leaves it to the derived windows what a touch on a row does. The
// constructor requests the members, the answer arrives in show, which sorts them, and fillRow
// fills a row when the list asks for it. A touch then calls give or headTapped. The window of the
// war closes as soon as its request is sent, while that of the palace stays until
// EVENT_KING_PALACE_REWARD.
class RewardAllotment : public UIer {
protected:
    RewardAllotment() : UIer("WangZheShenDian.FenPei"), row_(takeRow("Image_bar")) {
        getControl<ListView>("ListView").setScrollBar(false);
        // The handlers are in place before the request is sent, and the list has no rows from show
        // until the answer comes.
        on(EVENT_FACTION_MEMBERS, &RewardAllotment::show);
        on(EVENT_KING_PALACE_REWARD, [this] { close(); });
        FactionController::getInstance().c11406();
    }
    // Called with the member whose button was touched. The derived class sends the request and
    // decides whether to close at once.
    virtual void give(const msg::GuildMember& member) = 0;
    // By default a touched head does nothing; only the palace window makes use of it.
    virtual void headTapped(const msg::GuildMember&, const Node&) {}

private:
    void show(const std::vector<FactionMember>& all) {
        constexpr int kAtOnce = 4;
        std::vector<msg::GuildMember> members;
        for (const FactionMember& one : all) members.push_back(one.role);
        // The lower position number comes first, and within a position the larger weekly
        // contribution, which is negated for that. From (2, 80), (1, 50), (2, 300) follows (1,
        // 50), (2, 300), (2, 80). Equal members keep the order in which they came.
        std::ranges::stable_sort(members, {}, [](const msg::GuildMember& one) { return std::pair(one.position(), -one.contrib_weekly()); });
        // The list gets a count and a function that makes a row by its index. That function owns a
        // copy of the sorted members, because it can be called after show has returned.
        getControl<ListView>("ListView")
            .fill(
                static_cast<int>(members.size()),
                [this, members](int at) {
                    // The template is cloned and kept, so it serves again when the members are
                    // sent anew.
                    auto row = row_->clone();
                    fillRow(*row, members[static_cast<size_t>(at)]);
                    return row;
                },
                nullptr, kAtOnce, kAtOnce);
    }
    void fillRow(Node& row, const msg::GuildMember& member) {
        setText(row, "Text_name", member.name());
        setText(row, "Text_zhiye",
            CareerConfig::getCareerName(member.career(), member.career_sub()) + "  " + RoleController::getTextLev(member.lev(), true));
        setText(row, "Text_ZhiWei", GameConfig::FactionJobName(member.position()));
        setText(row, "Text_BangGong", std::to_string(member.contrib_weekly()));
        ResPathManager::getRoleHead({.career = member.career(),
            .rid = member.rid(),
            .srv_id = member.srv_id(),
            .imageHead = &getControl<Image>(row, "Image_touxiang")});
        Node& head = getControl(row, "Button_touxiang");
        // The member is copied into the handler. The head is held by reference, which is sound
        // since the handler hangs on that very node.
        setControlTouch(head, [this, member, &head] { headTapped(member, head); });
        setControlTouch(getControl(row, "Button_yaoqing"), [this, member] { give(member); });
    }
    std::unique_ptr<Node> row_;
};

class FactionBattleSrvAssigned final : public RewardAllotment {
public:
    // The kind of the reward is only stored here; it goes back to the server with the chosen
    // member in give.
    explicit FactionBattleSrvAssigned(const Args& args) : kind_(args.get<int>()) {
        constexpr int kTitle = 23;
        setText("Text_Title", Language::get("factionbattle", kTitle));
    }

private:
    void give(const msg::GuildMember& member) override {
        FactionBattleSrvController::getInstance().c11758(kind_, member.rid(), member.srv_id());
        close();
    }
    int kind_;
};

class KingFactionAssigned final : public RewardAllotment {
    // Does not close the window: the handler in the base class does so when the reward event
    // arrives.
    void give(const msg::GuildMember& member) override { KingPalaceController::getInstance().c13803(member.rid(), member.srv_id()); }
    void headTapped(const msg::GuildMember& member, const Node& head) override {
        // There is no menu for the player's own head.
        if (RoleController::getInstance().isRole(member.rid(), member.srv_id())) return;
        // The menu opens beside the head, at a point given in the head's own coordinates and
        // turned into screen ones: for a head of 80 by 80 that is (170, 50).
        PlayerMenu::show(
            {.rid = member.rid(), .srv_id = member.srv_id(), .name = member.name(), .lev = member.lev(), .career = member.career()},
            head.toScreen({head.size().width / 2 + 130, head.size().height / 2 + 10}));
    }
};

WINDOW("factionbattlesrv.FactionBattleSrvAssigned", FactionBattleSrvAssigned)
WINDOW("kingpalace.KingFactionAssigned", KingFactionAssigned)
