/*
 * Plays one frame set, chosen by load() and run by step(). A play goes through three stages:
 * waiting for its pictures, starting with sound and onStart, then moving the clock until it is
 * over. Callbacks run from step() and may destroy the animator, which is why it watches itself
 * through a weak pointer.
 */
#include "core/figure/FrameAnimator.h"

#include "engine/host/Sound.h"

FrameAnimator::FrameAnimator(int id, std::function<void()> loaded) {
    setAnchor(0.5f, 0.5f);
    setStepping(true);
    updateShow(id, std::move(loaded));
}

void FrameAnimator::updateShow(int id, std::function<void()> loaded) {
    id_ = id;
    // A callback of the former set that has not run yet is dropped.
    onLoaded_ = std::move(loaded);
    loaded_ = false;
    load();
}

void FrameAnimator::setEffect(std::string_view effect) {
    if ((effect == "grey") == grey_) return;
    grey_ = !grey_;
    load();
}

void FrameAnimator::load() {
    view_ = FrameView(FramePictures::of(id_, grey_));
    if (view_) setSize(view_->size()), setCrisp(!view_->isEffect());
    choose();
}

void FrameAnimator::play(const FramePlay& options) {
    // An equal play that is running keeps its time and, once started, repeats neither sound nor
    // onStart; its other options are still replaced.
    const bool same = playing_ && !options.setChange && options.action == play_.action && options.loop == play_.loop;
    play_ = options;
    if (!same) started_ = false, clock_.time = 0;
    playing_ = true;
    choose();
}

void FrameAnimator::choose() {
    clock_.action = view_ ? view_->set().action(play_.action) : nullptr;
    if (!clock_.action && view_) clock_.action = view_->set().action(1);
    const bool waited = play_.removeSelf || play_.onComplete;
    // With loop at -1, a set that loops plays once as soon as onComplete or removeSelf waits for
    // an end. Without an action loop is false, so the play ends at once.
    clock_.loop = clock_.action && (play_.loop == -1 ? clock_.action->loop && !waited : play_.loop == 1);
    redraw();
    // step() may have switched itself off after the last play.
    setStepping(true);
}

double FrameAnimator::playTime() const { return clock_.action ? clock_.action->seconds() : 0; }

void FrameAnimator::step(double elapsed) {
    const Weak<FrameAnimator> self = this;
    // Without an action there is nothing to wait for, so it counts as loaded.
    if (!loaded_ && (!clock_.action || view_->isReady(clock_.action, play_.actionDir))) {
        loaded_ = true;
        redraw();
        if (auto loaded = std::exchange(onLoaded_, {})) loaded();
        if (!self) return;
    }
    if (!loaded_) return;
    if (!playing_) return setStepping(waiting_);
    if (!started_) {
        started_ = true;
        if (clock_.action && !clock_.action->soundId.empty()) Sound::playEffect(clock_.action->soundId);
        if (auto start = std::exchange(play_.onStart, {})) start();
        if (!self || !playing_) return;
    }
    const int before = clock_.frame();
    // A speed of 200 doubles the pace.
    const bool over = clock_.advance(elapsed * (play_.speed > 0 ? play_.speed / 100 : 1));
    if (waiting_ || clock_.frame() != before || (view_ && view_->isEffect())) redraw();
    if (!over) return;
    // Cleared first, so that onComplete can begin a new play.
    playing_ = false;
    // Moved into a local, since removeFromParent() may destroy the animator and play_ with it.
    const auto complete = std::exchange(play_.onComplete, {});
    if (play_.removeSelf) removeFromParent();
    if (complete) complete();
}

void FrameAnimator::build(Mesh& mesh) {
    // Effects are seen only while they play: their last moment has faded.
    if (!view_ || (view_->isEffect() && !playing_)) return;
    waiting_ = !view_.draw(mesh, clock_, play_.actionDir, {size().width / 2, size().height / 2});
    if (waiting_) setStepping(true);
}

std::unique_ptr<Node> FrameAnimator::cloneSelf() const {
    auto copy = std::make_unique<FrameAnimator>(id_);
    copy->setEffect(grey_ ? "grey" : "");
    FramePlay play = play_;
    // The copy plays from the beginning, and the callbacks stay with the original, or they would
    // run twice.
    play.onComplete = play.onStart = {};
    if (playing_) copy->play(play);
    return copy;
}
