#pragma once

#include <cstdint>

#include "engine/Geometry.h"

namespace Quest {

class Actor;
class BattleRun;
enum class CueKind;
enum class Hindrance;
enum class StateKind : int32_t;

// Some states are seen all the time, apart from their icon.
void showNewState(BattleRun& run, StateKind state);
// On the chip of whom a skill has freed, or from whom it has taken some turns.
void showRelief(BattleRun& run, const Actor& ally, Hindrance hindrance, bool isLeft);
// On the chip of who has shaken something off, or so many turns of it, or on the ship; the director
// waits for it. What has come is seen whole first: the answer is for how many ticks.
int showResist(BattleRun& run, const Actor* ally, Hindrance hindrance, int turns = 0);

// A member's chip tells that a kept state has come again, or that what he had saved up is gone.
void lightUpChip(BattleRun& run, const Actor& ally, CueKind cue);

void showNewAttribute(BattleRun& run, const Actor& actor, const engine::Point& place);
// A blow has hit harder than others, or less than it should; or somebody is held up.
// Null is the whole party, which only ever endures or is spared.
void showPlight(BattleRun& run, const Actor* actor, CueKind plight);

}  // namespace Quest
