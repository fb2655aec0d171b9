/*
 * Keeps the chosen characters in an ordered list, where the place of an entry gives its number.
 * Adding, removing and numbering share one search, so what counts as the same entry is decided in
 * one place. The check for unavailable ones goes by user character id instead and compares with
 * what CharacterBox holds at that moment.
 */
#include "data/character/CharacterSelection.h"

#include <algorithm>
#include <unordered_map>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterSale.h"

std::vector<CharacterSelection::Entry>::const_iterator CharacterSelection::find(
    const CharacterDataLite& character) const {
    return std::ranges::find_if(m_entries, [&character](const Entry& entry) {
        return isSameEntry(*entry.character, character);
    });
}

bool CharacterSelection::add(const Record& character, int quantity) {
    // The limit counts entries, not units: a stack chosen with a quantity of 20 takes one place.
    if (quantity < 1 || m_entries.size() >= m_limit || getNumber(*character) > 0) {
        return false;
    }
    m_entries.push_back({character, quantity});
    return true;
}

void CharacterSelection::remove(const CharacterDataLite& character) {
    if (const auto found = find(character); found != m_entries.end()) {
        // Those behind move up, so their numbers fall by one.
        m_entries.erase(found);
    }
}

int CharacterSelection::getNumber(const CharacterDataLite& character) const {
    const auto found = find(character);
    return found == m_entries.end() ? 0 : static_cast<int>(found - m_entries.begin()) + 1;
}

bool CharacterSelection::dropUnavailable() {
    std::unordered_map<uint64_t, Record> held;
    for (const Record& character : CharacterBox::all()) {
        held[character->userCharacterId] = character;
    }
    // Entries can be single ones of the same stack.
    std::unordered_map<uint64_t, int> taken;
    // With 3 units held, four single entries keep three: the fourth would make it 3 + 1.
    return std::erase_if(m_entries, [&](const Entry& entry) {
               const uint64_t id = entry.character->userCharacterId;
               const auto found = held.find(id);
               // A stack that has shrunk may have been sold from.
               const bool isThere = found != held.end() && isExpendable(*found->second) &&
                                    found->second->quantity >= entry.character->quantity &&
                                    taken[id] + entry.quantity <= found->second->quantity;
               // An entry that goes takes no units, so it leaves them to others of the same id.
               taken[id] += isThere ? entry.quantity : 0;
               return !isThere;
           }) > 0;
}
