/*
 * Puts a fixed map element on the screen from its ElemVo and its table row. init() picks the look,
 * size, name and shadow, then hands the misc pairs to changeMisc(), which may turn the element
 * into a plant or start a countdown. Every change of look goes through runActions(), which reads
 * resId_ and the size, so both have to be set before it runs. nameH_ is the height from which the
 * name and the time label are placed. Showing, hiding and disposing share one short fade and the
 * row's effects.
 */
#include "core/figure/Elem.h"

#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"

namespace {

constexpr int kUnknownLook = 8530;
constexpr float kUsualNameHeight = 120;
constexpr double kFade = 0.2;
constexpr int kNameSize = 20;
constexpr float kTimeHeight = 80, kNameOverTime = 110;  // over the usual place of the name
constexpr int kHerb = 20020;  // moves while it is collected
// Keys of the misc pairs that changeMisc() reads; it passes over others.
enum Misc { PlantBid = 11, PlantState = 12, ClearTime = 14 };

std::unique_ptr<Label> label(std::string_view text) {
    auto made = std::make_unique<Label>(text, kNameSize, GameConfig::NAME_BLUE);
    made->setAnchor(0.5f, 0);
    made->setShadow(true);
    return made;
}

}  // namespace

Elem::Elem() { setAnchor(0.5f, 0); }

int Elem::getType() const { return GameConfig::ObjectType::ELEM; }

// An element that the table lacks shows as a plain thing with its id for a name.
const ElemRow& Elem::row() const {
    // Built once and kept for the whole run, so the returned reference stays good. Other methods
    // can read row() without asking whether config_ is there.
    static const ElemRow unknown = [] {
        ElemRow row;
        row.resId = kUnknownLook;
        row.isShowName = row.isShow = true;
        row.mapLayer = 1;
        return row;
    }();
    return config_ ? *config_ : unknown;
}

void Elem::init(std::shared_ptr<ElemVo> vo) {
    vo_ = std::move(vo);
    id = vo_->id;
    config_ = ObjectsConfig::getConfigByBid<ElemRow>(vo_->bid);
    if (!config_) Logger::warn("找不到elem配置：", vo_->bid);

    const auto career = static_cast<size_t>(RoleController::getInstance().roleBaseVo.career - 1);
    // Careers count from 1: career 2 reads careerResId[1]. A career of 0 becomes a huge index,
    // fails the bound and gives 0, like a list that is too short.
    resId_ = career < row().careerResId.size() ? row().careerResId[career] : 0;
    // Without a look for the career, the id sent with the element wins over the row's, except for
    // particle effects, which take the row's alone.
    if (!resId_) resId_ = vo_->res_id && !row().isEffectRes ? vo_->res_id : row().resId;
    const SizeInfo info = getSizeInfo();
    setSize(info.pixW, info.pixH);
    nameH_ = info.nameH;

    if (row().isShowName) {
        // The element's own name comes first, then the row's, and its bid when both are empty.
        const std::string& name = vo_->name.empty() ? row().name : vo_->name;
        nameLable_ = add(label(name.empty() ? std::to_string(vo_->bid) : name), 1);
        nameLable_->setPosition(size().width / 2, nameH_);
    }
    if (!row().isShadow) {
        shadow = add(std::make_unique<Image>("UIImages/shadow/shadow2.png"), -1);
        shadow->setPosition(size().width / 2, 0);
    }
    if (row().anger && nameLable_) {
        auto* mark = nameLable_->make<Image>("UIImages/common_cbox_nuqi.png");
        mark->setAnchor(1, 0.5f);
        mark->setPosition(0, nameLable_->size().height / 2);
        auto* anger = mark->make<Label>(std::to_string(row().anger), kNameSize, Color{240, 150, 80});
        anger->setOutline(1, {60, 20, 0});
        anger->setPosition(18, 5);
    }
    runActions();
    changeMisc(vo_->misc);

    // A quest can overrule the row: a positive answer shows the element, a negative one hides it,
    // and 0 leaves the choice to isShow.
    const int quests = QuestService::get() ? QuestService::get()->displayOfElem(vo_->bid) : 0;
    vis_ = quests ? quests > 0 : row().isShow;
    setVisible(vis_);
    // Elements that play at intervals appear without a fade, and hidden ones must not give
    // themselves away by an effect.
    if (row().showInterval > 0 || !vis_) return;
    setOpacity(0);
    run(Act::fadeIn(kFade));
    createEffect(row().showEffect);
}

