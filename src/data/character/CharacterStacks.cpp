/*
 * Opens a stack into separate entries of a list and folds it up again. Added entries bear the
 * stack's user character id, so only their copy marks tell them from the stack itself. Records are
 * not edited in place: a changed copy replaces the pointer in this list. The stack's deployedCount
 * remembers how many units were taken out, which lets a reset restore the quantity without
 * counting the copies.
 */
#include "data/character/CharacterStacks.h"

namespace {

bool isCopy(const CharacterDataLite& character) {
    return character.deployIndex > 0 || character.isQuantitySelectCopy;
}

LiteCharacterList::iterator findStack(LiteCharacterList& characters, uint64_t userCharacterId) {
    return std::ranges::find_if(characters, [userCharacterId](const auto& character) {
        // Without the second test the search could stop at a copy, which has the same id.
        return character->userCharacterId == userCharacterId && !isCopy(*character);
    });
}

template <class Change>
std::shared_ptr<const CharacterDataLite> changed(const CharacterDataLite& character,
                                                 const Change& change) {
    auto copy = std::make_shared<CharacterDataLite>(character);
    change(*copy);
    return copy;
}

}  // namespace

void CharacterStacks::deployOverlapCharacterData(LiteCharacterList& characters,
                                                 const CharacterDataLite& stack, int units) {
    auto place = findStack(characters, stack.userCharacterId);
    if (place == characters.end()) {
        return;
    }
    // Keeps the stack as it was before its place gets the reduced copy. The singles are made from
    // this one, so they don't take over the new deployedCount.
    const auto entry = *place;
    // Of 5 units with 10 asked for, 4 come out and 1 stays. A stack of 1 gives 0 and is left
    // closed.
    const int count = std::min(units, entry->quantity - 1);
    if (count <= 0) {
        return;
    }
    *place = changed(*entry, [count](CharacterDataLite& rest) {
        rest.quantity -= count;
        rest.deployedCount += count;
    });
    LiteCharacterList singles;
    for (int index = 1; index <= count; ++index) {
        singles.push_back(changed(*entry, [index, count](CharacterDataLite& single) {
            single.quantity = 1;
            // Counts from 1, since isCopy() takes 0 for no copy.
            single.deployIndex = index;
            single.isFirstDeployedCopy = index == count;
        }));
    }
    characters.insert(place + 1, singles.begin(), singles.end());
}

void CharacterStacks::deployQuantitySelectCharacterData(LiteCharacterList& characters,
                                                        const CharacterDataLite& stack,
                                                        int chosen) {
    const auto place = findStack(characters, stack.userCharacterId);
    if (place == characters.end()) {
        return;
    }
    // In an open stack some units are in deployedCount: 2 left and 3 out make 5, so with 2 chosen
    // the rest entry shows 3.
    const int units = (*place)->quantity + (*place)->deployedCount;
    // No rest is shown when all units are chosen, or when there is just one.
    if (chosen < units && units > 1) {
        const auto rest = changed(**place, [left = units - chosen](CharacterDataLite& copy) {
            copy.quantity = left;
            copy.deployedCount = 0;
            copy.isQuantitySelectCopy = true;
        });
        characters.insert(place + 1, rest);
    }
}

void CharacterStacks::resetOverlapCharacterData(LiteCharacterList& characters,
                                                uint64_t userCharacterId) {
    // Copies go first, because erasing moves entries and would invalidate a place found earlier.
    std::erase_if(characters, [userCharacterId](const auto& character) {
        return character->userCharacterId == userCharacterId && isCopy(*character);
    });
    const auto place = findStack(characters, userCharacterId);
    if (place != characters.end() && (*place)->isDeployed()) {
        *place = changed(**place, [](CharacterDataLite& stack) {
            // Adds the units back and clears the counter in one step: 2 left and 3 out become 5
            // and 0, so a second reset adds nothing.
            stack.quantity += std::exchange(stack.deployedCount, 0);
        });
    }
}
