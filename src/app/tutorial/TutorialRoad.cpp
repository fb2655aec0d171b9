/*
 * Turns the step the device remembers into the screen shown next. The stored number is first
 * checked against the kept battle, the kept result and the hero's state, then stored again if it
 * changed, and at last mapped to a screen by ranges. goOn takes the same path, so moving on and
 * coming back after an interruption can't lead to different screens.
 */
#include "app/tutorial/TutorialRoad.h"

#include "app/tutorial/RedrawScene.h"
#include "app/tutorial/ResourceDLScene.h"
#include "app/tutorial/TutorialLessons.h"
#include "battle/actors/BattleSave.h"
#include "data/character/CharacterDataDetail.h"
#include "data/tutorial/TutorialProgress.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultScene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

using namespace TutorialLessons;

// The way as far as the player has come, without what he has done or can't do.
int findStep() {
    using namespace TutorialRoad;
    const int progress = TutorialProgress::get();
    if (progress < BATTLE_WON) {
        return START;
    }
    if (progress < BACK_ON_MAP) {
        // A won battle is told of first, unless its result was seen already.
        return KeptQuestResult::exists() || Quest::isBattleKept() ? BATTLE_WON : BACK_ON_MAP;
    }
    // The hero is looked up only from POWER_UP up to EVOLVED; outside that range null says nothing
    // about him.
    const auto hero = progress >= POWER_UP && progress < EVOLVED ? findHero() : nullptr;
    if (progress >= POWER_UP && progress < EVOLVED && !hero) {
        return EVOLVED;
    }
    // The hero can't be null here, as the return above covers this range. A stored 90 with a hero
    // at his greatest level becomes 92, which leads to createPraise.
    if (progress >= POWER_UP && progress < POWERED_UP && hero->level >= hero->maxLevel) {
        return POWERED_UP;
    }
    return progress;
}

RZSceneBase* createAfterBattle() {
    // With both kept, the result goes before the battle.
    if (KeptQuestResult::exists()) {
        return new ResumedQuestResultScene;
    }
    return new Quest::ResumedQuestScene;
}

RZSceneBase* create(int step) {
    using namespace TutorialRoad;
    if (step < BATTLE_WON) {
        // The first battle begins anew.
        Quest::forgetKeptBattle();
        return createMapBeforeBattle();
    }
    // Each screen serves all numbers up to the next bound, so a stored 91, which has no name,
    // still gives createPowerUp. The order of the bounds matters.
    return step < BACK_ON_MAP  ? createAfterBattle()
           : step < HOME       ? createMapAfterBattle()
           : step < POWER_UP   ? createHome()
           : step < POWERED_UP ? createPowerUp()
           : step < EVOLUTION  ? createPraise()
           : step < EVOLVED    ? createEvolution()
           : step < DRAW       ? createWayToGacha()
           : step < CREW       ? new RedrawScene
           : step < NAME       ? createCrewEditor()
           : step < DOWNLOAD   ? createNameEntry()
           : step < FINISHED   ? new ResourceDLScene
                               : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_LOGIN);
}

}  // namespace

RZSceneBase* TutorialRoad::createScreen() {
    const int step = findStep();
    if (step != TutorialProgress::get()) {
        TutorialProgress::set(step);
    }
    return create(step);
}

void TutorialRoad::goOn(RZSceneBase& screen, Step next) {
    // Stored first, because createScreen reads the progress back.
    TutorialProgress::set(next);
    screen.topScene(createScreen());
}
