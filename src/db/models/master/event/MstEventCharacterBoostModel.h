#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstEventCharacterBoost.h"

// The characters that an event makes stronger.
class MstEventCharacterBoostModel : public masterdb4::MstEventCharacterBoost {
public:
    using MstEventCharacterBoost::MstEventCharacterBoost;

    std::vector<int64_t> parseCharactersJson() const;
};
