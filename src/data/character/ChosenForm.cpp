/*
 * Builds a character from an object that holds both the character and the chosen form. A versus
 * character is replaced by a new one made for that form, while others with children only get the
 * index of the chosen member.
 */
#include "data/character/ChosenForm.h"

#include <utility>

#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "framework/json/ServerObject.h"

std::unique_ptr<CharacterDataDetail> readInChosenForm(yajl_val object) {
    const ServerObject json(object);
    auto character =
        CharacterDataFactory::createCharacterDataFromJson(json.member("user_character"));
    if (!character) {
        return nullptr;
    }
    if (character->hasVersusChildCharacters) {
        const int form = character->getChildCharacterIndex(
            static_cast<int>(json.integer("versus_child_character_id")));
        // A child id that the character doesn't have gives a negative index, and the character
        // stays as it was read.
        return form < 0 ? std::move(character) : VersusForms::createForm(*character, form);
    }
    // The default is -1 because 0 is a valid member.
    const auto member =
        static_cast<int>(json.integer("default_multiple_child_character_index", -1));
    if (character->hasChildCharacters && member >= 0) {
        character->childIndex = member;
    }
    return character;
}
