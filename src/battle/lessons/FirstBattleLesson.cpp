#include "battle/lessons/FirstBattleLesson.h"

#include "battle/actors/Battle.h"
#include "battle/bars/EnemyBar.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/rules/Slots.h"
#include "data/tutorial/TutorialLog.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/tutorial.h"
#include "ui/layout/tutorial.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

using namespace rzresource::tutorial;
namespace look = rzlayout::tutorial;

namespace Quest {
namespace {

// The hero and his first two friends, in the order of their chips.
constexpr int kHero = 14435;
constexpr int kSecond = 13817;
constexpr int kThird = 13780;

constexpr int kMostTurns = 5;

constexpr const char* kAllies = "tutorial_mask_quest_player.png";
constexpr const char* kEnemies = "tutorial_mask_quest_enemy.png";
constexpr const char* kUpperHalf = "temporary_tutorial_quest_mask_01.png";

// What the wave is about, and a board that shows it.
LessonStep purpose(int number) {
    return {.mask = nullptr,
            .film = LessonFilm{.file = formatText(PURPOSE_ANIMATION.get(), number),
                               .leadsOn = true}};
}

LessonStep board(int number) {
    return {.mask = nullptr,
            .film = LessonFilm{.file = BATTLE_EXPLANATION_ANIMATION.get(),
                               .leadsOn = true,
                               .pictures = {{"tutorial_banner_dummy.png",
                                             formatText("tutorial_banner%02d.png", number)}}}};
}

LessonFilm demonstration() {
    return {.file = look::DEMONSTRATION_BOX.getFilename(),
            .place = look::DEMONSTRATION_BOX.getCenterPoint()};
}

}  // namespace

// In their order; the next one waits until the one before has been seen.
struct FirstBattleLesson::Part {
    Cue cue;
    int wave;
    int progress;  // that the server counts; 0 for none
    Steps (FirstBattleLesson::*steps)();
    bool isLive = false;
};

const std::vector<FirstBattleLesson::Part>& FirstBattleLesson::parts() {
    using enum Cue;
    static const std::vector<Part> parts = {
        {Beginning, 0, 3, &FirstBattleLesson::announce},
        {Turn, 0, 6, &FirstBattleLesson::explainField},
        {Blow, 0, 14, &FirstBattleLesson::leadToSecond},
        {Blow, 0, 0, &FirstBattleLesson::leadToThird},
        {FinalTap, 0, 22, &FirstBattleLesson::explainFinalTap},
        {Turn, 0, 31, &FirstBattleLesson::explainTiming},
        {Blow, 0, 0, &FirstBattleLesson::showTiming},
        {Blow, 0, 0, &FirstBattleLesson::strikeLate},
        {Blow, 0, 0, &FirstBattleLesson::explainMiss},
        {Turn, 0, 38, &FirstBattleLesson::letTry},
        {Blow, 0, 0, &FirstBattleLesson::letTrySecond, true},
        {TurnOver, 0, 0, &FirstBattleLesson::judgeTry},
        {Turn, 1, 0, &FirstBattleLesson::explainSlots},
        {Turn, 1, 60, &FirstBattleLesson::explainAttributes},
        {Turn, 2, 0, &FirstBattleLesson::warnOfBoss},
        {Turn, 3, 0, &FirstBattleLesson::explainSkill},
        {Skill, 3, 0, &FirstBattleLesson::praiseSkill},
        {Turn, 4, 0, &FirstBattleLesson::warnOfLastBoss},
        {TurnOver, 4, 0, &FirstBattleLesson::explainLastTap},
    };
    return parts;
}

FirstBattleLesson::FirstBattleLesson(BattleRun& run, engine::Node& screen)
    : BattleLesson(run, screen), m_spots(engine::Node::create()) {
    screen.addChild(m_spots);
    run.events->addListener<CommitDamage>(this);
    run.events->addListener<FinishSkill>(this);
    run.battle->memory.chanceSlotEnabled = false;
    run.isLesson = true;
}

FirstBattleLesson::~FirstBattleLesson() = default;

bool FirstBattleLesson::stopsBattle() const {
    return m_lesson && !m_isLive;
}

void FirstBattleLesson::hear(const CommitDamage& event) {
    m_hasStruck |= event.attacker && event.attacker->team == Team::Allies;
}

void FirstBattleLesson::hear(const FinishSkill& event) {
    m_hasSeenSkill |= event.user && event.user->team == Team::Allies;
}

void FirstBattleLesson::tick() {
    arrange();
    if (m_lesson && m_isLive && !m_run.battle->taps.tapResults.empty()) {
        m_lesson->next();
    }
    const std::vector<Part>& all = parts();
    // Who was quicker than the lesson hears what fits now.
    size_t due = m_next;
    while (due < all.size() && !isDue(all[due])) {
        ++due;
    }
    const bool isLate = due < all.size() && due != m_next && all[due].cue != Cue::Turn &&
                        all[due].cue != Cue::TurnOver;
    if (due == all.size() || isLate) {
        return;
    }
    m_next = due + 1;
    begin(all[due]);
}

bool FirstBattleLesson::isDue(const Part& part) const {
    const QuestLogic& logic = *m_run.logic;
    if (m_run.battle->progress.wave != part.wave) {
        return false;
    }
    switch (part.cue) {
    case Cue::Beginning: return logic.state() < DirectorState::PlayerTurn;
    case Cue::Turn:
        return logic.state() == DirectorState::PlayerTurn && turn() != m_lastTurn &&
               m_run.battle->taps.attackCount == 0;
    case Cue::Blow: return m_hasStruck;
    case Cue::FinalTap: return m_run.elements->find<FinalTapButton>() != nullptr;
    case Cue::TurnOver: return logic.state() == DirectorState::PlayerTurnEnd;
    case Cue::Skill: return m_hasSeenSkill;
    }
    return false;
}

std::pair<int, int> FirstBattleLesson::turn() const {
    const Progress& progress = m_run.battle->progress;
    return {progress.wave, progress.waveTurns};
}

void FirstBattleLesson::begin(const Part& part) {
    if (m_lesson) {
        m_lesson->removeFromParent();
    }
    m_hasStruck = m_hasSeenSkill = false;
    m_lastTurn = part.cue == Cue::Beginning ? m_lastTurn : turn();
    m_isLive = part.isLive;
    TutorialLog::report(part.progress);
    m_spots->removeAllChildren();
    m_lesson = Lesson::show(m_screen, (this->*part.steps)());
}

void FirstBattleLesson::arrange() {
    Battle& battle = *m_run.battle;
    TeamStatus& party = battle.field.status;
    // Nobody loses it.
    party.teamHp = std::max(party.teamHp, party.totalMaxHp / 2);
    // Until all is said the first wave stands.
    const bool isTaught = m_next < parts().size() && parts()[m_next].wave == 0 &&
                          battle.progress.waveTurns < kMostTurns;
    if (battle.progress.wave == 0 && isTaught) {
        battle.field.enemies.each([](Actor& enemy) {
            if (enemy.isStanding()) {
                enemy.setHealth(enemy.parameter.maxHealth);
            }
        });
    }
}

// ---- what is said -------------------------------------------------------------------------------

FirstBattleLesson::Steps FirstBattleLesson::announce() {
    return {{.picture = &look::BATTLESTART_BANNER}, {.picture = &look::BATTLESTART_BANNER02}};
}

FirstBattleLesson::Steps FirstBattleLesson::explainField() {
    constexpr const char* kController = "tutorial_02_controller_guide_in_anim.ssd";
    constexpr const char* kControllerEnd = "tutorial_02_controller_guide_out_anim.ssd";
    return {purpose(4),
            board(1),
            {.words = {QUEST_MESSAGE_BASIC_EXPLANATION}},
            {.words = {QUEST_MESSAGE_ALLIES_EXPLANATION}, .mask = kAllies},
            {.words = {QUEST_MESSAGE_ENEMIES_EXPLANATION}, .mask = kEnemies},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_01},
             .mask = nullptr,
             .film = LessonFilm{.file = kController}},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_02},
             .mask = nullptr,
             .film = LessonFilm{.file = kController}},
            {.mask = nullptr, .film = LessonFilm{.file = kControllerEnd, .leadsOn = true}},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_CONTROLLER_EXPLANATION}}, kHero)};
}

