#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <vector>

#include "net/http/ServerCall.h"

// Changes what characters the player owns. Whatever a reply brings or takes goes through here, so
// that the database, the box and the crews agree.
class CharacterDataManager {
public:
    // What a reply does to the player's characters, all of it or nothing.
    struct Change {
        std::vector<uint64_t> spent = {};       // an id for each unit
        std::vector<yajl_val> characters = {};  // as they are now
        std::vector<int> evolvedChildIds = {};  // what the forms of a character have become
    };
    static void apply(const Change& change);

    // After the row of a character has changed: box and crews show him as he is now.
    static void renew(uint64_t userCharacterId);

    // A character that the player got just now; marked as new. Returns its id; 0 without one.
    static uint64_t addNewHoldCharacter(yajl_val character);
    // The same for replies that tell only how many there are now.
    static uint64_t addUpdateCharacter(yajl_val character);
    // One of these two, as the reply's "updated" says.
    static uint64_t takeCharacter(yajl_val character);
    static void deleteHoldCharacters(const std::vector<uint64_t>& userCharacterIds);

    // In the tutorial the number is a made-up one.
    static int getHoldCharacterCount();
    static bool isHoldCharacter(int characterId);
    static int getNewCharacterNum();
    // How many come with a gift whose reply tells only how many there are then.
    static int getIncreasedQuantity(yajl_val character);

    // Asks the server for one character as it is now.
    static void syncUserCharacterDataOne(uint64_t userCharacterId, RZHttpAgent& agent,
                                         AsyncCallback done);
};
