#pragma once

#include "data/character/CharacterBox.h"
#include "data/growth/ReinforceContext.h"

// For the list from which materials are chosen: puts those first that serve the kind of power-up,
// and the base last, among the first "shown" entries. The others keep their order. Tells how many
// serve.
size_t putMaterialsFirst(LiteCharacterList& characters, size_t shown, REINFORCE_KIND kind,
                         const ReinforceSelectedCharacterData& selection);
