#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstCoopBanCharacter.h"

// The characters that may not fight in co-op quests.
class MstCoopBanCharacterModel : public masterdb8::MstCoopBanCharacter {
public:
    using MstCoopBanCharacter::MstCoopBanCharacter;

    static std::vector<int64_t> getBanCharacterIds();
    // The second place of a deck (1) takes everybody. Half of a versus character counts as the
    // whole one.
    static bool isBannedCharacter(int characterId, int position,
                                  const std::vector<int64_t>& bannedIds);
};
