/*
 * Joins the master data of a voyage area with the player's records and counts points from the
 * cleared levels. load() goes through the quests in their sort order, because whether one is open
 * depends on the one before it. VoyageBefore is packed into a single stored value and unpacked
 * again by its own load().
 */
#include "data/voyage/VoyageArea.h"

#include <algorithm>

#include "data/Packing.h"
#include "data/quest/QuestGates.h"
#include "db/models/Rows.h"
#include "db/models/StoredValue.h"
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/platform/LTAppPlatform.h"

using masterdb3::MstQuest;

namespace {

constexpr const char* kData = "before_quest_data";
constexpr const char* kVersion = "before_quest_version";

}  // namespace

int VoyageQuest::getPoints() const {
    // Each cleared level is worth one point.
    return static_cast<int>(std::ranges::count_if(levels, &VoyageLevel::isCleared));
}

// Index of the first level not yet cleared. With three levels, one cleared gives 1; all cleared
// would give 3, which is held at the last index, 2. Without levels the size minus one would wrap
// around, so 0 is returned, which is no valid index then.
size_t VoyageQuest::getNextLevel() const {
    const auto next = std::ranges::find(levels, false, &VoyageLevel::isCleared);
    const auto index = static_cast<size_t>(next - levels.begin());
    return levels.empty() ? 0 : std::min(index, levels.size() - 1);
}

// Points still to be won up to and including this level; cleared ones add nothing. If only the
// first of three is cleared, index 2 gives 2 and index 0 gives 0. An index past the end counts all
// levels.
int VoyageQuest::getPointsUpTo(size_t level) const {
    int points = 0;
    for (size_t i = 0; i <= level && i < levels.size(); ++i) {
        points += levels[i].isCleared ? 0 : 1;
    }
    return points;
}

// The pointer leads into "quests" and holds only while that vector stays unchanged.
const VoyageQuest* VoyageArea::find(int questId) const {
    const auto quest = std::ranges::find(quests, questId, &VoyageQuest::questId);
    return quest == quests.end() ? nullptr : &*quest;
}

std::optional<VoyageArea> VoyageArea::load(int areaId, int64_t now) {
    const auto area = findRows<MstAreaModel>(MstAreaModel::AreaId == areaId).first();
    if (!area || !area->isEnableArea(now)) {
        return std::nullopt;
    }
    VoyageArea voyage{areaId, area->name, area->getDifficultInfo().difficultMin};
    const auto rows = findRows<MstQuest>(MstQuest::AreaId == areaId && MstQuest::Enable == 1)
                          .orderBy(MstQuest::SortNo)
                          .all();
    const QuestGates gates(rows);
    for (const MstQuest& row : rows) {
        const int questId = static_cast<int>(row.questId);
        VoyageQuest quest{.areaId = areaId,
                          .questId = questId,
                          .name = row.questName,
                          .battles = row.battle,
                          .stamina = row.stamina,
                          .difficulty = row.difficulty,
                          .bossCharacterId = row.bossCharacterId};
        // A quest without a record keeps the default try count and cleared level.
        if (const UserQuestModel* const record = gates.recordOf({areaId, questId})) {
            quest.tryCount = record->tryCount;
            // A negative level in the record counts as none cleared.
            quest.clearedLevel = std::max(record->clearedVoyageQuestMissionLevel.value(), 0);
        }
        for (const auto& level :
             MstVoyageQuestMissionLevelModel::getVoyageQuestMissionLevelModels(questId)) {
            // The record holds only the highest cleared level, and all up to it count as cleared:
            // with 2, levels 1 and 2 are cleared and 3 isn't.
            quest.levels.push_back(
                {level.level, level.constraintDescription, level.level <= quest.clearedLevel});
        }
        // The first quest is open from the start, each other one once a level of its predecessor
        // is cleared. This has to come before push_back, while back() is still the predecessor.
        quest.isOpen = voyage.quests.empty() || voyage.quests.back().clearedLevel > 0;
        voyage.quests.push_back(std::move(quest));
    }
    return voyage;
}

void VoyageBefore::save() const {
    // Data and version go into one write, so that they belong together.
    writeStore(
        Store::Alternate,
        {{kData, pack(*this)}, {kVersion, lussetBase::LTAppPlatform::instance()->versionName}},
        Write::Now);
}

VoyageBefore VoyageBefore::load() {
    const std::string data = StoredValue<std::string>(kData, "", Store::Alternate)();
    // Data that can't be unpacked gives a default object instead of an error.
    return unpack<VoyageBefore>(data).value_or(VoyageBefore());
}
