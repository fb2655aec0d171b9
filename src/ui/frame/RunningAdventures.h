#pragma once

// Whether an event of the adventures runs that is open to the player.
namespace RunningAdventures {

bool hasCoop();
bool hasBoardGame();
bool hasRaid();

}  // namespace RunningAdventures
