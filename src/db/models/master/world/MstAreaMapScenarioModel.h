#pragma once

#include <optional>
#include <string>
#include <vector>

#include "db/master/MstAreaMapScenario.h"

// When scenes play on an area map.
enum SCENARIO_TIMING {
    SCENARIO_TIMING_ENTER_AREA = 10,
    SCENARIO_TIMING_START_QUEST = 20,
    SCENARIO_TIMING_RETURN_AS_WINNER = 110,
};

struct AreaMapScenarioData {
    int scenarioId;
    std::string scenarioName;
    bool isTransparentBackground;
    bool isReturnToWorldMap;
};

// The scenes that belong to a moment in an area.
class MstAreaMapScenarioModel : public masterdb8::MstAreaMapScenario {
public:
    using MstAreaMapScenario::MstAreaMapScenario;

    // What is to be shown now. A quest of 0 or less stands for all quests. The tutorial also shows
    // what the player has read.
    static std::vector<AreaMapScenarioData> searchAreaMapScenario(SCENARIO_TIMING timing,
                                                                  int areaId, int questId,
                                                                  bool isInTutorial);
    static std::optional<MstAreaMapScenarioModel> createByScenarioId(int64_t scenarioId);
    // 0 for none.
    static int64_t getAreaIdByScenarioId(int64_t scenarioId);
    // Whether the player has seen one of the scenes of entering the area, if it has any.
    static bool isAreaFinishedEnterScenario(int areaId);
};
