/*
 * Holds the one schedule manager and links bosses with the bonuses of their quests.
 * findBossWithBonus looks at the icon names that setQuestBonus fills in, so that one has to run
 * first.
 */
#include "data/colosseum/ColosseumScheduleManager.h"

#include "data/quest/QuestDataManager.h"

ColosseumScheduleManager& ColosseumScheduleManager::getInstance() {
    static ColosseumScheduleManager manager;
    return manager;
}

void setQuestBonus(ColosseumGroup& group) {
    for (ColosseumBossData& boss : group.bosses) {
        const auto quests = QuestDataManager::getColosseumQuestList(group.areaId, boss.id);
        const auto quest = std::ranges::find_if(quests, &QuestInfo::hasBonus);
        // The first quest with a bonus decides; without one the boss keeps its fields unchanged.
        if (quest != quests.end()) {
            boss.bonusIconFileName = quest->bonusIconFileName;
            boss.bonusMiniIconFileName = quest->bonusMiniIconFileName;
            boss.bonusFinishTime = quest->bonusFinishTime;
        }
    }
}

const ColosseumBossData* findBossWithBonus(const ColosseumGroup& group) {
    const auto boss = std::ranges::find_if(group.bosses, [](const ColosseumBossData& candidate) {
        return !candidate.bonusIconFileName.empty() || !candidate.bonusMiniIconFileName.empty();
    });
    // Points into the group's own vector, so it holds no longer than that stays unchanged.
    return boss == group.bosses.end() ? nullptr : &*boss;
}
