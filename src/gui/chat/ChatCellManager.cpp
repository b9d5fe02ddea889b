/*
 * Turns chat records and friend entries into nodes for lists to show. Templates are cloned from
 * one layout held for the manager's lifetime, then filled by control name. createChatCell decides
 * the kind of cell from the record; for a line with a speaker, createPlayerCell runs the helpers
 * in a fixed order, since later ones read the size, children and visibility that earlier ones left
 * on the bubble. The one state that changes between calls is selfMsgCells_: addSendState enters
 * the marks of own lines there, and the handler in the constructor removes them when the matching
 * event arrives.
 */
#include "gui/chat/ChatCellManager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "controls/Countdown.h"
#include "core/config/CareerConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/figure/ChatExpAnim.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "gui/common/PlayerMenu.h"

using namespace GameConfig;

namespace {

// The first two cap the width of text in a bubble and under a voice, the third that of a system
// line. kLowest is the least height of a player's cell, and kBigFace the side of an emotion that
// stands alone.
constexpr float kWidest = 300, kVoiceWidest = 250, kSystemWidest = 400, kLowest = 100, kBigFace = 88;
constexpr Size kRedPackIcon{44, 58};
constexpr float kBelowHead = 30;  // from the top of a cell to its bubble
constexpr int kApprentice = 9;  // a position that is not told
constexpr Insets kBubbleBorders{30, 36, 40, 36}, kRedPackBorders{20, 36, 30, 36};
constexpr int kFlyLimits[] = {SceneMode::worldboss, SceneMode::normalboss, SceneMode::festivalboss, SceneMode::marry,
    SceneMode::factionbattle, SceneMode::factionbattlesrv};

// Places on maps of these types get no button to fly there; see the end of fillBubble.
bool isFlyLimit(int mapType) { return std::ranges::find(kFlyLimits, mapType) != std::end(kFlyLimits); }

// The server writes team notices as records: [{S = "..."}, ...]. What is none shows as it stands.
std::string noticeOf(const std::string& text) {
    // The added braces make one table of the whole text, so that both a list of records and a bare
    // S = "..." can be looked up. Of a list, the first record alone is read.
    const Value notice = Value::parseLiteral("{" + text + "}");
    const std::string& said = notice["1"].entries().empty() ? notice["S"].text() : notice["1"].at(0)["S"].text();
    // A second look, for a record that lies directly under "1": there the first entry is a value
    // without an S of its own. If this finds nothing either, the text comes back unchanged, and
    // callers compare it with their input to learn that it was no notice.
    return said.empty() ? notice["1"]["S"].text(text) : said;
}

// Null means that the line has no emotion, and the caller then lays out text instead. A number
// that can't be parsed becomes face 0.
std::unique_ptr<Node> emotionOf(const ChatParts& msg) {
    const auto* part = ChatLinks::find(msg, ChatEvent::emotion);
    if (!part) return nullptr;
    auto face = std::make_unique<ChatExpAnim>(static_cast<int>(parseWhole(part->msg(), 0)));
    face->setSize(kBigFace, kBigFace);
    return face;
}

// The marks of a voice: one turns while it is fetched, the speaker pulses while it plays, and the dot goes once it was heard.
class VoiceMarks final : public Node {
public:
    // The speaker and the dot are looked up in the voice panel, while the turning mark is made
    // here as a child of the bubble. The references are kept, so this node belongs in that same
    // bubble and must not outlive the panel.
    VoiceMarks(ChatRecordRef info, bool isOwn, Node& bubble, Node& panel)
        : info_(std::move(info)),
          isOwn_(isOwn),
          speaker_(control(panel, "ImageLogo")),
          unheard_(control(panel, "ImageRed")),
          fetching_(*bubble.make<Image>("UIImages/guildbule.png")) {
        fetching_.setName("voiceDownload");
        fetching_.setSize(26, 30);
        fetching_.bind(isOwn ? Binding{.left = -32} : Binding{.right = -32});
        setStepping(true);
        // Sets visibility and scale at once, so that the marks don't show their layout state until
        // the first real step.
        step(0);
    }

protected:
    // Compares the line's voice with the controller's current state on each step, so cells need no
    // event when another voice starts. The test for an empty voice keeps a line without one from
    // matching an empty tag.
    void step(double elapsed) override {
        const ChatController& chat = ChatController::getInstance();
        const std::string& voice = info_->protoData.voice();
        const bool plays = !voice.empty() && chat.curPlayingVoiceTag == voice;
        // Going back to 0 when the voice stops also restores the speaker to full size, as the
        // cosine of 0 is 1.
        time_ = plays ? time_ + elapsed : 0;
        fetching_.setVisible(!voice.empty() && chat.fetchedVoice == voice);
        fetching_.setRotation(fetching_.rotation() + static_cast<float>(elapsed) * 360);
        // Swings between 1 and .5 once per unit of time: at 0 the scale is .75 + .25 = 1, at .25
        // it is .75, and at .5 it is .75 - .25 = .5.
        speaker_.setScale(static_cast<float>(.75 + .25 * std::cos(2 * std::numbers::pi * time_)));
        unheard_.setVisible(!isOwn_ && !info_->isReadVoice);
    }

private:
    const ChatRecordRef info_;
    const bool isOwn_;
    Node &speaker_, &unheard_, &fetching_;
    double time_ = 0;  // that it has played
};

}  // namespace

