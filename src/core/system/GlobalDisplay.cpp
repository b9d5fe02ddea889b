// The part of GM that windows and figures share: red dots, texts, heads, and small rules of the game.
#include <numbers>
#include <unordered_map>

#include "controls/Bubble.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/RedTipsConfig.h"
#include "core/config/TableIndex.h"
#include "core/figure/FrameAnimator.h"
#include "core/item/Price.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/ui/RichText.h"

namespace {

constexpr const char *kDot = "imgRed", *kDotText = "redNum", *kBubble = "redBubble", *kGlow = "btnEffect", *kFormerBadge = "initBg";
constexpr int kDotZ = 99;
constexpr float kDotInset = 10;  // of its middle, from the corner

void removeChild(Node& node, std::string_view name) {
    if (Node* child = node.child(name)) child->removeFromParent();
}

// The dot grows with its text.
void setDotText(Image& dot, const std::string& text) {
    // An empty text takes the number away and gives the dot its picture's size again; otherwise
    // the same label is used again for the new text.
    auto* number = dot.child<Label>(kDotText);
    if (text.empty()) {
        if (number) number->removeFromParent(), dot.setOwnSize();
        return;
    }
    if (!number) {
        number = dot.add(GM::createLabel("", 22, Color{240, 250, 255}, true, {86, 52, 10, 255}, 2));
        number->setName(kDotText);
        number->bind({});
    }
    number->setText(text);
    const Size round = dot.picture()->size;
    const float height = std::max(round.height, 30.0f);
    // Leaves a strip of 2 in the middle to stretch, so the round ends keep their shape: a picture
    // 30 wide has insets of 14 on both sides.
    dot.setInsets({round.width / 2 - 1, 0, round.width / 2 - 1, 0});
    // Never narrower than high, so a short number keeps the dot round; at height 30 a number 40
    // wide makes it 54 wide.
    dot.setSize(std::max(height, number->size().width + 14), height);
}

// --- The hint bubble beside a red dot

enum BubbleKind { PointsRight = 1, PointsDown = 2, PointsUp = 3 };

// The outer node holds the place from the table and the inner one sways, so the movement does not
// work against the bound position.
void addBubble(Node& node, const Value& row) {
    const int kind = row["type"].toInt();
    auto* bubble = node.add(std::make_unique<Node>(), kDotZ + 1);
    bubble->setName(kBubble);
    bubble->bind({.left = static_cast<float>(row["boom_x"].toDouble()), .bottom = static_cast<float>(row["boom_y"].toDouble())});

    auto* body = bubble->make<Node>();
    auto* ground = body->make<Bubble>(kind == PointsRight ? Bubble::Tail::Right
            : kind == PointsDown                          ? Bubble::Tail::Down
                                                          : Bubble::Tail::Up);
    auto* text = body->make<RichText>(row["content"].text(), 20);
    Vec2 sway{-10, 0};
    if (kind == PointsRight) {
        // Anchored at its right edge, so a longer text grows to the left, away from the tail.
        text->setAnchor(1, .5f);
        text->setPosition(-25, 0);
        ground->setSize(text->size().width + 38, text->size().height + 16);
    } else {
        // A bubble whose tail points down stands above its target: the text is anchored at its
        // bottom edge and grows upwards. The other kind is the mirror image.
        const bool above = kind == PointsDown;
        text->setWidth(82);
        text->setAlign(Align::Middle);
        text->setAnchor(1, above ? 0.0f : 1.0f);
        text->setPosition(42, above ? 19 : -19);
        ground->setSize(108, text->size().height + 27);
        sway = {0, above ? 10.0f : -10.0f};
    }
    // The second move undoes the first, so the body does not drift however often this repeats.
    body->run(Act::forever(Act::sequence(Act::moveBy(.5, sway), Act::moveBy(.5, sway * -1))));
}

void showBubble(Node& node) {
    // The button's name is the key into the table, so a node without one has no hint. A bubble
    // that is there already is kept as it is.
    if (node.name().empty() || node.child(kBubble)) return;
    const Value& row = RedTipsConfig::getInfoByBtnName(node.name());
    const Value& level = row["level"];
    const int kind = row["type"].toInt();
    if (kind < PointsRight || kind > PointsUp || level.size() < 2) return;
    // Both ends count: with the levels 10 and 20, a role of level 20 still sees the bubble.
    if (const int own = Hooks::roleLevel(); own >= level.at(0).toInt() && own <= level.at(1).toInt()) addBubble(node, row);
}

// --- Sensitive words

// Every beginning of a listed word, and whether it is a whole one: a text is then read once, however long the list is.
using Beginnings = std::unordered_map<std::string_view, bool>;
constexpr int kLongestWord = 15;  // in characters

// In UTF-8 the bytes after the first of a character have the form 10xxxxxx; any other byte starts
// one.
bool startsCharacter(char byte) { return (byte & 0xc0) != 0x80; }
// Goes at least one byte forward, then past the rest of the character: from the start of 定, which
// has three bytes, 0 becomes 3.
size_t nextCharacter(std::string_view text, size_t at) {
    do ++at;
    while (at < text.size() && !startsCharacter(text[at]));
    return at;
}

// The keys are views into the word, not copies, so its text must outlive the map.
void addWord(Beginnings& beginnings, std::string_view word) {
    for (size_t end = 0; end < word.size();) {
        end = nextCharacter(word, end);
        // The |= keeps a mark once set: if "ab" is listed before "abc", the beginning "ab" stays a
        // whole word. A new key starts as false.
        beginnings[word.substr(0, end)] |= end == word.size();
    }
}

}  // namespace

