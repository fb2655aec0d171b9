#pragma once

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// What fills the gauges of versus skills; a skill's conditions name them by these numbers.
enum class VersusEvent { TurnPassed = 3, PerfectHit, PartyHurt, SlotUsed, SkillUsed };

// Each event counts once for each ally whose conditions name it, by whomever it came about.
void fillVersusGauges(Battle& battle, VersusEvent event, const Actor* source = nullptr);
// Skills that were used run down; in the end their users are themselves again.
void drainVersusGauges(Battle& battle, Outcome& outcome);

}  // namespace Quest
