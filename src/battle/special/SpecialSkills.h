#pragma once

#include <optional>
#include <vector>

#include "battle/rules/Outcome.h"
#include "battle/special/SpecialConditions.h"

namespace Quest {

struct Battle;

// Whether its owner can use it now.
bool isSpecialReady(const Battle& battle, const Actor& owner, Special special);

// Something that a special skill has given.
struct SpecialGain {
    // As special skills number their effects; the attacker has got it.
    int type = 0;
    // An effect such as ordinary skills have, and whom it has touched.
    std::optional<Came> came = {};
};
// All that the skill does. The attacker is who strikes; of a super cooperation it may be another
// than its owner. Answers what has taken hold; what several fellows add alike is in it once.
std::vector<SpecialGain> useSpecial(Battle& battle, Actor& owner, Actor& attacker, Special special,
                                    Outcome& outcome);

// Nothing of special skills is left for the next turn.
void forgetSpecials(Battle& battle);

}  // namespace Quest
