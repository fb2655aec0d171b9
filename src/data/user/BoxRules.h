#pragma once

#include <algorithm>

#include "data/user/UserDataObject.h"
#include "text/chara_box_max.h"

// From how many characters beyond his box on a player can't do something, and the line that tells
// him so.
struct BoxRule {
    const rzresource::StringResource* line = nullptr;
    int from = 1;
    // Then from as many as the server allows beyond it, where that is more.
    bool hasAllowance = false;

    bool allows(const UserDataObject& user) const {
        const int most = hasAllowance ? user.getAllowableMaxCharacterNumUpperLimit() : from;
        return user.getOverCapacity() < std::max(from, most);
    }
};

// What a full box forbids. Whoever gets a character for certain needs room for one more.
namespace BoxRules {

namespace text = rzresource::chara_box_max;

inline constexpr BoxRule anything;  // and what lacks a line of its own
inline constexpr BoxRule quest{&text::LINE_4_QUEST};
inline constexpr BoxRule voyage{&text::LINE_4_MAPGAME};
inline constexpr BoxRule gift{&text::LINE_4_GIFT, 0};
inline constexpr BoxRule exchange{&text::LINE_4_EXCHANGE, 0};
inline constexpr BoxRule island{&text::LINE_4_MININGISLAND, 0, true};
inline constexpr BoxRule arena{&text::LINE_4_ZUROVEZ_ERARO, 1, true};
inline constexpr BoxRule trail{&text::LINE_4_START_TRAIL_TOP, 1, true};
// Where he draws he is asked at first, and may go on within the allowance.
inline constexpr BoxRule gacha{&text::LINE_4_GASHA, 0};
inline constexpr BoxRule nextDraw{&text::LINE_4_GASHA, 0, true};
inline constexpr BoxRule ticket{&text::LINE_4_GASHA};
inline constexpr BoxRule festivalStocks{&text::LINE_4_GASHA, 1, true};
inline constexpr BoxRule raidBox{&text::LINE_4_EXCHANGE};
inline constexpr BoxRule nextOfRaidBox{&text::LINE_4_EXCHANGE, 1, true};

}  // namespace BoxRules
