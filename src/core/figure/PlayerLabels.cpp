// What stands over a player's head: the name plate with its badges, the labels above it, and the marks of events.
#include "core/figure/PlayerParts.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Segment numbers within the plate, which createNameLabel() builds with three of them.
constexpr int kServer = 1, kName = 3;  // segments of the plate
constexpr int kLabelZ = 999;
constexpr float kLine = 25;  // from one label to the next
constexpr float kTitleLine = 45, kInsigniaShift = 30;
constexpr Size kBadge{68, 30};  // larger ones are drawn smaller
constexpr int kProtectTitle = 2;
constexpr int kFaint = 90, kFadeStep = 64;  // opacities
constexpr double kOfflineDelay = 1.1;

const RoleBaseVo& ownRole() { return RoleController::getInstance().roleBaseVo; }

// Takes the pointer by reference and clears it, so a second removal does nothing and showLabel()
// knows to build a new label.
void removeLabel(Label*& label) {
    if (label) label->removeFromParent();
    label = nullptr;
}

}  // namespace

// --- The name

void Player::createNameLabel(int fontSize) {
    // Just the first call builds the plate, so a later fontSize has no effect. That lets setName()
    // and showName() call this each time.
    if (parts_->plate) return;
    auto plate = std::make_unique<FigureNameLable>(3, fontSize, isRole() ? NAME_GREEN : WHITE);
    parts_->plate = plate.get();
    plate->setName("nameLable");
    plate->setPosition(centerX_, nameH_ + NAME_OFFSET);
    addToHeadLayer(std::move(plate), kLabelZ);
}

void Player::setName(std::string_view name, const Color* color) {
    // The record gets the real name even where the plate must not show it. An empty name leaves
    // the record alone.
    if (!name.empty() && vo_ && name != vo_->name) vo_->name = name;
    createNameLabel();  // also for who is to be anonymous
    if (!isAnonymous()) showName(name, color);
}

void Player::showName(std::string_view name, const Color* color) {
    createNameLabel();
    // An empty name keeps the text, which is how setModeEx() changes the colour alone.
    if (!name.empty()) parts_->plate->setNameText(kName, name);
    if (color) parts_->plate->setNameColor(kName, *color);
    // New text changes the width of the plate, and the badges on its right are placed by that
    // width.
    placeBadges();
}

void Player::setCrime(int crime) {
    vo_->crime = crime;
    setModeEx();
}

void Player::setModeEx() {
    // Red goes to anyone with a crime and to others of another camp. Otherwise the own role is
    // green and the rest are white. An anonymous player keeps the red that setOnlyName() gave it.
    const Color color = vo_->crime >= 1 || (!isRole() && isEnemy()) ? RED : isRole() ? NAME_GREEN : WHITE;
    if (!isAnonymous()) showName("", &color);
}

// In the listed battle modes the camp id decides: 1 against 2 is an enemy, 1 against 1 is not. In
// other modes there is an enemy when one of the two is in worldserver and the other is not.
bool Player::isEnemy() const {
    const int camp = vo_->mode_ex_type, own = ownRole().mode_ex_type;
    const bool fights = camp == ModeEx::athletices || camp == ModeEx::factionbattle || camp == ModeEx::peakedness ||
        camp == ModeEx::factionbattlesrv || camp == ModeEx::threepk;
    return fights ? vo_->mode_ex_id != ownRole().mode_ex_id : (camp == ModeEx::worldserver || own == ModeEx::worldserver) && camp != own;
}

void Player::showServerName(bool shown) {
    FigureNameLable* plate = parts_->plate;
    if (!plate) return;
    const std::string& server = vo_->msrv_id;
    // Shows what follows the last underscore: "x_12" gives 12. Without an underscore rfind returns
    // npos, and npos + 1 wraps to 0, so the whole id is shown. An empty text clears the segment.
    plate->setNameText(kServer, shown && !isAnonymous() ? fill("S%s、", server.substr(server.rfind('_') + 1)) : "");
    plate->setNameColor(kServer, isRole() ? NAME_GREEN : vo_->mode_ex_id != ownRole().mode_ex_id ? RED : WHITE);
    placeBadges();
}

