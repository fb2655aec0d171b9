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

void hurtParty(Battle&, int64_t, DamageKind, Outcome&) {}

Dealt dealtBy(Battle&, const Hit&, Outcome&) {
    return {};
}

std::string explainDamage(Battle&, const Hit&) {
    return {};
}

int64_t attackOf(const Battle&, const Actor&) {
    return {};
}

int64_t recoveryOf(const Battle&, const Actor&) {
    return {};
}

int64_t strikingPower(const Battle&, const Actor&, const Tap*) {
    return {};
}

int64_t healingOf(const Battle&, const Actor&) {
    return {};
}

int64_t skillDamageOf(const Battle&, const Actor&, int64_t damage) {
    return damage;
}

bool penetrates(const Battle&) {
    return {};
}

bool penetrates(const Battle&, const Actor&, const Actor&) {
    return {};
}

bool skillPenetrates(const Battle&, const Actor&, const Actor&) {
    return {};
}

bool ignoresDefence(const Battle&, const Actor&, const Actor&) {
    return {};
}

int64_t afterReduction(const Battle&, const Actor&, const Actor&, int64_t damage, bool) {
    return damage;
}

int64_t afterArmour(const Battle&, const Actor&, int64_t damage) {
    return damage;
}

int64_t afterTerritory(const Battle&, const Actor&, const Actor&, int64_t damage) {
    return damage;
}

int64_t amplified(const Battle&, const Actor&, int64_t damage, DamageKind) {
    return damage;
}

int64_t withBounty(const Battle&, const Actor&, const Actor&, int64_t damage) {
    return damage;
}

int64_t amplifiedForParty(Battle&, int64_t damage, Outcome&, bool) {
    return damage;
}

int64_t afterOneDamage(const Battle&, const Actor&, int64_t damage, DamageKind, bool) {
    return damage;
}

int64_t afterParry(const Battle&, const Actor&, const Actor&, int64_t damage, int64_t) {
    return damage;
}

int64_t afterEvasion(Battle&, const Actor&, const Actor&, int64_t damage, bool) {
    return damage;
}

int64_t afterBarrier(Battle&, Actor&, Actor&, int64_t damage, Outcome&) {
    return damage;
}

int64_t shareAfterBarrier(Battle&, Actor&, Actor&, int64_t damage, double, Outcome&) {
    return damage;
}

int64_t afterFortress(Battle&, int64_t damage, Outcome&) {
    return damage;
}

int64_t shareAfterFortress(Battle&, int64_t damage, double, Outcome&) {
    return damage;
}

int64_t afterLimit(Battle&, const Actor&, int64_t damage) {
    return damage;
}

int64_t shareAfterCut(const Battle&, int64_t damage, int64_t) {
    return damage;
}

int64_t afterHealthGuard(const Battle&, int64_t damage) {
    return damage;
}

int64_t afterGuts(Battle&, Actor&, Actor&, int64_t damage, Outcome&) {
    return damage;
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

int codeOf(Slot) {
    return {};
}

int slotResult(Slot, Attribute) {
    return {};
}

float slotFactor(const Battle&, const Actor&) {
    return {};
}

Slot convertSlot(Battle&, const Actor&, Slot, bool) {
    return {};
}

Slot allowedSlot(const Battle&, Slot) {
    return {};
}

bool drawSlot(Battle&, Actor&, bool, Slot) {
    return {};
}

void drawSlots(Battle&, Outcome&) {}

void redrawSlots(Battle&, Outcome&) {}

void setSlot(Actor&, Slot, Outcome&) {}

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

bool isUnder(const BattleField&, const Actor&, StateKind, bool) {
    return {};
}

bool suffersFrom(const BattleField&, const Actor&, StateKind) {
    return {};
}

double coefficientFor(const BattleField&, const AbnormalState&, const Actor&) {
    return {};
}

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
