/*
 * Plays the close of a quest: a last story, the clear screen with a speech, the wait for leaving,
 * and the way out. The steps answer true at once, except for isLeft, which holds the director
 * until leaving has begun and the partner is no longer being sent anything. What showClear marks
 * is read again in fadeOut, so a quest that never passed through showClear takes the other way
 * out.
 */
#include "battle/actors/Battle.h"
#include "battle/effects/Announcements.h"
#include "battle/effects/Fade.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerHub.h"
#include "battle/presentations/SpeechCutIn.h"
#include "battle/rules/FellowScores.h"
#include "battle/run/BattleRun.h"
#include "data/character/CharacterDataFactory.h"
#include "data/quest/QuestDataManager.h"

namespace Quest::states {
namespace {

// The player has drawn this character of his with the pen.
bool isDrawn(const Actor& ally) {
    constexpr int kDrawn = 2;
    const auto own = CharacterDataFactory::createHoldLiteCharacter(ally.parameter.userCharacterId);
    return own && own->effectPencilStep == kDrawn;
}

}  // namespace

bool tellLastStory(BattleRun& run) {
    tellStory(run, StoryMoment::QuestWon);
    return true;
}

bool showClear(BattleRun& run) {
    Battle& battle = *run.battle;
    run.logic->markCleared();
    workOutScores(*run.battle, true);
    const Actor* finisher = battle.memory.finishingActor.get();
    // A finishing actor of the enemies' team, or none at all, leaves the speech to the captain;
    // without a captain nobody speaks.
    const Actor* speaker =
        finisher && finisher->team == Team::Allies ? finisher : battle.field.captain();
    if (speaker) {
        speak(run, {speaker->finishMessageCharacterId, speaker->finishMessageText,
                    speaker->finishMessageVoiceFileName, run.hasPlayer && isDrawn(*speaker)});
    }
    const QuestInfo info =
        QuestDataManager::getQuestInfo(battle.quest.areaId, battle.quest.questId);
    showQuestClear(run, battle.quest.title, info.continueBgm && !info.isClear());
    return true;
}

bool isLeft(BattleRun& run) {
    // The partner must hear of it first.
    return run.logic->isLeaving() && !(run.partner && run.partner->isSending());
}

bool fadeOut(BattleRun& run) {
    // A cleared quest ends with its leaving story, and no fade is added here; any other one just
    // fades out.
    if (run.logic->isCleared()) {
        tellStory(run, StoryMoment::Leaving);
    } else {
        run.elements->add<Fade>(Fade::Way::Out);
    }
    return true;
}

}  // namespace Quest::states
