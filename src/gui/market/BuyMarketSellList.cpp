// Purchase requests of one kind of goods. The player sells to those of others, and takes back the own ones.
#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/market/MarketList.h"
#include "market.pb.h"

namespace {

constexpr int kTips = 416;

MarketController& market() { return MarketController::getInstance(); }

// Both must match: rid alone could take a player of another server for this role.
bool isOwn(const MarketGoods& request) {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    return request.rid == role.rid && request.srv_id == role.srv_id;
}

}  // namespace

// Works in two ways, told apart by isPaged(): requests of others come page by page and can be sold
// to, while the player's own come in one answer and can be withdrawn.
class BuyMarketSellList final : public MarketList {
public:
    explicit BuyMarketSellList(const Args& args) : MarketList("ShiChangQiuGou.QiuGou2", args.get<MarketQuery>(), kindOf(args)) {
        // Request groups are numbered from RequestGroups on, so the difference is the plain group
        // of goods. Groups 1 and 2 get another heading than the rest, matching the choice made for
        // Score1 in showRow().
        const int goodsGroup = query_.group - MarketConfig::RequestGroups;
        setText("TextDanJia", goodsGroup == 1 || goodsGroup == 2 ? Language::get("market", 32) : Language::get("rank", 11));
        for (const char* control : {"TextZongJia", "ImageShangJianTou2"}) setControlTouch(control, [this] { sort(); });
        on([this](const msg::s11534& d) { take(d.goods()); });
        // Own requests must not get into a list of other players' requests, so a paged window
        // ignores this answer.
        on([this](const msg::s11536& d) {
            if (!isPaged()) take(d.goods());
        });
        on([this](const msg::s11538& d) { answered(d, 26); });
        on([this](const msg::s11539& d) { answered(d, 34); });
        if (!isPaged()) setText("TextTips_2", "您还没有发布求购");
        on(EVENT_ROLE_INIT, &BuyMarketSellList::load);  // after a lost connection some may be gone
        load();
    }

private:
    // Static, because it is called for the arguments of the base, before there is an object.
    static const Value& kindOf(const Args& args) {
        return MarketConfig::getBuySmallType(args.get<MarketQuery>().group, args.get<MarketQuery>().goodsType);
    }

    void ask(const MarketQuery& query) override { market().c11534(query); }
    bool isPaged() const override { return query_.group != MarketConfig::OwnRequests; }

    // The own requests are asked for directly, not through begin(), so this is not counted as an
    // open request; received() then takes the answer as a new list.
    void load() {
        if (isPaged()) begin(query_.sort);
        else market().c11536();
    }
    // The arrow turns first and is read afterwards: from unflipped it goes to order 2, with the
    // next touch back to 1.
    void sort() {
        Node& arrow = getControl("ImageShangJianTou2");
        arrow.setFlipped(false, !arrow.flippedY());
        begin(arrow.flippedY() ? 2 : 1);
    }

    void showRow(Button& row, const MarketGoods& request) override {
        const Value& wanted = MarketConfig::getBuyItemDataByItemBid(request.bid);
        const int group = wanted["groupId"].toInt();
        const auto tell = [bid = request.bid] { ItemTips{.bid = bid, .uiId = kTips}.show(); };
        showMarketItem(row, request, request.quantity).setCallBack(tell);
        setControlTouch(row, tell);
        // An item that is not in the catalogue has no row there, and its field stays empty.
        setText(row, "Score1", wanted ? MarketController::getItemStageOrLevel(group == 1 || group == 2, wanted) : "");
        setText(row, "Score2", std::to_string(request.price));
        setText(row, "Text_QiuGouZhe", request.name);
        getControl(row, "Button_CaoZuo").setVisible(!isOwn(request));
        getControl(row, "Button_CaoZuo2").setVisible(isOwn(request));
        // The handler holds a copy of the request, as the list behind the reference changes when
        // further pages arrive or entries are removed.
        setControlTouch(getControl(row, "Button_CaoZuo"), [this, request] { sell(request); });
        // Nothing is sent before the dialog calls back. The row stays until the server's answer
        // removes it through answered().
        setControlTouch(getControl(row, "Button_CaoZuo2"), [request] {
            SysDialogNewBox::show({.msg = ::fill(Language::get("market", 22), ItemConfig::infoOf(request.bid).name, request.quantity),
                .type = SysDialogNewBox::YesNo,
                .callback = [id = request.goods_id] { market().c11538(id); }});
        });
    }

    void sell(const MarketGoods& request) {
        const bool differ = ItemConfig::isEquipItem(request.bid) || ItemConfig::isDecoration(request.bid);  // one piece from the other
        UIManager::addPanel(*this, create(differ ? "market.SelectSellItem" : "market.PlayerSellLayer", Args(request)));
    }

    // Shared by two messages with the same fields. Code 1 confirms and drops the row, code 0 shows
    // the server's own text and keeps it, and other codes pass without a word.
    template <class Answer> void answered(const Answer& d, int done) {
        if (d.code() == 1) Message::showMsg(Language::get("market", done)), remove(d.goods_id());
        if (d.code() == 0) Message::showMsg(d.msg());
    }
};

WINDOW("market.BuyMarketSellList", BuyMarketSellList)
