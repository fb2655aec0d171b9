/*
 * Walks the logbook tree and tells which scenes the player has read. Children come from a table
 * keyed by parent id, and collectScenes goes down through the folders to gather scene ids. An
 * entry is a scene if its scenarioId is 0 or more, otherwise a folder. Scenes then says which of
 * the gathered ids have been read, which decides whether a folder is listed.
 */
#include "db/models/master/world/MstScenarioLogbookModel.h"

#include <algorithm>
#include <set>

#include "db/models/MasterTable.h"
#include "db/models/Rows.h"
#include "db/models/master/world/Scenes.h"

namespace {

using Model = MstScenarioLogbookModel;

std::vector<Model> childrenOf(int logbookId) {
    static MasterTable<Model, &Model::parentId> table;
    const auto rows = table.of(logbookId);
    std::vector<Model> children(rows.begin(), rows.end());
    // A stable sort keeps entries of equal priority in the order the table gave them.
    std::ranges::stable_sort(children, {}, [](const Model& row) { return row.priority.value(); });
    return children;
}

// Each entry counts once, so that a link back to a parent comes to an end.
void collectScenes(int logbookId, std::vector<int>& scenarioIds, std::set<int>& visited) {
    if (!visited.insert(logbookId).second) {
        return;
    }
    // Goes depth first, so the scenes of a folder come where the folder stands among its siblings.
    for (const Model& child : childrenOf(logbookId)) {
        if (child.hasOwnScenario()) {
            scenarioIds.push_back(child.scenarioId);
        } else {
            collectScenes(child.scenarioLogbookId, scenarioIds, visited);
        }
    }
}

std::vector<int> scenesBelow(int logbookId) {
    std::vector<int> scenarioIds;
    std::set<int> visited;
    collectScenes(logbookId, scenarioIds, visited);
    return scenarioIds;
}

std::optional<Model> entryOf(int logbookId) {
    return findRows<Model>(Model::ScenarioLogbookId == logbookId).first();
}

}  // namespace

std::vector<ScenarioLogbookItem> Model::getScenarioLogbookItem(int parentId,
                                                               bool showClosedFolders) {
    // Takes the ids of the whole subtree, not just the direct children, because the folder check
    // below asks about scenes at any depth.
    const Scenes scenes(scenesBelow(parentId));
    std::vector<ScenarioLogbookItem> items;
    for (const Model& entry : childrenOf(parentId)) {
        if (!entry.hasOwnScenario()) {
            if (showClosedFolders ||
                std::ranges::any_of(scenesBelow(entry.scenarioLogbookId),
                                    [&](int id) { return scenes.isRead(id); })) {
                // A folder has no scene of its own, so the remaining fields keep their defaults,
                // with a scenarioId of -1.
                items.push_back({entry.scenarioLogbookId, entry.text, true});
            }
        } else if (const MstScenarioModel* const scene = scenes.find(entry.scenarioId)) {
            // An unread scene is still listed, with isOpen false.
            items.push_back({entry.scenarioLogbookId, entry.text, scenes.isRead(entry.scenarioId),
                             scene->scenarioId, scene->scenarioName, scene->isTransparentBackground,
                             scene->backgroundFileName});
        } else {
            logMessage(LogLevel::Error, "MstScenarioLogbookModel", "entry %d has no scene",
                       entry.scenarioLogbookId.value());
        }
    }
    return items;
}

int Model::getParentScenarioLogbookId(int logbookId) {
    const auto entry = entryOf(logbookId);
    // Entries at the top level also have -1 as their parent, so the result does not tell an
    // unknown entry from one of those.
    return entry ? entry->parentId.value() : -1;
}

std::vector<int> Model::getChildScenarioIdList(int logbookId) {
    const auto entry = entryOf(logbookId);
    if (entry && entry->hasOwnScenario()) {
        return {entry->scenarioId};
    }
    return entry ? scenesBelow(logbookId) : std::vector<int>();
}

bool Model::hasOpenChildScenario(int logbookId) {
    const std::vector<int> scenarioIds = scenesBelow(logbookId);
    const Scenes scenes(scenarioIds);
    return std::ranges::any_of(scenarioIds, [&](int id) { return scenes.isRead(id); });
}