FirstBattleLesson::Steps FirstBattleLesson::leadToSecond() {
    return {{.words = {QUEST_MESSAGE_OSKARIN_ATTACK}, .mask = nullptr},
            {.words = {QUEST_MESSAGE_TAP_EXPLANATION_01}, .mask = nullptr},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_02}}, kSecond)};
}

FirstBattleLesson::Steps FirstBattleLesson::leadToThird() {
    return {tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_03}}, kThird)};
}

// That tap may be anywhere.
FirstBattleLesson::Steps FirstBattleLesson::explainFinalTap() {
    return {{.words = {QUEST_MESSAGE_DON_EXPLANATION_01},
             .mask = nullptr,
             .arrow = LessonArrow(QUEST_MESSAGE_DON_ARROW)},
            tapOn({.words = {QUEST_MESSAGE_DON_EXPLANATION_02}},
                  UtilityForKorvel::getGameWindowCenter())};
}

FirstBattleLesson::Steps FirstBattleLesson::explainTiming() {
    Steps steps = {{.words = {QUEST_MESSAGE_CHAIN_EXPLANATION},
                    .mask = kUpperHalf,
                    .picture = &look::CHAIN_EXPLANATION},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_01},
                    .mask = kUpperHalf,
                    .picture = &look::CHAIN_EXPLANATION},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_02}, .mask = kUpperHalf}};
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(chipOf(kSecond));
        done(true);
    };
    return steps;
}