// --- Names only

bool Player::isShowOnlyName() const { return getBuffStatus(BuffStatus::FBuffStatusOffHangUp) == 1 || sceneMode() == SceneMode::threepk; }

void Player::setOnlyShowName(bool only) {
    if (only == isOnlyShowName_) return;
    // Set before the calls below, because the setters ask isNameOnly() whether they may show
    // anything.
    isOnlyShowName_ = only;
    if (only) {
        removeTitle();
        // This also takes away the VIP badge, since updateTitleImage() ends in updateVip(). The
        // level itself stays in the record for later.
        updateTitleImage(0);
        removeLabel(parts_->marryName);
        updateSuitEffect(0);
        updateTalisman(0);
        placeLabels();
    } else {
        // All that came meanwhile was only noted.
        const Appearances& looks = vo_->animate;
        // The default type changes the ordinary title alone; a protect title is still held in
        // parts_ and comes back over it. If isShowOnlyName() still holds, the setters keep title,
        // badges and spouse hidden.
        updateTitleName({.val = appearanceOf(looks, Look::Title)});
        updateTitleImage(appearanceOf(looks, Look::RankTitle));
        setMarryName(vo_->obj_name);
        updateWing(wingId_);
        updateSuitEffect(appearanceOf(looks, Look::Suit));
        updateTalisman(appearanceOf(looks, Look::Talisman));
        updateDanSoul(appearanceOf(looks, Look::DanSoul));
    }
    setOnlyName();
}

bool Player::isAnonymous() const { return !isRole() && sceneMode() == SceneMode::icefire; }

void Player::setOnlyName() {
    if (!isAnonymous()) return;
    removeTitle();
    updateTitleImage(0);
    removeLabel(parts_->factionName);
    removeLabel(parts_->marryName);
    // Goes through showName() and not setName(), which would write this substitute into the record
    // as the player's name.
    showName(Language::get("icewar", 9), &RED);
    placeLabels();
}

void Player::offlineTextVisible(bool) {
    if (isRole()) setOnlyShowName(isShowOnlyName());
    else updateHideState();
    // The buff is read after the delay, not now, so the state at that moment counts and not the
    // one at the call.
    after(kOfflineDelay, [this] {
        const bool offline = getBuffStatus(BuffStatus::FBuffStatusOffHangUp) != 0;
        setHPBarVisible(!offline && !isDead() && showsHPBar());
        // Removed before it is built again, so repeated calls leave one icon at most.
        removeNode(parts_->offLineText);
        if (offline) {
            auto icon = std::make_unique<Image>();
            icon->setPicture("UIImages/main_zhandou_btn_guaji.png", true);
            icon->setScale(0.5f);
            icon->setAnchor(0, 0.5f);
            parts_->offLineText = parts_->plate->add(std::move(icon), kLabelZ);
        }
        placeBadges();
    });
}

// --- Guild and spouse

void Player::showLabel(Label*& label, const char* name, std::string_view text) {
    // label is the slot in parts_ itself: empty text clears it, other text fills it or reuses the
    // label that is there. Either way the stack is placed anew, so that a removed label leaves no
    // gap.
    if (text.empty()) {
        removeLabel(label);
    } else {
        if (!label) {
            auto made = std::make_unique<Label>("", 20, BLUE);
            label = made.get();
            label->setName(name);
            label->setOutline(2);
            label->setAnchor(0.5f, 0);
            addToHeadLayer(std::move(made), kLabelZ);
        }
        label->setText(text);
    }
    placeLabels();
}

void Player::setFactionName(std::string_view name) {
    if (name != vo_->guild_name) vo_->guild_name = name;
    // The name is recorded above even when the scene hides it. Unlike the spouse's name, the
    // guild's stays in the names-only mode.
    showLabel(parts_->factionName, "factionName", name.empty() || isAnonymous() ? "" : fill(Language::get("faction", 42), name));
}

