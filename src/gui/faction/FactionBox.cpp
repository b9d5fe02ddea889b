// The guild's store: members donate equipment for points, and take pieces for them.
#include <algorithm>

#include "controls/BagBox.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/UIManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemChoice.h"
#include "gui/common/ItemTipsEquip.h"

namespace {

constexpr int kStored = 34601, kHeld = 34602;  // openers of the tips
constexpr size_t kRecordsMost = 50;

// Builds a message with just the bid and the star, the two fields handed to storeScore(). The key
// picks the price for taking the piece, costScore, or the reward for giving it, donateScore.
int64_t scoreOf(const BagItem& item, std::string_view key) {
    msg::BagItem piece;
    piece.set_bid(item.bid);
    piece.set_chuanqi_star(item.chuanqi_star);
    return FactionController::storeScore(piece)[key].toInt64();
}

// The opener tells the two sides of the window apart, and a comparison is asked for just with
// pieces from the store.
void showTips(const BagItem& item, int opener) {
    ItemTips{.bid = item.bid, .item = item, .uiId = opener, .custom = {.compare = opener == kStored}}.show();
}

// Type 1 is a donation, 2 an exchange, and any other counts as clearing. The names are escaped
// because the line is markup: a member's name with a tag in it would otherwise change how the line
// looks.
std::string told(const msg::GuildBoxRecord& one) {
    const char* done = one.type() == 1 ? "捐献了" : one.type() == 2 ? "兑换了" : "清理了";
    return fmt::format(
        "{}{}<font color='{}'>{}</font>", escapeMarkup(one.name()), done, "#5AE2A6", escapeMarkup(ItemConfig::infoOf(one.item_bid()).name));
}

}  // namespace

class FactionBox final : public UIer {
public:
    FactionBox() : UIer("BangPaiXiTong.CangKu") {
        // The box is given pointers into goods_, not copies. Changing the vector can leave them
        // dangling, so each handler that touches goods_ must call refresh() on stored_ afterwards,
        // to have them fetched again.
        stored_ = getControl("Node_CangKu")
                      .make<BaseBagBox>(BagBoxKind{.getAllBagData = [this] { return pointers(goods_); },
                          .onSelectGrid = [](const BagItem& item) { showTips(item, kStored); },
                          .cells = 25});
        // The role's own side takes its list from the bag controller, so nothing here has to be
        // kept for it.
        getControl("Node_BeiBao")
            .make<BaseBagBox>(BagBoxKind{.getAllBagData = [] { return RoleBagController::getInstance().getFactionBoxList(); },
                .onSelectGrid = [](const BagItem& item) { showTips(item, kHeld); },
                .perLine = 4,
                .cells = 20});
        // The goods are read at the touch, so the clearing window starts from the store as it is
        // then.
        setControlTouch("Button_QingLi", [this] { UIManager::addPanel(*this, create("faction.FactionBoxClear", Args(goods_))); });
        getControl("Button_QingLi").setVisible(FactionController::getInstance().hasRight("manage_store"));
        // The whole store anew, which replaces what was held. The records go as well, because
        // their handler just adds: those sent again after another request would otherwise stand
        // there twice.
        on(EVENT_FACTION_BOX_ITEMS, [this](const std::vector<msg::BagItem>& items) {
            goods_.clear();
            records_.clear();
            for (const auto& item : items) goods_.push_back(BagItem::of(item));
            stored_->refresh();
        });
        on(EVENT_FACTION_BOX_ITEM_ADD, [this](const msg::s11436& d) {
            goods_.push_back(BagItem::of(d.item()));
            stored_->refresh();
        });
        on(EVENT_FACTION_BOX_ITEM_DEL, [this](const std::vector<int64_t>& gone) {
            // Several pieces may go at once. Ids that are not in the list are passed over.
            std::erase_if(goods_, [&gone](const BagItem& item) { return std::ranges::find(gone, item.id) != gone.end(); });
            stored_->refresh();
        });
        on(EVENT_FACTION_BOX_REWORDS, [this](const std::vector<msg::GuildBoxRecord>& records) {
            // Each record goes to the front, so A, B, C in a message end up as C, B, A before the
            // older ones. Cutting the list to 50 then drops the oldest, at its end.
            for (const auto& one : records) records_.insert(records_.begin(), one);
            if (records_.size() > kRecordsMost) records_.resize(kRecordsMost);
            showRecords();
        });
        on(EVENT_ROLE_INIT, &FactionBox::shownAgain);  // after a lost connection
        on(EVENT_ROLE_ASSETS_CHANGE, &FactionBox::showScore);
        showScore();
        // The request comes last, when the handlers for its answer are in place.
        shownAgain();
    }
    // Asks for the store anew, since it may have changed while the window was out of sight. The
    // constructor and a new login take the same way.
    void shownAgain() override { FactionController::getInstance().c11435(); }

private:
    // The pointers are good until the given vector is next changed.
    static std::vector<const BagItem*> pointers(const std::vector<BagItem>& items) {
        std::vector<const BagItem*> all;
        for (const BagItem& item : items) all.push_back(&item);
        return all;
    }
    void showScore() { setText("Num_JiFen", std::to_string(RoleController::getInstance().roleAssetsVo.gstore_score)); }
    // Rebuilds the list from records_. The width is set before a line is pushed, so that long ones
    // can wrap within the list.
    void showRecords() {
        auto& list = getControl<ListView>("ListView_JiLu");
        list.clear();
        for (const auto& one : records_) {
            auto text = std::make_unique<RichText>(told(one), 18);
            text->setWidth(list.size().width);
            list.push(std::move(text));
        }
    }