FirstBattleLesson::Steps FirstBattleLesson::showTiming() {
    Steps steps = {{.words = {QUEST_MESSAGE_TIMING_EXPLANATION_03},
                    .mask = nullptr,
                    .arrow = LessonArrow(QUEST_MESSAGE_TIMING_EXPLANATION_ARROW),
                    .film = demonstration()}};
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(chipOf(kThird));
        done(true);
    };
    return steps;
}

// Nothing is said: he sees what becomes of a tap that comes too late.
FirstBattleLesson::Steps FirstBattleLesson::strikeLate() {
    touch(chipOf(kHero));
    return {};
}

FirstBattleLesson::Steps FirstBattleLesson::explainMiss() {
    return {{.words = {QUEST_MESSAGE_MISS_EXPLANATION_01},
             .mask = nullptr,
             .film = demonstration()},
            {.words = {QUEST_MESSAGE_MISS_EXPLANATION_02},
             .mask = nullptr,
             .film = demonstration()}};
}

FirstBattleLesson::Steps FirstBattleLesson::letTry() {
    Steps steps;
    const JsonTree config(UtilityForFile::getFileContents("tutorial_config.json"));
    if (ServerObject(config).flag("use_timing_explanation_detail")) {
        steps = {{.film = LessonFilm{.file = "tutorial_new_quest_tap_navi_perfect_anim.ssd",
                                     .place = UtilityForKorvel::getGameWindowCenter(),
                                     .leadsOn = true}},
                 {.film = LessonFilm{.file = "tutorial_new_quest_tap_navi_miss_1_anim.ssd",
                                     .place = UtilityForKorvel::getGameWindowCenter()}}};
    }
    steps.push_back(tapOnChip({.words = {QUEST_MESSAGE_TRY}}, kHero));
    return steps;
}

// Now the moment counts.
FirstBattleLesson::Steps FirstBattleLesson::letTrySecond() {
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    return {{.mask = nullptr,
             .arrow = LessonArrow(chipOf(kSecond), kFromAbove, kDistance),
             .isFree = true}};
}

FirstBattleLesson::Steps FirstBattleLesson::judgeTry() {
    m_run.battle->memory.chanceSlotEnabled = true;
    const auto& results = m_run.battle->taps.tapResults;
    const auto say = [](const auto& first, const auto& second) -> Steps {
        return {{.words = {first}}, {.words = {second}}};
    };
    switch (results.empty() ? Timing::None : results.front()) {
    case Timing::Perfect: return say(QUEST_MESSAGE_TRY_PERFECT_01, QUEST_MESSAGE_TRY_PERFECT_02);
    case Timing::Great: return say(QUEST_MESSAGE_TRY_GREAT_01, QUEST_MESSAGE_TRY_GREAT_02);
    case Timing::Good: return say(QUEST_MESSAGE_TRY_GOOD_01, QUEST_MESSAGE_TRY_GOOD_02);
    case Timing::Early: return say(QUEST_MESSAGE_TRY_BAD_01, QUEST_MESSAGE_TRY_BAD_02);
    default: return say(QUEST_MESSAGE_TRY_MISS_01, QUEST_MESSAGE_TRY_MISS_02);
    }
}

