// Flowers that have come, and the own ones that were received.
#include "controls/ItemIcon.h"
#include "core/config/FlowerConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FlowerController.h"
#include "ctrl/social/FriendsController.h"
#include "engine/base/Format.h"

namespace {

// Two windows tell of a flower, one received and one given, and share showGreeting() for words and
// icon. The helpers take any message with rid, srv_id, name and item_bid, so one body serves both
// types. From either window the player can go on to the window kGive, with the other player
// already filled in.
constexpr int kGive = 200;

bool isFriend(const auto& flower) { return FriendsController::getInstance().isFriend(flower.rid(), flower.srv_id()); }
OtherPlayer playerOf(const auto& flower) { return {.rid = flower.rid(), .srv_id = flower.srv_id(), .name = flower.name()}; }

// Rows of the table msg.
struct Greeting {
    int ofFriend, ofNeighbour, ofStranger;
};

void showGreeting(UIer& window, const auto& flower, const Greeting& greeting) {
    const auto words = [](int row) -> const std::string& { return GetConfig("msg")[row]["text"].text(); };
    const Value& row = FlowerConfig::getFlowerDataByBid(flower.item_bid());
    // The text is drawn as rich text, so the player's name is escaped; otherwise characters in it
    // could be read as markup. The server's name is treated likewise.
    const std::string who = escapeMarkup(flower.name()), &what = row["name"].text();
    std::string server = escapeMarkup(GM::getSrvName(flower.srv_id()));
    // A server whose name isn't known gets a general word, so the sentence has no gap.
    if (server.empty()) server = "远方";
    const bool isNeighbour = flower.srv_id() == RoleController::getInstance().roleBaseVo.srv_id;
    // Friendship is tested first, so a friend on another server still gets the friend's words,
    // with the intimacy. The arguments follow the table's texts: only the stranger's begins with
    // the server.
    window.getControl<RichText>("Text_HeYu")
        .setText(isFriend(flower) ? fill(words(greeting.ofFriend), who, what, row["intimacy"].toInt())
                : isNeighbour     ? fill(words(greeting.ofNeighbour), who, what, "")
                                  : fill(words(greeting.ofStranger), server, who, what, ""));
    ItemIcon::in(window.getControl("ImageItemBG"), flower.item_bid()).setItemTipEx(0);
}

}  // namespace

class GetFlower final : public UIer {
public:
    explicit GetFlower(const Args& args) : UIer("QinMiDu.ShouHua"), flower_(args.get<msg::s10971>()) {
        setDialog();
        showGreeting(*this, flower_, {8000, 8008, 8005});
        setControlTouch("Text_MoMo", &UIer::close);
        setControlTouch("Button_HuiZeng", &GetFlower::onBtnHuiZeng);
        setControlTouch("Button_HuiWen", &GetFlower::onBtnHuiWen);
    }

    // Every removal comes through here, not only the buttons. Unless a flower is being given back,
    // the controller is told that this one is done with. isGivenBack_ is read after the base has
    // run, so the object must outlive that call.
    void removeUI(bool sound) override {
        UIer::removeUI(sound);
        if (!isGivenBack_) FlowerController::getInstance().resetFlower(FlowerController::Received);
    }

private:
    void onBtnHuiZeng() {
        // Set before close(), because the removal reads it. If the window doesn't open, it stays
        // false and the flower is reset as usual.
        isGivenBack_ = UIManager::loadUILayer(kGive, playerOf(flower_));  // the next flower waits for that window
        close();
    }
    void onBtnHuiWen() {
        // With kf() 1 only a friend can be thanked; for others the tap does nothing and the window
        // stays open.
        if (flower_.kf() == 1 && !isFriend(flower_)) return;
        FlowerController::getInstance().c10972(flower_.rid(), flower_.srv_id());
        close();
    }

    // A copy of the message, since the buttons need it long after args is gone.
    const msg::s10971 flower_;
    bool isGivenBack_ = false;
};

class GiveFloweSuccess final : public UIer {
public:
    explicit GiveFloweSuccess(const Args& args) : UIer("QinMiDu.ZengSong") {
        setDialog();
        const auto flower = args.get<msg::s10975>();
        showGreeting(*this, flower, {8001, 8007, 8006});
        // The flower is captured by value, because the local ends with the constructor and the tap
        // comes later. Besides the player, the same item is handed to the next window.
        setControlTouch("Button_1", [this, flower] {
            UIManager::loadUILayer(kGive, playerOf(flower), flower.item_bid());
            close();
        });
    }
};

WINDOW("flower.GetFlower", GetFlower)
WINDOW("flower.GiveFloweSuccess", GiveFloweSuccess)
