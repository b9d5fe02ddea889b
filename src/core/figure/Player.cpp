/*
 * Shows a player on the map and keeps it in step with the server's record. init reads the record;
 * once the figure exists, figureCreatedComplete adds bars and buffs and dresses it, and changes of
 * look pass through showAppearance to one update method per part. What hangs on the figure is held
 * weakly in `parts_` and may be missing at any time. Death, revival, hurt and hiding touch the
 * same parts, so the order of their steps matters.
 */
#include "core/figure/Player.h"

#include "core/figure/ChatExpAnim.h"
#include "core/figure/PlayerParts.h"
#include "core/figure/Talisman.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/system/GetConfig.h"
#include "core/system/ShaderManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

constexpr Vec2 kTalismanPos{116, 120}, kDanSoulPos{-30, 110};  // clear of the head and the wings
constexpr float kCompanionScale = 0.3f;
constexpr double kShake = 0.08, kGlow = 0.1;  // seconds

bool hidesTitles(int type) {
    return type == SceneMode::serverboss || type == SceneMode::topduel || type == SceneMode::serverwar || type == SceneMode::icefire;
}

}  // namespace

Player::Player() : BaseObject(ObjectType::PLAYER), parts_(std::make_shared<Parts>()) {}

void Player::init(std::shared_ptr<PlayerVo> vo) {
    vo_ = std::move(vo);
    setRealGridPos(vo_->cell());
    setID(vo_->id, vo_->srv_id);
    // Set early, because the health bar, updateHP and the pose further down all depend on it.
    setIsDead(vo_->status == 2);
    parts_->wingShown = vo_->status == 0;
    initSizeInfo();
    createShadow();

    setName(vo_->name);
    updateVip(vo_->vip_lv);
    setCrime(vo_->crime);
    setFactionName(vo_->guild_name);
    setMarryName(vo_->obj_name);

    createFigure(vo_->career);
    setHPBarVisible(showsHPBar() && !isDead());
    setMoveSpeed(static_cast<float>(vo_->mspd));
    maxHp = vo_->hp_max;
    updateHP({.value = vo_->hp, .isInit = true});
    if (isDead()) {
        // The direction comes before death, so that the body lies the way the record says.
        setFigureState({.actionDir = vo_->dir});
        death();
    }
    if (vo_->hidden == 1) setBuffStatus(BuffStatus::FBuffStatusDisappear, 1);
    updateHideState();
    updateAllComponentsHide();
    if (const auto* marriage = MarryService::get(); marriage && marriage->isTheBrideing(id, srv_id)) setAllVisible(false);
}

void Player::figureCreatedComplete() {
    // The body's place at rest, to which endHurt puts it back after a shake.
    parts_->bodyPos = figure_->position();
    // The own role gets neither a bar nor a team icon here.
    if (!isRole()) {
        createHPBar();
        updateTeamIcon();
        on(EVENT_TEAM_ICON_UPDATE, &Player::updateTeamIcon);
    }
    initBuffs(vo_->buff_bids, vo_->slave_status);
    dress();
    isBorn_ = true;
}

Appearances Player::baseShow() const { return getBaseShow(vo_->career, vo_->animate); }

void Player::dress() {
    BaseObject::updateShow(baseShow());
    setModeEx();
    placeLabels();
}

void Player::refreshStatus() {
    const int type = sceneMode();
    if (type == SceneMode::territory) setTerritoryFlag(CampService::get() ? CampService::get()->curFlagSeq() : 0);
    const int ownCamp = RoleController::getInstance().roleBaseVo.mode_ex_type;
    const bool crossPeak = type == SceneMode::peakedness && PeakService::get() && PeakService::get()->isCrossServer();
    // On this map server names show if either this player or the own role is in the worldserver
    // mode.
    const bool worldMap = GetMap() && GetMap()->mapId() == 10401 &&
        (vo_->mode_ex_type == ModeEx::worldserver || ownCamp == ModeEx::worldserver);
    showServerName(type == SceneMode::serverboss || type == SceneMode::topduel || crossPeak || worldMap);
    if (isRole() || isShowOnlyName()) setOnlyShowName(isShowOnlyName());  // the own role comes from another map
    setOnlyName();

    setHPBarVisible(showsHPBar() && !isDead());
    setTitleVisible(!hidesTitles(type));
    initPet();
    // Only a fairy that is already there is refreshed.
    if (sprite_) updateSprite(appearanceOf(vo_->animate, Look::Fairy));
}

// Maps without fights have no health bars.
bool Player::showsHPBar() const {
    const int type = sceneMode();
    return type != SceneMode::save && type != SceneMode::normal && type != SceneMode::newplayer;
}

