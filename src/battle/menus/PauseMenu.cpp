/*
 * Builds the pause menu from separate rows that slide in: the quest's title, wave and difficulty,
 * the turns left, the scores and the buttons. What the quest has decides the layout: a ranking
 * with a score raises the title and the wave, and a final turn limit shifts the buttons. Most
 * buttons open another menu in place of this one, while going back just gives an empty answer.
 */
#include "battle/menus/PauseMenu.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/menus/ActionHelpMenu.h"
#include "battle/menus/DropItemMenu.h"
#include "battle/menus/EffectListMenu.h"
#include "battle/menus/OptionsMenu.h"
#include "battle/menus/RetireMenu.h"
#include "battle/rules/FellowScores.h"
#include "battle/rules/TurnLimit.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/quest_menu.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

namespace Quest {
namespace {

using namespace rzlayout::quest_menu;
using namespace rzresource::quest;

constexpr engine::Point kTurnsPlace{162, 285};
// A ranking by what each day brings.
constexpr int kDaily = 2;

// The first ranking that has a score to show, or null.
const FellowRank* shownRanking(const QuestData& quest) {
    // Rankings of category 0 have no score to show and are passed over: with categories 0, 2 and 1
    // the second is taken. The pointer leads into the quest's own list and holds only as long as
    // that list stays as it is.
    const auto found = std::ranges::find_if(
        quest.fellowRanks, [](const FellowRank& ranking) { return ranking.scoreCategory != 0; });
    return found == quest.fellowRanks.end() ? nullptr : &*found;
}

// Makes room for the scores.
float raiseFor(const QuestData& quest) {
    // Asks the same function that decides whether scores are added, so the lines are raised
    // exactly when there is something to make room for.
    return shownRanking(quest) ? 35 : 0;
}

std::string scoreText(const std::string& name, const std::string& score) {
    return name + " : " + score;
}

RZLabelTTF* createLine(const std::string& text, FontCodes::FONT_PATTERN pattern,
                       const engine::Point& place) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, pattern);
    label->setPosition(place);
    return label;
}

RZSlideText* createSlide(const std::string& text, const rzlayout::Layout& layout) {
    RZSlideText* slide = RZSlideText::create(text, layout);
    slide->setLabelCenter();
    slide->startInnerScheduler();
    return slide;
}

}  // namespace

PauseMenu::PauseMenu(BattleRun& run) : BattleMenu(run, MENU, raiseFor(run.battle->quest)) {
    constexpr float kTurnsHeight = 30;
    // Opening the menu ends auto play, and goBack() doesn't turn it on again by itself.
    m_run.autoTap->setAutoPlay(false);
    addLines();
    const bool hasTurns = isTurnLimitFinal(*run.battle);
    if (hasTurns) {
        slideInRow(createLine(formatText(TURN_LEFT.get(), turnsLeft(*run.battle)),
                              FontCodes::FONT_PATTERN_12, kTurnsPlace));
    }
    if (const FellowRank* const ranking = shownRanking(run.battle->quest)) {
        addScores(*ranking);
    }
    // The line with the turns needs 30 units of room, so the buttons move by -30 when it is there
    // and stay in their places when it isn't.
    addButtons(hasTurns ? -kTurnsHeight : 0);
}

void PauseMenu::addLines() {
    const Battle& battle = *m_run.battle;
    const QuestData& quest = battle.quest;
    const engine::Point raise{0, raiseFor(quest)};
    RZSlideText* title = createSlide(quest.title, MENU_QUESTTITLE);
    title->setFontType(FontCodes::FONT_PATTERN_13);
    // Centred once more, because createSlide() did it before the font was changed, and the font
    // affects the width of the text.
    title->setLabelCenter();
    title->setPosition(title->getPosition() + raise);
    slideInRow(title);
    // Between waves there may be none; then 0 is shown, as in "0/3".
    const int wave = battle.wave() ? battle.wave()->number : 0;
    slideInRow(createLine(PAUSE_MENU_TEXT_BATTLE.get() + std::to_string(wave) + "/" +
                              std::to_string(quest.waves.size()),
                          FontCodes::FONT_PATTERN_16, MENU_BATTLE.getCenterPoint() + raise));
    const int difficulty = QuestDataManager::getQuestDifficulty(quest.questId);
    // A quest with a voyage mission level passes at once. Others show their difficulty only if
    // they are neither a multi battle nor in a trail area. In both cases a difficulty of 0 or less
    // is left out.
    const bool hasDifficulty = quest.voyageQuestMissionLevel != 0 ||
                               !(quest.isMultiBattle() || MstAreaModel::isTrailArea(quest.areaId));
    if (difficulty > 0 && hasDifficulty) {
        // Both voyage lines depend on the mission level: here it picks the wording and leaves the
        // line in its layout place, since the level itself is added beside it further down.
        const auto& format = quest.voyageQuestMissionLevel != 0 ? PAUSE_MENU_TEXT_VOYAGE_DIFFICULTY
                                                                : PAUSE_MENU_TEXT_DIFFICULTY;
        RZSlideText* const line =
            createSlide(formatText(format.get(), difficulty), MENU_DIFFICULTY);
        if (quest.voyageQuestMissionLevel == 0) {
            // In the middle, since nothing stands beside it.
            const float left =
                (UtilityForKorvel::getWinSize().width - MENU_DIFFICULTY.getRect().width) / 2;
            line->setPosition({left, line->getPosition().y});
        }
        slideInRow(line);
    }
    if (quest.voyageQuestMissionLevel != 0) {
        slideInRow(createSlide(
            formatText(PAUSE_MENU_TEXT_VOYAGE_MISSIONLEVEL.get(), quest.voyageQuestMissionLevel),
            MENU_VOYAGE_MISSIONLEVEL));
    }
}

