// The button over the quests that tells how far the role has come in its main chapter, and leads there.
#pragma once

#include "core/pop/UIer.h"

class ChapterButton final : public Listening<Owner> {
public:
    explicit ChapterButton(Node& button);
    void show();  // hides the button while no chapter runs

private:
    void open() const;
    void showBar(float percent);
    void setBar(float percent);  // at once
    Vec2 barEnd() const;

    Node& button_;
    ProgressBar& bar_;
    Timer steps_, circles_;
};