// --- Red dots, pictures and texts

Image* GM::updateRedPoint(Node* node, bool visible, const RedPoint& options) {
    if (IsObjNull(node)) {
        Logger::debug("红点父节点为nil");
        return nullptr;
    }
    if (!visible) {
        removeChild(*node, kDot);
        removeChild(*node, kBubble);
        return nullptr;
    }
    // A dot that is there already is used again: its text is renewed, but options.pos counts only
    // when the dot is made.
    auto* dot = node->child<Image>(kDot);
    if (!dot) {
        auto made = std::make_unique<Image>();
        made->setName(kDot);
        // Loaded at once instead of in the background, because its size is needed right below for
        // the placing.
        made->setPicture("UIImages/ditu_icon_hong.png", true);
        const Size size = made->size();
        // Distances are bound to the dot's edges, so half its size is taken off to place its
        // middle. In the corner a dot 30 wide gets 10 - 15 = -5 and juts out by 5.
        if (options.pos) made->bind({.left = options.pos->x - size.width / 2, .bottom = options.pos->y - size.height / 2});
        else made->bind({.right = kDotInset - size.width / 2, .top = kDotInset - size.height / 2});
        made->setAnchor(.5f, .5f);  // it pulses around its middle
        dot = node->add(std::move(made), kDotZ);
    }
    setDotText(*dot, options.text);
    showBubble(*node);
    return dot;
}

// The child is the only record of the state, so this holds as long as nobody else removes or
// renames it.
bool GM::hasRedPoint(const Node* node) { return !IsObjNull(node) && node->child(kDot); }

void GM::setbtnGetEffect(Node* button, bool state, int id) {
    if (IsObjNull(button)) return;
    if (!state) return removeChild(*button, kGlow);
    // A glow that is running goes on undisturbed, even when this call names another id.
    if (button->child(kGlow)) return;
    auto* glow = button->add(FrameAnimator::create(id));
    glow->setName(kGlow);
    glow->bind({});
    glow->play();
}

std::unique_ptr<Label> GM::createLabel(
    std::string_view text, int size, std::optional<Color> color, bool isOutLine, Color outLineColor, int outLineSize) {
    auto label = std::make_unique<Label>(text, size);
    if (color) label->setTextColor(*color);
    if (isOutLine) label->setOutline(outLineSize, outLineColor);
    return label;
}

std::unique_ptr<Image> GM::createImage(std::string_view path, bool noasync) {
    auto image = std::make_unique<Image>();
    image->setPicture(path, noasync);
    return image;
}

