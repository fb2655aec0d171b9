#pragma once

#include <vector>

#include "db/master/MstWorldMapPathScenario.h"
#include "db/models/master/world/MstScenarioModel.h"

// What the player has not read yet of the scenes at one point of a sea route.
struct BuoyScenario {
    int prevAreaId;
    int nextAreaId;
    int pathSeqNo;
    std::vector<MstScenarioModel> scenarios;
};

// The scenes that play when the ship passes a point of a route between two areas.
class MstWorldMapPathScenarioModel : public masterdb9::MstWorldMapPathScenario {
public:
    using MstWorldMapPathScenario::MstWorldMapPathScenario;

    // Every point with something left to read: on a world map, or on one route.
    static std::vector<BuoyScenario> getBuoyScenario(int mapTypeId);
    static std::vector<BuoyScenario> getBuoyScenarioBetween(int prevAreaId, int nextAreaId);
    // All routes to an area as one element, which stands at the first point.
    static std::vector<BuoyScenario> getBuoyScenarioTo(int nextAreaId);
    static std::vector<MstScenarioModel> getBuoyScenarioAt(int prevAreaId, int nextAreaId,
                                                           int pathSeqNo);
};
