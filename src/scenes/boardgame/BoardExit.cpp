/*
 * Turns the exit named by a board step into the scene that comes next. Most exits map straight to
 * a scene; a battle first goes through the crew editor, whose ways back and onward are set up
 * here.
 */
#include "scenes/boardgame/BoardExit.h"

#include "data/boardgame/BoardStep.h"
#include "db/models/master/world/MstAreaModel.h"
#include "scenes/boardgame/BoardAreasScene.h"
#include "scenes/boardgame/BoardScene.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/SelectHelperScene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

// The player first chooses the crew, then who comes along.
RZSceneBase* createCrews(const BoardBoss& boss) {
    constexpr int kAnyQuest = 8004;
    // A boss without a quest of his own, with an id below 1, gets kAnyQuest, so the choice holds a
    // positive quest id in either case.
    const Quest::QuestChoice choice{
        .questId = static_cast<int>(boss.questId < 1 ? kAnyQuest : boss.questId),
        .areaId = MstAreaModel::MAPGAME_QUEST_AREA_ID,
        .deckType = QuestCrews::typeForBoard(),
        .mapGameBossPosition = boss.isIntruder ? 1 : 0};
    CrewVisit visit = QuestCrews::visitOf(choice, boss.isIntruder ? 1 : 0);
    // A normal deck type drops the page that the visit came with.
    if (choice.deckType == DECK_TYPE_NORMAL) {
        visit.page.reset();
    }
    visit.createBack = [] { return new BoardScene; };
    visit.createNext = [choice](size_t) {
        Quest::QuestChoice now = choice;
        // The type is asked for again when the player goes on, because the captured choice dates
        // from the opening of the editor.
        now.deckType = QuestCrews::typeForBoard();
        return new SelectHelperScene(now);
    };
    return new CrewEditor(std::move(visit));
}

}  // namespace

RZSceneBase* createBoardExit(const BoardStep& step) {
    using Exit = BoardStep::Exit;
    RZSceneBase* next = nullptr;
    switch (step.exit) {
    case Exit::Home: break;
    case Exit::WorldMap: next = ScreenEntries::worldMap.create(); break;
    case Exit::Areas: return new BoardAreasScene(BoardAreasScene::Entrance::Plain);
    case Exit::AreasAfterClear: return new BoardAreasScene(BoardAreasScene::Entrance::AfterClear);
    case Exit::AreasAfterGivingUp:
        return new BoardAreasScene(BoardAreasScene::Entrance::AfterGivingUp);
    case Exit::Crew: return createCrews(step.boss);
    }
    // Home arrives here with no scene, and so does a world map that could not be created, so this
    // function falls back to the home screen for both.
    return next ? next : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
