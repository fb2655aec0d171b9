#pragma once

#include <array>

#include "data/deck/Deck.h"

// What a crew of the arena is for.
enum class ArenaKind { Attack, Defence, GrandParty, AssaultRumble };

// What somebody costs in such a crew. Those whom the season favours cost less in attack and
// defence.
int getArenaCost(const CharacterDataLite& character, ArenaKind kind);

// A crew of the arena: five who fight and three in reserve.
class ArenaDeck {
public:
    static constexpr int PLACES = 8;
    static constexpr int MAIN_PLACES = 5;
    static constexpr int MOST_COST = 300;
    static constexpr int NOBODY = -1;

    // Null for an empty place and for none at all.
    const DeckCharacter& at(int place) const;
    // Who takes the leader's place leads.
    void put(int place, DeckCharacter character);
    // The leader goes along.
    void exchange(int place, int other);

    // Of a grand party, which has one in one of its three crews.
    int getLeaderPlace() const { return m_leader; }
    const DeckCharacter& getLeader() const { return at(m_leader); }
    // An empty place has none.
    void setLeaderPlace(int place) { m_leader = at(place) ? place : NOBODY; }

    const std::array<DeckCharacter, PLACES>& getMembers() const { return m_members; }
    // Without gaps, fighters and reserves each.
    std::array<DeckCharacter, PLACES> getPacked() const;
    bool hasMainMember() const;
    // The first member; null for none.
    const DeckCharacter& getFirst() const;
    int getCost(ArenaKind kind) const;
    bool isTooDear(ArenaKind kind) const { return getCost(kind) > MOST_COST; }

private:
    std::array<DeckCharacter, PLACES> m_members;
    int m_leader = NOBODY;
};
