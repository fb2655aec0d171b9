#pragma once

#include "db/models/Marks.h"
#include "db/user/UserCharacterNew.h"

// The owned characters that the player has not looked at yet.
class UserCharacterNewModel : public Marks<&korveldb::UserCharacterNew::userCharacterUniqueId> {
public:
    static bool isNewCharacter(uint64_t serverId) { return isMarked(serverId); }
};