ChatCellManager::ChatCellManager() : templates_(Layout::build("LiaoTianXiTong.LiaoTianNeiRong")) {
    // The number in arg ties the event to the marks that addSendState stored. A line without an
    // entry is ignored.
    on(EVENT_CHAT_MATCH_SELF_MSG, [this](const ChatRecordRef& info) {
        const auto cell = selfMsgCells_.find(info->protoData.arg());
        if (cell == selfMsgCells_.end()) return;
        // The list may have destroyed the cell already; the weak pointer is then null and only the
        // entry is left to erase.
        if (Node* marks = cell->second.get()) marks->removeFromParent();
        selfMsgCells_.erase(cell);
    });
    // Argument 0 of the link is the role's id and argument 1 its server. Both are compared, as the
    // id is taken together with the server throughout, and the player's own role opens no menu.
    ChatLinks::define(*this, ChatEvent::rolemenu, [](const ChatLink& link) {
        constexpr int kMenu = 2;
        if (!RoleController::getInstance().isRole(link.number(0), link.text(1)))
            PlayerMenu::show({.rid = link.number(0), .srv_id = link.text(1)}, {230, Stage::size().height / 2}, kMenu);
    });
}

// Gives a copy, so that filling a cell never alters the template for the next one.
std::unique_ptr<Node> ChatCellManager::take(const char* name) const { return control(*templates_, name).clone(); }

// The order of the tests matters: a friend note and a question are recognised by their own fields
// before the speaker's id is looked at. What remains is a player's line if the id is nonzero, and
// a system line otherwise.
std::unique_ptr<Node> ChatCellManager::createChatCell(const ChatRecordRef& info, float cellWidth) {
    const msg::ChatSaid& said = info->protoData;
    if (info->isAddFriendMsg) return createNoteCell(::fill(Language::get("chat", 36), said.name()));
    if (info->dinner.question) {
        auto cell = createFactionQuestionCell();
        control<Label>(*cell, "Text_Title").setText(fmt::format("宴会答题 第{}题", info->dinner.index));
        control<Label>(*cell, "Text_Question").setText(info->msg);
        Countdown::show(control<Label>(*cell, "Text_Time"), info->dinner.endTime);
        return cell;
    }
    if (said.rid()) return createPlayerCell(info, cellWidth, RoleController::getInstance().isRole(said.rid(), said.srv_id()));
    return createSystemCell(*info, cellWidth);
}

std::unique_ptr<Node> ChatCellManager::createTimeCell(int64_t time, bool showDay) const {
    return createNoteCell(showDay ? TimeUtils::convertTimeStampToDateStr2(time) : TimeUtils::convertTimeStampToDateStr4(time));
}

std::unique_ptr<Node> ChatCellManager::createNoteCell(const std::string& text) const {
    auto cell = take("ImageTime");
    auto& label = control<Label>(*cell, "TextTime");
    label.setText(text);
    // Only widens: with a template 100 wide, a text of 60 leaves 100 and a text of 120 gives 132.
    // The label must have its text before it is measured.
    cell->setWidth(std::max(cell->size().width, label.size().width + 12));
    return cell;
}

