#pragma once

#include "db/master/MstGreatFeast.h"
#include "db/models/master/event/Season.h"

// The gacha festivals.
class MstGreatFeastModel : public masterdb8::MstGreatFeast {
public:
    using MstGreatFeast::MstGreatFeast;

    // The player draws while a festival is open. Then his points are tallied, and then it gives out
    // what he has drawn.
    enum class Phase { Open, Tallying, Giving };
    static std::optional<MstGreatFeast> findIn(Phase phase, int64_t now) {
        for (const MstGreatFeast& feast : masterTable<MstGreatFeast>().all()) {
            const bool isIn =
                phase == Phase::Open ? ::isOpen(now, feast)
                : phase == Phase::Tallying
                    ? ::isOpen(now, feast.endAt, feast.aggregationEndAt)
                    : ::isOpen(now, feast.aggregationEndAt, feast.stockReceivingEndAt);
            if (isIn) {
                return feast;
            }
        }
        return std::nullopt;
    }

    // Whose ranking can be seen; 0 without any.
    static int64_t findShownId(int64_t now) {
        for (const Phase phase : {Phase::Open, Phase::Tallying, Phase::Giving}) {
            if (const auto feast = findIn(phase, now)) {
                return feast->serverId;
            }
        }
        return 0;
    }

    // 0 when none runs.
    static int64_t getAvailableModelId(int64_t now) {
        return serverIdOf(currentSeason<MstGreatFeast>(now));
    }
};
