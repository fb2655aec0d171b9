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
// Makes an ally of the partner's what was told of him; names and voices come from our own data.
// Whoever alone is left outside is the fortress.
void becomeAsTold(BattleField& partner, Actor& ally, const SavedActor& told);
// The same for his whole crew, by place; also to bring it back to an earlier state.
void takeCrew(BattleField& partner, const std::vector<SavedActor>& crew);
// The side that is on the screen: the partner's while he plays.
const BattleField& shownField(const BattleRun& run);

}  // namespace Quest
