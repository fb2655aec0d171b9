#include "battle/passives/CaptainSkills.h"

namespace Quest {

// Until captains' skills are built nobody has one.

bool acts(const Battle&, int, CaptainTrigger) {
    return false;
}

bool shipActs(const Battle&, CaptainTrigger) {
    return false;
}

bool anyActs(const Battle&, CaptainTrigger) {
    return false;
}

bool covers(const Battle&, int, CaptainTrigger, const Actor&) {
    return false;
}

bool has(const Battle&, const Actor&, CaptainEffect) {
    return false;
}

int64_t withCaptains(const Battle&, ValueStep, int64_t value, const Purpose&) {
    return value;
}

int64_t afterCaptainsGuts(Battle&, int64_t damage, Actor&, Outcome&) {
    return damage;
}

float attributeInfluence(const Battle&, const Actor&) {
    return 1;
}

bool influencesAll(const Battle&, const Actor&) {
    return false;
}

float chainRate(const Battle&) {
    return 1;
}

float chainAddition(const Battle&, const Actor&, Outcome*) {
    return 0;
}

int timingLevel(const Battle&, const Actor&) {
    return 0;
}

int slotRate(const Battle&, int, int rate, const Actor&) {
    return rate;
}

double overLimitFactor(const Battle&) {
    return 1;
}

bool cancelsImmunity(const Battle&, StateKind) {
    return false;
}

int turnsCured(const Battle&, const Actor&, StateKind, int turns) {
    return turns;
}

void setUpCaptains(Battle&) {}

void refreshBonuses(Battle&, Outcome&) {}

}  // namespace Quest
