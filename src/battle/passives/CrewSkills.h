#pragma once

#include "data/deck/TeamSkills.h"

// What the options of a crew's members do together in a battle.
namespace Quest {

struct Battle;
struct Deck;
struct Outcome;

TeamSkills crewSkillsOf(const Deck& deck);

// 0 without it.
double crewSkill(const Battle& battle, TEAM_SKILL_TYPE type);
// The same for whatever acts now, so that it is seen.
double useCrewSkill(const Battle& battle, TEAM_SKILL_TYPE type, Outcome& outcome);
// Damage less so many percent.
int64_t afterCrew(const Battle& battle, TEAM_SKILL_TYPE type, int64_t damage, Outcome& outcome);
// Their sign lights up, if the crew has that one.
void noteCrewActed(const Battle& battle, TEAM_SKILL_TYPE type, Outcome& outcome);

// Whether its guts hold until the next turn: each turn draws that before anything can strike.
void drawCrewGuts(Battle& battle);

// Reads them anew; see setUpPassives().
void setUpCrewSkills(Battle& battle);

}  // namespace Quest