void Player::setMarryName(std::string_view name) {
    if (name != vo_->obj_name) vo_->obj_name = name;
    showLabel(parts_->marryName, "marryName", name.empty() || isAnonymous() || isNameOnly() ? "" : fill(Language::get("marry", 26), name));
}

// --- Titles

void Player::updateTitleName(const TitleShow& title) {
    Parts& p = *parts_;
    // A negative type sets the ordinary title and 2 the protect title; another type changes
    // neither. Both ids are noted before the return below, so a hidden title can be shown later.
    if (title.type < 0) p.titleId = title.val;
    else if (title.type == kProtectTitle) p.protectTitle = title.val;
    if (!(p.protectTitle || p.titleId) || isNameOnly() || isAnonymous()) return removeTitle();
    const Value& row = GetConfig("title")["titleData"][p.titleId];
    // A missing row matters only without a protect title, which is shown by its id alone.
    if (!p.protectTitle && !row) {
        removeTitle();
        return Logger::debug("找不到称号配置:", p.titleId);
    }
    if (!p.title) {
        auto made = std::make_unique<TitleItem>();
        p.title = made.get();
        made->setName("titleEffect");
        // setTitleVisible() may have been called before there was a title; its choice was kept for
        // this moment.
        made->setVisible(p.titleVisible);
        addToHeadLayer(std::move(made), 1);
    }
    // The protect title wins: with ordinary title 5 and protect title 7, 7 is shown. Once the
    // protect title is set to 0, 5 returns.
    if (p.protectTitle) p.title->setProtectTitle(static_cast<int>(p.protectTitle));
    else p.title->setTitle(row);
    placeLabels();
}

void Player::removeTitle() {
    // The ids in parts_ stay, so this hides the title without forgetting it.
    if (parts_->title) parts_->title->dispose();
    parts_->title = nullptr;
    placeLabels();
}

void Player::setTitleVisible(bool visible) {
    parts_->titleVisible = visible;
    if (parts_->title) parts_->title->setVisible(visible);
}

void Player::replayTitle() {
    if (parts_->title) parts_->title->replay();
}

// --- Badges on the plate

Image* Player::addBadge(std::string_view picture, bool before) {
    auto* badge = parts_->plate->make<Image>();
    badge->setPicture(picture, true);  // its width is needed to place the others
    // A badge before the name hangs by its right edge and grows to the left; one behind it hangs
    // by its left edge.
    badge->setAnchor(before ? 1 : 0, 0.5f);
    // Shrinks to fit 68 by 30 and never enlarges: a picture of 136 by 30 gets 0.5. The inner max
    // keeps an empty picture from dividing by zero.
    badge->setScale(
        std::min({1.0f, kBadge.width / std::max(1.0f, badge->size().width), kBadge.height / std::max(1.0f, badge->size().height)}));
    return badge;
}

void Player::updateTitleImage(int64_t touxian) {
    removeNode(parts_->titleImage);
    if (touxian && !isNameOnly() && !isAnonymous())
        parts_->titleImage = addBadge(ResPathManager::getTouXianIcon(static_cast<int>(touxian)), true);
    // The VIP badge stands to the left of this one and obeys the same hiding rules, so it is
    // rebuilt too. That call also places the badges.
    updateVip(vo_->vip_lv);
}

void Player::updateVip(int vipLv) {
    vo_->vip_lv = vipLv;
    removeNode(parts_->vipImage);
    if (vipLv && !isNameOnly() && !isAnonymous()) parts_->vipImage = addBadge(ResPathManager::getVipIcon(vipLv), true);
    placeBadges();
}

void Player::updateTeamIcon() {
    removeNode(parts_->teamIcon);
    const auto* team = TeamService::get();
    // Both id and server id are compared. The own role gets no icon.
    if (!isRole() && team && team->isTeammate(id, srv_id)) parts_->teamIcon = addBadge("UIImages/zudui_tubiao_xiaoren_liang.png", false);
    placeBadges();
}

