#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct BarrierRecord;
struct BattleField;
class BattleRun;

// In his turn the partner's crew and copies of the enemies stand on the field in place of ours.
void showPartnersSide(BattleRun& run);
void showOwnSide(BattleRun& run);
// Once a tick: our own side stays unseen, whatever it does meanwhile.
void hideOthers(const BattleRun& run);

// A copy has been hurt. An ally stands for the partner's party, whose health we don't keep.
void hurtCopy(Actor& copy, int64_t damage);
void healCopy(BattleRun& run, Actor& enemy, int64_t amount);
// Sets the barrier to what was told, and shows the blows that it has taken.
void showBarrier(BattleRun& run, Actor& enemy, const BarrierRecord& record);
// While the damage of a turn is limited: how much he has done, and the limit where his captains
// have raised it, else 0.
void countLimitedDamage(BattleField& partner, int64_t done, int64_t raisedLimit);
// Lets the copies fall whose health is gone. The killer may be none.
void fellCopies(BattleRun& run, Actor* killer);

}  // namespace Quest
