#include "battle/special/SpecialActions.h"

namespace Quest {

// Until last taps, super cooperations and rushes are built nobody makes one.

int64_t specialDamage(const Battle&, const Actor&, int, int) {
    return 0;
}

double rushFactor(const Battle&, const Actor&) {
    return 1;
}

float withSpecialChain(const Battle&, float chain) {
    return chain;
}

int rushTaps(const Battle&) {
    return 0;
}

bool usedRushInTurn(const Battle&) {
    return false;
}

bool hasToys(const Battle&, const Actor&) {
    return false;
}

}  // namespace Quest
