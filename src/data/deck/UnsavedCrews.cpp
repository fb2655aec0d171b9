/*
 * Has each deck manager, then the arena decks, keep their unsaved crews.
 */
#include "data/deck/UnsavedCrews.h"

#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"

void keepUnsavedCrews() {
    for (DeckManager* const crews : DeckManager::all()) {
        crews->keepUnsaved();
    }
    ArenaDecks::getInstance().keepUnsaved();
}
