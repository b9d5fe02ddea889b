// To give a wedding: its time and its guests; and what one does at a wedding.
#include <algorithm>

#include "controls/ButtonList.h"
#include "controls/CellList.h"
#include "controls/Price.h"
#include "core/config/ItemConfig.h"
#include "core/config/MarryConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"
#include "gui/chat/ChatCellManager.h"

namespace {

// The message that givePacket() puts before the player, with the amount filled in, before any
// packet is sent.
constexpr int kGift = 46012;  // a notice
// eat() looks for map elements whose bid equals this one.
constexpr int kDish = 20641;  // a thing

MarryController& marriage() { return MarryController::getInstance(); }
const Value& misc(const char* key) { return MarryConfig::getMiscCnfByKey(key); }

}  // namespace

// Lets the couple pick a time. The window opens without rows: the constructor asks with c13020,
// and show() builds them when s13020 arrives. A tap on a free time sends c13021, whose answer
// either closes the window or has the list asked for again.
class MarryBook final : public UIer {
public:
    MarryBook() : UIer("JieHunXiTong.YuYue"), times_(getControl<ListView>("ListView_ShiJian"), takeRow("Row_Hang")) {
        setDialog();
        on([this](const msg::s13020& d) { show(d); });
        // ask_ is told first, so that a further try is possible if the window stays. Code 1 closes
        // it; after any other code the list is fetched again, since the rows may no longer match
        // what the server holds.
        on([this](const msg::s13021& d) {
            ask_.answered();
            d.code() == 1 ? close() : marriage().c13020();
        });
        on(EVENT_NETWORK_CLOSE, &MarryBook::close);
        // The day words are worked out only when show() runs, so rows left standing over midnight
        // would name the wrong day.
        on(EVENT_IN_THE_SMALL_HOURS_24, [] { marriage().c13020(); });  // tomorrow is today
        // Sent last, when the handler that takes the answer is in place.
        marriage().c13020();
    }

private:
    void show(const msg::s13020& d) {
        times_.fill(std::vector(d.list().begin(), d.list().end()), [this](Node& cell, const msg::WeddingTime& time) {
            // Compares dates, not spans of hours. At 23:30 a wedding at 00:30 is an hour away and
            // still counts as tomorrow. Any date but today's gets the word for tomorrow, so the
            // list is expected to cover these two days only.
            const bool isToday = TimeUtils::convertTimeStampToDateStr3(time.begin()) ==
                TimeUtils::convertTimeStampToDateStr3(GM::getCurServerTime());
            control<Label>(cell, "Text_Shi").setText((isToday ? "今天 " : "明天 ") + TimeUtils::convertTimeStampToDateStr4(time.begin()));
            auto& state = control<Label>(cell, "Text_Zhuang");
            state.setText(time.is_taken() ? "已被预约" : "可预约");
            cell.setOpacity(time.is_taken() ? 130 : 255);
            // The time is copied into the handler, for the message it came from does not outlast
            // this call. Taken rows keep their tap, which explains the refusal instead of sending
            // a request.
            cell.onTap([this, time] {
                if (time.is_taken()) return Message::showMsg("该时间已有仙友举办婚礼");
                ask_([&] { marriage().c13021(time.begin()); });
            });
        });
    }

    CellList times_;
    const AskOnce ask_{*this};
};

