#pragma once

#include <cstdint>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Nothing that protects the target counts: for any attacker, for this one's attacks, his skills.
bool penetrates(const Battle& battle, Outcome* outcome = nullptr);
bool penetrates(const Battle& battle, const Actor& attacker, const Actor& target,
                Outcome* outcome = nullptr);
// Whether it is a captain who strikes out of hunger, as his skill lets him.
bool isHungryCaptain(const Battle& battle, const Actor& actor);
bool skillPenetrates(const Battle& battle, const Actor& user, const Actor& target);
// Skills of this user pass all that protects their target by its kind.
bool ignoresDefence(const Battle& battle, const Actor& user, const Actor& target);

// The steps by which damage reaches its target. Each takes what the one before has left.
int64_t afterReduction(Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                       bool hasAttribute = true);
// Slots and attackers that the enemies are guarded against.
int64_t afterSlotCut(const Battle& battle, const Actor& target, const Actor& attacker,
                     int64_t damage);
// A character's armour with what states add and take off.
int64_t armourOf(const Battle& battle, const Actor& actor);
int64_t afterArmour(const Battle& battle, const Actor& target, int64_t damage);
// Marks on an enemy, and a price on its head, raise what it takes.
int64_t amplified(const Battle& battle, const Actor& enemy, int64_t damage, DamageKind kind);
bool hasBounty(const Battle& battle, const Actor& attacker, const Actor& enemy);
int64_t withBounty(const Battle& battle, const Actor& attacker, const Actor& enemy, int64_t damage);
// Enemies who suffer from certain states take more.
int64_t afterAilments(const Battle& battle, const Actor& target, int64_t damage);
// What captains, potential skills, the crew and supporters keep off the party.
int64_t easedForParty(Battle& battle, Actor& enemy, Actor& ally, int64_t damage, Outcome& outcome);
// What raises all damage that the party takes; wakes who has fainted.
int64_t amplifiedForParty(Battle& battle, int64_t damage, Outcome& outcome,
                          bool isBeforeLastHit = false);
// A state that leaves 1 of all damage but that of attacks.
int64_t afterOneDamage(const Battle& battle, const Actor& attacker, int64_t damage, DamageKind kind,
                       bool isForced = false);
int64_t afterParry(const Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                   int64_t damageBefore = 0);
// The same as afterParry(), and the guard is seen.
int64_t parried(const Battle& battle, Actor& target, const Actor& attacker, int64_t damage,
                Outcome& outcome, int64_t damageBefore = 0);
int64_t afterEvasion(Battle& battle, const Actor& target, const Actor& attacker, int64_t damage,
                     bool hasAttribute = true);
// The most that a state allows to be done to the enemies in a turn.
int64_t afterLimit(Battle& battle, const Actor& enemy, int64_t damage);
// What one turn may do to the enemies while it is limited.
int64_t damageLimit(const Battle& battle);
int64_t shareAfterCut(const Battle& battle, int64_t damage, int64_t health);
// Damage over time and by the map, less what a state keeps off the party.
int64_t afterHealthGuard(const Battle& battle, int64_t damage);

}  // namespace Quest
