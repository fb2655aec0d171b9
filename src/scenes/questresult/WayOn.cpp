#include "scenes/questresult/WayOn.h"

#include "data/world/AreaMapSceneParameter.h"
#include "framework/core/Log.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "ui/scene/ScreenEntries.h"

RZSceneBase* createSceneAfterQuest() {
    const QuestResultParameter& parameter = QuestResultParameter::getInstance();
    const FinishedQuest& quest = parameter.quest();
    AreaMapSceneParameter& map = AreaMapSceneParameter::getInstance();
    constexpr auto kCleared = AreaMapSceneParameter::TRANSITION_CLEARED;
    const bool leadsToExtraQuest = parameter.result().extraQuestId != -1;
    if (!leadsToExtraQuest) {
        KeptQuestResult::forget();  // else once the player has answered
    }
    if (parameter.isExtraQuest()) {
        map.setParameter(kCleared, MstAreaModel::SPECIAL_AREA_ID, quest.previousQuestId);
    } else if (MstAreaModel::isColosseumArea(quest.areaId) && leadsToExtraQuest) {
        map.setParameter(kCleared, MstAreaModel::SPECIAL_AREA_ID, quest.questId);
    } else {
        map.setParameter(kCleared, quest.areaId, quest.questId);
        map.colosseumBossId = quest.colosseum.colosseumId;
        map.colosseumCharacterId = quest.colosseum.colosseumBossCharacterId;
        map.isColosseumOpened = quest.colosseum.isEventOpenColosseum;
    }
    const auto isOf = [&quest](bool (*isArea)(int64_t)) { return isArea(quest.areaId); };
    if (parameter.isVinclaBattleQuest() || isOf(MstAreaModel::isMapGameQuest) ||
        isOf(MstAreaModel::isVoyageArea) || isOf(MstAreaModel::isTrailArea) ||
        isOf(MstAreaModel::isMultiQuestEventArea)) {
        notBuilt("the map of an event's quest");
        return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
    }
    RZSceneBase* next = ScreenEntries::areaMap.create();
    return next ? next : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
