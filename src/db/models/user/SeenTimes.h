#pragma once

#include "db/models/StoredValue.h"

// How new a list was when the player last saw it. A later time is a change; what counts before
// anything was seen differs.
struct SeenTime {
    enum Unseen {
        Changed,
        ChangedIfAny,  // unless the time is -1
        Unchanged,     // and the time counts as seen
    };

    bool operator()(int64_t time) const;

    const char* key;
    Unseen unseen = Changed;
};

struct SeenUpdate {
    void operator()(int64_t time) const;

    SeenTime seen;
};

// The lists whose changes are marked until the player has seen them.
class SeenTimes {
public:
    // Exchanges.
    static constexpr SeenTime wasChangedFeaturedItem{"last_showed_featured_item_start_time",
                                                     SeenTime::Unchanged};
    static constexpr SeenUpdate updateLastShowedFeaturedItem{wasChangedFeaturedItem};
    static constexpr SeenTime wasChangedGashaCoinItem{
        "last_showed_gasha_coin_exchange_store_start_time"};
    static constexpr SeenUpdate updateLastShowedGashaCoinItemTime{wasChangedGashaCoinItem};
    static constexpr SeenTime wasChangedVinclaProofItem{
        "last_showed_vincla_proof_exchange_store_start_time"};
    static constexpr SeenUpdate updateLastShowedVinclaProofItemTime{wasChangedVinclaProofItem};
    static constexpr SeenTime wasChangedTrailItem{"last_showed_trail_exchange_store_start_time"};
    static constexpr SeenUpdate updateLastShowedTrailItemTime{wasChangedTrailItem};

    // Errands.
    static constexpr SeenTime wasChangedPremiumErrand{"last_premium_errand_start_time_key"};
    static constexpr SeenUpdate updatePremiumErrandStartTime{wasChangedPremiumErrand};
    static constexpr SeenTime wasChangedSpecialErrand{"last_special_errand_start_time_key",
                                                      SeenTime::ChangedIfAny};
    static constexpr SeenUpdate updateSpecialErrandStartTime{wasChangedSpecialErrand};
    static constexpr SeenTime wasChangedDailyErrand{"last_daily_errand_start_time_key"};
    static constexpr SeenUpdate updateDailyErrandStartTime{wasChangedDailyErrand};
    static constexpr SeenTime wasChangedRookieErrand{"last_rookie_errand_start_time_key"};
    static constexpr SeenUpdate updateRookieErrandStartTime{wasChangedRookieErrand};
    static constexpr SeenTime wasChangedMiddleErrand{"last_middle_errand_start_time_key"};
    static constexpr SeenUpdate updateMiddleErrandStartTime{wasChangedMiddleErrand};
    static constexpr SeenTime wasChangedMasterErrand{"last_master_errand_start_time_key"};
    static constexpr SeenUpdate updateMasterErrandStartTime{wasChangedMasterErrand};
    static bool wasChangedPanelErrand(int group, int64_t time);
    static void updatePanelErrandStartTime(int group, int64_t time);
    static bool wasChangedSpecialErrandGroup(int group, int64_t time);
    static void updateSpecialErrandGroupStartTime(int group, int64_t time);
    // -1 stands for no progress at all.
    static bool wasChangedGradeErrandProgress(int progress);
    static void updateGradeErrandProgress(int progress);

    // When the player last entered the colosseum; 0 before.
    static constexpr StoredValue<int64_t> getLastEnterColosseumTime{"enter_colloseum_time_key"};
    static void updateEnterColosseumTime();
};
