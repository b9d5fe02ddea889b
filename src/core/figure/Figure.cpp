/*
 * Draws a figure from several frame sets that follow one clock. setPart() swaps a set,
 * setFigureState() chooses action, facing and pace, step() moves the clock on and build() draws
 * the parts at that moment. The cloth, or else the body, gives the clock its action; the other
 * parts are fitted to it. The delegate hears of the start, the end and the breaking off of attacks
 * and of the end of a hurt, and since it may remove the figure, those calls come last.
 */
#include "core/figure/Figure.h"

#include "engine/host/Sound.h"

using namespace GameConfig;

namespace {

constexpr size_t kOver = 4;  // the part over a monster's body
// The order of drawing: later parts cover earlier ones.
constexpr int kDrawn[] = {FigureType::FBODY, FigureType::FCLOTH, kOver, FigureType::FAUXILIARY, FigureType::FWEAPON};

// A set that lacks one kind of attack shows another, and stands for all the rest.
const FrameAction* actionOf(const FrameSet& set, int action) {
    const FrameAction* found = set.action(action);
    if (!found && isAttacking(action)) found = set.action(ActionType::FStateAttack1);
    return found ? found : set.action(ActionType::FStateStand);
}

// One moment of a figure, standing still.
class Afterimage final : public Node {
public:
    Afterimage(Size size, Mesh mesh, std::vector<std::shared_ptr<FramePictures>> held)
        : Node(size), mesh_(std::move(mesh)), held_(std::move(held)) {
        setAnchor(0.5f, 0.5f);
    }

protected:
    // Copies the mesh instead of moving it, so that a second build finds it again.
    void build(Mesh& mesh) override { mesh = mesh_; }

private:
    Mesh mesh_;
    std::vector<std::shared_ptr<FramePictures>> held_;  // keep the places of the pictures
};

}  // namespace

Figure::Figure() {
    setAnchor(0.5f, 0.5f);
    setSize(80, 100);
    for (Part& part : parts_) part.figure_ = this;
    setStepping(true);
}

void Figure::setFigure(int id, int secondId) {
    // For a player 1 and 2 are careers and are turned into the frame set of their usual cloth;
    // other ids are taken as frame sets themselves.
    const bool career = type_ == ObjectType::PLAYER && (id == 1 || id == 2);
    setPart(FigureType::FBODY, career ? CareerBaseFashion(id, Look::Cloth) : id);
    setPart(kOver, secondId);
    // Players keep the 80 by 100 of the constructor whatever they wear.
    if (const FrameView& body = parts_[FigureType::FBODY].view_; body && type_ != ObjectType::PLAYER) setSize(body->size());
}

void Figure::setPart(int figureType, int id) {
    Part& part = parts_[figureType];
    // The same id still goes on when the greyness differs. setGrey() relies on this: it changes
    // grey_ and then sets each part to the id that it has.
    if (id == part.id() && (!part.view_ || part.view_->isGrey() == grey_)) return;
    part.view_ = id ? FrameView(FramePictures::of(id, grey_)) : FrameView();
    // The clock goes on where it is: the parts keep step.
    clock_.action = findAction(action_);
    // Effect sets change with time itself and not from frame to frame, so step() has to redraw
    // them each time.
    moves_ = std::any_of(parts_.begin(), parts_.end(), [](const Part& p) { return p.view_ && p.view_->isEffect(); });
    setCrisp(!moves_);
    redraw();
}

void Figure::setGrey(bool grey) {
    grey_ = grey;
    for (size_t i = 0; i < parts_.size(); ++i) setPart(static_cast<int>(i), parts_[i].id());
}

// The pointer stays good as long as the figure, since the parts lie inside it, but the part can
// lose its set later.
Figure::Part* Figure::getBodySprite(int figureType) {
    const bool there = figureType >= 0 && figureType <= FigureType::FAUXILIARY && parts_[figureType].view_;
    return there ? &parts_[figureType] : nullptr;
}

void Figure::Part::setVisible(bool visible) {
    visible_ = visible;
    figure_->redraw();
}

