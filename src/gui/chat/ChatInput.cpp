/*
 * Takes what the player types, picks or speaks and hands it to ChatController. The target is a
 * function, asked when something is sent or a recording begins, so the owner can change the
 * recipient without telling the input. Typed text goes through say, which normally leaves the
 * field as it is; events for received lines clear it later. A voice starts in holdVoice and ends
 * in endVoice, and the choice panel is rebuilt by showChoice for each kind.
 */
#include "gui/chat/ChatInput.h"

#include <algorithm>

#include "controls/BagBox.h"
#include "core/config/ExpressionConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/ChatExpAnim.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "engine/ui/Box.h"

namespace {

constexpr int kMostCharacters = 100;
constexpr float kFace = 44, kBigFace = 80;

}  // namespace

ChatInput::ChatInput(std::function<ChatTarget()> target)
    : UIer("LiaoTianXiTong.ShuRu"),
      target_(std::move(target)),
      former_(takeRow("Button_JiLu")),
      text_(getControl<TextField>("TextField_ShuRu")) {
    bind({.left = 0, .right = 0});
    text_.setMaxLength(kMostCharacters);
    text_.onReturn([this] { say(); });
    setControlTouch("Button_FaSong", &ChatInput::say);
    setControlTouch("Button_XuanZe", [this] {
        Node& choice = getControl("Panel_XuanZe");
        choice.setVisible(!choice.isVisible());
        // Opening always begins with the first kind, whatever was chosen before.
        if (choice.isVisible()) kinds_.focusOn(0);
    });
    getControl("Button_YuYin").onTouch([this](const Touch& touch) { holdVoice(touch); });
    // The order must match the numbers in showChoice: 0 faces, 1 big faces, 2 items, 3 former
    // lines.
    for (const char* kind : {"Button_BiaoQing", "Button_DaBiaoQing", "Button_DaoJu", "Button_LiShi"}) kinds_.addBtn(getControl(kind));
    // The text stays until it is said: the server may be slow to find a linked item, and a line may be refused.
    const auto clear = [this](const ChatRecordRef& line) {
        if (!line->sendType) text_.setText("");
    };
    on(EVENT_CHAT_RECEIVE_MESSAGE, clear);
    on(EVENT_FRIEND_CHAT_MSG, clear);
    // Either event ends the recognition, so both hide the sign that endVoice hands to the
    // controller.
    for (const auto event : {EVENT_SPEECH_FINISH, EVENT_SPEECH_RECORD_CANCEL})
        on(event, [this] { getControl("Image_ShiBie").setVisible(false); });
}

// The checks come before the panel closes, so a refused text leaves everything in place for
// editing. Only a line that the controller accepts enters the list of former ones.
void ChatInput::say() {
    const std::string typed = trimText(text_.text());
    if (typed.empty()) return text_.setText(""), Message::showMsg(Language::get("chat", 5));
    if (GM::filterSensitiveWords(typed)) return Message::showMsg("内容含有敏感词，请修改后再发送");
    closeChoice();
    auto& chat = ChatController::getInstance();
    const ChatTarget to = target_();
    if (!chat.say(to, typed)) return;
    chat.addInputCache(typed);
    // The handlers that clear the field wait for a line to show, so here it has to be done at
    // once.
    if (to.rid && chat.refuseStrangerChat) text_.setText("");  // a line to a stranger shows nowhere
}

void ChatInput::insert(std::string_view text) { text_.setText(text_.text() + std::string(text)); }

// Discards both the typed text and a running recording, which is cancelled and not sent.
void ChatInput::drop() {
    text_.setText("");
    endVoice(false);
}

// --- A voice, as long as the button is held. Let go away from it, the voice is dropped.

void ChatInput::holdVoice(const Touch& touch) {
    const Node& button = getControl("Button_YuYin");
    const Vec2 from = button.toScreen({button.size().width / 2, button.size().height / 2}) - touch.point;
    // Measured from the centre: on a button 60 wide the finger may be up to 90 away, which is 60
    // beyond its edge.
    const bool isNear = std::abs(from.x) <= button.size().width * 1.5f && std::abs(from.y) <= button.size().height * 1.5f;
    ChatController& chat = ChatController::getInstance();
    // If recording can't start, no overlay is made, and the later phases of the same touch do
    // nothing. Of those, only an End near the button sends; a Cancel drops the voice wherever the
    // finger is.
    if (touch.phase == Touch::Begin && chat.startRecord()) {
        auto overlay = UIer::create("chat.ChatVoiceEffect");
        voice_ = overlay.get();
        // The target is fixed when the recording starts, so changing the recipient while speaking
        // doesn't redirect the voice.
        voiceTo_ = target_();
        UIManager::addTipLayer(std::move(overlay));
        // At the time limit the voice is sent as if the button had been released on it.
        voiceLimit_ = after(ChatController::voiceTimeLimit, [this] { endVoice(true); });
    } else if (touch.phase == Touch::Move && voice_) {
        setText(*voice_, "Text_TiShi", isNear ? "移开手指，取消发送" : "松开手指，取消发送");
        getControl(*voice_, "Image_YuYin").setOpacity(isNear ? 255 : 90);
    } else if (touch.phase == Touch::End || touch.phase == Touch::Cancel) endVoice(isNear && touch.phase == Touch::End);
}

