#pragma once

// The place where the area map opens again.
struct AreaMapConditionModel {
    static AreaMapConditionModel getCondition();
    static void setCondition(int areaId, int questId);

    int areaId = 0;
    int questId = -1;
};