// Lists the friends who can be asked to the wedding. Guests come from the marriage data and
// friends from FriendsController; show() joins the two each time either changes. The answer s13022
// only releases ask_; a row turns to invited when the next refresh finds the friend among the
// guests.
class MarryInvite final : public UIer {
public:
    MarryInvite() : UIer("JieHunXiTong.BinKe"), row_(takeRow("ButtonHaoYou")) {
        setDialog();
        showPrice(getControl("Price"), "gold_bind", misc("marry_invite_gold").toInt());
        on(EVENT_FRIEND_LIST_UPDATE, refresh_);
        // The refresh is wrapped because this handler is given a message, which show() has no use
        // for: it reads the controllers.
        on([refresh = refresh_](const msg::s13000&) { refresh(); });
        on([this](const msg::s13022&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        const auto& guests = marriage().marriage.wedding().guests();
        setText("Text_Shu", fmt::format("已邀请：{}/{}", guests.size(), misc("marry_invite_times").toInt()));
        // A copy, so that taking out the spouse below leaves the friend list of the controller
        // whole.
        std::vector<FriendInfo> friends = FriendsController::getInstance().getFriendList();
        std::erase_if(friends, [](const FriendInfo& one) { return marriage().isMarryObj(one.rid, one.srv_id); });
        getControl<ListView>("ListView_HaoYou")
            .fill(
                *row_, friends,
                [&](Node& row, const FriendInfo& who) {
                    ChatCellManager::getInstance().fillFriendCell(row, who, ChatCellManager::Friends);
                    const bool isInvited = std::ranges::count(guests, who.rid, &msg::MarryRole::rid) > 0;
                    getControl(row, "ButtonMenu").setVisible(false);
                    getControl(row, "Image_YiYaoQing").setVisible(isInvited);
                    // An invited friend shows the image in place of this button, so exactly one of
                    // the two is visible.
                    Node& invite = getControl(row, "ButtonTongYi");
                    invite.setVisible(!isInvited);
                    setText(invite, "Text1", "邀  请");
                    // Both ids are copied: who belongs to the local vector, which is gone by the
                    // time of a tap.
                    setControlTouch(invite, [this, rid = who.rid, srvId = who.srv_id] { ask_([&] { marriage().c13022(rid, srvId); }); });
                },
                &FriendInfo::rid);
    }

    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
    const Refresh refresh_{*this, [this] { show(); }};
};

// Beside the map.
class MarryScene final : public UIer {
public:
    // Every button either sends a request or opens a choice; none changes the counts itself. These
    // come from marriage().scene, which show() reads again after s13033 and once a second.
    MarryScene() : UIer("JieHunXiTong.HunLi") {
        bind({.left = 20, .shift = {0, 20}});
        setControlTouch("Button_YiShi", [] { marriage().c13034(); });
        setControlTouch("Button_XiYan", &MarryScene::eat);
        setControlTouch("Button_YanHua", &MarryScene::chooseFirework);
        setControlTouch("Button_HongBao", &MarryScene::givePacket);
        setControlTouch("Button_QiangHongBao", [] {
            // Takes the first packet of the list. The button is hidden while there is none, but
            // the list is checked again here, as packets(0) needs at least one.
            if (marriage().scene.packets_size()) marriage().c13038(marriage().scene.packets(0));
        });
        on([refresh = refresh_](const msg::s13033&) { refresh(); });
        on([](const msg::s13037& d) { Message::showMsg(fmt::format("{}派发了{}元宝的红包，快来抢！", d.name(), d.gold())); });
        // show() also compares the server time with begin_time, so without this tick the ceremony
        // button would stay grey until the next message.
        every(1, [this](double) { show(); });  // the ceremony ends by the clock
        show();
    }

private:
    void show() {
        const msg::s13033& scene = marriage().scene;
        const int most = misc("marry_max_food").toInt();
        setText("Text_XinRen", fmt::format("{} ♥ {}", scene.boy().name(), scene.girl().name()));
        setText("Text_BinKe", fmt::format("到场宾客：{}", scene.guests()));
        setText("Text_XiYan", fmt::format("品尝喜宴：{}/{}", scene.food(), most));
        // Only the couple sees this button, and only until the formal part has begun. It is grey
        // before begin_time and loses the grey in the very second that time is reached.
        getControl("Button_YiShi").setVisible(marriage().isOwnWedding() && !scene.formal_begin());
        getControl<Button>("Button_YiShi").setGrey(GM::getCurServerTime() < scene.begin_time());
        // Food stops at the limit: with a limit of 10, a count of 9 leaves the button on and 10
        // turns it off. It is also off during the ceremony.
        getControl<Button>("Button_XiYan").setEnabled(scene.food() < most && !marriage().isCeremony());
        getControl("Button_QiangHongBao").setVisible(scene.packets_size() > 0);
        constexpr float kHead = 114, kButton = 56;  // as high as its buttons need
        // Three buttons are counted as fixed and the other two add 1 each when visible: 114 + 56 ×
        // 3 = 282 with neither, 338 with one, 394 with both. The visibility has to be set before
        // this is computed.
        setSize(size().width,
            kHead + kButton * static_cast<float>(3 + getControl("Button_YiShi").isVisible() + getControl("Button_QiangHongBao").isVisible()));
    }

    // From the nearest table.
    static void eat() {
        // Without a role, or without a dish on the map, nothing happens. Otherwise the role is
        // only set moving towards the dish; the count of food is not touched here.
        Role* role = GetRole();
        Elem* dish = role ? nearest(EntityManager::getInstance().getElements(), role->position(), kAnywhere,
                                [](const Elem& one) { return one.getInfo()->bid == kDish; })
                          : nullptr;
        if (dish) role->moveToElement(dish);
    }

    // Offers the kinds of firework that the player holds, each with its count. Picking one sends
    // c13023 with its bid.
    static void chooseFirework() {
        std::vector<ButtonList::Entry> held;
        for (const Value& bid : misc("marry_fireworks").items())
            if (const int64_t count = Hooks::bagItemNum(bid.toInt()))
                held.push_back({fmt::format("{}×{}", ItemConfig::getItemByBid(bid.toInt())->name, count),
                    [item = bid.toInt()] { marriage().c13023(item); }});
        // With nothing held, the player is shown where to get the first kind of the config, and
        // the test of rows below keeps an empty list from opening. The config must name at least
        // one kind for at(0).
        if (held.empty()) GM::showItemSourceTips({Price(misc("marry_fireworks").at(0).toInt(), 1)});
        const auto rows = static_cast<float>(held.size());
        if (rows > 0) UIManager::addTipLayer(std::make_unique<ButtonList>(rows, std::move(held)));
    }

    // Two steps: the list offers the amounts of the config, and the chosen one goes into a dialog.
    // Only the callback of that dialog sends c13036. The amount is copied from handler to handler,
    // as the loop is long over by then.
    static void givePacket() {
        std::vector<ButtonList::Entry> amounts;
        for (const Value& gold : misc("marry_red_packet").items())
            amounts.push_back({fmt::format("{}元宝", gold.toInt()), [amount = gold.toInt()] {
                                   SysDialogNewBox::show({.msgId = kGift, .params = {std::to_string(amount)}, .callback = [amount] {
                                                              marriage().c13036(amount);
                                                          }});
                               }});
        const auto rows = static_cast<float>(amounts.size());
        UIManager::addTipLayer(std::make_unique<ButtonList>(rows, std::move(amounts)));
    }

    const Refresh refresh_{*this, [this] { show(); }};
};

WINDOW("marry.MarryBook", MarryBook)
WINDOW("marry.MarryInvite", MarryInvite)
WINDOW("marry.MarryScene", MarryScene)
