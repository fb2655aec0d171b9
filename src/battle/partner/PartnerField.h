#pragma once

namespace Quest {

class Actor;
struct Battle;
struct BattleField;

// The partner's half of a battle for two: battle.partner. His crew is made from what the server
// says of it; the enemies are copies of ours, at the same places, that his turn is shown on.
void addPartnersCrew(Battle& battle);
void copyEnemies(Battle& battle);
// On which side the character stands.
BattleField& fieldOf(Battle& battle, const Actor& actor);

}  // namespace Quest