void Player::setTerritoryFlag(int flag) {
    if (vo_->mode_ex_type != ModeEx::territory) return removeNode(parts_->territoryFlag);
    if (!parts_->territoryFlag) parts_->territoryFlag = addBadge("UIImages/service_banner_red.png", true);
    // Hidden and not removed when the flag is another camp's; placeBadges() keeps no room for a
    // hidden badge.
    parts_->territoryFlag->setVisible(flag == vo_->mode_ex_id);
    placeBadges();
}

// In rows on both sides of the name, whatever of them is there.
void Player::placeBadges() {
    Parts& p = *parts_;
    if (!p.plate) return;
    const float middle = p.plate->size().height / 2;
    // The insignia takes room on the left, so the whole plate moves 30 pixels to the right.
    p.plate->setX(centerX_ + (p.titleImage ? kInsigniaShift : 0));
    float left = -2;
    for (Node* badge : {p.titleImage.get(), p.vipImage.get(), p.territoryFlag.get()}) {
        if (!badge) continue;
        badge->setPosition(left, middle);
        // Positions are relative to the plate, so left runs below zero. With a first badge 40 wide
        // at -2, the second stands at -2 - 42 = -44.
        if (badge->isVisible()) left -= badge->size().width * badge->scale().x + 2;
    }
    float right = p.plate->size().width + 3;
    for (Node* badge : {p.teamIcon.get(), p.offLineText.get()}) {
        if (!badge) continue;
        badge->setPosition(right, middle);
        // On a plate 100 wide the first badge stands at 103; if it is 20 wide, the next stands at
        // 125.
        right += badge->size().width * badge->scale().x + 2;
    }
}

// --- Marks of events

void Player::updateDropBelong(bool belongs) {
    removeNode(parts_->dropBelong);
    if (belongs) {
        auto text = std::make_unique<Label>(Language::get("mainui", 3), 22, Color{255, 240, 86});
        text->setOutline(2, {24, 46, 62});
        text->setAnchor(0.5f, 0);
        text->setScale(0.8f);
        // The images are children of the text, so one position in placeLabels() moves the whole
        // mark. Depth -1 puts the ground behind the text.
        const auto above = [&](std::string_view picture, float y, int z) {
            auto* image = text->add(std::make_unique<Image>(picture), z);
            image->setAnchor(0.5f, 0);
            image->setPosition(text->size().width / 2, y);
        };
        above("UIImages/common_jinse_bg.png", text->size().height - 10, -1);
        above("UIImages/common_icon_bossguishu.png", text->size().height, 0);
        parts_->dropBelong = text.get();
        text->setName("dropBelong");
        addToHeadLayer(std::move(text));
    }
    placeLabels();
}

bool Player::isDropBelong() const { return static_cast<bool>(parts_->dropBelong); }

void Player::updateFactionClassics(bool shown) {
    removeNode(parts_->factionClassics);
    if (shown) {
        auto ground = std::make_unique<Image>("UIImages/common_jinse_bg.png");
        ground->setAnchor(0.5f, 0);
        ground->setScale(0.7f);
        auto* icon = ground->make<Image>("UIImages/bangpailiansai_icon_jingshu.png");
        icon->setPosition(55, 57);
        // A child inherits its parent's scale of 0.7; dividing by it makes the icon appear at
        // 0.65.
        icon->setScale(0.65f / 0.7f);
        parts_->factionClassics = ground.get();
        ground->setName("factionClassics");
        addToHeadLayer(std::move(ground));
    }
    placeLabels();
}

void Player::updateFactionFlayDirTagShow(bool shown) {
    if (!shown) return removeNode(parts_->battleMark);
    // An existing mark is kept, with its direction, and does not grow in again.
    if (parts_->battleMark) return;
    auto mark = std::make_unique<Image>("UIImages/common_icon_biaoji.png", Size{60, 70});
    // The pivot lies 1.5 picture heights, or 105 pixels, below the lower edge. Rotation therefore
    // swings the mark around the player instead of turning it on the spot.
    mark->setAnchor(0.5f, -1.5f);
    mark->setPosition(centerX_, 90);
    mark->setScale(0.2f);
    mark->run(Act::scaleTo(0.2, 1));
    parts_->battleMark = mark.get();
    addToHeadLayer(std::move(mark));
}