std::unique_ptr<Node> ChatCellManager::createSystemCell(const ChatRecord& info, float cellWidth) const {
    if (info.channel == ChatChannel::team) {
        // A notice that differs from the message was found inside a record and goes into a plain
        // label. If they are equal, the team line was ordinary text and falls through to the
        // common system cell, where links work.
        if (const std::string notice = noticeOf(info.msg); notice != info.msg) {
            auto cell = take("PanelDuiWuTiShi");
            control<Label>(*cell, "TextTiShi").setText(notice);
            return cell;
        }
    }
    auto cell = take("PanelSystem");
    if (cellWidth) cell->setWidth(cellWidth);
    control<Image>(*cell, "Channel").setPicture("UIImages/" + ChannelIcon(info.channel) + ".png");
    auto* text = cell->add(textOf(info, 0, kSystemWidest));
    text->bind({.left = 56, .top = 5});
    // Leaves 15 for margins but keeps short lines at 34: a text 16 high gives 34, one 40 high
    // gives 55.
    cell->setHeight(std::max(34.0f, text->size().height + 15));
    return cell;
}

std::unique_ptr<RichText> ChatCellManager::textOf(const ChatRecord& info, int bubble, float maxWidth) const {
    // The colour that goes with the bubble wins over that of the channel. System lines pass bubble
    // 0.
    std::string color = ChatController::bubbleTextColor(bubble);
    if (color.empty()) color = ChatController::channelTextColor(info.channel);
    // A message set on the record itself takes precedence; the parts from the server are used only
    // when it is empty.
    auto text = std::make_unique<RichText>(
        info.msg.empty() ? ChatLinks::getMsgHtmlStr(info.protoData.msg(), color) : ChatLinks::getMsgHtmlStr(info.msg, color),
        ChatLinks::kFontSize);
    // Lets a line break inside a run without spaces, as in Chinese text, instead of overflowing
    // the width.
    text->setWholeWords(false);
    // The width is fixed only when the text is too wide, so a short line keeps its natural width
    // and gets a small bubble.
    if (text->size().width > maxWidth) text->setWidth(maxWidth);
    text->onLink(ChatLinks::hrefFunc);
    return text;
}

// --- What players say

ChatCellManager::Speaker ChatCellManager::speakerOf(const ChatRecord& info, bool isOwn) const {
    // For the own role the values come from the controllers, so a cell built later shows the
    // present name, bubble and frame. For others they come from the arguments sent with the line:
    // 3 is the VIP level, 5 the guild position, 6 the bubble and 7 the head frame.
    const RoleController& role = RoleController::getInstance();
    const RoleBaseVo& own = role.roleBaseVo;
    if (isOwn)  // as it is now, not as it was then
        return {own.name, VipController::getInstance().getRoleVipLev(), own.career, own.career_sub, own.guild_position,
            static_cast<int>(role.getAnimateByKey(Look::ChatBubble)), static_cast<int>(role.getAnimateByKey(Look::HeadFrame)), {}};
    const msg::ChatSaid& said = info.protoData;
    const auto arg = [&said](int key) { return static_cast<int>(ChatController::argOf(said, key)); };
    Speaker speaker{said.name(), arg(3), said.career(), said.career_sub(), arg(5), arg(6), arg(7), {}};
    // The server id is kept only if it differs from the player's own. An empty msrvId therefore
    // means the same server, or an own line; showName and showHead both rely on that.
    const auto server = std::ranges::find(said.str_args(), 2, &msg::TextArg::key);
    if (server != said.str_args().end() && server->val() != own.msrv_id) speaker.msrvId = server->val();
    return speaker;
}

// The steps depend on each other. The bubble is filled first, because showRedPack looks for its
// text and resizes it; dress then places ornaments by the final size, and the cell's height is
// read from the bubble at the end.
std::unique_ptr<Node> ChatCellManager::createPlayerCell(const ChatRecordRef& info, float cellWidth, bool isOwn) {
    const ChatParts& msg = info->protoData.msg();
    const Speaker speaker = speakerOf(*info, isOwn);
    auto cell = take(isOwn ? "PanelMe" : "PanelOther");
    if (cellWidth) cell->setWidth(cellWidth);
    showHead(*cell, *info, isOwn);
    showName(*cell, *info, speaker);
    Node& bubble = control(*cell, "Bubble");
    // A positive time marks a voice line, and anything else is laid out as text or an emotion.
    if (info->protoData.time() > 0) fillVoice(bubble, info, speaker, isOwn);
    else fillBubble(bubble, *info, speaker, isOwn);
    const auto* pack = ChatLinks::find(msg, ChatEvent::factionRedPack);
    if (pack) showRedPack(bubble, *pack, info->protoData);
    dress(*cell, speaker, pack, isOwn);
    // Only own lines whose sendType is 0 get the sending marks.
    if (isOwn && !info->sendType) addSendState(bubble, info);
    // A bubble 50 high would need 80 and gets the least height of 100; one 120 high gives 150.
    cell->setHeight(std::max(kLowest, kBelowHead + bubble.size().height));
    return cell;
}

