/*
 * Builds a window from its popup configuration: the frame layout, the title, a list of tabs, the
 * help bar and a line of chat. A tab choice goes from focusOn through the tabber to tabSelected
 * and on to selected, which shows the help and calls onTabChange; there the page is made at the
 * first visit and only hidden and shown afterwards. Two indexes are kept: curUIIndex is the
 * position among the visible tabs, curLogicIndex the configured number of the tab whose page is
 * open. The constructor opens no page; ready does so unless a tab was chosen before.
 */
#include "core/pop/BaseWindow.h"

#include <algorithm>

#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/MainUIConfig.h"
#include "core/config/RuleConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/WindowServices.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Logger.h"

namespace {

constexpr int kFull = 3, kInner = 6, kInnerSide = 9;  // layout kinds: the whole screen, and tabbed pages
constexpr float kNotch = 60;
constexpr int kTipZ = 500, kFrontZ = 999;

struct Frame {
    const char *layout, *up, *down;
    int fontSize;
    bool upright = false;  // captions with one character a line
    Size tab = {};  // else that of the picture
};
// The order matters: uiType counts from 1 and picks the row at uiType - 1, so new kinds belong at
// the end.
constexpr Frame kFrames[] = {
    {"CommonUI.YiJiTanChuang", "common_btn_title_up", "common_btn_title_down", 23, false, {144, 60}},
    {"CommonUI.YiJiTanChuang2", "common_btn_title_up2", "common_btn_title_down2", 22, true, {56, 106}},
    {"CommonUI.YiJiTanChuang3", "zuoqi_btn_zuobianweixuanze", "zuoqi_btn_zuobianyixuanze", 22},
    {"CommonUI.YiJiTanChuang4", "vip_yeqian_putong", "vip_xuanzhong", 20},
    {"CommonUI.YiJiTanChuang5", "fuli_tag_zuobian_up", "fuli_tag_zuobian_down", 24},
    {"CommonUI.YiJiZiTanChuang", "common_btn_title_up", "common_btn_title_down", 23, false, {144, 60}},
    {"CommonUI.YiJiTanChuang7", "vip_yeqian_putong2", "vip_xuanzhong2", 20},
    {"CommonUI.YiJiTanChuang8", "vip_yeqian_putong", "vip_xuanzhong", 20},
    {"CommonUI.YiJiZiTanChuang2", "zuoqi_btn_zuobianweixuanze", "zuoqi_btn_zuobianyixuanze", 22, false, {156, 62}},
};

// Keeps the index into kFrames in range: with nine rows, a uiType of 0 or 10 falls back to 1.
int kindOf(const Value& popup) {
    const int kind = popup["uiType"].toInt(1);
    return kind >= 1 && kind <= static_cast<int>(std::size(kFrames)) ? kind : 1;
}
const Frame& frameOf(const Value& popup) { return kFrames[kindOf(popup) - 1]; }
bool isInner(const Value& popup) { return kindOf(popup) == kInner || kindOf(popup) == kInnerSide; }
bool hidesTabs(const Value& popup) { return popup["hideTab"].toInt() == 1; }

std::string picture(const std::string& name) { return "UIImages/" + name + ".png"; }

// Only upright captions change their colour; the others look the same in both states.
void showCaption(Button& tab, bool upright, bool selected) {
    if (auto* text = tab.find<Label>("tabText"); text && upright) text->setTextColor(selected ? Color{58, 44, 7} : Color{175, 186, 192});
}

}  // namespace

// The configuration is looked up twice because the base class needs its layout before the member
// popupCnf exists.
BaseWindow::BaseWindow(int id, const Args& args, Filter filter)
    : UIer(frameOf(MainUIConfig::getPopupById(id)).layout),
      uiId(id),
      popupCnf(MainUIConfig::getPopupById(id)),
      args_(args),
      tabber_(std::make_unique<Tabber>(this, &BaseWindow::tabSelected)) {
    if (!isInner(popupCnf)) {
        startUIEffect(GameConfig::UIType::half);
        setTouchable(true);
    }
    tabber_->playSoundId = "ui_tab";
    // The wish carries the id of the window it is meant for, so others that are open ignore it.
    on(EVENT_UI_CALLBACK, [this](const TabWish& wish) {
        if (wish.ui == uiId) focusOn(wish.index);
    });
    if (!popupCnf) {
        Logger::debug("_initWindow-没有一级弹窗的配置!", uiId, "#");
        Logger::debug("_initTabById-没有一级弹窗的配置!", uiId, "#");
        return;
    }
    dress();
    if (popupCnf["tabs"].empty()) Logger::debug("_initTabById-一级弹窗无标签!", uiId, "#");
    else setFilterMap(std::move(filter));
}

