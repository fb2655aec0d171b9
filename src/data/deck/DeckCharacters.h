#pragma once

#include <functional>
#include <unordered_map>
#include <vector>

#include "data/deck/Deck.h"
#include "litesql/Expr.h"

// Makes the characters of crews. Each is built once, since most crews have the same ones.
class DeckCharacters {
public:
    // In its chosen form; -1 for characters that have only one. Null when it can't be built.
    DeckCharacter get(uint64_t userCharacterId, int childIndex);
    // His place as it was stored. Whoever is gone for certain has left it.
    CrewPlace seat(uint64_t userCharacterId, int childIndex);
    // The place of one who has changed. A versus character that has evolved goes on in the form
    // that is still there, by what its forms have become.
    CrewPlace renew(const CrewPlace& before, const std::vector<int>& evolvedChildIds);

    // Whether the player has it no longer. Others that can't be built are newer than the master
    // data: they keep their places.
    static bool isGone(uint64_t userCharacterId);

private:
    std::unordered_map<uint64_t, DeckCharacter> m_characters;
};

// The player's first fighter that meets a condition and is suitable; null for none. Materials and
// whatever is held in stacks are no fighters.
DeckCharacter findFirstFighter(
    const litesql::Expr& condition = {},
    const std::function<bool(const CharacterDataLite&)>& isSuitable = {});