SceneObject::SizeInfo Elem::getSizeInfo() const {
    // For particles resId_ names no frame set, so 0 is asked for instead. The row's zoom is in per
    // cent: 150 makes all four measures 1.5 times as large, and 0 or less leaves them as they are.
    const SizeInfo size = sizeOfSet(row().isEffectRes ? 0 : resId_, kUsualNameHeight);
    const float zoom = row().zoom > 0 ? static_cast<float>(row().zoom) / 100 : 1;
    return {size.pixW * zoom, size.pixH * zoom, size.nameH * zoom, size.offsetHeight * zoom};
}

Rect Elem::getRect() const {
    Rect rect = SceneObject::getRect();
    rect.height += 10;
    return rect;
}

// --- Its look

void Elem::runActions() {
    // An id that has no frame set gets no new look, which is why the users of look_ test it first.
    if (look_) look_->removeFromParent();
    // A pause left over from the old look would call playNow() on the new one, which may be
    // particles, while playNow() casts to FrameAnimator.
    TimerTool::remove(pause_);
    const Vec2 middle{size().width / 2, size().height / 2 + getSizeInfo().offsetHeight};
    if (row().isEffectRes) {
        auto* particles = make<Particles>(std::to_string(resId_));
        particles->setPosition(middle);
        particles->play(true);
        look_ = particles;
    } else if (FrameConfig::getWithID(resId_)) {
        look_ = add(FrameAnimator::create(resId_));
        look_->setPosition(middle);
        if (row().zoom > 0) look_->setScale(static_cast<float>(row().zoom) / 100);
        playNow(false);
    }
}

// All the time, or once with a pause after it.
void Elem::playNow(bool again) {
    auto* look = static_cast<FrameAnimator*>(look_.get());
    if (!look) return;
    if (row().showInterval <= 0) return look->play({.loop = 1});
    look->setVisible(true);
    // The end is reported later, when the element may be gone or may have lost its look; hence the
    // weak pointer and the test in the callback.
    const Weak<Elem> self = this;
    look->play({.loop = 0,
        .onComplete =
            [self] {
                if (!self || !self->look_) return;
                self->look_->setVisible(false);
                // showInterval counts thousandths: 2500 hides the look for 2.5 before the next
                // round.
                self->pause_ = self->after(self->row().showInterval / 1000.0, [self] { self->playNow(true); });
            },
        .setChange = again});
}

void Elem::changeRes(int resId) {
    // Written to the shared ElemVo too, so its other holders see the new id. Size and name height
    // stay as they were.
    vo_->res_id = resId_ = resId;
    runActions();
}

// Calling this again with the same state does no harm: FrameAnimator::play() lets an equal play
// run on.
void Elem::updateCollectAnim(bool collecting) {
    if (vo_->bid != kHerb || row().isEffectRes || !look_) return;
    static_cast<FrameAnimator*>(look_.get())->play({.action = collecting ? 2 : 1, .loop = 1});
}

// The effect belongs to the map and not to this element, so it plays to its end even when
// dispose() removes the element meanwhile. It removes itself.
void Elem::createEffect(int resId) const {
    if (!resId || !GetMap()) return;
    auto effect = FrameAnimator::create(resId);
    effect->setPosition(position() + Vec2{0, size().height / 2 + getSizeInfo().offsetHeight});
    effect->play({.loop = 0, .removeSelf = true});
    GetMap()->addElementFront(std::move(effect));
}

// --- Plants, and what has an end