// True means that the look was dealt with here; looks not listed go to the base class. A value of
// 0 reaches the update methods as well, and there it takes a talisman or a soul away.
bool Player::showAppearance(const Appearance& record) {
    switch (record.key) {
        case Look::Transform: updateTransform(static_cast<int>(record.val)); return true;
        case Look::Mount: updateMount({.val = record.val}); return true;
        case Look::Title: updateTitleName({.val = record.val}); return true;
        case Look::Wing: updateWing(record.val); return true;
        case Look::DropBelong: updateDropBelong(record.val != 0); return true;
        case Look::Fairy: updateSprite(record.val); return true;
        case Look::RankTitle: updateTitleImage(record.val); return true;
        case Look::FactionClassics: updateFactionClassics(record.val != 0); return true;
        case Look::Suit: updateSuitEffect(record.val); return true;
        case Look::Talisman: updateTalisman(record.val); return true;
        case Look::DanSoul: updateDanSoul(record.val); return true;
        default: return BaseObject::showAppearance(record);
    }
}

Rect Player::getRect() const {
    Rect rect = BaseObject::getRect();
    // The rider sits higher, so the rectangle grows with the mount: a height of 60 adds 70.
    rect.height += static_cast<float>(mountHeight_) + 10;
    return rect;
}

// --- Fight

void Player::setFighting(bool fighting) {
    // Holds the moment when the fight began, and 0 outside of fights.
    fightTime_ = fighting ? Clock::now() : 0;
    if (fighting && hasSitMountEx()) showPedestal();
    setWingVisible(!fighting);
}

void Player::updateHP(const HpChange& change) {
    // A maximum of 0 is turned away here too, as showHP divides by it.
    if (!maxHp || isDead_) return;  // who was killed in view may live again without its revival being told
    curHp = change.value;
    showHP();
    BaseObject::updateHP(change);
}

// Writes the values back into the record, so that both agree, and sets the bar in percent: 30 of
// 120 gives 25. Needs a `maxHp` other than 0.
void Player::showHP() {
    vo_->hp = curHp;
    vo_->hp_max = maxHp;
    setHPBarPercent(static_cast<float>(curHp) / static_cast<float>(maxHp) * 100);
}

// Riding, jumping and shaking are ended before the base lays the body down, since all three move
// or hold the figure. A second call does nothing.
void Player::death() {
    if (isDeath()) return;
    endRide();
    // Puts it where the last jump of the chain would have ended, so the chain must not be empty
    // while it jumps.
    if (isJumping()) placeAt(parts_->chain.back().cell);  // in the air it could neither lie nor walk on
    endHurt();
    BaseObject::death();
    if (hasSitMountEx()) showPedestal();
    showParts();
}

// Missing numbers have a meaning: without a new maximum the old one stays, and health of 0 or less
// stands for full health.
void Player::relive(int64_t hp, int64_t hpMax) {
    if (hpMax > 0) maxHp = hpMax;
    // Must come before updateHP, which returns at once for the dead.
    setIsDead(false);
    action_ = ActionType::FStateStand;
    updateHP({.value = hp > 0 ? hp : maxHp, .isInit = true});
    setHPBarVisible(showsHPBar());
    stand();
    if (hasMount()) updateMount({.val = mountId_, .change = true, .isDead = true, .notAnim = true});
    // Wings are allowed again before they are put on. The four buffs below would still hold the
    // player, so they are cleared too.
    setWingVisible(true);
    if (hasWing()) updateWing(wingId_, true);
    for (const int key :
        {BuffStatus::FBuffStatusFreeze, BuffStatus::FBuffStatusVertigo, BuffStatus::FBuffStatusSilence, BuffStatus::FBuffStatusSleep})
        setBuffStatus(key, 0);
}

void Player::hurt() {
    // Those who hear of the hit may remove this player, so it is checked before anything else is
    // touched.
    const Weak<Player> self = this;
    if (_isSelected) EventManager::dispatch(EVENT_SELECT_TARGET_HURT);
    if (!self || !figure_ || isHurt_ > 0) return;
    ShaderManager::glowSprite(figure_);
    // Whoever is busy only glows: a shake would mix with the movement of the body. `isHurt_` is 2
    // for the glow alone and 1 for glow and shake, and endHurt undoes just what was begun. While
    // it is above 0, further hits change nothing here.
    if (isDoingAttack() || isDoingJump() || isRiding() || isMoving()) {
        isHurt_ = 2;
        parts_->hurtTimer = after(kGlow, [this] { hurtEnd(); });
        return;
    }
    isHurt_ = 1;
    // The three steps add up to nothing: 4 - 8 + 4 = 0. So the body ends where it began, after
    // 0.24 seconds.
    figure_->run(Act::sequence(Act::moveBy(kShake, {4, 4}), Act::moveBy(kShake, {-8, -8}), Act::moveBy(kShake, {4, 4}),
                     Act::call([this] { hurtEnd(); })),
        TAG_HURT);
}

