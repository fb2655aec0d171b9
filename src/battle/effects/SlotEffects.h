#pragma once

#include <string>

namespace Quest {

class Actor;
class BattleRun;
struct Battle;
struct Tap;

// What a slot does for the eye when its character attacks.
void showSlotStart(BattleRun& run, const Actor& ally);
// With the first hit: some slots knock something out of the enemy.
void showSlotItem(BattleRun& run, Actor& ally, const Actor& target, const Tap& tap);

// The particles of a slot that makes its character stronger or weaker; empty when it does neither.
std::string slotParticles(const Battle& battle, const Actor& actor, bool isAura);

}  // namespace Quest