void ChatCellManager::showHead(Node& cell, const ChatRecord& info, bool isOwn) const {
    const msg::ChatSaid& said = info.protoData;
    auto& head = control<Image>(cell, "HeadIcon");
    ResPathManager::getRoleHead(
        {.career = said.career(), .face_id = said.face_id(), .rid = said.rid(), .srv_id = said.srv_id(), .imageHead = &head});
    GM::showRoleLevImg(said.lev(), cell.find<Label>("Text_dengji"), cell.find<Image>("Image_dengji_bg"));
    if (isOwn) return;
    // Copied into the handler below, because the record is only borrowed for this call while the
    // head can be tapped much later.
    const OtherPlayer player{.rid = said.rid(),
        .srv_id = said.srv_id(),
        .name = said.name(),
        .lev = said.lev(),
        .career = said.career(),
        .team_id = ChatController::argOf(said, 4)};
    // Whether the speaker is from another server is worked out once, when the cell is built. Such
    // a speaker gets a message in place of the menu. The menu's place is computed at the tap,
    // since the list may have scrolled by then.
    head.onTap([&head, player, isFar = !speakerOf(info, false).msrvId.empty()] {
        if (isFar) Message::showMsg(Language::get("worldServer", 10));
        else PlayerMenu::show(player, {head.toScreen({head.size().width + 20, 0}).x, Stage::size().height * .75f});
    });
}

void ChatCellManager::showName(Node& cell, const ChatRecord& info, const Speaker& speaker) const {
    std::string name = fmt::format("{}（{}）", speaker.name, CareerConfig::getCareerName(speaker.career, speaker.careerSub));
    const std::string position = FactionJobName(speaker.position);
    // The position is told only in the guild channel, and not if it is kApprentice or has no name.
    if (info.channel == ChatChannel::faction && speaker.position != kApprentice && !position.empty()) name += "【" + position + "】";
    // Takes what follows the last underscore: for a msrvId of "a_12" the name starts with "S12、".
    if (!speaker.msrvId.empty()) name = "S" + splitText(speaker.msrvId, '_').back() + "、" + name;
    control<Label>(cell, "TextName").setText(name);
    auto& vip = control<Image>(cell, "vip");
    vip.setVisible(speaker.vip > 0);
    if (speaker.vip > 0) vip.setPicture(ResPathManager::getVipIcon(speaker.vip));
}

// Has two outcomes: an emotion fills the bubble alone and returns early, or text is laid out with
// room around it, perhaps with a button to fly to a linked place.
void ChatCellManager::fillBubble(Node& bubble, const ChatRecord& info, const Speaker& speaker, bool isOwn) const {
    const ChatParts& msg = info.protoData.msg();
    if (auto face = emotionOf(msg)) {  // stands alone
        // The hidden ground is also a sign for dress, which then leaves the speaker's bubble
        // pictures out.
        control(bubble, "Ground").setVisible(false);
        // The size is taken before the next line moves the face away and leaves the pointer null.
        bubble.setSize(face->size());
        bubble.add(std::move(face))->bind({});
        return;
    }
    auto* text = bubble.add(textOf(info, speaker.bubble, kWidest), 1);
    // showRedPack finds the text by this name. The text of a voice has another name and is not
    // rearranged there.
    text->setName("content");
    text->bind({.shift = {isOwn ? -5.f : 5.f, -1}});
    bubble.setSize(text->size().width + 45, text->size().height + 34);

    const auto* place = ChatLinks::find(msg, ChatEvent::maplink);
    if (!place) return;
    // The link's arguments are the map's id, x and y, in that order.
    const ChatLink link{{place->arg().begin(), place->arg().end()}};
    const int mapId = static_cast<int>(link.number(0)), x = static_cast<int>(link.number(1)), y = static_cast<int>(link.number(2));
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    // No button for a map that the config doesn't know or whose type forbids flying; the text link
    // stays in either case.
    if (!map || isFlyLimit(map->type)) return;
    auto* fly = bubble.make<Button>("UIImages/main_btn_jindouyun.png");
    fly->setName("jindouyun");
    fly->setSize(36, 36);
    // Puts the button outside the bubble, on the side away from the speaker: with 36 of width and
    // an offset of 37, a gap of 1 remains.
    fly->bind(isOwn ? Binding{.left = -37} : Binding{.right = -37});
    fly->onTap([mapId, x, y] { ChatController::getInstance().mapSend(mapId, x, y, true); });
}

