#pragma once

#include <memory>

#include "data/character/CharacterDataDetail.h"

// Previews of a character that has been raised as far as possible.

// At its highest level, and with all that its limit breaks give unless the skills are left out.
void setMaxLevelParamter(CharacterDataDetail& character, bool skipSkills = false);

// The form that a character reaches by evolution, at its highest level; itself when there are
// several or none. Null for an unknown character.
std::unique_ptr<CharacterDataDetail> createCharacterFinalReinforce(int characterId);

// Shows the skills that an owned character can still get, as locked ones; they are those of its
// final form. False when nothing was missing.
bool convertCharacter1120(CharacterDataDetail& character, const CharacterDataDetail& finalForm);
