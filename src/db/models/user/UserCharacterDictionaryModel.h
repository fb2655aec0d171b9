/*
 * Declares the logbook's rows, filled entry by entry from the server's JSON and asked by character
 * id, not by the id of an owned character.
 */
#pragma once

#include <yajl/yajl_tree.h>

#include "db/models/SyncState.h"
#include "db/user/UserCharacterDictionary.h"

// The logbook: all characters that the player ever had.
class UserCharacterDictionaryModel : public korveldb::UserCharacterDictionary,
                                     public Synchronised<korveldb::UserCharacterDictionary> {
public:
    using UserCharacterDictionary::UserCharacterDictionary;

    static void insertFromJson(yajl_val entry);
    static bool IsExistsByCharacterId(int64_t characterId);
};