void ChatInput::endVoice(bool isSent) {
    if (!voice_) return;  // it has ended by itself
    // Otherwise the timer of a voice that was released early could end a later recording.
    TimerTool::remove(voiceLimit_);
    voice_->removeUI(false);
    if (isSent) ChatController::recordInRecognition(getControl("Image_ShiBie"));
    if (isSent) ChatController::getInstance().stopRecord(voiceTo_);
    else ChatController::getInstance().cancelRecord();
}

// --- What can be put into it

void ChatInput::showChoice(int kind) {
    enum { Faces, BigFaces, Items };
    // The old content goes first, since each kind makes its own list in the same panel.
    getControl("Panel_NeiRong").removeChildren();
    if (kind == Items) showItems();
    else if (kind <= BigFaces) showFaces(kind == BigFaces);
    else showFormer();
}

void ChatInput::showFaces(bool areBig) {
    Node& room = getControl("Panel_NeiRong");
    const float size = areBig ? kBigFace : kFace, gap = 8;
    auto* list = room.make<ListView>(ListView::Direction::Vertical, room.size());
    auto grid = std::make_unique<Box>(Box::Flow::Grid);
    // The last column needs no gap after it, so one gap is added to the room: 512 wide with small
    // faces gives (512 + 8) / (44 + 8) = 10 columns.
    grid->setColumns(static_cast<int>((room.size().width + gap) / (size + gap)));
    grid->setGap({gap, gap});
    for (const auto& [id, row] : ExpressionConfig::getList().entries()) {
        if (row["isBig"].toBool() != areBig) continue;
        const int face = row["bid"].toInt();
        auto* shown = grid->make<ChatExpAnim>(face);
        shown->setSize(size, size);
        // A small face is written into the text, 12 as "#12", and the panel stays open for more. A
        // big one is sent by itself at once and leaves the typed text alone.
        setControlTouch(*shown, [this, areBig, face, typed = "#" + row["bid"].text()] {
            if (!areBig) return insert(typed);
            closeChoice();
            ChatController::getInstance().sendEmotion(target_(), face);
        });
    }
    list->push(std::move(grid));
}

void ChatInput::showItems() {
    getControl("Panel_NeiRong")
        .make<BaseBagBox>(BagBoxKind{
            .getAllBagData =
                [] {
                    // Holds pointers into the controller's list, not copies, sorted by the place
                    // in the bag.
                    std::vector<const BagItem*> held;
                    for (const auto& [id, item] : RoleBagController::getInstance().roleBagList) held.push_back(&item);
                    std::ranges::sort(held, {}, &BagItem::pos);
                    return held;
                },
            .onSelectGrid = [this](const BagItem& item) { insertItem(item); },
        });
}

// One at a time: all links of a line lead to the same item.
void ChatInput::insertItem(const BagItem& item) {
    ChatController& chat = ChatController::getInstance();
    std::string text = text_.text();
    // Removes the former link's words before the list is cleared, as they are known only from
    // there. With "[Sword]" as the former string, "buy [Sword]" becomes "buy [Shield]" when a
    // Shield is picked.
    for (const auto& former : chat.itemLinkList)
        if (const size_t at = text.find(former.str); at != text.npos) text.erase(at, former.str.size());
    const std::string& name = ItemConfig::infoOf(item.bid).name;
    chat.itemLinkList.clear();
    chat.addItemLink(name, GameConfig::BagCode::Bag, item);
    text_.setText(text + "[" + name + "]");
    closeChoice();
}

void ChatInput::showFormer() {
    Node& room = getControl("Panel_NeiRong");
    room.make<ListView>(ListView::Direction::Vertical, room.size())
        ->fill(*former_, ChatController::getInstance().inputCache, [this](Node& row, const std::string& text) {
            setText(row, "Text_JiLu", text);
            // Picking a former line replaces what is in the field, unlike a face, which is
            // appended. Nothing is sent yet, so it can still be edited.
            setControlTouch(row, [this, text] {
                text_.setText(text);
                closeChoice();
            });
        });
}
