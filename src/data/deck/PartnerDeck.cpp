#include "data/deck/PartnerDeck.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "framework/json/ServerObject.h"

namespace {

DeckCharacter readMain(const ServerObject& place) {
    auto character =
        CharacterDataFactory::createCharacterDataFromJson(place.member("user_character"));
    if (!character) {
        return nullptr;
    }
    if (character->hasVersusChildCharacters) {
        const int form = character->getChildCharacterIndex(
            static_cast<int>(place.integer("versus_child_character_id")));
        return form < 0 ? std::move(character) : VersusForms::createForm(*character, form);
    }
    const auto member =
        static_cast<int>(place.integer("default_multiple_child_character_index", -1));
    if (character->hasChildCharacters && member >= 0) {
        character->childIndex = member;
    }
    return character;
}

}  // namespace

PartnerDeck PartnerDeck::read(yajl_val entry) {
    const ServerObject crew(entry);
    PartnerDeck partner;
    partner.position = static_cast<int>(crew.integer("position"));
    partner.deck.lentShipId = static_cast<int>(crew.integer("ship_id"));
    for (const yajl_val item : crew.items("user_deck_characters")) {
        const ServerObject place(item);
        const int64_t slot = place.integer("position") - 1;
        if (slot >= 0 && slot < Deck::SLOTS) {
            partner.deck.setCharacterData(static_cast<int>(slot), readMain(place));
            partner.deck.setSupportCharacterData(static_cast<int>(slot),
                                                 CharacterDataFactory::createCharacterDataFromJson(
                                                     place.member("support_user_character")));
        }
    }
    return partner;
}
