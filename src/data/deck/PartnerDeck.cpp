/*
 * Builds the other player's crew from the room's JSON, member by member with his supporter, into a
 * Deck whose ship is lent.
 */
#include "data/deck/PartnerDeck.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/ChosenForm.h"
#include "framework/json/ServerObject.h"

PartnerDeck PartnerDeck::read(yajl_val entry) {
    const ServerObject crew(entry);
    PartnerDeck partner;
    partner.position = static_cast<int>(crew.integer("position"));
    partner.deck.lentShipId = static_cast<int>(crew.integer("ship_id"));
    for (const yajl_val item : crew.items("user_deck_characters")) {
        const ServerObject place(item);
        // Positions count from 1 and slots from 0, so position 1 fills slot 0. An entry outside
        // the crew is skipped together with its supporter.
        const int64_t slot = place.integer("position") - 1;
        if (slot >= 0 && slot < Deck::SLOTS) {
            partner.deck.setCharacterData(static_cast<int>(slot), readInChosenForm(item));
            partner.deck.setSupportCharacterData(static_cast<int>(slot),
                                                 CharacterDataFactory::createCharacterDataFromJson(
                                                     place.member("support_user_character")));
        }
    }
    return partner;
}
