/*
 * Builds the lists of co-op quests by joining three sources: the master rows, the general quest
 * infos by id, and how far the player has come according to CoopEvent. Main quests go into one
 * list, event quests into the groups available now, and each gets its open state and mark on the
 * way. The start of the newest listed group is stored when the player has looked, and
 * hasNewGroup() compares against it.
 */
#include "data/coop/CoopQuests.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "data/coop/CoopEvent.h"
#include "data/quest/QuestLister.h"
#include "db/models/StoredValue.h"
#include "db/models/master/coop/MstCoopQuestGroupModel.h"
#include "db/models/master/coop/MstCoopQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"

namespace {

constexpr StoredValue<int64_t> kSeen{"MULTI_QUEST_EVENT_QUEST_SHOWN_FLG_KEY"};

// New wins over Cleared, which needs both the quest's own state and the server's number: a clear
// quest with number 4 and a furthest of 3 gets no mark.
CoopQuest::Mark markOf(const QuestInfo& quest, int furthest) {
    return quest.isNew                                   ? CoopQuest::Mark::New
           : quest.isClear() && quest.sortNo <= furthest ? CoopQuest::Mark::Cleared
                                                         : CoopQuest::Mark::None;
}

}  // namespace

CoopQuests CoopQuests::read(const CoopEvent& event, int64_t now) {
    const auto category = MstCoopAdventureModel::getCurrentEventCategory(now);
    const bool hasMain = MstCoopAdventureModel::isMainCategoryOpen(category);
    const bool hasEvents = MstCoopAdventureModel::isEventCategoryOpen(category);
    std::unordered_map<int, QuestInfo> infos;
    for (QuestInfo& info : QuestLister::listAll(MstAreaModel::MULTI_QUEST_EVENT_AREA_ID)) {
        const int id = info.questId;
        infos.emplace(id, std::move(info));
    }
    CoopQuests quests;
    // The groups have to exist before the rows are read, because event quests are sorted into them
    // and dropped when theirs isn't available.
    for (const auto& group : MstCoopQuestGroupModel::getAvailableModels(now)) {
        quests.groups.push_back({.id = group.serverId,
                                 .banner = group.bannerFileName,
                                 .startAt = group.startAt->timeStamp()});
    }
    // The first one beyond what was cleared is open, too.
    bool hasNext = false;
    for (const auto& row : findRows<MstCoopQuestModel>().all()) {
        const auto found = infos.find(static_cast<int>(row.questId.value()));
        // Master rows without a listed quest are left out.
        if (found == infos.end()) {
            continue;
        }
        // Parts of a stone are rounded up, so 2.1 shows as 3.
        CoopQuest quest{.info = found->second,
                        .isOfEvent = row.category == MstCoopQuestModel::EVENT,
                        .displayCharacterId = row.coopQuestDisplayCharacterId,
                        .stones = static_cast<int>(std::ceil(row.getRewardGreatFeastStone()))};
        const int number = quest.info.sortNo;
        if (row.category == MstCoopQuestModel::MAIN && hasMain && quest.info.coop) {
            // With a furthest of 3, quests 1 to 3 are open and so is the first later one in row
            // order, even if its number is 5; those after it stay closed.
            const bool isBeyond = number > event.furthestMain();
            quest.isOpen = !isBeyond || !hasNext;
            hasNext |= isBeyond;
            quest.mark = markOf(quest.info, event.furthestMain());
            quests.main.push_back(std::move(quest));
        } else if (row.category == MstCoopQuestModel::EVENT && hasEvents) {
            const auto group =
                std::ranges::find(quests.groups, row.coopQuestGroupId, &CoopQuestGroup::id);
            if (group != quests.groups.end()) {
                const int furthest = event.furthestOf(group->id);
                // The first is open even for a group without progress (-1). With a furthest of 2
                // it goes up to 3, and unlike in the main list a gap in the numbers isn't skipped.
                quest.isOpen = number == 1 || (furthest >= 0 && number <= furthest + 1);
                quest.mark = markOf(quest.info, furthest);
                group->quests.push_back(std::move(quest));
            }
        }
    }
    // Groups left without quests would show an empty banner and count as new in getNewestStart().
    std::erase_if(quests.groups, [](const CoopQuestGroup& group) { return group.quests.empty(); });
    return quests;
}

int64_t CoopQuests::getNewestStart() const {
    const auto newest = std::ranges::max_element(groups, {}, &CoopQuestGroup::startAt);
    return newest == groups.end() ? 0 : newest->startAt;
}

bool CoopQuests::hasNewGroup() const {
    // A group that starts at the same second as the newest one seen doesn't count as new.
    return kSeen() < getNewestStart();
}

void CoopQuests::noteSeen() const {
    // Stores the group's start, not the time of looking, so a group that starts later is noticed.
    kSeen.set(getNewestStart());
}
