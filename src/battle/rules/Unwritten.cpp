#include "battle/rules/Counters.h"
#include "battle/rules/Damage.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"

namespace Quest {

// These answer "no" or "unchanged" until the rules behind them are written.

int turnsOf(const Actor&, Counter) {
    return {};
}

bool hinder(Battle&, Actor&, Counter, int, Outcome&) {
    return {};
}

bool relieve(Battle&, Actor&, Counter, int, Outcome&) {
    return {};
}

void free(Battle&, Actor&, Counter, Outcome&) {}

const Counter* counterOf(StateKind) {
    return {};
}

EnemyChoice chooseAct(Battle&, Actor&, BehaviorTrigger) {
    return {};
}

Actor* chooseTarget(Battle&, Actor&) {
    return {};
}

bool hasDeathAct(const Actor&) {
    return {};
}

void endState(Battle&, StateKind, Outcome&, bool) {}

bool shortenState(Battle&, StateKind, int, Outcome&) {
    return {};
}

bool lengthenState(Battle&, StateKind, int) {
    return {};
}

void cure(Battle&, Team, Team, Outcome&, Team) {}

bool canCure(const Battle&, Team, Team, Team) {
    return {};
}

void countDownStates(Battle&, Outcome&) {}

void countDownWaveStates(Battle&, Outcome&) {}

void countDownByDamage(Battle&, int64_t, Outcome&) {}

void countDownByHits(Battle&, Outcome&) {}

void clearEnemyStates(Battle&) {}

void clearPartyStates(Battle&, Outcome&) {}

StateKind stateOf(const Battle&, const Actor&, const SkillEffect&) {
    return {};
}

bool canSetState(const Battle&, const Actor&, const SkillEffect&, const Actor&) {
    return {};
}

bool setState(Battle&, Actor&, const SkillEffect&, Outcome&) {
    return {};
}

bool setState(Battle&, Actor&, const SkillEffect&, StateKind, Outcome&) {
    return {};
}

void noteBuffLimit(Battle&) {}

}  // namespace Quest