// Stacks the voice panel above the text of the line and makes the whole bubble start the voice.
// The steps of createPlayerCell that follow use the size set here.
void ChatCellManager::fillVoice(Node& bubble, const ChatRecordRef& info, const Speaker& speaker, bool isOwn) const {
    constexpr float kEdge = 25;
    constexpr int kMostShown = 10;
    auto* panel = bubble.add(take(isOwn ? "PanelVoiceMe" : "PanelVoiceOther"), 99);
    panel->setName("panelVoice");
    auto& length = control<Label>(*panel, "TextTime");
    // The number shown stops at 10: a voice of 7 reads "7秒", one of 14 reads "10秒". The record
    // itself keeps its time.
    length.setText(fmt::format("{}秒", std::min(info->protoData.time(), kMostShown)));
    // Without a colour for the bubble the label keeps the one from the layout.
    if (const std::string color = ChatController::bubbleTextColor(speaker.bubble); !color.empty()) length.setTextColor(Color::hex(color));
    auto* text = bubble.add(textOf(*info, speaker.bubble, kVoiceWidest), 1);
    text->setName("voiceText");
    // Takes off the link handler that textOf has set, since here the bubble as a whole answers to
    // taps.
    text->onLink(nullptr);
    // The wider of the two rows decides. With a panel of 100 by 30 and a text of 150 by 20, the
    // bubble is max(125, 190) = 190 wide and 30 + 20 + 15 = 65 high.
    bubble.setSize(std::max(panel->size().width + kEdge, text->size().width + 40), panel->size().height + text->size().height + 15);
    panel->bind(isOwn ? Binding{.right = 14, .top = 2} : Binding{.left = 14, .top = 2});
    text->bind(isOwn ? Binding{.right = kEdge, .bottom = 13} : Binding{.left = kEdge, .bottom = 13});
    bubble.make<VoiceMarks>(info, isOwn, bubble, *panel);
    bubble.onTap([info] { ChatController::getInstance().listenTo(*info); });
}

void ChatCellManager::showRedPack(Node& bubble, const msg::ChatPart& pack, const msg::ChatSaid& said) const {
    auto& ground = control<Image>(bubble, "Ground");
    ground.setPicture("UIImages/haoyou_liaotianqipao_cheng.png", true);
    ground.setInsets(kRedPackBorders);
    auto* icon = bubble.make<Image>("UIImages/common_icon_hongbao.png", kRedPackIcon);
    icon->bind({.left = 22});
    // Present only if fillBubble laid out text; after an emotion or a voice the bubble keeps its
    // size. The cast relies on fillBubble giving this name to a RichText.
    if (Node* text = bubble.child("content")) {
        // With the icon 44 wide, the text gets at most 300 - 44 - 60 = 196. It starts at 30 + 44 =
        // 74 and so ends by 270, inside the fixed width of 300.
        static_cast<RichText*>(text)->setWidth(std::min(text->size().width, kWidest - icon->size().width - 60));
        text->bind({.left = 30 + icon->size().width});
        bubble.setSize(kWidest, std::max(icon->size().height, text->size().height) + 34);
    }
    // The values are copied, as pack and said are only borrowed. Argument 0 is the id of the pack
    // and argument 1 its end; either becomes 0 if it can't be parsed.
    bubble.onTap([id = parseWhole(pack.arg(0), 0), ends = parseWhole(pack.arg(1), 0), rid = said.rid(), srvId = said.srv_id()] {
        Hooks::takeRedPack(id, ends, rid, srvId);
    });
}

