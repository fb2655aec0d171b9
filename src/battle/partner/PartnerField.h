#pragma once

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
class BattleRun;
struct SavedActor;

// The partner's half of a battle for two: battle.partner. His crew is made from what the server
// says of it; the enemies are copies of ours, at the same places, that his turn is shown on.
void addPartnersCrew(Battle& battle);
void copyEnemies(Battle& battle);
// One of his crew as he has told of him; names and voices aren't told.
void becomeAsTold(Actor& ally, const SavedActor& told);
// The side that is on the screen: the partner's while he plays.
const BattleField& shownField(const BattleRun& run);

}  // namespace Quest
