#pragma once

#include <memory>
#include <vector>

#include "data/character/CharacterDataLite.h"

// Whom the player has chosen from a list, and how many of each stack. Entries keep their order;
// icons ask for their number as they appear.
class CharacterSelection {
public:
    using Record = std::shared_ptr<const CharacterDataLite>;
    struct Entry {
        Record character;
        int quantity = 1;
    };

    explicit CharacterSelection(size_t limit) : m_limit(limit) {}

    // False when that is too many, or the character is chosen already.
    bool add(const Record& character, int quantity);
    void remove(const CharacterDataLite& character);
    void clear() { m_entries.clear(); }
    // Those who can't be given away any more: gone, a favourite, in a crew, or fewer than before.
    // True when somebody went.
    bool dropUnavailable();

    // From 1 on; 0 for who isn't chosen.
    int getNumber(const CharacterDataLite& character) const;
    const std::vector<Entry>& getEntries() const { return m_entries; }
    size_t getLimit() const { return m_limit; }

private:
    std::vector<Entry>::const_iterator find(const CharacterDataLite& character) const;

    const size_t m_limit;
    std::vector<Entry> m_entries;
};
