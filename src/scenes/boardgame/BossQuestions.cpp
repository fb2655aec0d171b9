#include "scenes/boardgame/BossQuestions.h"

#include "data/character/CharacterDataFactory.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardHelp.h"
#include "scenes/boardgame/BoardIntruderCards.h"
#include "scenes/boardgame/BoardOffer.h"
#include "scenes/map/QuestInformationLayer.h"
#include "text/mapgame_map_scene.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"

using namespace rzresource::mapgame_map_scene;

namespace {

using Action = std::function<void()>;

void confirm(RZNormalScene& screen, const std::string& title, const std::string& text, Action yes,
             Action no = {}) {
    screen.popups().show({.title = title,
                          .rows = {PopupRow::scrolled(text)},
                          .buttons = {Popup::yes(std::move(yes)), Popup::no(std::move(no))}});
}

Action answering(BoardGame& game, BoardAnswer::Kind kind) {
    return [&game, kind] { game.answer({.kind = kind}); };
}

Action showingQuest(RZNormalScene& screen, const BoardBoss& boss) {
    return [&screen, questId = static_cast<int>(boss.questId)] {
        screen.popups().add(QuestInformationLayer::create(
            screen, QuestDataManager::getQuestInfo(MstAreaModel::MAPGAME_QUEST_AREA_ID, questId),
            {}, ScreenPopups::BUTTON_PRIORITY));
    };
}

}  // namespace

engine::Node* BossQuestions::createForIntruder(RZNormalScene& screen, BoardGame& game,
                                               const BoardStep& step) {
    const auto fight = [&screen, &game] {
        confirm(screen, INTRUSION_BATTLE_CONFIRM_POPUP_TITLE,
                INTRUSION_BATTLE_CONFIRM_POPUP_DESCRIPTION,
                answering(game, BoardAnswer::Kind::Fight));
    };
    const auto flee = [&screen, &game] {
        confirm(screen, INTRUSION_RETIRE_CONFIRM_POPUP_TITLE,
                formatText(INTRUSION_RETIRE_CONFIRM_POPUP_DESCRIPTION.get(),
                           game.play().intruder.trigger),
                answering(game, BoardAnswer::Kind::Flee));
    };
    constexpr int kUnderPause = TouchPriority::LIST - 1;
    engine::Node* const cover = RZTouchStopLayer::createBlackTouchStopLayer(kUnderPause);
    cover->addChild(
        BoardIntruderCards::createQuestion(step.boss, {.points = step.points,
                                                       .lapLevel = game.play().lapLevel,
                                                       .fight = fight,
                                                       .flee = flee,
                                                       .showQuest = showingQuest(screen, step.boss),
                                                       .priority = kUnderPause}));
    return cover;
}

engine::Node* BossQuestions::createForBoss(RZNormalScene& screen, BoardGame& game,
                                           const BoardStep& step) {
    const auto boss = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(step.boss.characterId));
    return BoardOffer::create({.boss = step.boss,
                               .points = step.points,
                               .lapLevel = game.play().lapLevel,
                               .message = formatText(CONTINUOUS_BATTLE_POPUP_MESSAGE_VS.get(),
                                                     boss ? boss->name : std::string()),
                               .buttons = {{CONTINUOUS_BATTLE_POPUP_YES_BUTTON,
                                            answering(game, BoardAnswer::Kind::Fight)},
                                           {CONTINUOUS_BATTLE_POPUP_NO_BUTTON,
                                            [&screen, &game] { askToLeave(screen, game, true); }}},
                               .showHelp = [&screen] { BoardHelp::showBattles(screen, [] {}); },
                               .showQuest = showingQuest(screen, step.boss)});
}

void BossQuestions::askToLeave(RZNormalScene& screen, BoardGame& game, bool hasBoss) {
    const auto& area = game.area();
    const int laps = area ? area->row.penaltyOfExit.value() : 0;
    const int stamina = area ? area->row.mapGameStaminaExitPenalty.value() : 0;
    const std::string text =
        stamina < 1 ? formatText(CONTINUOUS_BATTLE_RETIRE_POPUP_BODY_2.get(), laps)
                    : formatText(CONTINUOUS_BATTLE_RETIRE_POPUP_BODY.get(), stamina, laps);
    confirm(
        screen, CONTINUOUS_BATTLE_RETIRE_POPUP_TITLE, text,
        answering(game, BoardAnswer::Kind::LeaveArea),
        hasBoss ? Action() : [&screen, &game] { askToLeave(screen, game, false); });
}