FirstBattleLesson::Steps FirstBattleLesson::explainSlots() {
    Battle& battle = *m_run.battle;
    battle.memory.chanceSlotEnabled = true;
    Outcome outcome;
    const std::pair<int, Slot> slots[] = {
        {kHero, Slot::Power}, {kSecond, Slot::Heart}, {kThird, Slot::Speed}};
    for (const auto& [id, slot] : slots) {
        if (Actor* const ally = member(id)) {
            setSlot(*ally, slot, outcome);
        }
    }
    m_run.logic->show(outcome);
    const LessonArrow atSlot(CHARACTER_CHIP_POS_2_SLOT_ARROW);
    return {board(2),
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_01}, .mask = nullptr, .arrow = atSlot},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_02},
             .mask = nullptr,
             .arrow = LessonArrow(CHARACTER_CHIP_POS_2_ATTRIBUTE_ARROW)},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_03}, .mask = nullptr, .arrow = atSlot},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_04}, .mask = nullptr},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_05}, .mask = nullptr},
            tapOnChip({.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_06}}, kSecond)};
}

FirstBattleLesson::Steps FirstBattleLesson::explainAttributes() {
    const LessonArrow atChart(QUEST_MESSAGE_ATTRIBUTE_ARROW);
    LessonArrow atEnemy(QUEST_MASSAGE_ENEMY_ARROW);
    const Actor* const enemy =
        m_run.battle->field.enemies.find([](const Actor& each) { return each.isStanding(); });
    if (enemy) {
        atEnemy.place = EnemyBar::endOf(*m_run.battle, *enemy);
    }
    return {{.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_02}, .mask = nullptr, .arrow = atChart},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_03}, .mask = nullptr, .arrow = atChart},
            {.words = {QUEST_MESSAGE_ENEMY_ATTRIBUTE_01}, .mask = nullptr, .arrow = atEnemy}};
}

FirstBattleLesson::Steps FirstBattleLesson::warnOfBoss() {
    return {{.words = {QUEST_MESSAGE_CRELL_EXPLANATION}}, {.words = {QUEST_MESSAGE_FIRST_BOSS}}};
}

FirstBattleLesson::Steps FirstBattleLesson::explainSkill() {
    Actor* const hero = member(kHero);
    if (hero) {
        hero->skill.remainingTurns = 0;
    }
    const engine::Point chip = chipOf(kHero);
    LessonStep use = tapOn({.words = {QUEST_MESSAGE_USE_ABILITY},
                            .film = LessonFilm{.file = "special_attack_swipe.ssd", .place = chip}},
                           chip);
    use.act = [this, hero = engine::Ref<Actor>(hero)](const std::function<void(bool)>& done) {
        if (hero) {
            m_run.taps->skill(*hero);
        }
        done(true);
    };
    return {purpose(5),
            board(4),
            {.words = {QUEST_MESSAGE_ABILITY_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_ABILITY_EXPLANATION_02}},
            use};
}

FirstBattleLesson::Steps FirstBattleLesson::praiseSkill() {
    return {{.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_02}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_03}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_04}}};
}

FirstBattleLesson::Steps FirstBattleLesson::warnOfLastBoss() {
    return {{.words = {QUEST_MESSAGE_FINAL_BOSS}}};
}

FirstBattleLesson::Steps FirstBattleLesson::explainLastTap() {
    return {{.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_01},
             .picture = &look::LAST_TAP_SKILL_EXPLANATION},
            {.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_02},
             .picture = &look::LAST_TAP_SKILL_EXPLANATION}};
}

// ---- chips --------------------------------------------------------------------------------------

engine::Point FirstBattleLesson::chipOf(int characterId) const {
    const Actor* const ally = member(characterId);
    const StatusChip* const chip = ally ? StatusChip::at(m_run, ally->slotIndex) : nullptr;
    return chip ? chip->touchPoint() : UtilityForKorvel::getGameWindowCenter();
}

void FirstBattleLesson::touch(const engine::Point& place) const {
    for (const auto kind : {Message::Kind::Began, Message::Kind::Ended}) {
        m_run.elements->message({kind, place, Message::AUTO_PLAY});
    }
}

LessonStep FirstBattleLesson::tapOn(LessonStep step, const engine::Point& place) {
    constexpr float kSide = 56;
    engine::Node* const spot = engine::Node::create();
    spot->setContentSize({kSide, kSide});
    spot->setAnchorPoint({0.5f, 0.5f});
    spot->setPosition(place);
    m_spots->addChild(spot);
    step.mask = nullptr;
    step.button = [this, kept = engine::Ref<engine::Node>(spot)] { return kept.get(); };
    step.act = [this, place](const std::function<void(bool)>& done) {
        touch(place);
        done(true);
    };
    return step;
}

LessonStep FirstBattleLesson::tapOnChip(LessonStep step, int characterId) {
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    const engine::Point place = chipOf(characterId);
    step.arrow = LessonArrow(place, kFromAbove, kDistance);
    return tapOn(std::move(step), place);
}

}  // namespace Quest
