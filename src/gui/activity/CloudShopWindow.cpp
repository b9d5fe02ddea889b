/*
 * Draws a shop whose state lives in the CloudShop it is given: taps send requests, and the shop's
 * events bring the window up to date. Two clocks run beside that, one to the end of the period and
 * one to the hour at which the purchase limit falls away. The winners' window draws once, from the
 * message in its arguments.
 */
#include "gui/activity/CloudShopWindow.h"

#include <algorithm>

#include "controls/Countdown.h"
#include "controls/RewardIcons.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"

namespace {

constexpr int kPrizeLight = 9102;

// Shows the first item alone; without items the place is hidden and nothing is indexed.
void showPrize(Node& place, const auto& items, int uiId) {
    place.setVisible(!items.empty());
    if (!items.empty()) RewardIcons::in(place, Reward::of(items[0]), uiId).setQualityEffect(kPrizeLight);
}

}  // namespace

CloudShopWindow::CloudShopWindow(std::string_view layout, CloudShop& shop, const Use& use)
    : UIer(layout), shop_(shop), uiId_(use.uiId), buyer_(takeRow("Panel_JiLu")) {
    setControlTouch("Button_Tips", [rule = use.rule] { UIManager::addTipLayer(create("DungRuleTips", Args(rule))); });
    // The reply comes through events.result below, which opens the winners' window, or shows a
    // message if there are none.
    setControlTouch("Button_ShangQiJiangLi", [this] { shop_.c13696(); });
    setControlTouch("Button_Buy", [this] { ask_([this] { shop_.c13697(); }); });
    on(shop.events.status, [this] { shop_.c13695(); });  // another period: all is new
    on(shop.events.info, &CloudShopWindow::show);
    on(shop.events.buy, &CloudShopWindow::show);
    // Takes a copy of the number, as use is a reference that need not outlive the constructor.
    on(shop.events.result, [winners = use.winners](const msg::s13696& d) {
        if (d.roles_size()) UIManager::loadUILayer(winners, d);
        else Message::showMsg(Language::get("rechargeAct", 35));
    });
    on([this](const msg::s13697& d) {
        ask_.answered();
        if (!d.code()) shop_.c13695();  // others were faster
    });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {use.dot, false});
    shop.c13695();
    // Draws what the shop already holds; events.info draws it again once newer data is there.
    show();
}

void CloudShopWindow::show() {
    const msg::s13695& info = shop_.info;
    showPrize(getControl("Image_SuperShow"), info.items(), uiId_);
    RewardIcons::in(*this, "Image_Show{}", Reward::list(info.buy_items()), uiId_);
    setText("Text_Yuan", std::to_string(info.cost_gold()));
    setText("Text_ShengYuFenShu", std::to_string(info.world_rest_num()));
    setText("Text_BuyNum", std::to_string(info.buy_num()));
    setText("Text_Limit", fmt::format("{}/{}", info.buy_num(), info.limit_num()));
    setText("Text_Timetips", fmt::format("{:02}:00", info.no_limit_hour()));
    showLimit();
    showTime();

    auto& list = getControl<ListView>("ListView_BuyRecord");
    // Reversed, and then scrolled to the end: records A, B, C are listed as C, B, A with A in
    // view.
    const std::vector<std::string> buyers(info.buy_records().rbegin(), info.buy_records().rend());
    list.fill(*buyer_, buyers, [](Node& line, const std::string& name) {
        const bool isOwn = name == RoleController::getInstance().roleBaseVo.name;
        // The name goes into markup, so it is escaped, or a "<" in it would be read as a tag.
        control<RichText>(line, "Text_JiLu")
            .setText(fmt::format(
                "<font color='{}'>{}</font>", isOwn ? "#F0FAFF" : "#FFDC9A", fill(Language::get("rechargeAct", 31), escapeMarkup(name))));
    });
    list.jumpToPercent(100);
}

// Runs on each redraw and once more when the countdown ends. By then the end is no longer later
// than now, so the button is disabled, and the request after it asks for the shop's new state.
void CloudShopWindow::showTime() {
    const bool isOpen = shop_.end() > GM::getCurServerTime();
    auto& time = getControl<Label>("Text_DaoJiShi");
    getControl<Button>("Button_Buy").setEnabled(isOpen);
    if (isOpen)
        return Countdown::show(time, shop_.end(), [this] {
            showTime();
            shop_.c13695();
        });
    Countdown::hide(time);
    time.setVisible(true);
    time.setText(Language::get("rechargeAct", 32));
}

// Until that hour of the day everybody gets only so many.
void CloudShopWindow::showLimit() {
    constexpr int kHour = 3600;
    const std::tm day = Clock::local(GM::getCurServerTime());
    // Seconds until that hour today: with hour 20 at 18:30:00 it is 72000 - 66600 = 5400. From the
    // hour on it is zero or less, which hides the limit.
    const int left = shop_.info.no_limit_hour() * kHour - (day.tm_hour * kHour + day.tm_min * 60 + day.tm_sec);
    getControl("Text_Limit").setVisible(left > 0);
    setText("Text_5_0", Language::get("rechargeAct", left > 0 ? 34 : 33));
    TimerTool::remove(limit_);
    // Calculates again when it fires instead of assuming that the hour has come, so firing a
    // little early merely sets another timer. The removal above keeps repeated redraws from piling
    // timers up.
    if (left > 0) limit_ = after(left, [this] { showLimit(); });
}

CloudShopWinners::CloudShopWinners(const Args& args, int uiId) : UIer("KaiFuKuangHuan.ShangQiJiangLi") {
    const auto d = args.get<msg::s13696>();
    showPrize(getControl("Image_Item"), d.items(), uiId);

    constexpr int kShown = 3;
    constexpr float kGap = 5;
    const auto card = takeRow<Button>("Image_8");
    auto& list = getControl<ListView>("ListView_Award");
    // The list is as wide as one to three cards, with gaps only between them: three cards of 200
    // give 3 * 205 - 5 = 610. An empty list keeps the width of one.
    const auto shown = static_cast<float>(std::clamp(d.roles_size(), 1, kShown));
    list.setSize(shown * (card->size().width + kGap) - kGap, card->size().height);
    list.fill(*card, d.roles(), [this](Node& row, const msg::CloudWinner& winner) {
        setText(row, "Text_Name", winner.name());
        ResPathManager::getRoleHead({.career = winner.career(),
            .face_id = winner.face_id(),
            .rid = winner.rid(),
            .srv_id = winner.srv_id(),
            .imageHead = &getControl<Image>(row, "ImageTouXiang")});
        // Copies id and server, because winner refers into d, which ends with the constructor.
        setControlTouch(row, [id = winner.rid(), server = winner.srv_id()] { RoleController::getInstance().c10209(id, server); });
    });
}
