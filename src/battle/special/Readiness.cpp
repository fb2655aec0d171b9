#include "battle/special/Readiness.h"

namespace Quest {

void refreshReadiness(Battle&, Outcome&) {}

void replanCooperation(Battle&) {}

}  // namespace Quest