void Elem::changeMisc(const std::vector<KeyVal>& misc) {
    bool grows = false, ends = false;
    // Bid and state of a plant may come in separate calls; the members keep the one that is not
    // sent, and showPlant() uses both.
    for (const auto& [key, val] : misc) {
        if (key == PlantBid) plantBid_ = static_cast<int>(val), grows = true;
        if (key == PlantState) plantState_ = static_cast<int>(val), grows = true;
        if (key == ClearTime) clearTime_ = val, ends = true;
    }
    if (grows) showPlant();
    if (ends) {
        // The old timer goes first, or a second ClearTime would leave two of them running. A time
        // of 0 or less ends the countdown and takes its label away.
        TimerTool::remove(clearTimer_);
        if (clearTime_ > 0) clearTimer_ = every(1, [this](double) { countDown(); });
        if (clearTime_ > 0 && !timeLabel_) timeLabel_ = add(label(""), 1);
        else if (clearTime_ <= 0 && timeLabel_) std::exchange(timeLabel_, nullptr)->removeFromParent();
        // Called at once, so that the new label does not stay empty until the first tick.
        if (timeLabel_) countDown();
    }
    if (timeLabel_) timeLabel_->setPosition(size().width / 2, nameH_ + kTimeHeight);
    // Has to follow showPlant(), which puts the name back at nameH_. With nameH_ at 120 the time
    // stands at 200 and the name moves up to 230.
    if (nameLable_) nameLable_->setY(nameH_ + (timeLabel_ ? kNameOverTime : 0));
}

void Elem::countDown() {
    // clearTime_ is a moment on the server's clock, not a duration, so late ticks add up to no
    // error. At the end only the timer stops; the label stays.
    const int64_t left = clearTime_ - GM::getCurServerTime();
    timeLabel_->setText(TimeUtils::sec2ChinaMinSec(left) + Language::get("mapelem", 1));
    if (left <= 0) TimerTool::remove(clearTimer_);
}

void Elem::showPlant() {
    const Value& plants = GetConfig("plant");
    // Plant 3 in state 2 is looked up as "3_2". Without such a row the present look stays.
    const Value& plant = plants["plantRes"][fmt::format("{}_{}", plantBid_, plantState_)];
    if (!plant) return;
    resId_ = plant["resId"].toInt();
    const Value heights = Value::parseLiteral("{" + plant["height"].text() + "}");  // "pixel height,name height,pixel width"
    // The present measures serve as defaults. For "80,60,100" the element becomes 100 wide and 80
    // high, with its name at 60.
    setSize(static_cast<float>(heights.at(2).toDouble(size().width)), static_cast<float>(heights.at(0).toDouble(size().height)));
    nameH_ = static_cast<float>(heights.at(1).toDouble(nameH_));
    runActions();
    // runActions() has just placed the new look with the set's height offset; a plant stands in
    // the plain middle instead.
    if (look_) look_->setPosition(size().width / 2, size().height / 2);
    if (shadow) shadow->setX(size().width / 2);
    if (!nameLable_) return;
    nameLable_->setPosition(size().width / 2, nameH_);
    nameLable_->setText(plantState_ > 0 ? plants["plantStatus"][plantState_].text() : row().name);
}

// --- It comes and goes

void Elem::setVisibleEx(bool visible, bool force) {
    // vis_ is the state aimed at, not what is seen: during a fade-out it is already false, so a
    // repeated call does not begin the fade again.
    if (disposed_ || (visible == vis_ && !force)) return;
    vis_ = visible;
    // Ends a fade-out still under way, whose closing hide would otherwise make an element vanish
    // that has just been shown again.
    stopActions();
    setOpacity(visible ? 0 : 255);
    // Needed for fading out as well: the element has to be visible while it fades, and Act::hide()
    // hides it afterwards.
    setVisible(true);
    if (visible) run(Act::fadeIn(kFade));
    else run(Act::sequence(Act::fadeOut(kFade), Act::hide()));
    createEffect(visible ? row().showEffect : row().hideEffect);
}

void Elem::dispose() {
    // Only the first call does anything. From here on setVisibleEx() is refused too, so it cannot
    // stop the fade that ends in the removal.
    if (std::exchange(disposed_, true)) return;
    stopActions();
    // What nobody can see goes at once, with neither effect nor fade.
    if (!isVisible() || !parent()) return removeFromParent();
    createEffect(row().hideEffect);
    run(Act::sequence(Act::fadeOut(kFade), Act::remove()));
}
