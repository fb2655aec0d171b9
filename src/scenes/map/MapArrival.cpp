#include "scenes/map/MapArrival.h"

#include <algorithm>

#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/quest/SpAreaEventManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "data/world/AreaInfo.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "text/colosseum.h"
#include "ui/scene/ScreenEntries.h"

using Scenario = MstAreaMapScenarioModel;

static constexpr const char* kColosseumMusic = "bgm_colosseum_001.ogg";

static bool isOffered(int eventId) {
    return std::ranges::count(getJewelOffers(), eventId, &JewelOffer::eventId) > 0;
}

// Its champions change with the period: whoever comes back later would stand among others.
static bool hasColosseumChanged(const MapGoal& goal) {
    if (!goal.isWayBack() || !MstAreaModel::isColosseumArea(goal.areaId) ||
        goal.isColosseumOpened) {
        return false;
    }
    const auto schedule = ColosseumScheduleManager::getInstance().createNowSchedule();
    const int64_t lastVisit = UserConditionModel::getLastEnterColosseumTime();
    return !schedule || lastVisit <= schedule->startTime || lastVisit >= schedule->endTime;
}

static int findArea(const MapGoal& goal) {
    return MstAreaModel::isExtraQuest(goal.areaId) || hasColosseumChanged(goal)
               ? static_cast<int>(MstAreaModel::SPECIAL_AREA_ID)
               : goal.areaId;
}

MapArrival::MapArrival(const MapGoal& goal, bool isFolderOpen)
    : areaId(findArea(goal)),
      questId(goal.questId),
      // The result keeps it until the player has answered.
      extraQuestId(QuestResultParameter::getInstance().result().extraQuestId) {
    listPlaces(goal.isColosseumOpened);
    if (goal.type == MapGoal::TRANSITION_CLEARED) {
        comeFromWonQuest(isFolderOpen);
    } else if (goal.type == MapGoal::TRANSITION_ENTER || goal.type == MapGoal::TRANSITION_GUIDE) {
        comeToVisit(goal.candidateQuestIds);
        if (goal.eventId > 0 || goal.eventGroupId > 0) {
            lookFor(goal.eventId, goal.eventGroupId);
        }
    }
    // On the world map nothing would lead him back into his lessons.
    if (TutorialProgress::isInTutorial()) {
        goesOnToWorldMap = false;
        for (AreaMapScenarioData& story : stories) {
            story.isReturnToWorldMap = false;
        }
    }
}

void MapArrival::listPlaces(bool isColosseumOpened) {
    if (const auto info = AreaInfo::createAreaInfo(areaId)) {
        areaName = info->name;
        bgm = info->bgmFileName;
    } else {
        areaName = formatText("NO DATA(area id=%d)", areaId);
    }
    if (!MstAreaModel::isColosseumArea(areaId)) {
        quests = QuestDataManager::getQuestList(areaId);
        if (MstAreaModel::isSpecialArea(areaId)) {
            colosseums = listColosseums();
            const auto event =
                SpAreaEventManager::getInstance().getSpAreaEventBgData(Login::getServerTime());
            backgroundId = event.bgId;
            if (!event.bgmFileName.empty()) {
                bgm = event.bgmFileName;
            }
        }
        return;
    }
    areaName = rzresource::colosseum::COLOSSEUM_CHAMPION_SELECT_TITLE;
    bgm = kColosseumMusic;
    champions = listChampions(areaId, isColosseumOpened);
    for (const MapEntry& champion : champions) {
        std::ranges::copy(champion.quests, std::back_inserter(quests));
    }
    UserConditionModel::updateEnterColosseumTime();
}

void MapArrival::comeFromWonQuest(bool isFolderOpen) {
    stories = Scenario::searchAreaMapScenario(SCENARIO_TIMING_RETURN_AS_WINNER, areaId, questId,
                                              TutorialProgress::isInTutorial());
    const QuestResult::FinishReply& result = QuestResultParameter::getInstance().result();
    // The world map tells of both. A story leads on by itself; nobody is thrown out of the hall.
    goesOnToWorldMap = stories.empty() && champions.empty() &&
                       (result.isAreaInitialClear || !result.challengeClearBonuses.empty()) &&
                       ScreenEntries::worldMap.isThere();
    // After the first win the menu goes on to the next quest.
    const auto quest = std::ranges::find(quests, questId, &QuestInfo::questId);
    const auto next = quest == quests.end() ? quest : std::next(quest);
    if (quest == quests.end()) {
        // The quest's time has run out meanwhile.
        isForSale = isOffered(MstEventQuestRelationModel::getEventIdByQuestId(questId));
    }
    if ((result.isQuestInitialClear || TutorialProgress::isInTutorial()) && next != quests.end() &&
        (!isFolderOpen || quest->eventId == next->eventId) && isOfSameChampion(*quest, *next)) {
        questId = next->questId;
    }
}

void MapArrival::comeToVisit(const std::vector<int>& others) {
    isVisit = true;
    const auto unplayed = std::ranges::find_if_not(quests, &QuestInfo::isClear);
    if (questId <= 0 && unplayed != quests.end() && !MstAreaModel::isSpecialArea(areaId) &&
        champions.empty()) {
        questId = unplayed->questId;
    }
    const auto isThere = [this](int id) {
        return std::ranges::count(quests, id, &QuestInfo::questId) > 0;
    };
    if (!isThere(questId)) {
        isForSale =
            questId > 0 && isOffered(MstEventQuestRelationModel::getEventIdByQuestId(questId));
        const auto other = std::ranges::find_if(others, isThere);
        questId = isForSale || other == others.end() ? questId : *other;
    }
    stories = Scenario::searchAreaMapScenario(SCENARIO_TIMING_ENTER_AREA, areaId, 0,
                                              TutorialProgress::isInTutorial());
    if (MstAreaModel::isSpecialArea(areaId)) {
        std::erase_if(stories, [now = Login::getServerTime()](const AreaMapScenarioData& story) {
            return !SpAreaEventManager::getInstance().isSpAreaScenarioPeriod(story.scenarioId, now);
        });
    }
}

void MapArrival::lookFor(int eventId, int groupId) {
    const auto quest = std::ranges::find_if(quests, [&](const QuestInfo& each) {
        return eventId > 0
                   ? each.eventId == eventId
                   : each.isEventQuest() && MstEventModel::getEventGroupId(each.eventId) == groupId;
    });
    questId = quest == quests.end() ? 0 : quest->questId;
    isForSale = quest == quests.end() && isOffered(eventId);
}

// Outside of a colosseum there are no champions to tell apart.
bool MapArrival::isOfSameChampion(const QuestInfo& quest, const QuestInfo& next) const {
    return champions.empty() || std::ranges::any_of(champions, [&](const MapEntry& champion) {
               return champion.holds(quest.questId) && champion.holds(next.questId);
           });
}
