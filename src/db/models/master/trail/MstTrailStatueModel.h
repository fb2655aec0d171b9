#pragma once

#include "db/master/MstTrailStatue.h"
#include "db/models/Rows.h"

// The presents that make the characters of a trail event more friendly.
class MstTrailStatueModel : public masterdb8::MstTrailStatue {
public:
    using MstTrailStatue::MstTrailStatue;

    static std::optional<MstTrailStatueModel> getStatueDataById(int statueId) {
        return findRows<MstTrailStatueModel>(ServerId == statueId).first();
    }
};
