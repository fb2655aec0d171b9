#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <vector>

#include "db/models/AccountCache.h"

// How far the player is in the gachas that change from draw to draw.
class StepUpGashaManager final : private AccountCache {
public:
    static StepUpGashaManager& getInstance();

    // Replaces all by what the login tells.
    void setStepUpGashaData(yajl_val steps);
    void updateStepUpGashaData(int64_t gachaId, int drawTimes, int loop);

    // The one that he draws next, counted from 1.
    int getStepOfStepUpGasha(int64_t gachaId) const {
        return getDrawTimesOfStepUpGasha(gachaId) + 1;
    }
    // Draws in the current round through the steps.
    int getDrawTimesOfStepUpGasha(int64_t gachaId) const;
    // How often he has been through all of them.
    int getLoopOfStepUpGasha(int64_t gachaId) const;
    bool existsConfirmStepUpGasha(int64_t gachaId) const { return find(gachaId); }

private:
    struct StepUpGashaData {
        int64_t gachaId = 0;
        int drawTimesAsContinuous = 0;
        int drawLoop = 0;
    };

    void empty() override { m_gachas.clear(); }
    const StepUpGashaData* find(int64_t gachaId) const;

    std::vector<StepUpGashaData> m_gachas;
};
