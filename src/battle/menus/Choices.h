#pragma once

namespace Quest {

class BattleRun;
struct Choice;

// A skill waits for the player's choice, and the battle with it. Automatic play chooses by itself.
void askPlayer(BattleRun& run, const Choice& choice);

}  // namespace Quest
