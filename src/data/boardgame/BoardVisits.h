#pragma once

// What the device remembers of the player's visits to the board game's events.
namespace BoardVisits {

// On the player's very first visit the lessons that he needs become due.
void prepareLessons();
// The event has just begun for him, and he hasn't seen its opening.
bool isOpeningDue();
// From now on he knows the event.
void remember();

}  // namespace BoardVisits
