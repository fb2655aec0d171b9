#pragma once

#include "db/master/MstCoopStatus.h"
#include "db/models/Rows.h"

// A character's strength in co-op quests, by arena style and level.
class MstCoopStatusModel : public masterdb2::MstCoopStatus {
public:
    using MstCoopStatus::MstCoopStatus;

    static std::optional<MstCoopStatusModel> loadCoopStatus(int style, int level) {
        return findRows<MstCoopStatusModel>(PiratesStyle == style && Level == level).first();
    }
};
