#include "scenes/raid/RaidCrews.h"

#include <algorithm>

#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/raid/RaidScene.h"

using Quest::RaidQuest;
using Row = MstVinclaBattleEventQuestModel;

namespace {

constexpr size_t kNormalPage = 7;
constexpr int kSuperBossDifficulty = 10;

bool isSuper(const Row& row) {
    return row.questType.value() == "VinclaBattleEventQuest::SuperBoss";
}

int difficultyOf(int64_t questId) {
    const auto quest = MstQuestModel::getQuestModel(static_cast<int>(questId));
    return quest ? quest->difficulty.value() : 0;
}

// Each page has its boss: those of one difficulty, and the super bosses. Of a called boss the
// player may not know the quest yet.
std::vector<CrewBoss> listBosses(int eventId, const RaidQuest* raid) {
    int difficulty = 0;
    if (raid) {
        const auto* const chosen = masterRow<Row>(raid->eventQuestId);
        difficulty =
            !chosen || isSuper(*chosen) ? kSuperBossDifficulty : difficultyOf(chosen->questId);
    }
    std::vector<CrewBoss> bosses;
    for (const Row& row : masterTable<Row>().all()) {
        if (row.vinclaBattleEventId != eventId) {
            continue;
        }
        const auto quest = MstQuestModel::getQuestModel(static_cast<int>(row.questId));
        const bool isShown = quest && (raid ? isSuper(row) || quest->difficulty == difficulty
                                            : quest->difficulty >= kSuperBossDifficulty);
        if (isShown) {
            bosses.push_back({.kind = isSuper(row) ? CrewBoss::SuperBoss : CrewBoss::Boss,
                              .characterId = static_cast<int>(quest->bossCharacterId),
                              .attribute = row.bossTrademark,
                              .questId = static_cast<int>(row.questId)});
        }
    }
    return bosses;
}

CrewVisit createVisit(int eventId, const RaidQuest* raid) {
    Quest::QuestChoice choice{.areaId = MstAreaModel::VINCLA_BATTLE_AREA_ID,
                              .deckType = DECK_TYPE_VINCLA};
    RaidVisit back{.from = RaidVisit::From::Crews, .eventId = eventId};
    size_t page = 0;
    const bool isBoss = raid && raid->questType != RaidQuest::Type::Normal;
    std::vector<CrewBoss> bosses = listBosses(eventId, isBoss ? raid : nullptr);
    if (raid) {
        choice.questId = Row::getQuestId(raid->eventQuestId);
        choice.raid = *raid;
        back.quest = *raid;
        if (raid->questType == RaidQuest::Type::Rescue) {
            back.from = RaidVisit::From::Calls;
        }
        const auto own = std::ranges::find_if(
            bosses, [&](const CrewBoss& boss) { return boss.questId == choice.questId; });
        page =
            isBoss && own != bosses.end() ? static_cast<size_t>(own - bosses.begin()) : kNormalPage;
    }
    CrewVisit visit = QuestCrews::visitOf(choice, page);
    visit.bosses = std::move(bosses);
    visit.createBack = [back] { return new RaidScene(back); };
    if (raid) {
        visit.hasFooter = false;  // its place is that of the way on
        visit.createNext = [choice](size_t) { return new SelectHelperScene(choice); };
    } else {
        visit.quest.reset();
    }
    return visit;
}

}  // namespace

std::vector<CrewBoss> RaidCrews::listBosses(const RaidQuest& raid) {
    return ::listBosses(raid.eventId, raid.questType == RaidQuest::Type::Normal ? nullptr : &raid);
}

RZSceneBase* RaidCrews::createBefore(const RaidQuest& raid) {
    return new CrewEditor(createVisit(raid.eventId, &raid));
}

RZSceneBase* RaidCrews::create(int eventId) {
    return new CrewEditor(createVisit(eventId, nullptr));
}
