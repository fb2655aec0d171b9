#pragma once

#include "scenes/deck/CrewVisit.h"

class CrewEditor;

// What explains the editor of the crews for quests.
namespace QuestCrewGuides {

// What the player sees there for the first time, one after the other.
void begin(CrewEditor& editor);
void showHelp(CrewEditor& editor);
// Explains supporters, also to a player who can't have any yet.
void showSupporters(CrewEditor& editor);
// Shows what awaits the crew.
void showBoss(CrewEditor& editor, const CrewBoss& boss);

}  // namespace QuestCrewGuides
