/*
 * Loads a batch of scenes and the read marks for the same ids with one query each, then answers
 * lookups from memory. The static function builds such a batch, walks the ids in the caller's
 * order and copies out the scenes that have a row and no read mark.
 */
#include "db/models/master/world/Scenes.h"

#include <set>

#include "db/models/Rows.h"
#include "db/user/UserScenario.h"

using korveldb::UserScenario;

Scenes::Scenes(const std::vector<int>& scenarioIds) {
    using Scene = MstScenarioModel;
    for (const Scene& scene : findRows<Scene>(Scene::ScenarioId.in(scenarioIds)).all()) {
        m_scenes.emplace(scene.scenarioId, scene);
    }
    const auto read = findRows<UserScenario>(UserScenario::MstScenarioUniqueId.in(scenarioIds))
                          .all(&UserScenario::mstScenarioUniqueId);
    m_read.insert(read.begin(), read.end());
}

std::vector<MstScenarioModel> Scenes::unread(const std::vector<int>& scenarioIds) {
    const Scenes scenes(scenarioIds);
    std::vector<MstScenarioModel> unread;
    std::set<int> listed;  // several ways may lead to one scene
    for (const int id : scenarioIds) {
        const MstScenarioModel* const scene = scenes.findUnread(id);
        // An id without a scene row gives null and is skipped: 7, 9, 7 without a row for 9 yields
        // scene 7 once.
        if (scene && listed.insert(id).second) {
            unread.push_back(*scene);
        }
    }
    return unread;
}

const MstScenarioModel* Scenes::find(int scenarioId) const {
    const auto found = m_scenes.find(scenarioId);
    return found == m_scenes.end() ? nullptr : &found->second;
}

const MstScenarioModel* Scenes::findUnread(int scenarioId) const {
    return isRead(scenarioId) ? nullptr : find(scenarioId);
}
