#pragma once

#include <initializer_list>

#include "battle/data/PassiveEffects.h"
#include "battle/data/StateKind.h"

// What captains do of their own accord, because something has happened.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct PassiveSkill;

// Whether uses are left; the first number that the skill's effects of the type tell holds for all.
bool mayUse(const PassiveSkill& skill, CaptainEffect type, int inBattle, int inTurn = 0);

// The next captain who owes an answer of these kinds gives it; false when nobody does. Where he
// uses his own skill the outcome has it as a Play. It is to be called again after what it has
// shown.
bool answer(Battle& battle, std::initializer_list<CaptainTrigger> triggers, Outcome& outcome);
bool mayAnswer(const Battle& battle, CaptainTrigger trigger);

// What the skills that wait for an occasion look out for; by the numbers under which they name it.
enum class Occasion { TurnDamage = 1, AllDamage = 2, States = 3, HealthFell = 4 };
void noteOccasion(Battle& battle, Occasion occasion);
void noteDamageTaken(Battle& battle, int64_t damage);
// The enemies' turn is over, and the party's begins: skills that are due come in between.
void weighOccasions(Battle& battle);
void endOccasions(Battle& battle);

// An ally has used its skill.
void noteSkillUse(Battle& battle, Actor& user);
// The part of it that also goes for a captain whom that skill has made.
void noteUseForCaptains(const Battle& battle, Actor& user);
// A state was given.
void noteState(Battle& battle, StateKind state);

// With the party's health as it is now: as a turn begins, or after a skill.
enum class HealthCheck { AtTurn = 1, AfterSkill = 2 };
void answerHealth(Battle& battle, HealthCheck check, Outcome& outcome);

// The first turn of a wave begins; what hasn't come by itself until now won't come any more.
void closeWaveAnswers(Battle& battle);
void forgetTurnUses(Battle& battle);
// The party was paid for, or brought back: then only what counts for a turn is forgotten.
void forgetUses(Battle& battle, bool isPaid);

}  // namespace Quest
