#include "scenes/questresult/WayOn.h"

#include "battle/scene/QuestKind.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"

RZSceneBase* createSceneAfterQuest() {
    const QuestResultParameter& parameter = QuestResultParameter::getInstance();
    const int extraQuestId = parameter.result().extraQuestId;
    if (extraQuestId == -1) {
        KeptQuestResult::forget();  // else once the player has answered
    }
    return parameter.kind().createNext(
        {.quest = parameter.quest().asChoice(), .extraQuestId = extraQuestId});
}
