#pragma once

#include <cstddef>

class CrewEditor;
class DeckManager;

// The menu of stored crews: the player adds the shown crew to them, or goes to their list.
namespace StoredCrewsMenu {

void show(CrewEditor& editor, DeckManager& crews, size_t number);

}  // namespace StoredCrewsMenu
