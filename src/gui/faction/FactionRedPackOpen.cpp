// UI id 473: the guild's red packets, and giving one.
#include <algorithm>

#include "controls/CountPicker.h"
#include "core/item/Price.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"

// Shows the guild's red packets and lets the player share out, open or look at them. The
// constructor asks for the list with c11475 and for what may still be given today with c11480; the
// answers come back as events, and show draws the list. A change to a single packet leads to
// asking for the whole list again. FactionRedPackSend is the panel for giving a new one, with its
// amount and number of shares.
class FactionRedPackOpen final : public UIer {
public:
    FactionRedPackOpen() : UIer("BangPaiXiTong.HongBao"), row_(takeRow("Panel_Hang")) {
        setDialog();
        setControlTouch("Button_Fa", [this] { UIManager::addPanel(*this, create("faction.FactionRedPackSend")); });
        on(EVENT_FACTION_REDPACK_INFO, &FactionRedPackOpen::show);
        on(EVENT_FACTION_REDPACK_ITEM, [this] { faction_.c11475(); });
        on(EVENT_FACTION_REDPACK_QUOTA, [this](const msg::s11480& d) {
            setText("Text_ShengYuCiShu", fmt::format("今日还可发{}个红包，共{}元宝", d.times(), d.gold()));
        });
        on([this](const msg::s11476&) { ask_.answered(); });
        on([this](const msg::s11477&) { ask_.answered(); });
        // The quota counts by the day, so it is asked for again when the day changes.
        on(EVENT_IN_THE_SMALL_HOURS_24, [this] { faction_.c11480(); });
        faction_.c11475();
        faction_.c11480();
    }

private:
    // The order of the values is the order on the screen, because show sorts by status from low to
    // high.
    enum Status { Unshared = 1, Open, Over };

    void show(const msg::s11475& d) {
        // Reversed first and then sorted stably, so that among packets of one status the later
        // entry stands higher. A (Open), B (Unshared), C (Open) become B, C, A.
        std::vector<msg::GuildRedPack> packs(d.red_list().rbegin(), d.red_list().rend());
        std::ranges::stable_sort(packs, {}, &msg::GuildRedPack::status);  // what there is to do comes first
        getControl("Text_Kong").setVisible(packs.empty());
        getControl<ListView>("ListView")
            .fill(
                *row_, packs,
                [this](Node& row, const msg::GuildRedPack& pack) {
                    const bool isOwn = pack.status() == Unshared;
                    setText(row, "Text_Name", pack.name() + "的红包");
                    setText(row, "Text_ZhuFu", pack.msg());
                    // An unshared packet has no shares to count yet and shows its gold; the others
                    // show how many shares are left.
                    setText(row, "Text_ShengYu",
                        isOwn ? fmt::format("{}元宝", pack.gold()) : fmt::format("剩余{}/{}", pack.left(), pack.cnt()));
                    auto& button = getControl<Button>(row, "Button_Kai");
                    button.setTitle(isOwn ? "发  放" : pack.status() == Open ? "领  取" : "查  看");
                    // The packet is captured by value, since packs ends with show while the button
                    // lives on.
                    setControlTouch(button, [this, pack, isOwn] {
                        // An unshared packet goes out through c11476, with the number of people
                        // that getDefaultRedPackPeople gives for its type. Open and finished ones
                        // both go through c11477.
                        ask_([&] {
                            if (isOwn)
                                faction_.c11476(
                                    pack.id(), faction_.getDefaultRedPackPeople(GetConfig("guildValue")["redPacket"][pack.type()]));
                            else faction_.c11477(pack.id(), pack.rid(), pack.srv_id(), pack.timeout());
                        });
                    });
                },
                [](const msg::GuildRedPack& pack) { return std::tuple(pack.id(), pack.timeout(), pack.rid(), pack.srv_id()); });
    }

    FactionController& faction_ = FactionController::getInstance();
    std::unique_ptr<Node> row_;
    AskOnce ask_{*this};
};

class FactionRedPackSend final : public UIer {
public:
    FactionRedPackSend() : UIer("BangPaiXiTong.FaHongBao") {
        setDialog();
        const int most = guildValue("red_max_cnt").toInt(), vip = guildValue("send_buy_vip").toInt();
        count_.setRange(1, most);
        // Starts with one share for each member, kept within the range: with a most of 50, a guild
        // of 80 starts at 50, and a count of 0 starts at 1.
        count_.setValue(std::min(most, std::max(FactionController::getInstance().factionInfo.role_count(), 1)));
        // The least gold is the greatest number of shares, so there is at least one gold for each
        // share whatever the two pickers say.
        gold_.setRange(most, guildValue("each_gold_max").toInt());
        gold_.setValue(guildValue("each_gold_max").toInt() / 2);
        setText("Text_Vip", fmt::format("VIP{}可发红包", vip));
        // The hint and the button use the same limit from opposite sides: below it the hint shows
        // and the button is off.
        getControl("Text_Vip").setVisible(RoleController::getInstance().roleBaseVo.vip_lv < vip);
        getControl<Button>("ButtonYes").setEnabled(RoleController::getInstance().roleBaseVo.vip_lv >= vip);
        setControlTouch("ButtonYes", &FactionRedPackSend::send);
    }

private:
    // No answer tells how it went: a second tap would give another one.
    void send() {
        const std::string& wish = getControl<TextField>("Input_ZhuFu").text();
        if (GM::filterSensitiveWords(wish)) return Message::showMsg("祝福语中含有敏感词");
        // True means that the gold does not suffice; the panel then stays open with what was
        // entered.
        if (GM::showItemSourceTips({Price("gold", gold_.value())})) return;
        FactionController::getInstance().c11479(gold_.value(), count_.value(), wish);
        close();
    }

    CountPicker gold_{getControl("Picker_JinE")}, count_{getControl("Picker_GeShu")};
};

WINDOW("faction.FactionRedPackOpen", FactionRedPackOpen)
WINDOW("faction.FactionRedPackSend", FactionRedPackSend)
