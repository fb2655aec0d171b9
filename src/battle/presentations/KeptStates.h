#pragma once

namespace Quest {

class Actor;
class BattleRun;

// A captain keeps an enemy from taking the party's good states: his cut-in, and then a wave over
// the screen.
void showKeptStates(BattleRun& run, const Actor& captain);

}  // namespace Quest
