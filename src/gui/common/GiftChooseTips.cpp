// A gift of which the player takes one thing.
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "ctrl/items/ItemController.h"
#include "gui/common/RewardChoice.h"
#include "item.pb.h"

class GiftChooseTips final : public RewardChoice {
public:
    // The item may be the first argument or, if something else stands there, the second. Of it
    // only the kind is kept.
    explicit GiftChooseTips(const Args& args) : GiftChooseTips((args.find<BagItem>() ? args.get<BagItem>() : args.get<BagItem>(1)).bid) {}

private:
    explicit GiftChooseTips(int giftBid)
        : RewardChoice(361, ItemConfig::infoOf(giftBid).name, Reward::list(ItemConfig::getGiftByBid(giftBid))), giftBid_(giftBid) {
        // The server's words are shown for any code, but only code 1 closes: after another the
        // player can choose again.
        on([this](const msg::s10555& d) {
            Message::showMsg(d.msg());
            if (d.code() == 1) close();
        });
        on(EVENT_NETWORK_CLOSE, &GiftChooseTips::close);
    }
    // The choice is sent as the reward's seq, not as its bid.
    void take(const Reward& chosen) override { ItemController::getInstance().c10555(giftBid_, chosen.seq); }

    const int giftBid_;
};

WINDOW("common.GiftChooseTips", GiftChooseTips)