BaseWindow::~BaseWindow() = default;

// A tab chosen between the constructor and this call, such as by a TabWish, has set curUIIndex and
// is not overridden.
void BaseWindow::ready() {
    if (curUIIndex < 0) focusOn(args_.tag().first());
}

void BaseWindow::shownAgain() {
    if (UIer* page = layers[curLogicIndex].get()) page->shownAgain();
}

// Layouts differ in their controls, so each is looked for and skipped if absent. An empty
// configuration entry leaves the layout's own picture.
void BaseWindow::dress() {
    const auto image = [this](const char* control, const char* key) {
        if (auto* node = find<Image>(control); node && !popupCnf[key].text().empty()) node->setPicture(picture(popupCnf[key].text()));
    };
    image("Image_title_bg_zuo", "titleLeft");
    image("Image_title_bg_you", "titleRight");
    if (auto* closes = find<Button>("ButtonClose"); closes && !popupCnf["closeRes"].text().empty())
        closes->setNormalPicture(picture(popupCnf["closeRes"].text()));
    if (auto* title = find<Label>("Text_Title")) title->setText(popupCnf["title"].text());
    image("Image_title", "imageTitle");

    if (find("dixian")) {
        on(EVENT_CHAT_BASEWINDOW, [this](const ChatLine& chat) {
            const auto& channels = GetConfig("misc")["chat_ui_channel"].items();
            if (std::ranges::any_of(channels, [&](const Value& c) { return c.toInt() == chat.channel; })) updateChatInfo(chat);
        });
    }
    // The full screen begins beside the notch.
    if (kindOf(popupCnf) == kFull && GM::isIPhoneX())
        for (const char* name : {"Image_zuo", "ListView_BiaoQian", "PanelPage"}) {
            Node& node = getControl(name);
            Binding place = node.binding() ? *node.binding() : Binding{};
            // Moves the control on from where it was, so a left of 20 becomes 80. Running this
            // twice would shift it twice.
            place.left = place.left.value_or(0) + kNotch;
            node.bind(place);
        }
    for (auto [name, direction] : {std::pair("btn_zuojiantou", -1), {"btn_youjiantou", 1}})
        if (auto* arrow = find(name)) setControlTouch(*arrow, [this, direction] { step(direction); });
}

// --- Tabs

void BaseWindow::setFilterMap(Filter filter, int tab) {
    // Set back before the early returns, so that no index points to a tab of the former list.
    curUIIndex = curLogicIndex = -1;
    if (!popupCnf) return Logger::debug("setFilterMap-没有一级弹窗的配置!", uiId, "#");
    if (popupCnf["tabs"].empty()) return Logger::debug("setFilterMap-一级弹窗无标签!", uiId, "#");
    if (hidesTabs(popupCnf)) return;

    // The map only refers to the pages, which belong to their parent. Clearing it alone would
    // leave them on the screen.
    for (auto& [number, page] : layers)
        if (page) page->removeFromParent();
    layers.clear();
    // The list holds the buttons, so the tabber and tabBtns have to forget them before it is
    // cleared.
    tabber_->clear();
    tabBtns.clear();
    getControl<ListView>("ListView_BiaoQian").clear();
    for (const Value& row : popupCnf["tabs"].items()) {
        // A row holds the tab's number, caption, help kind, rule id and the pictures for the
        // normal and the selected state. The filter is asked with the number.
        if (row.size() < 3) Logger::debug("选项卡配置参数格式错误", uiId);
        else if (!filter || filter(row.at(0).toInt())) addTab(row);
    }
    if (tab) focusOn(tab);
}

void BaseWindow::addTab(const Value& row) {
    const Frame& frame = frameOf(popupCnf);
    // The number comes from the configuration, the position counts the tabs built so far. If tab 2
    // of 1, 2 and 4 is filtered out, tab 4 has position 2.
    const Tab tab{
        row.at(0).toInt(), static_cast<int>(tabBtns.size()) + 1, row.at(2).toInt(), row.at(3).toInt(), row.at(4).text(), row.at(5).text()};
    auto* button = getControl<ListView>("ListView_BiaoQian").push(std::make_unique<Button>(picture(frame.up), picture(frame.down)));
    // isOpen asks for the feature under this very name, so "Button4" ties tab 4 to its unlock
    // rule.
    button->setName("Button" + std::to_string(tab.tab));
    button->setData(tab);
    if (frame.tab.width > 0) button->setSize(frame.tab);

    auto* text = button->make<Label>(row.at(1).text(), frame.fontSize);
    text->setName("tabText");
    text->setBold(true);
    if (frame.upright) text->setVertical(true);
    else text->setOutline(1), text->setWrap(false);
    text->setBox({button->size().width - 12, button->size().height - 8});
    text->setAlign(Align::Middle);
    text->bind({});
    showCaption(*button, frame.upright, false);

    // An icon with only a selected picture uses that one in both states.
    if (const std::string& icon = tab.up.empty() ? tab.down : tab.up; !icon.empty()) {
        auto* image = button->make<Image>(picture(icon));
        image->setName("tabImg");
        image->bind({});
    }
    tabBtns.push_back(button);
    tabber_->addBtn(*button);
}

