/*
 * Unpacks the id and number lists that a placement row stores as JSON.
 */
#pragma once

#include "db/master/MstRunGamePlacement.h"
#include "framework/json/JsonText.h"

// What comes towards the runner together.
class MstRunGamePlacementModel : public masterdb9::MstRunGamePlacement {
public:
    using MstRunGamePlacement::MstRunGamePlacement;

    // MstRunGameEventModel uses these ids to find the enemies that can appear.
    std::vector<int64_t> parsePartGroupIds() const {
        return rizud::alt_json::readIds(runGamePartGroupIdsJson);
    }
    std::vector<int64_t> parseDifficultyList() const {
        return rizud::alt_json::readIds(difficultiesJson);
    }
};
