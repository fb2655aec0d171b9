#pragma once

#include <cstddef>

class CrewEditor;
class DeckManager;

// The crews that the player has stored: he puts the shown one to them, or goes to their list.
namespace StoredCrewsMenu {

void show(CrewEditor& editor, DeckManager& crews, size_t number);

}  // namespace StoredCrewsMenu
