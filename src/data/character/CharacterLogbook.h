#pragma once

#include "data/character/CharacterBox.h"

// Lists of all characters that there are, whether the player has them or not.

// For the logbook.
LiteCharacterList getCharacterLogbook();
// For the rewards of the collection: the last forms of the special class that are published by now.
LiteCharacterList getCharacterCollection(int64_t now);
