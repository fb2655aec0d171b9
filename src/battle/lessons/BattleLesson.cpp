#include "battle/lessons/BattleLesson.h"

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/rules/Slots.h"
#include "data/tutorial/TutorialLog.h"
#include "text/tutorial.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/ScreenGeometry.h"

using namespace rzresource::tutorial;

namespace Quest {
namespace {

// The hero and his first two friends, in the order of their chips.
constexpr int kHero = 14435;
constexpr int kSecond = 13817;
constexpr int kThird = 13780;

// Until then the first wave stands, and there are no slots.
constexpr size_t kLastOfFirstWave = 9;
constexpr int kMostTurns = 5;

constexpr const char* kAllies = "tutorial_mask_quest_player.png";
constexpr const char* kEnemies = "tutorial_mask_quest_enemy.png";

}  // namespace

// In their order; the next one waits until the one before has been seen.
struct BattleLesson::Part {
    Cue cue;
    int wave;
    int progress;  // that the server counts; 0 for none
    Steps (BattleLesson::*steps)();
    bool isLive = false;
};

const std::vector<BattleLesson::Part>& BattleLesson::parts() {
    using enum Cue;
    static const std::vector<Part> parts = {
        {Turn, 0, 6, &BattleLesson::explainField},
        {Blow, 0, 14, &BattleLesson::leadToSecond},
        {Blow, 0, 0, &BattleLesson::leadToThird},
        {FinalTap, 0, 22, &BattleLesson::explainFinalTap},
        {Turn, 0, 31, &BattleLesson::explainTiming},
        {Blow, 0, 0, &BattleLesson::showTiming},
        {Turn, 0, 38, &BattleLesson::letTry},
        {Blow, 0, 0, &BattleLesson::letTrySecond, true},
        {TurnOver, 0, 0, &BattleLesson::judgeTry},
        {Turn, 1, 0, &BattleLesson::explainSlots},
        {Turn, 1, 60, &BattleLesson::explainAttributes},
        {Turn, 2, 0, &BattleLesson::warnOfBoss},
        {Turn, 3, 0, &BattleLesson::explainSkill},
        {Skill, 3, 0, &BattleLesson::praiseSkill},
        {Turn, 4, 0, &BattleLesson::warnOfLastBoss},
        {TurnOver, 4, 0, &BattleLesson::explainLastTap},
    };
    return parts;
}

BattleLesson::BattleLesson(BattleRun& run, engine::Node& screen)
    : m_run(run), m_screen(screen), m_spots(engine::Node::create()) {
    screen.addChild(m_spots);
    run.events->addListener<CommitDamage>(this);
    run.events->addListener<FinishSkill>(this);
    run.battle->memory.chanceSlotEnabled = false;
}

BattleLesson::~BattleLesson() = default;

bool BattleLesson::stopsBattle() const {
    return m_lesson && !m_isLive;
}

void BattleLesson::hear(const CommitDamage& event) {
    m_hasStruck |= event.attacker && event.attacker->team == Team::Allies;
}

void BattleLesson::hear(const FinishSkill& event) {
    m_hasSeenSkill |= event.user && event.user->team == Team::Allies;
}

void BattleLesson::tick() {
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

bool BattleLesson::isDue(const Part& part) const {
    const QuestLogic& logic = *m_run.logic;
    if (m_run.battle->progress.wave != part.wave) {
        return false;
    }
    switch (part.cue) {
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

std::pair<int, int> BattleLesson::turn() const {
    const Progress& progress = m_run.battle->progress;
    return {progress.wave, progress.waveTurns};
}

void BattleLesson::begin(const Part& part) {
    if (m_lesson) {
        m_lesson->removeFromParent();
    }
    m_hasStruck = m_hasSeenSkill = false;
    m_lastTurn = turn();
    m_isLive = part.isLive;
    TutorialLog::report(part.progress);
    m_spots->removeAllChildren();
    m_lesson = Lesson::show(m_screen, (this->*part.steps)());
}

void BattleLesson::arrange() {
    Battle& battle = *m_run.battle;
    TeamStatus& party = battle.field.status;
    // Nobody loses it.
    party.teamHp = std::max(party.teamHp, party.totalMaxHp / 2);
    const bool isTaught = m_next < kLastOfFirstWave && battle.progress.waveTurns < kMostTurns;
    if (battle.progress.wave == 0 && isTaught) {
        battle.field.enemies.each([](Actor& enemy) {
            if (enemy.isStanding()) {
                enemy.setHealth(enemy.parameter.maxHealth);
            }
        });
    }
}

// ---- what is said -------------------------------------------------------------------------------

BattleLesson::Steps BattleLesson::explainField() {
    return {{.words = {QUEST_MESSAGE_BASIC_EXPLANATION}},
            {.words = {QUEST_MESSAGE_ALLIES_EXPLANATION}, .mask = kAllies},
            {.words = {QUEST_MESSAGE_ENEMIES_EXPLANATION}, .mask = kEnemies},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_01}, .mask = nullptr},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_02}, .mask = nullptr},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_CONTROLLER_EXPLANATION}}, kHero)};
}

