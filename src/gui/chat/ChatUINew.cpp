// The chat panel. It is made once with the main screen, and slides in from the left.
#include <algorithm>

#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/WindowServices.h"
#include "core/system/GlobalManager.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "gui/chat/ChatCellManager.h"
#include "gui/chat/ChatInput.h"

using namespace GameConfig;

namespace {

constexpr int kHorn = 86;
constexpr float kHidden = -600, kBesideNotch = 60;
constexpr double kSlide = 0.5;
// The place in this table is also the index of the button, which chooseTab(), slide() and read()
// rely on.
constexpr int kTabs[] = {ChatChannel::all, ChatChannel::world, ChatChannel::faction, ChatChannel::team, ChatChannel::teamsystem,
    ChatChannel::near, ChatChannel::system};

}  // namespace

class ChatUINew final : public UIer, public ChatPanel {
public:
    ChatUINew() : UIer("LiaoTianXiTong.LiaoTian"), list_(getControl<ListView>("ListView_XiaoXi")) {
        provide();
        setVisible(false);
        setAnchor(0, .5f);
        getControl("Image_bg").setTouchable(true);
        setControlTouch("Button_ShouQi", [] { UIManager::showChatUI(false); });
        setControlOpen("Button_LaBa", kHorn);
        getControl("Node_ShuRu").make<ChatInput>([this] { return ChatTarget{.channel = chat_.curChannel}; });
        const auto tab = takeRow<Button>("Button_PinDao");
        for (int channel : kTabs) {
            auto button = tab->cloneAs<Button>();
            button->setTitle(ChannelName(channel));
            tabs_.addBtn(*getControl<ListView>("ListView_PinDao").push(std::move(button)));
        }
        tabs_.focusOn(0);
        on(EVENT_CHAT_RECEIVE_MESSAGE, [this](const ChatRecordRef& line) { heard(*line); });
        on(EVENT_CHAT_SYSTEM, &ChatUINew::changed);
        on(EVENT_CHAT_MSG_COUNT_UPDATE, &ChatUINew::changed);
    }

    // A channel of 0, or one without a tab, leaves the tab as it is. The tab is chosen before the
    // early return below, so a call for a panel that is already open can still switch it.
    void slide(bool shows, int channel) override {
        const float rest = GM::isIPhoneX() ? kBesideNotch : 0, middle = Stage::size().height / 2;
        if (const auto* tab = std::ranges::find(kTabs, channel); channel && tab != std::end(kTabs))
            tabs_.focusOn(static_cast<int>(tab - kTabs));
        if (shows == isShow_) return;
        isShow_ = shows;
        shows ? playOpenSound() : playCloseSound();
        // An unfinished slide is dropped, or two moves would pull at the panel at once. The new
        // one starts from its own end of the way.
        stopActions();
        setVisible(true);
        setPosition(shows ? kHidden : rest, middle);
        // The flag is read when the slide is over: an opened panel stays visible, a closed one is
        // hidden only after it has left.
        run(Act::sequence(
            Act::ease(Act::moveTo(kSlide, {shows ? rest : kHidden, middle}), Ease::ExpoOut), Act::call([this] { setVisible(isShow_); })));
        if (!shows) return;
        // Works only after isShow_ is set, and catches up on what came while the panel was closed.
        showLines();
        list_.jumpToPercent(100);
    }

private:
    // The channel goes first, since current() and read() go by it. The list must be emptied: a
    // cell left from the old tab would raise the mark in showLines(), and older lines of the new
    // tab would be skipped.
    void chooseTab(int index) {
        chat_.setCurChannel(kTabs[index]);
        list_.clear();
        showLines();
        list_.jumpToPercent(100);
    }

    void changed() {  // nothing is built while nobody sees it
        if (isShow_) refresh_();
    }
    // The short form is sent on whether or not the panel is open, but only while isMainUI() holds.
    void heard(const ChatRecord& line) {
        changed();
        if (UIManager::isMainUI())
            EventManager::dispatch(
                EVENT_CHAT_BASEWINDOW, ChatLine{line.channel, ChatCellManager::getShortHtmlStr(line), ChatLinks::hrefFunc});
    }

