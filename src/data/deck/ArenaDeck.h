#pragma once

#include <array>
#include <set>
#include <utility>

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
    const DeckCharacter& at(int place) const { return getPlace(place).member; }
    // Who takes the leader's place leads.
    void put(int place, DeckCharacter character) { setPlace(place, {std::move(character)}); }
    // Also tells of a member whom the game can't build.
    const CrewPlace& getPlace(int place) const;
    void setPlace(int place, CrewPlace who);
    // The leader goes along.
    void exchange(int place, int other);

    // Of a grand party, which has one in one of its three crews.
    int getLeaderPlace() const { return m_leader; }
    const DeckCharacter& getLeader() const { return at(m_leader); }
    // An empty place has none.
    void setLeaderPlace(int place) { m_leader = getPlace(place).isTaken() ? place : NOBODY; }

    std::array<DeckCharacter, PLACES> getMembers() const;
    // Of all who belong to the player.
    std::set<uint64_t> getMemberIds() const;
    // Without gaps, fighters and reserves each.
    std::array<DeckCharacter, PLACES> getPacked() const;
    bool hasMainMember() const;
    // Whether the game can build a main member.
    bool canFight() const;
    // The first member; null for none.
    const DeckCharacter& getFirst() const;
    int getCost(ArenaKind kind) const;
    bool isTooDear(ArenaKind kind) const { return getCost(kind) > MOST_COST; }

private:
    std::array<CrewPlace, PLACES> m_places;
    int m_leader = NOBODY;
};
