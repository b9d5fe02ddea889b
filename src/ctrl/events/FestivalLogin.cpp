/*
 * Shows on dot 5 whether the LoginDays member has a day to claim; that member handles the
 * messages.
 */
#include "ctrl/events/FestivalLogin.h"

#include "core/Controller.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

void FestivalLogin::showRed(bool isDue) { RechargeActController::getInstance().setRed(5, isDue); }

CONTROLLER(FestivalLogin)
ACTIVITY(ActivityIconId::dailySeven, FestivalLogin, c12553)
