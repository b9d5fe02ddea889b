/*
 * Builds a monster from the server's record and its row in the table, then keeps its health, name
 * and bar up to date. init has to come first, as the other methods read the record and the row.
 * Whether the bar shows is decided in one place, from death, `named_` and lost health, and both
 * health changes and selection lead there.
 */
#include "core/figure/Monster.h"

#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/SoundController.h"
#include "engine/base/Logger.h"
#include "engine/ui/Label.h"

using namespace GameConfig;

namespace {
constexpr int kUnknownLook = 35001;
constexpr int kCommon = 1, kBoss = 2;  // name colours
constexpr int kPlainType = 8;  // a type of the usual size whatever it looks like
}  // namespace

Monster::Monster() : BaseObject(ObjectType::MONSTER) {}

// A kind that the table lacks shows as a plain monster with its id for a name.
const MonsterRow& Monster::row() const {
    // Built once and shared by all unknown kinds. Thanks to it row() can be used without a check,
    // while getConfig() may give nothing.
    static const MonsterRow unknown = [] {
        MonsterRow row;
        row.resId = kUnknownLook;
        return row;
    }();
    return config_ ? *config_ : unknown;
}

void Monster::init(std::shared_ptr<MonsterVo> vo) {
    vo_ = std::move(vo);
    config_ = ObjectsConfig::getConfigByBid<MonsterRow>(vo_->bid);
    if (!config_) Logger::warn("找不到怪物配置：", vo_->bid);
    setID(vo_->id, vo_->srv_id);
    setRealGridPos(vo_->cell());
    initSizeInfo();
    createShadow();
    createFigure(row().resId, row().secResId);
    // A percentage: 150 makes the figure 1.5 times as large, and 0 leaves it as it is. getSizeInfo
    // applies the same factor, so that the measures fit what is seen.
    if (row().zoom > 0) figure_->setScale(static_cast<float>(row().zoom) / 100);
    if (!isBoss() && EntityManager::getInstance().getHideTag(ObjectType::MONSTER)) figure_->setVisible(false);

    const std::string& name = !vo_->name.empty() ? vo_->name : row().name;
    const Color color = MonNameColor(isBoss() ? kBoss : kCommon);
    setName(name.empty() ? std::to_string(vo_->bid) : name, &color);
    createHPBar();
    setMoveSpeed(static_cast<float>(vo_->mspd));
    // Must be set before updateHP, which divides by it and writes it back into the record.
    maxHp = vo_->hp_max;
    updateHP({.value = vo_->hp, .isInit = true});
    showName(false);
    initBuffs(vo_->buff_bids, vo_->slave_status);
}

BaseObject::SizeInfo Monster::getSizeInfo() const {
    SizeInfo size = row().type == kPlainType ? SizeInfo{} : sizeOfSet(row().resId);
    const float zoom = row().zoom > 0 ? static_cast<float>(row().zoom) / 100 : 1;
    return {size.pixW * zoom, size.pixH * zoom, size.nameH * zoom, size.offsetHeight * zoom};
}

bool Monster::isBoss() const { return GM::isBossMonster(row().type); }

void Monster::updateHP(const HpChange& change) {
    vo_->hp = change.value;
    vo_->hp_max = maxHp;
    if (maxHp > 0) setHPBarPercent(static_cast<float>(change.value) / static_cast<float>(maxHp) * 100);
    // The base's handling may end this monster, so the bar is touched only if it is still there.
    const Weak<Monster> self = this;
    BaseObject::updateHP(change);
    if (self) showBar();
}

void Monster::showName(bool shown) {
    // Bosses and unknown kinds count as named even when `shown` is false, so their bar stays at
    // full health too. Others get a bar when selected or once they have lost health.
    named_ = shown || isBoss() || !config_;
    if (nameLable_) nameLable_->setVisible(named_);
    showBar();
}

// Also over those that somebody else has hit.
void Monster::showBar() { setHPBarVisible(!isDeath() && (named_ || getCurHp() < maxHp)); }

void Monster::dispatchBossHp() {
    if (isBoss()) EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {.isHide = false, .id = id});
}

void Monster::playVoice(std::string_view voice) { SoundController::getInstance().playOnceSound(voice); }
