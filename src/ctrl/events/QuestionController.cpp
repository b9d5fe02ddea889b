/*
 * Sends the quiz requests and keeps nothing of the answers. The number and answer in c12568 go out
 * unchecked.
 */
#include "ctrl/events/QuestionController.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "question.pb.h"

void QuestionController::c12565() { Neter::send<msg::c12565>(); }
void QuestionController::c12566() { Neter::send<msg::c12566>(); }

void QuestionController::c12568(int seq, int answer) {
    Neter::send<msg::c12568>([&](auto& r) {
        r.set_seq(seq);
        r.set_answer(answer);
    });
}

CONTROLLER(QuestionController)
