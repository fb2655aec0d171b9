#include "data/deck/ArenaDeck.h"

#include <algorithm>
#include <utility>

#include "data/character/EventCharacterBoosts.h"

namespace {

bool isPlace(int place) {
    return place >= 0 && place < ArenaDeck::PLACES;
}

}  // namespace

int getArenaCost(const CharacterDataLite& character, ArenaKind kind) {
    const bool isFavoured = kind == ArenaKind::Attack || kind == ArenaKind::Defence;
    const int cost = isFavoured ? EventCharacterBoosts::getArenaCost(character.characterId) : -1;
    return cost >= 0 ? cost : character.zurovezEraroCost;
}

const DeckCharacter& ArenaDeck::at(int place) const {
    static const DeckCharacter none;
    return isPlace(place) ? m_members[place] : none;
}

void ArenaDeck::put(int place, DeckCharacter character) {
    if (isPlace(place)) {
        m_members[place] = std::move(character);
        setLeaderPlace(m_leader);
    }
}

void ArenaDeck::exchange(int place, int other) {
    if (isPlace(place) && isPlace(other)) {
        std::swap(m_members[place], m_members[other]);
        m_leader = m_leader == place ? other : m_leader == other ? place : m_leader;
    }
}

std::array<DeckCharacter, ArenaDeck::PLACES> ArenaDeck::getPacked() const {
    auto members = m_members;
    const auto reserves = members.begin() + MAIN_PLACES;
    const auto isThere = [](const DeckCharacter& member) { return member != nullptr; };
    std::stable_partition(members.begin(), reserves, isThere);
    std::stable_partition(reserves, members.end(), isThere);
    return members;
}

bool ArenaDeck::hasMainMember() const {
    return std::any_of(m_members.begin(), m_members.begin() + MAIN_PLACES,
                       [](const DeckCharacter& member) { return member != nullptr; });
}

const DeckCharacter& ArenaDeck::getFirst() const {
    const auto first = std::ranges::find_if(m_members, [](const auto& member) { return !!member; });
    return first == m_members.end() ? at(NOBODY) : *first;
}

int ArenaDeck::getCost(ArenaKind kind) const {
    int sum = 0;
    for (const DeckCharacter& member : m_members) {
        sum += member ? getArenaCost(*member, kind) : 0;
    }
    return sum;
}