// The natural end of a hurt. Unlike endHurt, which death uses as well, it also makes a figure
// stand that is still in the hurt action.
void Player::hurtEnd() {
    endHurt();
    if (figure_ && figure_->getCurAction() == ActionType::FStateHurt) setFigureState({ActionType::FStateStand, ActionDir::FDirNone, true});
}

void Player::endHurt() {
    // Taken and cleared in one step, so this may be called at any time, and a second call finds
    // nothing to do.
    const int hurt = std::exchange(isHurt_, 0);
    if (!hurt) return;
    TimerTool::remove(parts_->hurtTimer);
    ShaderManager::normalSprite(figure_);
    if (hurt != 1) return;
    figure_->stopActions(TAG_HURT);
    // A shake that is stopped halfway leaves the body aside, for instance by 4 pixels each way
    // after the first step; this puts it back.
    figure_->setPositionEx(parts_->bodyPos);
}

void Player::attackStart() {
    stopFollow();
    auto* battle = AutoBattle::get();
    // Only the own role's attack wakes the automatic fight, and only when that is hanging up.
    if (isRole() && battle && battle->getHangUpStatus() == HangUpStatus::hangup) battle->resumeHangup();
}

void Player::setLev(int lev) {
    vo_->lev = lev;
    if (_isSelected) EventManager::dispatch(EVENT_TARGET_INFO_CHANGE, 1);
}

void Player::setBuffStatus(int key, int flag) {
    BaseObject::setBuffStatus(key, flag);
    if (key != BuffStatus::FBuffStatusDisappear) return;
    // Vanishing makes fairy and pet follow the player's state, the fairy at about half its
    // opacity.
    if (sprite_) sprite_->setOpacity(flag ? 128 : 255);
    if (!pet_) return;
    pet_->setBuffStatus(key, flag);
    // Comes after the buff, so that the pet of a hidden figure is hidden whatever the buff did to
    // it.
    if (!getFigureVisible()) pet_->setVisible(false);
}

// --- Company and parts

void Player::initPet() {
    if (vo_->pet_bid > 0) EntityManager::getInstance().addPet(*this, vo_->pet_bid);
}

void Player::setPet(BaseObject* pet) {
    pet_ = pet;
    // A pet may arrive after its player has vanished and then takes over that state here.
    if (pet && isDisappear()) pet->setBuffStatus(BuffStatus::FBuffStatusDisappear, 1);
}

void Player::updateTalisman(int64_t talismanId) {
    Weak<Talisman>& talisman = parts_->talisman;
    // Removal comes before the question whether only the name shows, so an old talisman goes in
    // that case too. One that is already there is changed, not made anew.
    if (!talismanId) return removeNode(talisman);
    if (isNameOnly()) return;
    if (talisman) return talisman->updateAnim(talismanId);
    talisman = modelLayer()->make<Talisman>(talismanId, kTalismanPos);
    talisman->setScale(kCompanionScale);
    // setFigureOpacity reaches only parts that exist when it is called, so a new one takes the
    // body's opacity here.
    if (figure_) talisman->setOpacity(figure_->opacity());
    // A new part starts out visible; this applies the player's hiding settings to it.
    updateAllComponentsHide();
}

void Player::updateDanSoul(int64_t soulId) {
    Weak<FrameAnimator>& soul = parts_->danSoul;
    if (!soulId) return removeNode(soul);
    const Value& row = GetConfig("dan")["danShow"][soulId];
    // A soul that the table lacks changes nothing: one shown before stays.
    if (isNameOnly() || !row) return;
    if (soul) {
        soul->updateShow(row["resId"].toInt());
        return;
    }
    soul = modelLayer()->add(FrameAnimator::create(row["resId"].toInt()), 999);
    soul->setPosition(kDanSoulPos);
    soul->setScale(kCompanionScale);
    if (figure_) soul->setOpacity(figure_->opacity());
    soul->play({.loop = 1});
    // Floats 20 pixels up and back again in two seconds. Both ways are equal, so it does not
    // drift.
    soul->run(Act::forever(Act::sequence(Act::moveBy(1, {0, 20}), Act::moveBy(1, {0, -20}))));
    updateAllComponentsHide();
}

void Player::updateSuitEffect(int64_t value) {
    // The old effect goes in any case, so a value without an effect simply leaves none.
    removeNode(parts_->suitEffect);
    const int resId = SuitTypeEffect(static_cast<int>(value));
    if (isNameOnly() || !resId || !figure_) return;
    parts_->suitEffect = figure_->add(FrameAnimator::create(resId));
    parts_->suitEffect->center();
    parts_->suitEffect->play({.loop = 1});
    updateAllComponentsHide();
}

