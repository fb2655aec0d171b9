#pragma once

#include "data/character/CharacterBox.h"

// A picker shows single units of a stack, so that they can be chosen one by one. It does so in a
// list of its own; the others keep the stack.
namespace CharacterStacks {

// Puts up to so many single ones behind the stack. One unit at least stays in it.
void deployOverlapCharacterData(LiteCharacterList& characters, const CharacterDataLite& stack,
                                int units);
// Puts an entry with the rest behind a stack of which so many units stand for themselves. It
// counts from the whole stack, also when that is open.
void deployQuantitySelectCharacterData(LiteCharacterList& characters,
                                       const CharacterDataLite& stack, int chosen);
// Closes the stack again.
void resetOverlapCharacterData(LiteCharacterList& characters, uint64_t userCharacterId);

}  // namespace CharacterStacks
