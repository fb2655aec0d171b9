/*
 * Declares the lookups for story scenes, as full rows or as the few fields that the home screen
 * takes.
 */
#pragma once

#include <string>
#include <vector>

#include "db/master/MstScenario.h"

// The story scenes.
class MstScenarioModel : public masterdb9::MstScenario {
public:
    using MstScenario::MstScenario;

    struct MypageScenarioData {
        // Stays -1 when no scene has the id.
        int scenarioId = -1;
        std::string scenarioName;
        bool isTransparentBackground = false;
    };

    static std::vector<MstScenarioModel> queryById(int scenarioId);
    // The scene of the home screen.
    static MypageScenarioData getMypageScenarioData(int scenarioId);
};
