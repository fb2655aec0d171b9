#pragma once

#include <vector>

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
// One of his crew as he has told of him; names and voices aren't told. Whether they stand in a
// fortress is seen by who is left outside.
void becomeAsTold(BattleField& partner, Actor& ally, const SavedActor& told);
// His whole crew, by its places, also as it was before.
void takeCrew(BattleField& partner, const std::vector<SavedActor>& crew);
// The side that is on the screen: the partner's while he plays.
const BattleField& shownField(const BattleRun& run);

}  // namespace Quest
