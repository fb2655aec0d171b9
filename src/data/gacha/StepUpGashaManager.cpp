/*
 * Keeps draw and loop counts by gacha id in a plain vector that is searched from the front. A full
 * list replaces the entries, a single update overwrites or adds one, and an id that isn't there
 * reads as 0 in both counts.
 */
#include "data/gacha/StepUpGashaManager.h"

#include <algorithm>

#include "framework/json/ServerObject.h"

StepUpGashaManager& StepUpGashaManager::getInstance() {
    static StepUpGashaManager manager;
    return manager;
}

void StepUpGashaManager::setStepUpGashaData(yajl_val steps) {
    m_gachas.clear();
    for (const yajl_val entry : arrayItems(steps)) {
        const ServerObject gacha(entry);
        m_gachas.push_back({gacha.integer("gacha_id"),
                            static_cast<int>(gacha.integer("draw_times_as_continuous")),
                            static_cast<int>(gacha.integer("draw_loop"))});
    }
}

void StepUpGashaManager::updateStepUpGashaData(int64_t gachaId, int drawTimes, int loop) {
    const auto known = std::ranges::find(m_gachas, gachaId, &StepUpGashaData::gachaId);
    // An unknown id first gets an empty entry at the end, so the assignment below serves both
    // cases.
    StepUpGashaData& gacha = known == m_gachas.end() ? m_gachas.emplace_back() : *known;
    gacha = {gachaId, drawTimes, loop};
}

const StepUpGashaManager::StepUpGashaData* StepUpGashaManager::find(int64_t gachaId) const {
    const auto found = std::ranges::find(m_gachas, gachaId, &StepUpGashaData::gachaId);
    // The pointer leads into the vector, so it must not be kept across an update.
    return found == m_gachas.end() ? nullptr : &*found;
}

int StepUpGashaManager::getDrawTimesOfStepUpGasha(int64_t gachaId) const {
    const StepUpGashaData* const gacha = find(gachaId);
    // A negative count reads as 0, which keeps the next step at 1 or more: -1 gives step 1, 3
    // gives step 4.
    return gacha ? std::max(gacha->drawTimesAsContinuous, 0) : 0;
}

int StepUpGashaManager::getLoopOfStepUpGasha(int64_t gachaId) const {
    const StepUpGashaData* const gacha = find(gachaId);
    return gacha ? gacha->drawLoop : 0;
}
