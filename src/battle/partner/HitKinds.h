#pragma once

namespace Quest {

class Actor;
struct SkillEffect;

// How the partner sees what a skill does. The numbers are on the wire.
enum class HitKind {
    None = 0,
    PartyHurt = 1,
    EnemiesHurt = 2,
    AllyHurt = 3,
    EnemyHurt = 4,
    PartyHealed = 5,
    EnemyHealed = 6,
    StatesEnd = 7,
    AllStatesEnd = 8,
    StatesShortened = 9,
    GoodForParty = 10,
    BadForParty = 11,
    GoodForEnemies = 12,
    BadForEnemies = 13,
    PartyChanged = 15,
    EnemiesChanged = 16,
    AllyBound = 17,
    EnemyInterval = 18,
    EnemyFelled = 19,
    DamageLimit = 20,
    EnemyAttribute = 21,
    EnemiesAttribute = 22,
    EnemyTurns = 23,
    PartyBound = 24,
    AllySkillBound = 25,
    PartyHurtPlainly = 26,
    EnemyCharmed = 27,
    AllyBlown = 28,
    SlotsChanged = 29,
};

HitKind hitKindOf(const Actor& user, const SkillEffect& effect);

}  // namespace Quest
