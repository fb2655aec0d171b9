#include "battle/actors/Battle.h"
#include "battle/effects/Announcements.h"
#include "battle/effects/Fade.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/States.h"

namespace Quest::states {

bool tellLastStory(BattleRun& run) {
    tellStory(run, StoryMoment::QuestWon);
    return true;
}

bool showClear(BattleRun& run) {
    run.logic->markCleared();
    showQuestClear(run, run.battle->quest.title);
    return true;
}

bool isLeft(BattleRun& run) {
    return run.logic->isLeaving();
}

bool fadeOut(BattleRun& run) {
    if (run.logic->isCleared()) {
        tellStory(run, StoryMoment::Leaving);
    } else {
        run.elements->add<Fade>(Fade::Way::Out);
    }
    return true;
}

}  // namespace Quest::states
