/*
 * Picks the id of the character shown for the player on trails: the lesson's own while it runs,
 * else the first one found in the home places, then in the active crew, and at last a fixed one.
 */
#include "data/trail/TrailAdventurer.h"

#include <random>

#include "data/character/CharacterDataFactory.h"
#include "data/character/HomeCharacters.h"
#include "data/deck/DeckManager.h"
#include "data/trail/TrailGuides.h"

namespace {

constexpr int kOfLesson = 11287;
constexpr int kHero = 1;

// Of a versus character one of his forms, by chance.
int getShownId(const CharacterDataDetail& character) {
    if (!character.hasVersusChildCharacters || character.childCharacters.empty()) {
        return character.characterId;
    }
    // Seeded once and then kept, so each call draws anew and the same character can appear in
    // another form the next time. The test above keeps the remainder from dividing by zero.
    static std::minstd_rand chance{std::random_device()()};
    return character.childCharacters[chance() % character.childCharacters.size()].characterId;
}

}  // namespace

int getTrailAdventurer() {
    return TrailGuides::getInstance().isInLesson ? kOfLesson : getOwnAdventurer();
}

int getOwnAdventurer() {
    for (const uint64_t id : getHomePlaces()) {
        // An id of 0 creates nothing, and a null character is treated like it: the search goes on
        // to the next place.
        if (const auto character = id ? CharacterDataFactory::createHoldCharacter(id) : nullptr) {
            return getShownId(*character);
        }
    }
    const Deck& crew = DeckManager::getInstance().getActiveDeck();
    for (int place = 0; place < crew.getSlotCount(); ++place) {
        if (const DeckCharacter& character = crew.getCharacterData(place)) {
            return getShownId(*character);
        }
    }
    return kHero;
}