// Fashion pictures come in two sorts: one with sub_id 0 replaces the ground or the frame itself,
// and one with another sub_id is an ornament for a corner. The bubble must have its final size,
// because corners are computed from it.
void ChatCellManager::dress(Node& cell, const Speaker& speaker, bool isRedPack, bool isOwn) const {
    const auto decorate = [isOwn](Node& node, const Value& image, float scale) {
        const int corner = image["sub_id"].toInt();
        auto* decoration = node.make<Image>(image["path"].text() + ".png");
        decoration->setScale(scale);
        // The config describes own lines. For other speakers the offset changes its sign, the
        // corner changes sides and the picture is flipped, which gives a mirror image.
        const float side = isOwn ? 1.f : -1.f, x = static_cast<float>(image["x_axis"].toDouble()) * side,
                    y = static_cast<float>(image["y_axis"].toDouble());
        // Own lines have even numbers on the right, and numbers up to 2 at the top. On a bubble
        // 200 wide, sub_id 2 with x_axis -4 lands at 200 - 4 = 196 for an own line and at 0 + 4 =
        // 4 for another speaker.
        const bool isRight = (corner % 2 == 0) == isOwn, isTop = corner <= 2;
        decoration->setPosition((isRight ? node.size().width : 0) + x, (isTop ? node.size().height : 0) + y);
        decoration->setFlipped(!isOwn);
    };
    Node& bubble = control(cell, "Bubble");
    // A red pack keeps the ground that showRedPack gave it, and an emotion has its ground hidden.
    // The head frame below is dressed in both cases.
    if (!isRedPack && control(bubble, "Ground").isVisible())
        for (const Value& image : RoleFashionConfig::getOtherFashionImgs(speaker.bubble).items()) {
            if (image["sub_id"].toInt()) {
                decorate(bubble, image, 1);
                continue;
            }
            control<Image>(bubble, "Ground").setPicture(image["path"].text() + ".png", true);
            control<Image>(bubble, "Ground").setInsets(kBubbleBorders);
        }
    for (const Value& image : RoleFashionConfig::getOtherFashionImgs(speaker.headFrame).items()) {
        if (image["sub_id"].toInt()) decorate(control(cell, "ImageHeadFrame"), image, .57f);
        else control<Image>(cell, "ImageHeadFrame").setPicture(image["path"].text() + ".png");
    }
}

// A turning mark until the server confirms the line, then another one, to send it again.
void ChatCellManager::addSendState(Node& bubble, const ChatRecordRef& info) {
    auto* marks = bubble.make<Node>(Size{32, 32});
    marks->bind({.left = -38});
    // Building a cell again for the same line replaces the entry, so a confirmation removes the
    // marks of the newest cell.
    selfMsgCells_[info->protoData.arg()] = marks;
    auto* failed = marks->make<Image>("UIImages/map_monster.png");
    auto* sending = marks->make<Image>("UIImages/ditu_icon_lv.png");
    failed->setName("SendFail");
    sending->setName("ImageSending");
    // Both start hidden, so that a line confirmed within the first delay shows no mark at all.
    for (Image* mark : {failed, sending}) mark->bind({}), mark->setVisible(false);
    const auto turn = [failed, sending](double wait) {
        // The rotation doubles as the time limit: five full turns, 1800 degrees, in 5 units of
        // time. If the marks still stand after that, the failure mark takes its place.
        sending->run(Act::sequence(
            Act::delay(wait), Act::show(), Act::rotateBy(5, 1800), Act::hide(), Act::call([failed] { failed->setVisible(true); })));
    };
    // The first try waits 1 before showing the turning mark, so failure appears after 6. A
    // repeated one starts at once and takes 5, as the player has just asked for it.
    turn(1);
    failed->onTap([failed, turn, info] {
        failed->setVisible(false);
        turn(0);
        Message::showMsg(Language::get("chat", 13));
        ChatController::getInstance().sendAgain(*info);
    });
}

// Builds markup for one line: the channel, the speaker if there is one, then the message. Players'
// lines are made from the parts, not from the record's own msg that textOf prefers.
std::string ChatCellManager::getShortHtmlStr(const ChatRecord& info) {
    const std::string color = ChatController::channelTextColor(info.channel);
    std::string text = ::fill("<font color='#86DAF8'>[%s]</font>", ChannelName(info.channel));
    if (!info.protoData.rid()) {
        const std::string notice = info.channel == ChatChannel::team ? noticeOf(info.msg) : info.msg;
        // A message that was no record may hold links and is passed on as it is. Text taken out of
        // a record is plain, so it is escaped first, or its characters could be read as tags.
        return text + ChatLinks::getMsgHtmlStr(notice == info.msg ? notice : escapeMarkup(notice), color, 18);
    }
    // The name is the player's own choice of characters and must be escaped before it is put
    // between tags.
    text += ::fill("<font color='#FFDC9A'>%s：</font>", escapeMarkup(info.protoData.name()));
    if (const auto* face = ChatLinks::find(info.protoData.msg(), ChatEvent::emotion))
        return text + ::fill("<anim name='%s' width='25' height='25' />", escapeMarkup(face->msg()));
    return text + ChatLinks::getMsgHtmlStr(info.protoData.msg(), color, 18);
}

