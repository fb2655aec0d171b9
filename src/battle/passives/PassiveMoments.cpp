#include "battle/passives/PassiveMoments.h"

namespace Quest {

void passivesAt(Battle&, Moment, const MomentDetail&, Outcome&) {}

}  // namespace Quest
