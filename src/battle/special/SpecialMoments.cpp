#include "battle/special/SpecialMoments.h"

namespace Quest {

void specialsAt(Battle&, Moment, const MomentDetail&, Outcome&) {}

}  // namespace Quest
