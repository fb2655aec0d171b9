#include "battle/passives/MemberSkills.h"

namespace Quest {

// Until the skills of members and supporters are built nobody has one.

int64_t withMembers(const Battle&, ValueStep, int64_t value, const Purpose&) {
    return value;
}

int64_t withPotentials(const Battle&, ValueStep, int64_t value, const Purpose&) {
    return value;
}

int64_t withSupporters(const Battle&, ValueStep, int64_t value, const Purpose&) {
    return value;
}

bool has(const Battle&, const Actor&, MemberEffect) {
    return false;
}

bool has(const Battle&, const Actor&, PotentialEffect) {
    return false;
}

double potentialRate(const Battle&, const Actor&, PotentialEffect) {
    return 0;
}

int chargeStep(const Battle&, const Actor&) {
    return 1;
}

int turnsAfterResists(Battle&, Actor&, Hindrance, int turns, Outcome&) {
    return turns;
}

void setUpMembers(Battle&) {}

void setUpMember(Battle&, Actor&) {}

}  // namespace Quest