// Above topLev the count starts again: if topLev were 100, level 107 would read 7 on the peak
// badge. Either the label or the badge may be missing.
void GM::showRoleLevImg(int lev, Label* textLev, Image* textLevBg, std::string_view initBgPath) {
    const bool peak = lev > GameConfig::topLev;
    if (!IsObjNull(textLev)) textLev->setText(std::to_string(peak ? lev % GameConfig::topLev : lev));
    if (IsObjNull(textLevBg)) return;
    // The badge that the peak one replaces is kept with it.
    Node* former = textLevBg->child(kFormerBadge);
    if (peak) {
        // The path is stored on the first change to the peak badge alone; a second call would
        // otherwise store the peak picture as the former one.
        if (!former) {
            former = textLevBg->make<Node>();
            former->setName(kFormerBadge);
            former->setData(textLevBg->path());
        }
        textLevBg->setPicture("UIImages/main_dengji_bg4.png");
        return;
    }
    // A path from the caller goes before the stored one. With neither, the picture stays as it is.
    if (!initBgPath.empty()) textLevBg->setPicture(initBgPath);
    else if (former) textLevBg->setPicture(*former->data<std::string>());
    // Removed last, since the path read above belongs to this node; its absence tells the next
    // peak call to store the path anew.
    if (former) former->removeFromParent();
}

void GM::showRoleLevStr(int lev, Label* textLev, bool withLv) {
    if (IsObjNull(textLev)) return;
    const bool peak = lev > GameConfig::topLev;
    // Set in both cases, because a label may be used again for a level on the other side of
    // topLev.
    textLev->setMark(peak ? "UIImages/common_icon_dianfeng.png" : "");
    textLev->setText((withLv && !peak ? "Lv." : "") + std::to_string(peak ? lev % GameConfig::topLev : lev));
}

void GM::setHeadCircle(Image* head, float diameter) {
    if (IsObjNull(head)) return;
    head->setSize(diameter, diameter);
    head->setRound(true);
}

// The clip shape is a polygon around the middle of the stencil: 48 corners for an ellipse that
// fills it, or 4 for the rectangle itself.
void GM::setClippingNodeEnabled(Node* node, const Rect& stencil, const Clipping& options) {
    if (IsObjNull(node)) return;
    const Vec2 middle{stencil.x + stencil.width / 2, stencil.y + stencil.height / 2};
    std::vector<Vec2> corners;
    const int count = options.round ? 48 : 4;
    // The four corners lie on the diagonals, where cosine and sine are about 0.707; times the root
    // of 2 that gives 1, so with a width of 100 they sit 50 from the middle.
    const float reach = options.round ? 1 : std::numbers::sqrt2_v<float>;
    for (int i = 0; i < count; ++i) {
        // The half step puts the first of four corners at 45 degrees; without it the rectangle
        // would become a diamond.
        const float angle = (static_cast<float>(i) + .5f) * 2 * std::numbers::pi_v<float> / static_cast<float>(count);
        corners.push_back({middle.x + std::cos(angle) * reach * stencil.width / 2, middle.y + std::sin(angle) * reach * stencil.height / 2});
    }
    node->setClipShape(std::move(corners), options.inverted);
}

void GM::shakeAnim(Node* node, double time, float scale, float angle, std::function<void()> callback, bool repeatForever, float defScale,
    double delayTime) {
    if (IsObjNull(node)) return;
    // Ends whatever else the node is running, so that two shakes never pull at the same scale and
    // rotation.
    node->stopActions();
    std::vector<ActionRef> moves;
    moves.push_back(Act::scaleTo(2 * time, defScale + scale));
    // Even steps turn to angle and odd ones to -angle; the step after the loop brings the node
    // upright. One round lasts 12 times `time` plus the delay.
    for (int i = 0; i < 8; ++i) moves.push_back(Act::rotateTo(time, i % 2 ? -angle : angle));
    moves.push_back(Act::rotateTo(time, 0));
    moves.push_back(Act::delay(delayTime));
    moves.push_back(Act::scaleTo(time, defScale - scale));
    // Must be read before the callback is moved away. A callback makes the shake play once, even
    // with repeatForever.
    const bool once = callback || !repeatForever;
    if (callback) moves.push_back(Act::call(std::move(callback)));
    node->run(once ? Act::sequence(std::move(moves)) : Act::forever(Act::sequence(std::move(moves))));
}

// --- Items, words and small game rules

bool GM::showItemSourceTips(const std::vector<Price>& prices) {
    // Stops at the first price that is not held and shows the tip for that one; true tells the
    // caller that something is lacking.
    const auto missing = std::ranges::find_if_not(prices, &Price::isHeld);
    if (missing == prices.end()) return false;
    UIManager::addTipLayer(UIer::create("ItemSourceTips", Args(missing->bid)));
    return true;
}

