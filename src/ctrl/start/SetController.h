// What the player has set up, which the server keeps, and the marks of what was opened today already.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/pop/SysDialogNewBox.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"

// What the server reminds the player of, within one part of the day.
struct PrivateSet {
    struct Reminder {
        int pmsg_id = 0;  // below 1000: of an activity, else of a boss
        bool is_active = false;
        int vip_lev = 0;  // needed to switch it on
        std::string name, time;  // time: of the day, as the player reads it
        std::vector<int> days;  // of the week, Sunday is 1
        bool isBoss() const { return pmsg_id >= 1000; }
    };
    std::vector<Reminder> pop_msg_list;
    int begin_hour = 0, begin_minus = 0, end_hour = 0, end_minus = 0;
    bool no_distrub = false;
};

struct Price;

class SetController final : public Ctrl<SetController>, public PickUpRules {
public:
    SetController();
    ~SetController() override;  // the next role begins with the usual volumes

    // --- Settings, by their ids in the table "set"
    bool getSetInfoById(int id) const { return getSetValById(id) == 1; }  // whether it is on
    int getSetValById(int id) const;  // 0 for an unknown one
    void playerSets(int id, bool on);  // holds at once, also for those of which only one can be on
    void save();  // sends what the player has set since the last time, reminders included
    using Changes = std::map<int, int>;  // new values by id
    void c10916();
    void c10917(const Changes& changes, bool noPlayAction = false);  // sends values of others; noPlayAction: without any effect

    // What a setting does is its feature's matter. In the constructor of the feature:
    //
    //     SetController::getInstance().onSetting(*this, 7, [this](bool on, bool) { setRefuseFriendInvite(on); });
    //
    // It hears the value now, or as soon as it is known, and each change at once. byPlayer: the player has just tapped it,
    // and reads what the feature says about that.
    using Effect = std::function<void(bool on, bool byPlayer)>;
    void onSetting(const Owner& owner, int id, Effect effect);

    bool isAutoPick(const SceneObject& drop) const override;

    // --- Red dots until a window is first opened today: GameConfig::DailyRedIds. EVENT_DAILY_RED_UPDATE tells of the day's list.
    bool isDailyFirstOpen(int id) const { return !dailyReds_.contains(id); }
    void c10920(int type = 0, int id = 0);  // 1: it was opened; 0: asks for the list

    // --- Spending gold
    std::set<std::string, std::less<>> isQuickBuyTips;  // kinds of quick purchases that ask no more
    void createGoldNotEnoughTips();  // leads to the recharge
    bool createTooDearTips(const Price& price);  // true: the role has less of that currency, and was told so
    // Asks first where the player has set that up.
    void createGoldSecondConfirmTips(int id, int64_t num, std::function<void()> confirmCallBack, std::function<void()> cancelCallBack = {});

    // --- Reminders
    PrivateSet* editPrivateSet();  // to be shown and changed, and saved with the rest; nothing until the server has told
    void c10252();
    void c10253();
    static bool checkTimeSet(const PrivateSet& edited);  // true, with a word, when it ends before it begins
    bool checkVipLevel(int id, int vip_level) const;  // whether that reminder may be on; leads to the recharge when not
    static std::string getOpenTimeByList(const std::vector<int>& days);
    static std::string getTimeFormat(int time);  // two digits

    void c10207();  // leaves the role, for the choice of another one

private:
    void play(int id, bool byPlayer) const;  // 0: all
    int hiddenPlayers() const;
    void sellPoorEquips() const;

    std::map<int, int> values_;
    Changes sendList_;  // set by the player, and not sent yet
    std::optional<PrivateSet> privateSetInfo_;
    bool isPrivateEdited_ = false;
    bool isKnown_ = false;  // the server has told the role's values
    struct Follower {
        Life life;
        int id;
        Effect effect;
    };
    std::vector<Follower> followers_;
    std::set<int> dailyReds_;  // opened today
    Weak<SysDialogNewBox> goldTips_;
};