bool BaseWindow::isOpen(std::string_view button) const { return Hooks::isFuncOpen(GameConfig::UiMap(uiId), button); }

// Opens the wanted tab if it exists and is unlocked, else the first unlocked one. Without visible
// tabs there are no buttons to press, so the first configured row is selected directly, whatever
// was asked for.
void BaseWindow::focusOn(int tab) {
    if (hidesTabs(popupCnf)) {
        const Value& row = popupCnf["tabs"].at(0);
        if (!row) return;
        // Tells ready that a choice has been made.
        curUIIndex = 1;
        return selected(row.at(0).toInt(), row.at(2).toInt(), row.at(3).toInt());
    }
    Button* first = nullptr;
    for (Button* button : tabBtns) {
        if (!isOpen(button->name())) continue;
        if (tabOf(*button).tab == tab) return tabber_->focusOn(*button);
        if (!first) first = button;
    }
    if (first) tabber_->focusOn(*first);
    else if (popupCnf) Logger::debug("指定选中选项卡索引参数无效", tab);
}

void BaseWindow::tabSelected(Node& node) {
    const Tab tab = tabOf(node);
    const bool upright = frameOf(popupCnf).upright;
    // The former tab is set back before the new one is marked. If both are the same button, it
    // still ends up selected.
    if (auto* former = static_cast<Button*>(former_.get())) {
        showCaption(*former, upright, false);
        if (auto* icon = former->find<Image>("tabImg"); icon && !tabOf(*former).up.empty()) icon->setPicture(picture(tabOf(*former).up));
    }
    former_ = &node;
    showCaption(static_cast<Button&>(node), upright, true);
    if (auto* icon = node.find<Image>("tabImg"); icon && !tab.down.empty()) icon->setPicture(picture(tab.down));

    curUIIndex = tab.position;
    // Positions count from 1, the items of the list from 0.
    getControl<ListView>("ListView_BiaoQian").showItem(static_cast<size_t>(curUIIndex) - 1);
    // The arrows go by position alone. One may show although all tabs on that side are locked;
    // step then finds none and does nothing.
    if (auto* arrow = find("btn_zuojiantou")) arrow->setVisible(curUIIndex > 1);
    if (auto* arrow = find("btn_youjiantou")) arrow->setVisible(curUIIndex < static_cast<int>(tabBtns.size()));
    selected(tab.tab, tab.helpKind, tab.ruleId);
}

void BaseWindow::selected(int tab, int helpKind, int ruleId) {
    showHelp(helpKind, ruleId);
    // A page change may close the window, so nothing after this call may touch it without asking
    // isAlive.
    onTabChange(tab);
    // The new page is known to the window manager only after this call.
    if (isAlive())
        after(0, [this] {
            // By the time this runs the window may have left the stage, so it is asked again.
            if (auto* unlocks = UnlockService::get(); unlocks && isRunning()) unlocks->checkNewFuncByName(GameConfig::UiMap(uiId));
        });
}

// Looks for the next unlocked tab in one direction and stops at the ends. From position 2 to the
// right it begins at index 2, the third button. With nothing selected the index starts below zero
// and the loop does not run.
void BaseWindow::step(int direction) {
    for (int at = curUIIndex - 1 + direction; at >= 0 && at < static_cast<int>(tabBtns.size()); at += direction)
        if (isOpen(tabBtns[static_cast<size_t>(at)]->name())) return tabber_->focusOn(*tabBtns[static_cast<size_t>(at)]);
}

// Takes the configured number, not the position; a tab that was filtered out is passed over.
void BaseWindow::setRedPointVisible(int tab, bool visible) {
    for (Button* button : tabBtns)
        if (tabOf(*button).tab == tab) GM::updateRedPoint(button, visible);
}

// --- Pages

Args BaseWindow::pageArgs(int) { return args_.inner(); }

