#pragma once

#include <map>
#include <set>
#include <vector>

#include "db/models/master/world/MstScenarioModel.h"

// Some scenes with what the player has read of them, asked from the databases once.
class Scenes {
public:
    explicit Scenes(const std::vector<int>& scenarioIds);

    // The scenes of these ids that are still to be shown, in their order.
    static std::vector<MstScenarioModel> unread(const std::vector<int>& scenarioIds);

    // Null when there is no such scene.
    const MstScenarioModel* find(int scenarioId) const;
    const MstScenarioModel* findUnread(int scenarioId) const;
    bool isRead(int scenarioId) const { return m_read.contains(scenarioId); }

private:
    std::map<int, MstScenarioModel> m_scenes;
    std::set<int64_t> m_read;
};