    void showLines() {
        if (!isShow_) return;
        read();
        const std::vector<ChatRecordRef> lines = current();
        // Backwards, so that a removal does not shift the cells still to be looked at.
        for (size_t i = list_.items().size(); i-- > 0;)
            if (std::ranges::none_of(lines, [tag = list_.item(i)->tag()](const ChatRecordRef& line) { return line->line == tag; }))
                list_.removeItem(i);
        const int last = list_.items().empty() ? 0 : list_.items().back()->tag();
        // Asked before anything is pushed, because new cells move the end away.
        const bool follows = list_.isAtEnd();
        bool isNew = false;
        for (size_t i = 0; i < lines.size(); ++i) {
            const ChatRecord& line = *lines[i];
            if (line.line <= last) continue;
            isNew = true;
            // A time stands above a line that came long enough after its neighbour; the first line
            // gets none.
            if (i && line.sendTime - lines[i - 1]->sendTime > ChatController::chatShowTimeInterval)
                push(cells_.createTimeCell(line.sendTime, false), line);
            push(cells_.createChatCell(lines[i], list_.size().width), line);
        }
        // A reader who has scrolled up is left in peace, unless the newest line has a sendType of
        // 0. With isNew set there is at least one line, so back() is valid.
        if (isNew && (follows || !lines.back()->sendType)) list_.scrollToPercent(100, .3);
    }
    // A time cell carries the number of the line below it, so both are removed together.
    void push(std::unique_ptr<Node> cell, const ChatRecord& line) {
        cell->setTag(static_cast<int>(line.line));
        list_.push(std::move(cell));
    }

    // The lines of the tab. A line of the game may stand in two channels, and shows once among all.
    std::vector<ChatRecordRef> current() const {
        std::vector<ChatRecordRef> lines;
        const size_t most = ChatController::maxShowMsgCount(chat_.curChannel);
        // Newest first, so that the limit cuts off the oldest; the order is turned round at the
        // end. Among all channels a line is compared with the one taken just before, so the two
        // copies must be neighbours in the cache.
        for (auto line = chat_.chatCache.rbegin(); line != chat_.chatCache.rend() && lines.size() < most; ++line)
            if (chat_.curChannel == ChatChannel::all ? lines.empty() || lines.back()->line != (*line)->line
                                                     : (*line)->channel == chat_.curChannel)
                lines.push_back(*line);
        std::ranges::reverse(lines);
        return lines;
    }

    // What the player sees counts as read; the other tabs tell how much waits there.
    void read() {
        // Gathered first and sent after the loop. Only counts above zero or otherwise not null get
        // in, so a pass with nothing unread sends no update.
        std::map<int, int> seen;
        for (const auto& [channel, count] : chat_.msgTipsCount())
            if (count && (chat_.curChannel == ChatChannel::all || chat_.curChannel == channel)) seen[channel] = 0;
        if (!seen.empty()) chat_.dispatchMsgCountUpdate(seen);
        auto& tabs = getControl<ListView>("ListView_PinDao");
        for (size_t i = 0; i < std::size(kTabs); ++i) {
            const auto count = chat_.msgTipsCount().find(kTabs[i]);
            const int unread = count == chat_.msgTipsCount().end() ? 0 : count->second;
            GM::updateRedPoint(tabs.item(i), false);
            GM::updateRedPoint(tabs.item(i), unread > 0, {.text = std::to_string(unread)});
        }
    }

    ChatController& chat_ = ChatController::getInstance();
    ChatCellManager& cells_ = ChatCellManager::getInstance();
    ListView& list_;
    bool isShow_ = false;
    Tabber tabs_{this, &ChatUINew::chooseTab};
    const Refresh refresh_{*this, [this] { showLines(); }};
};

WINDOW("chat.ChatUINew", ChatUINew)
