#pragma once

#include <memory>

#include "data/character/CharacterDataDetail.h"

// A versus character consists of forms, each with a row of its own in the master data. The player
// owns and raises the whole one; in a crew stands the chosen form.
namespace VersusForms {

// The whole character that a form belongs to, as the master data have it, with the form chosen.
// Null for any other character.
std::unique_ptr<CharacterDataDetail> createWhole(const CharacterDataLite& form);
std::unique_ptr<CharacterDataDetail> createWhole(int characterId);
// Whose pictures show the whole; the same id for any other character.
int getWholeId(int characterId);

// Lists then show no cost for the whole.
bool haveDifferentCosts(const CharacterDataLite& whole);

// A form with all that it shares with the whole character. The index must be one of its children.
std::unique_ptr<CharacterDataDetail> createForm(const CharacterDataDetail& whole, int index);

// Takes over what the player has done for the whole character.
void takeFromWhole(CharacterDataDetail& form, const CharacterDataDetail& whole);
// For forms that other players show: also what the master data give only to the whole.
void completeFromMaster(CharacterDataDetail& form);

}  // namespace VersusForms
