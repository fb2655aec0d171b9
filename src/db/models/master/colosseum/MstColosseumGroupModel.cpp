/*
 * Builds the floors of the colosseum with their bosses and the player's progress. Both forms of
 * getBossGroups fill a map from boss id to what they alone know, either the place and order in the
 * schedule or the time when the opening ends, and pass it to groupsOf. That adds the master data,
 * puts the bosses on their floors and calls addProgress. The bosses are sorted last, by the
 * callers, since the two want different orders.
 */
#include "db/models/master/colosseum/MstColosseumGroupModel.h"

#include <algorithm>

#include "db/master/MstColosseumGroupBoss.h"
#include "db/master/MstColosseumScheduleBoss.h"
#include "db/models/Rows.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/user/UserQuestModel.h"

using masterdb8::MstColosseumGroupBoss;
using masterdb8::MstColosseumScheduleBoss;

namespace {

using Model = MstColosseumGroupModel;
using Bosses = std::map<int64_t, ColosseumBossData>;

// Collects the areas and bosses of all floors first, so that progress is asked for once and not
// for each boss.
void addProgress(std::vector<ColosseumGroup>& groups) {
    std::vector<int64_t> areaIds;
    std::vector<int64_t> bossIds;
    for (const ColosseumGroup& group : groups) {
        areaIds.push_back(group.areaId);
        for (const ColosseumBossData& boss : group.bosses) {
            bossIds.push_back(boss.id);
        }
    }
    const auto progress =
        UserQuestModel::getBossClearInfos(areaIds, MstQuestModel::getBossQuestIds(bossIds));
    for (ColosseumGroup& group : groups) {
        for (ColosseumBossData& boss : group.bosses) {
            // A boss without an entry keeps its defaults: not untried, with 0 of 0 quests cleared.
            if (const auto found = progress.find(boss.id); found != progress.end()) {
                boss.isUntried = found->second.isUntried;
                boss.questCount = found->second.questCount;
                boss.clearedCount = found->second.clearedCount;
            }
        }
    }
}

// Adds what is known of each boss and puts it on its floor.
std::vector<ColosseumGroup> groupsOf(Bosses bosses) {
    std::vector<int64_t> bossIds;
    for (const auto& [id, boss] : bosses) {
        bossIds.push_back(id);
    }
    std::map<int64_t, std::vector<ColosseumBossData>> byGroup;
    for (const auto& row :
         findRows<MstColosseumGroupBoss>(MstColosseumGroupBoss::UniqueId.in(bossIds)).all()) {
        // The query asked for the ids in this map, so the entry exists already and keeps the
        // sequence, place and time set by the caller.
        ColosseumBossData& boss = bosses[row.uniqueId];
        boss.id = row.uniqueId;
        boss.groupId = row.colosseumGroupId;
        boss.characterId = row.characterId;
        boss.title = row.title;
        // This copies the boss, so it has to come after its fields are filled in.
        byGroup[boss.groupId].push_back(boss);
    }
    std::vector<ColosseumGroup> groups;
    for (const auto& row : findRows<Model>().orderBy(Model::Sequence).all()) {
        // A boss whose groupId matches no floor is left out here too.
        if (const auto found = byGroup.find(row.uniqueId); found != byGroup.end()) {
            groups.push_back({row.uniqueId, row.eventId, row.areaId, row.sequence, row.title,
                              std::move(found->second)});
        }
    }
    addProgress(groups);
    return groups;
}

}  // namespace

std::vector<ColosseumGroup> Model::getBossGroups(int64_t scheduleId) {
    Bosses bosses;
    for (const auto& row : findRows<MstColosseumScheduleBoss>(
                               MstColosseumScheduleBoss::ColosseumScheduleId == scheduleId)
                               .all()) {
        // If a schedule lists a boss twice, the later row overwrites the earlier one.
        ColosseumBossData& boss = bosses[row.colosseumGroupBossId];
        boss.sequence = row.sequence;
        boss.x = row.x;
        boss.y = row.y;
        boss.scale = row.scale;
    }
    std::vector<ColosseumGroup> groups = groupsOf(std::move(bosses));
    for (ColosseumGroup& group : groups) {
        // Stable, so bosses with the same sequence keep the order in which groupsOf put them.
        std::ranges::stable_sort(group.bosses, {}, &ColosseumBossData::sequence);
    }
    return groups;
}

std::vector<ColosseumGroup> Model::getBossGroups(
    const std::map<int64_t, int64_t>& openFinishTimes) {
    Bosses bosses;
    int sequence = 0;
    for (const auto& [id, finishTime] : openFinishTimes) {
        // Numbers the bosses from 1 by ascending id, the order of the map.
        bosses[id].sequence = ++sequence;
        bosses[id].openFinishTime = finishTime;
    }
    std::vector<ColosseumGroup> groups = groupsOf(std::move(bosses));
    for (ColosseumGroup& group : groups) {
        std::ranges::stable_sort(group.bosses, std::greater(), &ColosseumBossData::openFinishTime);
    }
    return groups;
}

int64_t Model::getGroupIdFromAreaId(int64_t areaId) {
    return findRows<MstColosseumGroup>(AreaId == areaId).first(&MstColosseumGroup::uniqueId, -1);
}
