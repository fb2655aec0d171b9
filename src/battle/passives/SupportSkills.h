#pragma once

#include <vector>

#include "battle/data/Codes.h"

// Supporters wait for their occasion, show themselves, and then act for as long as their term says.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;

// The allies whose supporters are to be shown, in their order. As the battle begins those who only
// do something once keep back.
std::vector<Actor*> supportedNow(Battle& battle, bool isAtStart = false);
// The first of them, or null.
Actor* nextSupported(Battle& battle);
// Whether the supporter's skill would do something for his member.
bool canSupport(Battle& battle, Actor& ally);
// Whether he would answer if his member used a skill with these effects now.
bool wouldSupport(Battle& battle, const Actor& ally, const std::vector<SkillEffect>& used);
// His cut-in is over: he acts from now on.
void endSupport(Battle& battle, Actor& ally, Outcome& outcome);
// What supporters do for no longer than this term ends.
void endSupportTerm(Battle& battle, SupportTerm term, Outcome& outcome);

// Some wait for certain effects of skills: of their member, or of enemies.
void noteSkillOfSupported(Battle& battle, Actor& user);
void noteEnemySkill(Battle& battle);
// What enemies have done is forgotten; of one supporter, or of all.
void forgetEnemySkills(Battle& battle, Actor* ally = nullptr);

// An ally has struck an enemy: supporters may end what protects it.
void supportStrike(Battle& battle, Actor& ally, Actor& enemy, Timing timing, Outcome& outcome);

}  // namespace Quest
