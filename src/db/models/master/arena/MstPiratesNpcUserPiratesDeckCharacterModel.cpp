/*
 * Joins the places of a made-up player's deck with their characters in memory, using two queries:
 * one for the places and one for the characters that they name.
 */
#include "db/models/master/arena/MstPiratesNpcUserPiratesDeckCharacterModel.h"

#include "db/models/Rows.h"

using Character = masterdb10::MstPiratesNpcUserCharacter;
using Model = MstPiratesNpcUserPiratesDeckCharacterModel;

std::vector<Model::NpcPiratesDeckCharacter> Model::loadEnemyDeckCharacters(int64_t deckId) {
    const std::vector<Model> places = findRows<Model>(PiratesNpcUserPiratesDeckId == deckId).all();
    std::vector<int64_t> characterIds;
    for (const Model& place : places) {
        characterIds.push_back(place.piratesNpcUserCharacterId);
    }
    // Keyed by id, since the second query need not return the characters in the order of the
    // places.
    std::map<int64_t, Character> characters;
    for (const Character& character :
         findRows<Character>(Character::ServerId.in(characterIds)).all()) {
        characters.emplace(character.serverId, character);
    }
    std::vector<NpcPiratesDeckCharacter> deck;
    // Going through the places again keeps their order and gives a character named by two places
    // to both.
    for (const Model& place : places) {
        const auto character = characters.find(place.piratesNpcUserCharacterId);
        if (character != characters.end()) {
            deck.push_back({place, character->second});
        }
    }
    return deck;
}
