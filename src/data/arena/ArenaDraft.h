#pragma once

#include <set>
#include <vector>

#include "data/deck/ArenaDecks.h"
#include "data/deck/CrewDraft.h"

// Crews of the arena while their places are changed: one, or the three of a party.
class ArenaDraft : public CrewDraft {
public:
    ArenaDraft(ArenaKind kind, size_t page);

    int countPlaces() const override;
    const DeckCharacter& at(int place) const override;
    PlaceFault findFault(const CharacterDataLite& character, int place) const override;
    // Units fight as a whole; of a versus character one form does.
    bool choosesForm(const CharacterDataLite& character) const override {
        return character.hasVersusChildCharacters;
    }
    void put(int place, DeckCharacter member) override;
    // Only within one crew.
    void exchange(int place, int other) override;
    // Whether each crew that has changed has a main member.
    bool canStand() const override;
    // A party without a leader gets one.
    void keep() override;

private:
    static int placeInCrew(int place) { return place % ArenaDeck::PLACES; }
    ArenaDeck& crewOf(int place) { return m_crews.at(place / ArenaDeck::PLACES); }
    const ArenaDeck& crewOf(int place) const { return m_crews.at(place / ArenaDeck::PLACES); }
    PlaceFault findFormFault(const CharacterDataLite& form, int place) const;
    PlaceFault findFaultInOtherCrews(const CharacterDataLite& form, int place) const;
    void chooseLeader();

    const ArenaKind m_kind;
    const size_t m_first;
    std::vector<ArenaDeck> m_crews;
    std::set<int> m_changedPlaces;
};
