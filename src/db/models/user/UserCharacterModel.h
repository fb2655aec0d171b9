#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>
#include <vector>

#include "db/models/SyncState.h"
#include "db/user/UserCharacter.h"

// The characters that the player owns. A row may stand for several equal ones.
class UserCharacterModel : public korveldb::UserCharacter,
                           public Synchronised<korveldb::UserCharacter> {
public:
    using UserCharacter::UserCharacter;

    // The whole object; one without an id is passed over.
    static void updateOrInsertFromJson(yajl_val character);
    static void insertFromJson(yajl_val character) { updateOrInsertFromJson(character); }
    // Takes the object over without storing it.
    void setData(yajl_val character);
    // Only which character it is, how many and when: replies that hold no more than that.
    static void updateCharacterFromJson(yajl_val character);

    static bool isExistCharacter(uint64_t serverId);
    static int getCharacterQuantity(uint64_t serverId);
    // How many the player has of one kind.
    static int getSameHoldCharacterCount(int characterId);

    // After the server used up some of them. True when none is left.
    static bool updateOrDeleteCharacterWithUseNum(uint64_t serverId, int useNum);
    static void deleteCharacterIfExist(uint64_t serverId) {
        deleteCharacterIfExist(std::vector{serverId});
    }
    static void deleteCharacterIfExist(const std::vector<uint64_t>& serverIds);
    // After the server released the co-op abilities.
    static void updateCharacterMultiBattleStatusRelease(uint64_t serverId);

    static std::vector<int64_t> getImmersiveIllustCharacterIds(const std::string& json);
};