void GM::quickBuyCheck(std::string_view tipsKey, int bid, int64_t needNum, std::function<void()> buyAndUseCall, Node* parent) {
    constexpr const char* module = "common.NewQuickBuy";
    // One window at a time: a second request while it is open is dropped, and its callback is not
    // called.
    if (UIManager::getRunningUILayer(module)) return;
    const auto sells = [bid](int source) { return Hooks::isQuickBuy(bid, source); };
    // The shop goes before the exchange. The exchange is merely assumed here, and the check below
    // finds out whether it sells the item at all.
    const int source = sells(GameConfig::GoodsSource::Shop) ? GameConfig::GoodsSource::Shop : GameConfig::GoodsSource::Exchange;
    if (!sells(source)) {
        Logger::debug("物品没有快捷购买的配置", bid);
        showItemSourceTips({Reward{.bid = bid, .num = needNum}});
        return;
    }
    // For a tips key that the hook confirms, the purchase goes ahead without the window.
    if (!tipsKey.empty() && Hooks::isQuickBuyTips(tipsKey)) {
        if (buyAndUseCall) buyAndUseCall();
        else Logger::debug("警告：没有传调用服务端协议的回调函数");
        return;
    }
    auto window = UIer::create(module, Args(bid, source, needNum, std::string(tipsKey)));
    if (!window) return;
    // Registered while the pointer still holds the window; both branches below move it away.
    UIManager::setRunningUILayer(module, *window);
    if (parent) parent->add(std::move(window));
    else UIManager::addTipLayer(std::move(window));
}

// Tries every character as the start of a word and lengthens the piece while it is a known
// beginning. With "abc" listed, "xabc" fails at "x", then passes "a" and "ab" and is caught at
// "abc".
bool GM::filterSensitiveWords(std::string_view text) {
    static TableIndex<Beginnings> index;
    const Beginnings& beginnings = index.of(GetConfig("keyWords"), [](const Value& table, Beginnings& made) {
        for (const auto& [word, listed] : table.entries())
            if (listed.toBool()) addWord(made, word);
    });
    for (size_t start = 0; start < text.size(); start = nextCharacter(text, start)) {
        size_t end = start;
        for (int length = 1; length <= kLongestWord && end < text.size(); ++length) {
            end = nextCharacter(text, end);
            const auto found = beginnings.find(text.substr(start, end - start));
            // No listed word begins like this, so a longer piece from the same start cannot match
            // either.
            if (found == beginnings.end()) break;
            if (found->second) return true;
        }
    }
    return false;
}

bool GM::isBossMonster(int type) {
    // Keep this in ascending order: the binary search misses entries in an unsorted list.
    constexpr int bosses[] = {4, 5, 6, 7, 11, 12, 14, 16, 19, 20, 21, 22};
    return std::ranges::binary_search(bosses, type);
}

int GM::getObjRange(int objectType) {
    using namespace GameConfig::ObjectType;
    switch (objectType) {
        case PLAYER:
        case NPC: return 3;
        case MONSTER: return 8;
        case ELEM: return 2;
        default: return 0;
    }
}

std::string GM::getBuffStatusTips(int status) {
    using namespace GameConfig::BuffStatus;
    switch (status) {
        case FBuffStatusFreeze: return "定身";
        case FBuffStatusVertigo: return "晕眩";
        case FBuffStatusSilence: return "沉默";
        case FBuffStatusSleep: return "睡眠";
        case FBuffStatusHideBody: return "霸体";
        case FBuffStatusDisappear: return "幽灵";
        default: return "";
    }
}

int GM::getShadowType(int objectType, int monsterType) {
    using namespace GameConfig::ObjectType;
    if (objectType == PLAYER || objectType == PET) return 1;
    return objectType == MONSTER && monsterType >= 2 ? 3 : 2;
}

bool GM::isTransformSkill(int skillId) { return skillId == 71000 || skillId == 71400; }

// Type 1 changes the opacity and the others the visibility, so an object must be brought back with
// the type that hid it.
void GM::setObjDisappear(Node* object, bool disappears, int type) {
    if (IsObjNull(object)) return;
    if (type == 1) object->setOpacity(disappears ? 128 : 255);
    else object->setVisible(!disappears);
}

// The exponent itself grows with the level. Level 2 gives (13 + 1) * ratio, because half of it is
// 1; level 100 gives 50 to the power of 2.2, about 5480 * ratio in all.
double GM::expRatio(double ratio) {
    const double lev = Hooks::roleLevel();
    return (13 + std::pow(lev * .5, 2 + .002 * lev)) * ratio;
}