// The body decides the pace.
const FrameAction* Figure::findAction(int action) const {
    const FrameView& cloth = parts_[FigureType::FCLOTH].view_;
    const FrameView& body = cloth ? cloth : parts_[FigureType::FBODY].view_;
    return body ? actionOf(body->set(), action) : nullptr;
}

void Figure::setFigureState(const FigureState& state) {
    // A new facing is taken up even if the action below just runs on.
    if (state.actionDir >= 0 && state.actionDir < 8 && state.actionDir != direction_) direction_ = state.actionDir, redraw();
    const int action = state.action ? state.action : action_;
    // The same action goes on undisturbed unless setChange asks for a new start. An attack that
    // has ended begins again, while one still running does not.
    if (action == action_ && !state.setChange && !(ended_ && isAttacking(action))) return;
    // Read before action_ and ended_ are overwritten. Restarting a running attack by setChange
    // counts as breaking it too.
    const bool broken = isAttacking(action_) && !ended_;
    action_ = action;
    pace_ = isAttacking(action) && state.attackSpeed > 0 ? state.attackSpeed / 1000 : 1;
    // Where the set has no fitting action the clock is over at the next step, so attackClose() and
    // hurtEnd() still come.
    clock_ = {findAction(action), 0, false};
    // What reports its end has one, whatever the set says.
    clock_.loop = clock_.action && clock_.action->loop && !isAttacking(action) && action != ActionType::FStateHurt;
    ended_ = false;
    redraw();
    if (clock_.action && !clock_.action->soundId.empty() && isShown()) Sound::playEffect(clock_.action->soundId);

    const Weak<Figure> self = this;
    if (broken && delegate_) delegate_->attackBroken();
    // attackBroken() may have removed the figure or given it another action; in both cases this
    // attack has no start to report.
    if (self && delegate_ && isAttacking(action) && action_ == action) delegate_->attackStart();
}

void Figure::step(double elapsed) {
    const int before = clock_.frame();
    const bool over = clock_.advance(elapsed * pace_);
    // Rebuilds only when the frame changes, a picture is still awaited or an effect is among the
    // parts.
    if (waiting_ || clock_.frame() != before || moves_) redraw();
    if (!over || ended_) return;
    // Set before the delegate is told, because it may start the next action, which clears ended_
    // again. As the clock stays over, this also keeps the end from being reported twice.
    ended_ = true;
    if (!delegate_) return;
    if (isAttacking(action_)) delegate_->attackClose();
    else if (action_ == ActionType::FStateHurt) delegate_->hurtEnd();
}

void Figure::build(Mesh& mesh) {
    waiting_ = false;
    const Vec2 middle{size().width / 2, size().height / 2};
    for (int which : kDrawn) {
        Part& part = parts_[which];
        if (!part.view_ || !part.visible_) continue;
        if (which == FigureType::FBODY && parts_[FigureType::FCLOTH].view_) continue;
        const bool carried = which == FigureType::FWEAPON || which == FigureType::FAUXILIARY;
        if (carried && type_ != ObjectType::PLAYER) continue;
        // Its own action at the same point of the way.
        FrameClock clock = clock_;
        clock.action = actionOf(part.view_->set(), action_);
        if (clock.action != clock_.action && clock.action && clock_.action && clock_.action->seconds() > 0)
            clock.time *= clock.action->seconds() / clock_.action->seconds();
        waiting_ |= !part.view_.draw(mesh, clock, direction_, middle);
    }
}

std::unique_ptr<Node> Figure::afterimage() const {
    Mesh mesh;
    // build() is not const, but all it changes here is waiting_ and the picture that each view
    // remembers. The copy takes over size and scale; its position is left to the caller.
    auto* self = const_cast<Figure*>(this);
    self->build(mesh);
    std::vector<std::shared_ptr<FramePictures>> held;
    for (const Part& part : parts_)
        if (part.view_) held.push_back(part.view_.pictures());
    auto image = std::make_unique<Afterimage>(size(), std::move(mesh), std::move(held));
    image->setScale(scale());
    return image;
}