// --- Friends

std::unique_ptr<Node> ChatCellManager::createFriendCell(const FriendInfo& info, FriendList listType) const {
    constexpr int kIntimacy = 199;
    auto cell = take("ButtonHaoYou");
    fillFriendCell(*cell, info, listType);
    control(*cell, "Panel_HongXin").onTap([intimacy = info.intimacy] { UIManager::loadUILayer(kIntimacy, intimacy); });
    return cell;
}

// Works on a new cell and on one filled before. Visibility, grey and colour are therefore set in
// both directions, so that nothing is left from the former entry.
void ChatCellManager::fillFriendCell(Node& cell, const FriendInfo& info, FriendList listType) const {
    constexpr int kHearts = 5;
    auto& head = control<Image>(cell, "ImageTouXiang");
    ResPathManager::getRoleHead(
        {.career = info.career, .face_id = info.face_id, .rid = info.rid, .srv_id = info.srv_id, .imageHead = &head});
    // Cleared first, so that the second call starts without the former count; it puts a mark back
    // only if red_point is above 0.
    GM::updateRedPoint(&head, false);
    GM::updateRedPoint(&head, info.red_point > 0, {.text = std::to_string(info.red_point)});
    control<Label>(cell, "TextName").setText(info.name);
    control(cell, "ImageChengHao").setVisible(info.touxian);
    if (info.touxian) control<Image>(cell, "ImageChengHao").setPicture(ResPathManager::getTouXianIcon(info.touxian));
    control<Label>(cell, "TextLV").setText(RoleController::getTextLev(info.lev, true));
    const bool isApplication = listType == Applications;
    head.setGrey(!isApplication && !info.is_online);
    auto& state = control<Label>(cell, "TextZaiXian");
    // An application shows the career where a friend's cell shows whether they are online, and its
    // head is never greyed.
    state.setText(
        isApplication ? CareerConfig::getCareerName(info.career, info.career_sub) : Language::get("friend", info.is_online ? 1 : 2));
    state.setTextColor(isApplication ? DEFAULT : info.is_online ? GREEN : Color{172, 172, 172});

    Node& menu = control(cell, "ButtonMenu");
    menu.setVisible(!isApplication);
    // The player's data is copied, while the button is asked for its place at the tap, when the
    // list may have scrolled.
    menu.onTap(
        [&menu, player = OtherPlayer{.rid = info.rid, .srv_id = info.srv_id, .name = info.name, .lev = info.lev, .career = info.career}] {
            PlayerMenu::show(player, {menu.toScreen({120, 0}).x, Stage::size().height * .75f});
        });
    Node& agree = control(cell, "ButtonTongYi");
    agree.setVisible(isApplication);
    control<Label>(agree, "Text1").setText(Language::get("friend", 4));
    agree.onTap([rid = info.rid, srvId = info.srv_id] {
        // The service is fetched at the tap and may be absent, in which case nothing is sent.
        if (auto* friends = FriendsService::get()) friends->c11602(rid, srvId, true);
    });

    Node& hearts = control(cell, "Panel_HongXin");
    hearts.setVisible(listType == Friends);
    // Without the service no heart is shown. The controls are numbered from 1, so 3 earned hearts
    // show numbers 1 to 3 and hide 4 and 5.
    const int earned = FriendsService::get() ? FriendsService::get()->getHeartByIntimacy(info.intimacy) : 0;
    for (int i = 1; i <= kHearts; ++i) control(hearts, fmt::format("Image_HongXin_{}", i)).setVisible(i <= earned);
    cell.setTouchable(!isApplication);
}

// The caller supplies both the picture and the action, so this cell knows nothing of the session
// it stands for.
std::unique_ptr<Node> ChatCellManager::createSessionCell(
    const std::string& icon, const std::string& name, std::function<void()> callBack) const {
    auto cell = take("ButtonSession");
    control<Image>(*cell, "ImageTouXiang").setPicture(icon);
    control<Label>(*cell, "TextName").setText(name);
    cell->onTap(std::move(callBack));
    return cell;
}