void PauseMenu::addScores(const FellowRank& ranking) {
    // Has to run before ranking.score is read: the ranking belongs to the quest of the battle that
    // is passed in here.
    workOutScores(*m_run.battle, false);
    // What a composite ranking counts is known only at the quest's end.
    const std::string score = ranking.rankingType == FellowRank::Type::Composite
                                  ? "?????"
                                  : std::to_string(ranking.score);
    // MENU_SCORE exists both as a text and as a layout, and both namespaces are in use here, so
    // the name must be qualified. The same goes for some of the buttons.
    slideInRow(createLine(scoreText(rzresource::quest::MENU_SCORE, score),
                          FontCodes::FONT_PATTERN_16,
                          rzlayout::quest_menu::MENU_SCORE.getCenterPoint()));
    // The leading colons choose the user's stored record instead of the quest's ranking type. A
    // player without a record gets a default one.
    const ::FellowRank own =
        UserFellowRankModel::getSelfFellowRank(ranking.rankingId).value_or(::FellowRank());
    // A daily ranking takes its best from score, the others from totalHighScore. A negative value
    // is shown as 0.
    const int64_t high = ranking.scoreCategory == kDaily ? own.score : own.totalHighScore;
    // Gets no place yet: in a daily ranking it becomes a child of the animator, and then the
    // animator is what has to be placed.
    engine::Node* best =
        createLine(scoreText(MENU_HIGH_SCORE, std::to_string(std::max<int64_t>(high, 0))),
                   FontCodes::FONT_PATTERN_16, {});
    if (ranking.scoreCategory == kDaily) {
        const int64_t today = own.getTodayHighScore(Clock::wallSeconds());
        auto* turns = RZNodeAnimator::createWithSprites(
            createLine(scoreText(MENU_TODAY_HIGH_SCORE, std::to_string(today)),
                       FontCodes::FONT_PATTERN_16, {}),
            best);
        turns->startAnimation();
        // From here on best stands for the animator, so the placing and sliding in below serve
        // both cases.
        best = turns;
    }
    best->setPosition(MENU_HIGHSCORE.getCenterPoint());
    slideInRow(best);
}

void PauseMenu::addButtons(float offset) {
    // The layouts are only referred to and must outlive this call's table, while the texts are
    // copies.
    const struct {
        const rzlayout::Layout& layout;
        const std::string text;
        std::function<void()> press;
    } kButtons[]{
        {MENU_LEADER_SKILL_HELP, MENU_LEADER_SKILL_HELP_BUTTON_TITLE,
         [this] { openNext<ActionHelpMenu>(ActionHelpMenu::Subject::Captains); }},
        {MENU_SKILL_HELP, MENU_SKILL_HELP_BUTTON_TITLE,
         [this] { openNext<ActionHelpMenu>(ActionHelpMenu::Subject::Skills); }},
        {rzlayout::quest_menu::MENU_OPTION, rzresource::quest::MENU_OPTION,
         [this] { openNext<OptionsMenu>(); }},
        {rzlayout::quest_menu::MENU_GETITEM, rzresource::quest::MENU_GETITEM,
         [this] { openNext<DropItemMenu>(); }},
        {MENU_TEAMSKILL, MENU_SKILL_LIST, [this] { openNext<EffectListMenu>(); }},
        {rzlayout::quest_menu::MENU_RETIRE, rzresource::quest::MENU_RETIRE,
         [this] { openNext<RetireMenu>(); }},
        {rzlayout::quest_menu::MENU_CANCEL, rzresource::quest::MENU_CANCEL, [this] { goBack(); }},
    };
    for (const auto& [layout, text, press] : kButtons) {
        auto* item =
            UtilityForLayout::createRZMenuItemLabelSpriteFromRZLayout(layout, text, offset);
        item->setScale(0.9f);
        item->setCallback(press);
        RZMenu* menu = RZMenu::createWithItem(item);
        // The item already has its place from the layout and the offset, so the menu around it
        // must sit at the origin.
        menu->setPosition({0, 0});
        // Each button has a menu of its own, which lets it slide in as a separate row.
        slideInRow(menu);
    }
}

// Opens no further menu, unlike the submenus, whose way back leads here.
void PauseMenu::goBack() {
    answer({});
}

}  // namespace Quest
