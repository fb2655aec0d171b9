#pragma once

#include "battle/data/Codes.h"

// Supporters wait for their occasion, show themselves, and then act for as long as their term says.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// The ally whose supporter is to be shown next, or null. As the battle begins those who only do
// something once keep back.
Actor* nextSupported(Battle& battle, bool isAtStart = false);
// His cut-in is over: he acts from now on.
void endSupport(Battle& battle, Actor& ally, Outcome& outcome);
// What lasts no longer than this ends.
void endSupportTerm(Battle& battle, SupportTerm term, Outcome& outcome);

// Some wait for certain effects of skills: of their member, or of enemies.
void noteSkillOfSupported(Battle& battle, Actor& user);
void noteEnemySkill(Battle& battle);
// What enemies have done is forgotten; of one supporter, or of all.
void forgetEnemySkills(Battle& battle, Actor* ally = nullptr);

// An ally has struck an enemy: supporters may end what protects it.
void supportStrike(Battle& battle, Actor& ally, Actor& enemy, Timing timing, Outcome& outcome);

}  // namespace Quest
