#pragma once

#include "data/deck/DeckManager.h"
#include "scenes/deck/CrewEditor.h"

// The crews for quests in the editor: the player's usual ones, and those for the board game and for
// raids.
namespace QuestCrews {

const CrewKind& kind(DECK_TYPE type);

// The editor before a quest, over the choice of its crew.
CrewVisit visitOf(const Quest::QuestChoice& choice, size_t page);
// The editor for the board game, without a quest.
CrewVisit visitOfBoard();
// The editor for a player whom a screen has sent there, as his crew has a fault. Back leads to
// where he was before.
CrewVisit visitToMend(DECK_TYPE type, size_t page);

// The kind of crews that the player has last chosen for the board.
DECK_TYPE typeForBoard();
// On the board the player goes from the usual crews to its own ones, and back.
void showOtherKind(CrewEditor& editor);

// The close look at whoever stands there; nothing for an empty place.
void showDetails(CrewEditor& editor, DeckManager& crews, size_t number, int place);

}  // namespace QuestCrews

// The editor as the menus open it. Back leads to where the player was before.
class CrewEditScene : public CrewEditor {
public:
    CrewEditScene();
};