void Player::updateFactionFlayDirTag(Cell target) {
    if (!parts_->battleMark) return;
    const Cell here = getGridPos();
    // With x as the first argument the angle counts from the y axis: a target with the same x and
    // a larger y gives 0 degrees, one with the same y and a larger x gives 90.
    parts_->battleMark->setRotation(static_cast<float>(std::atan2(target.x - here.x, target.y - here.y) / PI_180));
}

// --- The labels above the plate, one over the other

void Player::placeLabels() {
    // With all labels and the plate at 100: guild 125, spouse 150, title 200, which leaves line at
    // 195. The drop mark then goes to 220, its medal takes line to 295, and labelsTop is 320. What
    // is absent takes no room.
    Parts& p = *parts_;
    if (!p.plate) return;
    float line = p.plate->position().y;
    for (Label* label : {p.factionName, p.marryName})
        if (label) label->setPosition(centerX_, line += kLine);
    if (p.title) {
        p.title->setPosition(centerX_, std::floor(line) + 2 * kLine);
        line += kTitleLine;
    }
    if (p.dropBelong) {
        p.dropBelong->setPosition(centerX_, line += kLine);
        line += 3 * kLine;  // its medal
    }
    p.labelsTop = line + kLine;
    // Stands above all other labels, but not lower than twice nameH_, however few there are.
    if (p.factionClassics) p.factionClassics->setPosition(centerX_, std::max(nameH_ * 2, p.labelsTop));
}

// --- In a crowd

Rect Player::labelRect(Labels which) const {
    // The plate must exist before this is called. The bounds are gathered in the player's own
    // coordinates and turned into map pixels at the end.
    const Parts& p = *parts_;
    const Rect name{p.plate->position().x - p.plate->size().width / 2, p.plate->position().y, p.plate->size().width, p.plate->size().height};
    float left = name.x, right = name.x + name.width, top = name.y + name.height;
    if (which == Labels::All) {
        // These badges hang by their right edge, so the scaled width is taken off to find the left
        // one.
        for (const Node* badge : {p.titleImage.get(), p.vipImage.get()})
            if (badge) left = std::min(left, name.x + badge->position().x - badge->size().width * badge->scale().x);
        for (const Node* label : std::initializer_list<const Node*>{p.factionName, p.marryName, p.title}) {
            if (!label) continue;
            left = std::min(left, centerX_ - label->size().width / 2);
            right = std::max(right, centerX_ + label->size().width / 2);
            // The anchor tells how much of a label lies above its position: all of its height with
            // anchor 0, half with 0.5.
            top = std::max(top, label->position().y + label->size().height * (1 - label->anchor().y));
        }
    }
    return {position().x - centerX_ + left, position().y + name.y, right - left, top - name.y};
}

void Player::showLabels(Labels which) {
    const Parts& p = *parts_;
    const auto fade = [](Node* node, int opacity) {
        // One call moves the opacity by 64 at most, so a full fade needs four: 255, 191, 127, 63,
        // 0. The caller has to repeat the call until it is done.
        if (node) node->setOpacity(node->opacity() + std::clamp(opacity - node->opacity(), -kFadeStep, kFadeStep));
    };
    for (Node* name : std::initializer_list<Node*>{p.plate, hpBg_}) fade(name, which == Labels::Faint ? kFaint : 255);
    // These fade to nothing but stay in place, so they can fade in again without being rebuilt.
    // The name and the HP bar never go below faint.
    for (Node* more : std::initializer_list<Node*>{p.titleImage.get(), p.vipImage.get(), p.factionName, p.marryName, p.title})
        fade(more, which == Labels::All ? 255 : 0);
}
