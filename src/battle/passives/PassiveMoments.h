#pragma once

#include "battle/rules/Outcome.h"

// What captains', members' and potential skills do, count or forget at moments of the battle,
// without taking time for it. What takes time stands in `flow`.
namespace Quest {

class Actor;
struct Battle;

// ---- as the party's turn begins ----

// Skills charge because the party was hurt in the enemies' turn.
void chargeByDamage(Battle& battle, Outcome& outcome);
// A skill that was used charges again, so often in a battle.
void rebootSkills(Battle& battle, Outcome& outcome);
// Enemies act later, because of captains who do that once in a wave.
void delayEnemies(Battle& battle, Outcome& outcome);
// What captains have put by strengthens the last taps of the last wave.
void useStoredTaps(Battle& battle, Outcome& outcome);
// Captains whose party grows stronger with each turn that fells an enemy are seen.
void noteKillTurns(const Battle& battle, Outcome& outcome);

// ---- in a turn ----

void answerSkill(Battle& battle, Actor& user, SkillKind kind, Outcome& outcome);
// Members' skills charge with those of others, once all that these do is settled.
void chargeBySkill(Battle& battle, Actor& user, Outcome& outcome);
void answerPartysDamage(Battle& battle, const Blow& blow);
// An enemy's health is gone, but he may stand up again; with his soul he is gone for good.
void answerFallen(Battle& battle, Actor& enemy, const Actor* killer, bool isBySkill);
void letSoulOut(Battle& battle, Actor& enemy, Outcome& outcome);

// ---- as one has passed ----

// Turns for which captains' skills have awoken, or act since their own skill was used.
void passCaptainsTurns(Battle& battle, Outcome& outcome);

}  // namespace Quest