    BaseBagBox* stored_;
    std::vector<BagItem> goods_;
    std::vector<msg::GuildBoxRecord> records_;  // the newest first
};

// Officers remove what nobody wants.
class FactionBoxClear final : public ItemChoice {
public:
    // The window works on its own list of goods, taken when it opens, and does not follow later
    // changes of the store. It closes once the server reports success with code 1; after another
    // code it stays open with the choice as it was. It also closes when the connection is lost.
    explicit FactionBoxClear(const Args& args)
        : ItemChoice("BangPaiXiTong.QingLi", 0, "兑换积分"), goods_(args.get<std::vector<BagItem>>()) {
        on([this](const msg::s11438& d) {
            if (d.code() == 1) close();
        });
        on(EVENT_NETWORK_CLOSE, &FactionBoxClear::close);
    }

private:
    std::vector<BagItem> offered() const override { return goods_; }
    int64_t worth(const BagItem& item) const override { return scoreOf(item, "costScore"); }
    // Just the ids are sent. Closing is left to the answer.
    void confirm(const std::vector<BagItem>& chosen) override {
        std::vector<int64_t> ids;
        for (const BagItem& item : chosen) ids.push_back(item.id);
        FactionController::getInstance().c11438(ids);
    }

    const std::vector<BagItem> goods_;
};

// The tips of a piece in the store, and of one that the role could donate.
class FactionBoxItemTips final : public ItemTipsEquip {
public:
    explicit FactionBoxItemTips(const Args& args) : ItemTipsEquip(args) {
        // Without an item there is no price to work out, so the plain tips remain.
        if (!item()) return;
        const int64_t price = scoreOf(*item(), "costScore"), held = RoleController::getInstance().roleAssetsVo.gstore_score;
        pushTitle("兑换所需");
        // Having exactly the price is enough: 300/300 is green, 299/300 red.
        pushText(fmt::format("仓库积分 {}/{}", held, price), held < price ? GameConfig::RED : GameConfig::GREEN);
    }
};

// The counterpart for a piece in the bag. It reads donateScore and compares it with nothing, since
// giving costs no points.
class FactionBoxItemTipsEx final : public ItemTipsEquip {
public:
    explicit FactionBoxItemTipsEx(const Args& args) : ItemTipsEquip(args) {
        if (!item()) return;
        pushTitle("捐献可得");
        pushText(fmt::format("仓库积分 +{}", scoreOf(*item(), "donateScore")), GameConfig::GREEN);
    }
};

WINDOW("faction.FactionBox", FactionBox)
WINDOW("faction.FactionBoxClear", FactionBoxClear)
WINDOW("faction.FactionBoxItemTips", FactionBoxItemTips)
WINDOW("faction.FactionBoxItemTipsEx", FactionBoxItemTipsEx)
TIPS_BUTTON(GuildExchange, [](const BagItem& item) { FactionController::getInstance().c11437(item.id, 1); })
TIPS_BUTTON(GuildDonate, [](const BagItem& item) { FactionController::getInstance().c11436(item.id); })