// navList maps tab numbers to the modules of their pages. Pages stay alive when hidden, so they
// keep their state, and shownAgain tells them of their return; a new page does not get that call.
void BaseWindow::onTabChange(int tab) {
    if (navList.empty()) return Logger::error("使用BaseWindow默认的onTabChange函数必须提供navList成员来映射标签");
    if (auto shown = layers.find(curLogicIndex); shown != layers.end() && shown->second && curLogicIndex != tab)
        shown->second->setVisible(false);
    const auto module = navList.find(tab);
    // The former page is hidden by now, but curLogicIndex still names it, so going back to its tab
    // finds it and shows it again.
    if (module == navList.end()) return;

    if (UIer* page = layers[tab].get()) {
        if (!page->isVisible()) page->setVisible(true), page->shownAgain();
    } else if (auto made = UIer::create(module->second, pageArgs(tab), this)) {
        // Noted before the page is moved into the panel, after which made is empty.
        layers[tab] = made.get();
        // Its own tabs are looked for under its name when features unlock.
        if (dynamic_cast<BaseWindow*>(made.get())) UIManager::setRunningUILayer(module->second, *made);
        // A page that brings its own binding or position keeps it.
        if (!made->binding() && made->position() == Vec2{}) made->bind({});
        getControl("PanelPage").add(std::move(made));
    }
    curLogicIndex = tab;
}

// --- The frame

void BaseWindow::topBtnClose() {
    for (const char* name : {"ButtonClose", "Image_DiShang", "Image_DiYou", "Image_DiZuo"})
        if (auto* node = find(name)) node->setZ(kFrontZ);
}

void BaseWindow::setBgHeight(float height) {
    for (const char* name : {"Image1", "Image2"})
        if (auto* node = find(name)) node->setHeight(height);
}

// Kind 1 writes the rule into the bar, kind 2 puts a button there that opens it as tips. The bar
// is emptied first, so a tab of another kind does not keep the help of the one before.
void BaseWindow::showHelp(int kind, int ruleId) {
    auto* bar = find("Panel_xia");
    if (!bar) return;
    bar->removeChildren();
    if (kind != 1 && kind != 2) return;
    const Value& lines = RuleConfig::getDescById(ruleId);
    if (lines.empty()) Logger::debug("没有说明配置", ruleId);

    if (kind == 2) {
        auto* button = bar->make<Button>("UIImages/common_fframe_btn_wenhao.png");
        button->bind({.left = 0, .top = 0});
        // Without a rule text the button is still shown, but a tap does nothing.
        if (!lines.empty())
            button->onTap([this, ruleId] {
                if (auto tips = UIer::create("DungRuleTips", Args(ruleId))) add(std::move(tips), kTipZ)->bind({});
            });
        return;
    }
    auto* icon = bar->make<Image>();
    icon->setPicture("UIImages/common_fframe_tanhao.png", true);  // the text stands beside it
    icon->bind({.left = 0, .top = 0});
    std::string markup;
    // Rows with lineId 0 are left out. The break goes between lines only, so two lines give
    // "first<br/>second".
    for (const Value& line : lines.items())
        if (line["lineId"].toInt()) markup += (markup.empty() ? "" : "<br/>") + line["desc"].text();
    auto* text = bar->make<RichText>("", 22);
    // The width is set before the text, so that lineCount below counts the wrapped lines.
    text->setWidth(bar->size().width - icon->size().width - 10);
    text->setText(markup);
    // A single line is centred on the icon: heights of 40 and 26 put it 7 lower. Longer text
    // begins at the top.
    const float lower = text->lineCount() == 1 ? (icon->size().height - text->size().height) / 2 : 0;
    text->bind({.left = icon->size().width + 10, .top = lower});
}

void BaseWindow::updateChatInfo(const ChatLine& chat) {
    auto* line = find("dixian");
    if (!line) return;
    line->removeChildren();
    line->setVisible(true);
    auto* text = line->make<RichText>(chat.htmlStr, 20);
    constexpr float kLeast = 30, kBeside = 40;
    if (text->size().width > line->size().width - kBeside) text->setWidth(line->size().width - kBeside);
    // Text 20 high still gives the least height of 30, text 52 high gives 57.
    line->setHeight(std::max(kLeast, text->size().height + 5));  // grows upwards
    if (chat.hrefFunc) text->onLink(chat.hrefFunc);
    text->bind({});
    // A new message only refills the count, and a timer that already runs goes on. Its ticks see
    // 3, 2, 1 and 0, and the one that sees 0 hides the line: four seconds after a first message,
    // between three and four after one that came in while it ran.
    chatSeconds_ = 3;
    if (chatTimer_) return;
    chatTimer_ = every(1, [this, line](double) {
        if (chatSeconds_-- > 0) return;
        line->setVisible(false);
        TimerTool::remove(chatTimer_);
    });
}