void Player::resetFigure(int career) {
    if (!figure_ || career == figureId_) return;
    // Noted even while the player is transformed, so that the right body is known when that ends.
    figureId_ = vo_->career = career;
    if (isTransForm()) return;  // the new body shows when the monster's look ends
    figure_->setFigure(career);
    dress();
    placeBody();
}

void Player::setBody(int part, int resId) {
    // Weapon and clothes both pass this check.
    if (!figure_ || !FrameConfig::getWithID(resId)) return;  // without such a set it keeps what it wears
    if (part == FigureType::FWEAPON) figure_->setWeapon(resId);
    if (part == FigureType::FCLOTH) figure_->setCloth(resId);
}

void Player::setMainWeponVisible(bool visible) {
    if (auto* weapon = figure_ ? figure_->getBodySprite(FigureType::FWEAPON) : nullptr) weapon->setVisible(visible);
}

void Player::setExpression(int expression, int milliseconds) {
    constexpr const char* name = "chatExpression";
    // A new expression replaces the former one. The former one's timer goes with it and cannot
    // take the new face away early.
    if (Node* former = modelLayer()->child(name)) former->removeFromParent();
    auto* face = modelLayer()->add(std::make_unique<ChatExpAnim>(expression), 999);
    face->setName(name);
    face->setAnchor(0.5f, 0);
    face->setPosition(centerX_, parts_->labelsTop + 4);
    face->run(Act::sequence(Act::delay(milliseconds / 1000.0), Act::remove()));
}

void Player::playFireWorksEffect(int effectId, float height) {
    auto effect = FrameAnimator::create(effectId);
    effect->setAnchor(0.5f, 0);
    effect->setPosition(centerX_, height);
    // It removes itself when it has played, so nothing here keeps hold of it.
    effect->play({.loop = 0, .removeSelf = true});
    addToHeadLayer(std::move(effect), 999);
}

// --- Hiding

void Player::updateHideState() {
    if (isRole() || !vo_) return;
    // The setting for other players: 1 hides them all, 2 hides allies, 3 hides those who are not
    // allies. With 3 an ally is seen and a stranger hidden. Whether somebody is an ally is asked
    // only for values above 1.
    const int hides = EntityManager::getInstance().getHideTag(ObjectType::PLAYER);
    const bool ally = hides > 1 && SceneController::getInstance().isAlly(*this);
    const bool hidden = hides == 1 || (hides == 2 && ally) || (hides == 3 && !ally);
    setFigureVisible(!hidden);
    setOnlyShowName(isShowOnlyName() || hides == 1 || (hides > 1 && !ally));
}

void Player::updateAllComponentsHide() {
    // These settings are for other players; the own role keeps its parts.
    if (isRole()) return;
    for (const int component : {PlayerComponent::suit, PlayerComponent::talisman, PlayerComponent::danSoul})
        updateComponentHide(component, EntityManager::getInstance().getPlayerComponentHideTag(component));
}

void Player::updateComponentHide(int component, bool hide) {
    Node* node = component == PlayerComponent::suit ? parts_->suitEffect.get()
        : component == PlayerComponent::danSoul     ? parts_->danSoul.get()
                                                    : nullptr;
    if (component == PlayerComponent::talisman) node = parts_->talisman.get();
    // A part that is not worn has no node, and the setting is not kept here. That is why the
    // methods that make parts apply the settings again.
    if (node) node->setVisible(!hide);
}

void Player::setFigureVisible(bool visible) {
    // The model layer's visibility serves as the state, so the three layers must be switched
    // together, here.
    if (visible == getFigureVisible()) return;
    for (const int level : {MODEL, BACK, FRONT})
        if (Node* shown = layer(level)) shown->setVisible(visible);
    // The pet comes back only if the player as a whole is visible too.
    if (pet_) pet_->setVisible(visible && isVisible());
}

bool Player::getFigureVisible() const { return modelLayer()->isVisible(); }

void Player::setAllVisible(bool visible) {
    setVisible(visible);
    // Fairy and pet are told separately, as hiding the player's own node does not take care of
    // them.
    if (sprite_) sprite_->setVisible(visible);
    if (pet_) pet_->setVisible(visible);
}

void Player::setFigureOpacity(int opacity) {
    BaseObject::setFigureOpacity(opacity);
    // Parts that are not worn give no node and are passed over.
    const auto set = [&](Node* node) {
        if (node) node->setOpacity(opacity);
    };
    set(parts_->wing.get());
    set(parts_->mount.get());
    set(parts_->pedestal.get());
    set(parts_->talisman.get());
    set(parts_->danSoul.get());
}
