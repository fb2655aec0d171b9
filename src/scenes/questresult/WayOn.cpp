#include "scenes/questresult/WayOn.h"

#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"

RZSceneBase* createSceneAfterQuest() {
    const QuestResultParameter& parameter = QuestResultParameter::getInstance();
    const QuestResult::FinishReply& result = parameter.result();
    const int extraQuestId = result.extraQuestId;
    // Else it is forgotten once the player has answered, or heard of the area on the next map.
    if (extraQuestId == -1 && !result.hasNewsOfArea()) {
        KeptQuestResult::forget();
    }
    return parameter.kind().createNext(
        {.quest = parameter.quest().asChoice(), .extraQuestId = extraQuestId});
}
