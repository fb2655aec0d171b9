#include "battle/flow/TapRequests.h"

namespace Quest {

bool TapRequests::attack(Actor& actor, Actor* target) {
    return false;
}

bool TapRequests::skill(Actor& actor) {
    return false;
}

bool TapRequests::versusSkill(Actor& actor) {
    return false;
}

bool TapRequests::lastTap() {
    return false;
}

bool TapRequests::rush(Actor& actor) {
    return false;
}

}  // namespace Quest
