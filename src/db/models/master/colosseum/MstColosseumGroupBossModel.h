/*
 * Fetches a single colosseum boss by its unique id, with a new query at each call; an unknown id
 * gives an empty optional.
 */
#pragma once

#include "db/master/MstColosseumGroupBoss.h"
#include "db/models/Rows.h"

// The bosses of the colosseum.
class MstColosseumGroupBossModel : public masterdb8::MstColosseumGroupBoss {
public:
    using MstColosseumGroupBoss::MstColosseumGroupBoss;

    static std::optional<MstColosseumGroupBossModel> getColosseumGroupBossModelWithUniqueId(
        int64_t bossId) {
        return findRows<MstColosseumGroupBossModel>(UniqueId == bossId).first();
    }
};