BattleLesson::Steps BattleLesson::leadToSecond() {
    return {{.words = {QUEST_MESSAGE_OSKARIN_ATTACK}, .mask = nullptr},
            {.words = {QUEST_MESSAGE_TAP_EXPLANATION_01}, .mask = nullptr},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_02}}, kSecond)};
}

BattleLesson::Steps BattleLesson::leadToThird() {
    return {tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_03}}, kThird)};
}

// That tap may be anywhere.
BattleLesson::Steps BattleLesson::explainFinalTap() {
    return {{.words = {QUEST_MESSAGE_DON_EXPLANATION_01},
             .mask = nullptr,
             .arrow = LessonArrow(QUEST_MESSAGE_DON_ARROW)},
            tapOn({.words = {QUEST_MESSAGE_DON_EXPLANATION_02}},
                  UtilityForKorvel::getGameWindowCenter())};
}

BattleLesson::Steps BattleLesson::explainTiming() {
    Steps steps = {{.words = {QUEST_MESSAGE_CHAIN_EXPLANATION}},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_01}},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_02}}};
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(chipOf(kSecond));
        done(true);
    };
    return steps;
}

BattleLesson::Steps BattleLesson::showTiming() {
    Steps steps = {{.words = {QUEST_MESSAGE_TIMING_EXPLANATION_03},
                    .mask = nullptr,
                    .arrow = LessonArrow(QUEST_MESSAGE_TIMING_EXPLANATION_ARROW)}};
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(chipOf(kThird));
        done(true);
    };
    return steps;
}

BattleLesson::Steps BattleLesson::letTry() {
    return {{.words = {QUEST_MESSAGE_MISS_EXPLANATION_02}},
            tapOnChip({.words = {QUEST_MESSAGE_TRY}}, kHero)};
}

// Now the moment counts.
BattleLesson::Steps BattleLesson::letTrySecond() {
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    return {{.mask = nullptr,
             .arrow = LessonArrow(chipOf(kSecond), kFromAbove, kDistance),
             .isFree = true}};
}

BattleLesson::Steps BattleLesson::judgeTry() {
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

BattleLesson::Steps BattleLesson::explainSlots() {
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
    return {{.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_01}, .mask = nullptr, .arrow = atSlot},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_02},
             .mask = nullptr,
             .arrow = LessonArrow(CHARACTER_CHIP_POS_2_ATTRIBUTE_ARROW)},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_03}, .mask = nullptr, .arrow = atSlot},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_04}, .mask = nullptr},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_05}, .mask = nullptr},
            tapOnChip({.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_06}}, kSecond)};
}

BattleLesson::Steps BattleLesson::explainAttributes() {
    const LessonArrow atChart(QUEST_MESSAGE_ATTRIBUTE_ARROW);
    return {{.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_02}, .mask = nullptr, .arrow = atChart},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_03}, .mask = nullptr, .arrow = atChart}};
}

BattleLesson::Steps BattleLesson::warnOfBoss() {
    return {{.words = {QUEST_MESSAGE_CRELL_EXPLANATION}}, {.words = {QUEST_MESSAGE_FIRST_BOSS}}};
}

BattleLesson::Steps BattleLesson::explainSkill() {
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
    return {{.words = {QUEST_MESSAGE_ABILITY_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_ABILITY_EXPLANATION_02}},
            use};
}

BattleLesson::Steps BattleLesson::praiseSkill() {
    return {{.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_02}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_03}},
            {.words = {QUEST_MESSAGE_USE_ABILITY_EXPLANATION_04}}};
}

BattleLesson::Steps BattleLesson::warnOfLastBoss() {
    return {{.words = {QUEST_MESSAGE_FINAL_BOSS}}};
}

BattleLesson::Steps BattleLesson::explainLastTap() {
    return {{.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_01}},
            {.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_02}}};
}

// ---- chips --------------------------------------------------------------------------------------

Actor* BattleLesson::member(int characterId) const {
    return m_run.battle->field.allies.find(
        [=](const Actor& ally) { return ally.parameter.characterId == characterId; });
}

engine::Point BattleLesson::chipOf(int characterId) const {
    const Actor* const ally = member(characterId);
    const StatusChip* const chip = ally ? StatusChip::at(m_run, ally->slotIndex) : nullptr;
    return chip ? chip->touchPoint() : UtilityForKorvel::getGameWindowCenter();
}

void BattleLesson::touch(const engine::Point& place) const {
    for (const auto kind : {Message::Kind::Began, Message::Kind::Ended}) {
        m_run.elements->message({kind, place, Message::AUTO_PLAY});
    }
}

LessonStep BattleLesson::tapOn(LessonStep step, const engine::Point& place) {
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

LessonStep BattleLesson::tapOnChip(LessonStep step, int characterId) {
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    const engine::Point place = chipOf(characterId);
    step.arrow = LessonArrow(place, kFromAbove, kDistance);
    return tapOn(std::move(step), place);
}

}  // namespace Quest
