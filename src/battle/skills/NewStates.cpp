#include "battle/skills/NewStates.h"

namespace Quest {

void raiseNewState(Battle&, Actor&, StateKind, Outcome&) {}

void pressNewState(Battle&, Actor&, StateKind, Outcome&) {}

}  // namespace Quest
