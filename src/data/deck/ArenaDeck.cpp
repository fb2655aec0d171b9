/*
 * Holds the eight places of an arena crew and answers questions about who stands in them and what
 * they cost. Changes go through setPlace() and exchange(), which keep the leader's place pointing
 * at a taken place or at NOBODY. A place can be taken by a member whom the game can't build; such
 * a member counts by id but has no character.
 */
#include "data/deck/ArenaDeck.h"

#include <algorithm>

#include "data/character/EventCharacterBoosts.h"

namespace {

bool isPlace(int place) {
    return place >= 0 && place < ArenaDeck::PLACES;
}

}  // namespace

int getArenaCost(const CharacterDataLite& character, ArenaKind kind) {
    const bool isFavoured = kind == ArenaKind::Attack || kind == ArenaKind::Defence;
    // Grand party and assault rumble skip the season's costs. A negative value means that there is
    // none, so a season cost of 0 still counts.
    const int cost = isFavoured ? EventCharacterBoosts::getArenaCost(character.characterId) : -1;
    return cost >= 0 ? cost : character.zurovezEraroCost;
}

const CrewPlace& ArenaDeck::getPlace(int place) const {
    // Shared by all calls with a place outside 0 to 7, so the returned reference stays valid.
    static const CrewPlace none;
    return isPlace(place) ? m_places[place] : none;
}

void ArenaDeck::setPlace(int place, CrewPlace who) {
    if (isPlace(place)) {
        m_places[place] = std::move(who);
        // Checks the leader again: if his place has just been emptied, the crew has no leader.
        setLeaderPlace(m_leader);
    }
}

void ArenaDeck::exchange(int place, int other) {
    if (isPlace(place) && isPlace(other)) {
        std::swap(m_places[place], m_places[other]);
        // With places 2 and 6 exchanged, a leader at 2 is then at 6, and the other way round.
        m_leader = m_leader == place ? other : m_leader == other ? place : m_leader;
    }
}

std::array<DeckCharacter, ArenaDeck::PLACES> ArenaDeck::getMembers() const {
    std::array<DeckCharacter, PLACES> members;
    std::ranges::transform(m_places, members.begin(), &CrewPlace::member);
    return members;
}

std::set<uint64_t> ArenaDeck::getMemberIds() const {
    std::set<uint64_t> ids;
    for (const CrewPlace& place : m_places) {
        ids.insert(place.getId());
    }
    // Empty places have put in the id 0.
    ids.erase(0);
    return ids;
}

std::array<DeckCharacter, ArenaDeck::PLACES> ArenaDeck::getPacked() const {
    auto members = getMembers();
    const auto reserves = members.begin() + MAIN_PLACES;
    const auto isThere = [](const DeckCharacter& member) { return member != nullptr; };
    // Packed apart, so that no reserve moves up among the fighters: A, -, B, -, - and -, C, -
    // become A, B, -, -, - and C, -, -.
    std::stable_partition(members.begin(), reserves, isThere);
    std::stable_partition(reserves, members.end(), isThere);
    return members;
}

bool ArenaDeck::hasMainMember() const {
    return std::any_of(m_places.begin(), m_places.begin() + MAIN_PLACES,
                       [](const CrewPlace& place) { return place.isTaken(); });
}

bool ArenaDeck::canFight() const {
    // Stricter than hasMainMember(), which also accepts somebody whom the game can't build.
    return std::any_of(m_places.begin(), m_places.begin() + MAIN_PLACES,
                       [](const CrewPlace& place) { return place.member != nullptr; });
}

const DeckCharacter& ArenaDeck::getFirst() const {
    const auto first =
        std::ranges::find_if(m_places, [](const CrewPlace& place) { return !!place.member; });
    return first == m_places.end() ? at(NOBODY) : first->member;
}

int ArenaDeck::getCost(ArenaKind kind) const {
    int sum = 0;
    for (const auto& [member, hiddenId, hiddenForm] : m_places) {
        // Whoever can't be built adds nothing to the cost.
        sum += member ? getArenaCost(*member, kind) : 0;
    }
    return sum;
}
