/*
 * Draws one line of speech as a bubble fitted to its text, pops it up and lets it remove itself.
 * setText may be called again on a live bubble, which then refits and starts its time anew.
 */
#include "gui/common/SysBubble.h"

#include "core/config/GameConfig.h"
#include "engine/node/Action.h"

namespace {
constexpr float kWidest = 230, kNarrowest = 40;  // of the text
constexpr Insets kRoom{14, 20, 14, 8};  // around it, the tail below
}

SysBubble::SysBubble(const Args& args) : ground_(make<Bubble>(Bubble::Tail::Down)), text_(make<RichText>("", 20)) {
    text_->setAnchor(.5f, 0);
    text_->setPosition(0, kRoom.bottom);
    if (args.size()) setText(args.get<std::string>(0), args.get<int>(1), args.get<bool>(2));
}

void SysBubble::setText(std::string_view markup, int milliseconds, bool fromPlayer) {
    TextStyle style = text_->defaults();
    style.color = fromPlayer ? GameConfig::WHITE : GameConfig::YEYYLOW;
    text_->setDefaults(style);
    // A width left from an earlier long text would spoil the measuring below; text up to 230 keeps
    // its own width.
    text_->setWidth(0);
    text_->setText(markup);
    if (text_->size().width > kWidest) text_->setWidth(kWidest);
    ground_->setSize(std::max(text_->size().width, kNarrowest) + kRoom.left + kRoom.right, text_->size().height + kRoom.bottom + kRoom.top);

    // The removal queued by an earlier text would otherwise take the new one away too soon.
    stopActions();
    setScale(.4f);
    run(Act::ease(Act::scaleTo(.2, 1), Ease::BackOut));
    run(Act::sequence(Act::delay(milliseconds / 1000.0), Act::fadeOut(.2), Act::remove()));
}

WINDOW("SysBubble", SysBubble)
