#pragma once

#include <functional>

#include "data/character/CharacterSelection.h"
#include "ui/character/CharacterQuantityPopup.h"

class RZCharacterIconSprite;
class RZNormalScene;

// How the player picks from a list whom he gives away.
namespace SaleChoice {

// Marks who is chosen, and who can't be.
void look(RZCharacterIconSprite& icon, const CharacterSelection& selection);

// What a tap on a character does. Of a stack he is asked how many he means; "stack" says what they
// are worth.
void tap(RZNormalScene& screen, CharacterSelection& selection,
         const CharacterSelection::Record& character, CharacterQuantityPopup stack,
         const std::function<void()>& changed);

}  // namespace SaleChoice
