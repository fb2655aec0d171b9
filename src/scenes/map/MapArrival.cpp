#include "scenes/map/MapArrival.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/world/AreaInfo.h"
#include "data/world/AreaMapSceneParameter.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/user/AreaMapConditionModel.h"
#include "db/models/user/UserConditionModel.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "text/colosseum.h"
#include "ui/scene/ScreenEntries.h"

using Parameter = AreaMapSceneParameter;
using Scenario = MstAreaMapScenarioModel;

static constexpr const char* kColosseumMusic = "bgm_colosseum_001.ogg";

static bool isOffered(int eventId) {
    return std::ranges::count(getJewelOffers(), eventId, &JewelOffer::eventId) > 0;
}

MapArrival::MapArrival(int area)
    : areaId(MstAreaModel::isExtraQuest(area) ? static_cast<int>(MstAreaModel::SPECIAL_AREA_ID)
                                              : area) {
    if (const auto info = AreaInfo::createAreaInfo(areaId)) {
        areaName = info->name;
        bgm = info->bgmFileName;
    }
    if (!MstAreaModel::isColosseumArea(areaId)) {
        quests = QuestDataManager::getQuestList(areaId);
        if (MstAreaModel::isSpecialArea(areaId)) {
            colosseums = listColosseums();
        }
        return;
    }
    areaName = rzresource::colosseum::COLOSSEUM_CHAMPION_SELECT_TITLE;
    bgm = kColosseumMusic;
    champions = listChampions(areaId);
    for (const MapEntry& champion : champions) {
        std::ranges::copy(champion.quests, std::back_inserter(quests));
    }
    UserConditionModel::updateEnterColosseumTime();
}

MapArrival MapArrival::createResumed() {
    const AreaMapConditionModel condition = AreaMapConditionModel::getCondition();
    MapArrival arrival(condition.areaId);
    arrival.questId = condition.questId;
    return arrival;
}

MapArrival MapArrival::create() {
    Parameter& parameter = Parameter::getInstance();
    const auto type = std::exchange(parameter.transitionType, Parameter::TRANSITION_ENTER);
    const int eventId = std::exchange(parameter.guideEventId, -1);
    const int groupId = std::exchange(parameter.guideEventGroupId, -1);
    MapArrival arrival(parameter.areaId);
    arrival.questId = parameter.questId;
    // It stays until the player has answered.
    arrival.extraQuestId = QuestResultParameter::getInstance().result().extraQuestId;
    if (type == Parameter::TRANSITION_CLEARED) {
        arrival.comeFromWonQuest();
    } else if (type == Parameter::TRANSITION_ENTER || type == Parameter::TRANSITION_GUIDE) {
        arrival.comeToVisit();
        if (eventId > 0 || groupId > 0) {
            arrival.lookFor(eventId, groupId);
        }
    }
    return arrival;
}

void MapArrival::comeFromWonQuest() {
    stories = Scenario::searchAreaMapScenario(SCENARIO_TIMING_RETURN_AS_WINNER, areaId, questId,
                                              TutorialProgress::isInTutorial());
    goesOnToWorldMap = QuestResultParameter::getInstance().result().isAreaInitialClear &&
                       ScreenEntries::worldMap.isThere();
    // On to the next one, after the first time.
    const auto quest = std::ranges::find(quests, questId, &QuestInfo::questId);
    if (quest != quests.end() && quest->clearCount == 1 && std::next(quest) != quests.end() &&
        belongTogether(*quest, *std::next(quest))) {
        questId = std::next(quest)->questId;
    }
}

void MapArrival::comeToVisit() {
    isVisit = true;
    const auto unplayed = std::ranges::find_if_not(quests, &QuestInfo::isClear);
    if (questId <= 0 && unplayed != quests.end() && !MstAreaModel::isSpecialArea(areaId) &&
        champions.empty()) {
        questId = unplayed->questId;
    }
    const std::vector<int>& others = Parameter::getInstance().candidateQuestIds;
    const auto isThere = [this](int id) {
        return std::ranges::count(quests, id, &QuestInfo::questId) > 0;
    };
    if (const auto other = std::ranges::find_if(others, isThere);
        other != others.end() && !isThere(questId)) {
        questId = *other;
    }
    if (questId > 0 && !isThere(questId)) {
        isForSale = isOffered(MstEventQuestRelationModel::getEventIdByQuestId(questId));
    }
    stories = Scenario::searchAreaMapScenario(SCENARIO_TIMING_ENTER_AREA, areaId, 0,
                                              TutorialProgress::isInTutorial());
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

bool MapArrival::belongTogether(const QuestInfo& quest, const QuestInfo& next) const {
    return quest.eventId == next.eventId &&
           (champions.empty() || std::ranges::any_of(champions, [&](const MapEntry& champion) {
                return champion.holds(quest.questId) && champion.holds(next.questId);
            }));
}
