#pragma once

#include <string>
#include <vector>

#include "db/master/MstUnlockSpeech.h"
#include "db/models/master/home/MstUnlockLevelModel.h"

// What a character says about a locked part of the game.
class MstUnlockSpeechModel : public masterdb9::MstUnlockSpeech {
public:
    using MstUnlockSpeech::MstUnlockSpeech;

    enum MESSAGE_TYPE {
        MESSAGE_TYPE_UNLOCK = 1,  // when it opens
        MESSAGE_TYPE_LOCKED = 2,  // when the player touches it too early
    };

    // Line by line; empty when there is nothing to say.
    static std::vector<std::string> getUnlockSpeech(MstUnlockLevelModel::UNLOCK_CATEGORY category,
                                                    MESSAGE_TYPE type);
};
