// Gives flowers: to whom, which ones, and buys them when none are held.
#include "controls/ItemIcon.h"
#include "core/config/FlowerConfig.h"
#include "core/config/ShopConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/social/FlowerController.h"
#include "ctrl/social/FriendsController.h"
#include "engine/base/Format.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kUi = 200, kReceived = 201;
// Message ids for SysDialogNewBox: the first asks before giving to someone who is no friend, the
// second asks before buying and takes the price as its parameter.
enum Notice { kStranger = 46000, kBuys = 46001 };

int64_t held(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }

}  // namespace

// The choice lives in curPlayer_ and curFlower_, which the two drop-down lists change through
// selectPlayer() and selectFlower(). The give button then runs onGiveFlower(), give() and send()
// in that order, and each of the first two may put a question in between.
class GiveFlower final : public UIer {
public:
    // May be given a player, and the flower to begin with.
    explicit GiveFlower(const Args& args) : UIer("QinMiDu.SongHua"), row_(takeRow("PanelItem")) {
        setDialog();
        // Twice the stage in both directions, so that a tap beside an open list lands on the mask
        // and closes the list.
        getControl("PanelMask").setSize(Stage::size().width * 2, Stage::size().height * 2);
        setControlTouch("PanelMask", &GiveFlower::resetUI);
        setControlTouch("ButtonHaoYou", [this] { drop("ImageHaoYouBg", "ButtonHaoYou"); });
        setControlTouch("ButtonXianHua", [this] { drop("ImageXianHuaBg", "ButtonXianHua"); });
        setControlTouch("Button_1", &GiveFlower::onGiveFlower);
        initPlayerList(args.get<OtherPlayer>());
        // An unknown flower falls back to the first configured one, so curFlower_ is set before a
        // bag change can ask for its number.
        const Value& wanted = FlowerConfig::getFlowerDataByBid(args.get<int>(1));
        selectFlower(wanted ? wanted : FlowerConfig::getFlowerList().at(0));
        on(EVENT_ROLE_BAG_CHANGE, &GiveFlower::updateFlowerNum);
        on([this](const msg::s10975&) { ask_.answered(); });
    }

    void removeUI(bool sound) override {
        UIer::removeUI(sound);
        // What was received is kept while window 201 is running, and reset otherwise.
        if (!UIManager::getRunningUILayer(kReceived)) FlowerController::getInstance().resetFlower(FlowerController::Received);
    }

private:
    // Friends come first, and the given player is added at the end only if no friend. A rid of 0
    // means that nobody was given.
    void initPlayerList(const OtherPlayer& target) {
        std::vector<OtherPlayer> players;
        for (const FriendInfo& one : FriendsController::getInstance().getFriendList())
            players.push_back({.rid = one.rid, .srv_id = one.srv_id, .name = one.name});
        if (target.rid && !isFriend(target)) players.push_back(target);
        // The first player is taken because curPlayer_ is still empty, and the target replaces it
        // when its turn comes. With friends A and B and the target B, A is selected and then B;
        // without a target it stays A. With no players at all the rid stays 0, which
        // onGiveFlower() refuses.
        for (const OtherPlayer& player : players)
            if (!curPlayer_.rid || (player.rid == target.rid && player.srv_id == target.srv_id)) selectPlayer(player);
        getControl<ListView>("ListView_HaoYou").fill(*row_, players, [this](Node& row, const OtherPlayer& player) {
            setText(row, "Name", player.name);
            // The player is captured by value, since the vector is local and gone when the row is
            // tapped.
            setControlTouch(row, [this, player] { selectPlayer(player); });
        });
    }
    static bool isFriend(const OtherPlayer& player) { return FriendsController::getInstance().isFriend(player.rid, player.srv_id); }

    void selectPlayer(const OtherPlayer& player) {
        curPlayer_ = player;
        setText("playerName", player.name);
        resetUI();
    }

    void selectFlower(const Value& flower) {
        curFlower_ = flower["itemBid"].toInt();
        setText("flowerName", flower["name"].text());
        setText("Text_QinMiDu", fill(Language::get("marry", 40), flower["intimacy"].toInt()));
        ItemIcon::in(getControl("ImageItemBG"), curFlower_).setItemTipEx(kUi);
        resetUI();
        updateFlowerNum();
    }

    // The whole list is filled again and not just the number of the chosen flower, because each
    // row also shows how many are held.
    void updateFlowerNum() {
        setText("Num", fill(Language::get("marry", 41), held(curFlower_)));
        getControl<ListView>("ListView_XianHua").fill(*row_, FlowerConfig::getFlowerList().items(), [this](Node& row, const Value& flower) {
            const int bid = flower["itemBid"].toInt();
            setText(row, "Name", fill("%s（%d）", flower["name"].text(), held(bid)));
            setControlTouch(row, [this, bid] { selectFlower(FlowerConfig::getFlowerDataByBid(bid)); });
        });
    }

    void drop(const char* list, const char* arrow) {
        // Closes the other list first, so that at most one is open, and turns both arrows back
        // before this one is flipped.
        resetUI();
        getControl("PanelMask").setVisible(true);
        getControl(list).setVisible(true);
        getControl(arrow).setFlipped(false, true);
    }
    void resetUI() {
        for (const char* hidden : {"PanelMask", "ImageHaoYouBg", "ImageXianHuaBg"}) getControl(hidden).setVisible(false);
        for (const char* arrow : {"ButtonHaoYou", "ButtonXianHua"}) getControl(arrow).setFlipped(false);
    }

    void onGiveFlower() {
        if (!curPlayer_.rid) return Message::showMsg(Language::get("marry", 42));
        if (isFriend(curPlayer_)) give();
        else
            SysDialogNewBox::show({.msgId = kStranger, .callback = [self = Weak(this)] {
                                       // The dialog holds only a weak pointer: if the window has
                                       // gone by the time of the answer, nothing is given.
                                       if (self) self->give();
                                   }});
    }
    // With at least one flower held, one is sent at once through ask_. With none, the shop entry
    // supplies the price for the question, and a flower without an entry ends in a message.
    void give() {
        if (held(curFlower_) > 0) return ask_([this] { send(false); });
        const Value& goods = ShopConfig::getShopItemInfoByBid(curFlower_, ShopConfig::Flowers);
        if (!goods) return Message::showMsg(Language::get("common", 11));
        SysDialogNewBox::show({.msgId = kBuys, .params = {goods["price"].toText()}, .callback = [self = Weak(this)] {
                                   if (!self) return;
                                   // Sends before closing, as send() reads the player and the
                                   // flower from this window.
                                   self->send(true);
                                   self->close();
                               }});
    }
    void send(bool isAuto) { FlowerController::getInstance().c10970(curPlayer_.rid, curPlayer_.srv_id, curFlower_, isAuto); }

    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
    OtherPlayer curPlayer_;
    int curFlower_ = 0;
};

WINDOW("flower.GiveFlower", GiveFlower)
