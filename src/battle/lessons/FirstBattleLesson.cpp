/*
 * Teaches a new player by holding the battle at chosen moments, explaining them and arranging the
 * field so that they come about. A table of parts, in telling order, pairs a cue with the steps to
 * show; tick() looks for the next part that is due and begin() starts it. The steps are built at
 * that moment, and building them already changes the battle: aim, slots, resting chips, attack
 * values. Chip taps that the lesson makes go back into the battle through touch(), and what they
 * set off is what later cues wait for.
 */
#include "battle/lessons/FirstBattleLesson.h"

#include "battle/actors/Battle.h"
#include "battle/actors/HitFrames.h"
#include "battle/bars/EnemyBar.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/lessons/TimingExamples.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/rules/Slots.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "data/tutorial/TutorialLog.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/tutorial.h"
#include "ui/layout/quest_ui.h"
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

// Bounds how long the first wave is kept standing: from waveTurns 5 on arrange() lets its enemies
// fall, even if parts of that wave are still untold.
constexpr int kMostTurns = 5;

// The area laid over a chip to take the finger. explainSkill() keeps its width but makes it
// higher.
constexpr engine::Size kChip{140, 64};

constexpr const char* kAllies = "tutorial_mask_quest_player.png";
constexpr const char* kEnemies = "tutorial_mask_quest_enemy.png";
constexpr const char* kUpperHalf = "temporary_tutorial_quest_mask_01.png";

// What the wave is about, and a board that shows it.
LessonStep purpose(int number) {
    return {
        .mask = nullptr,
        .film = LessonFilm{.file = formatText(PURPOSE_ANIMATION.get(), number), .leadsOn = true}};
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

// A part of the lesson. The next one waits until the one before has been seen.
struct FirstBattleLesson::Part {
    Cue cue;
    // Counted from 0 and compared with the battle's own wave, so a cue that fits in another wave
    // doesn't start the part.
    int wave;
    int progress;  // that the server counts; 0 for none
    Steps (FirstBattleLesson::*steps)();
    // A live part leaves the battle running under its lesson, and tick() moves that lesson on once
    // a tap has a result.
    bool isLive = false;
};

const std::vector<FirstBattleLesson::Part>& FirstBattleLesson::parts() {
    using enum Cue;
    // tick() searches this table forwards, so the order is a rule. Some entries lean on the one
    // before: explainTiming() taps the second's chip, showTiming() taps the third's at that
    // attacker's moment, strikeLate() taps the hero's when the next moment is past, and
    // explainMiss() waits for the chain to break.
    static const std::vector<Part> parts = {
        {Beginning, 0, 3, &FirstBattleLesson::announce},
        {Turn, 0, 6, &FirstBattleLesson::explainField},
        {Moment, 0, 14, &FirstBattleLesson::leadToSecond},
        {Moment, 0, 0, &FirstBattleLesson::leadToThird},
        {FinalTap, 0, 22, &FirstBattleLesson::explainFinalTap},
        {Turn, 0, 31, &FirstBattleLesson::explainTiming},
        {Moment, 0, 0, &FirstBattleLesson::showTiming},
        {TooLate, 0, 0, &FirstBattleLesson::strikeLate},
        {Missed, 0, 0, &FirstBattleLesson::explainMiss},
        {Turn, 0, 38, &FirstBattleLesson::letTry},
        {Attack, 0, 0, &FirstBattleLesson::letTrySecond, true},
        {TurnOver, 0, 0, &FirstBattleLesson::judgeTry},
        {Turn, 1, 0, &FirstBattleLesson::explainSlots},
        {Turn, 1, 60, &FirstBattleLesson::explainAttributes},
        {Drop, 1, 0, &FirstBattleLesson::explainMoney},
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
    // Chance slots stay off until judgeTry() or explainSlots() turns them on.
    run.battle->memory.chanceSlotEnabled = false;
    run.battle->memory.drawsOnlyAttributes = true;
    run.isLesson = true;
}

FirstBattleLesson::~FirstBattleLesson() = default;

// The examples hold the battle by themselves, since letTry() puts its own lesson off until they
// are done. A live lesson doesn't hold it, because the tap it waits for has to fall in the running
// battle.
bool FirstBattleLesson::stopsBattle() const {
    return m_examples || (m_lesson && !m_isLive);
}

// Counts a hit by an ally after which the target no longer stands and has something to drop. The
// flag stays set until begin() clears it, so the event needn't fall in the same tick as the check.
void FirstBattleLesson::hear(const CommitDamage& event) {
    const bool isOurs = event.attacker && event.attacker->team == Team::Allies;
    m_hasDropped |= isOurs && event.target && !event.target->isStanding() &&
                    event.target->drop.kind != DropKind::None;
}

// An enemy's skill doesn't count. As begin() clears the flag, praiseSkill() answers a skill
// finished after explainSkill() began, not an earlier one.
void FirstBattleLesson::hear(const FinishSkill& event) {
    m_hasSeenSkill |= event.user && event.user->team == Team::Allies;
}

// Begins at most one part per tick. The search starts at m_next and stops at the first part that
// is due; the parts passed over are dropped for good if that one begins.
void FirstBattleLesson::tick() {
    arrange();
    if (m_lesson && m_isLive && !m_run.battle->taps.tapResults.empty()) {
        m_lesson->next();
    }
    const std::vector<Part>& all = parts();
    // Who was quicker than the lesson hears what fits now; what begins with a turn of its own waits
    // for that.
    size_t due = m_next;
    bool skipsTurn = false;
    while (due < all.size() && !isDue(all[due])) {
        skipsTurn |= all[due].cue == Cue::Turn;
        ++due;
    }
    if (due == all.size()) {
        return;
    }
    const Cue cue = all[due].cue;
    // Say index 2 still waits for a moment that never came. At the turn's end judgeTry(), index
    // 11, is due, but the Turn parts 5 and 9 lie between, so nothing begins and m_next stays 2. In
    // the next turn explainTiming(), index 5, is due and may be late, so m_next becomes 6.
    const bool mayBeLate = cue == Cue::Turn || (cue == Cue::TurnOver && !skipsTurn);
    // The part next in line needs no such leave. For one further on, m_next is kept and the search
    // is made again on the next tick.
    if (due != m_next && !mayBeLate) {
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
    // Relies on the order of the DirectorState values: whatever comes before PlayerTurn counts as
    // the beginning.
    case Cue::Beginning: return logic.state() < DirectorState::PlayerTurn;
    case Cue::Turn:
        // m_lastTurn is the turn in which a part last began, so a second Turn part has to wait for
        // another turn. Once he has struck, the turn is no longer fit for an explanation that
        // comes before it.
        return logic.state() == DirectorState::PlayerTurn && turn() != m_lastTurn &&
               m_run.battle->taps.attackCount == 0;
    case Cue::Attack: return m_run.battle->taps.attackCount > 0;
    case Cue::Moment: return nextTap() == Timing::Perfect;
    case Cue::TooLate: return nextTap() == Timing::Late;
    case Cue::Missed: {
        const auto& results = m_run.battle->taps.tapResults;
        // Looks at the latest result alone; an earlier break with a good tap after it doesn't
        // count.
        return !results.empty() && breaksChain(results.back());
    }
    case Cue::FinalTap:
        // The button must be there as well, since explainFinalTap() points at it and lifts it.
        return m_run.elements->find<FinalTapButton>() && nextTap() == Timing::Perfect;
    // The board with the turn's damage has been read.
    case Cue::TurnOver:
        return logic.state() == DirectorState::PlayerTurnEnd && !m_run.waits->any({Wait::Total});
    case Cue::Skill: return m_hasSeenSkill;
    case Cue::Drop: return m_hasDropped;
    }
    return false;
}

// Tells how a tap would be judged now, but None for the attacker who was already striking when the
// last part began. That is why leadToSecond() and leadToThird(), which both wait for a Moment,
// need two different attackers.
Timing FirstBattleLesson::nextTap() const {
    const Actor* const attacker = m_run.battle->taps.currentAttacker.get();
    if (!attacker || attacker == m_seenAttacker.get()) {
        return Timing::None;
    }
    // A single hit makes all moments before it perfect; the last ones show what is meant.
    constexpr int kShown = 2;
    const Timing timing = judge(*attacker);
    // If fromEnd(1) gives frame 40, the attacker is near from frame 38 on. A Perfect at frame 37
    // is passed on as Great, so that a Moment part doesn't begin yet.
    const bool isNear = attacker->motionFrame + kShown >= hitFramesOf(*attacker).fromEnd(1);
    return timing == Timing::Perfect && !isNear ? Timing::Great : timing;
}

// The wave belongs to the key, as two waves can have the same count of turns.
std::pair<int, int> FirstBattleLesson::turn() const {
    const Progress& progress = m_run.battle->progress;
    return {progress.wave, progress.waveTurns};
}

// What the cues look at is reset before the steps are built. strikeLate() already taps while
// building, and what follows from that tap must count for the parts to come.
void FirstBattleLesson::begin(const Part& part) {
    if (m_lesson) {
        m_lesson->removeFromParent();
    }
    m_hasSeenSkill = m_hasDropped = false;
    // The beginning doesn't use up its turn. Otherwise explainField() could find the first turn
    // taken already and not be due in it.
    m_lastTurn = part.cue == Cue::Beginning ? m_lastTurn : turn();
    m_seenAttacker = m_run.battle->taps.currentAttacker;
    m_isLive = part.isLive;
    TutorialLog::report(part.progress);
    // The old spots have to go before the steps are built, because tapOn() hangs the new ones on
    // the same node.
    m_spots->removeAllChildren();
    m_lesson = Lesson::show(m_screen, (this->*part.steps)());
}

// Sets its rules anew on each tick, whatever the battle has done since. With a totalMaxHp of 1000,
// a teamHp below 500 is raised to 500. The first wave may fall once judgeTry() has begun, because
// the part then next belongs to wave 1.
void FirstBattleLesson::arrange() {
    Battle& battle = *m_run.battle;
    TeamStatus& party = battle.field.status;
    // Nobody loses his first battle.
    party.teamHp = std::max(party.teamHp, party.totalMaxHp / 2);
    // Until all is said the first wave stands.
    battle.memory.enemiesSurvive = battle.progress.wave == 0 && m_next < parts().size() &&
                                   parts()[m_next].wave == 0 &&
                                   battle.progress.waveTurns < kMostTurns;
    // A rest holds for the turn in which letRest() was called. In any other turn the list is
    // emptied, so no chip stays blocked when the lesson has nothing to say.
    if (m_restingTurn != turn()) {
        m_run.restingChips.clear();
    }
}

// Must run before letStrikeHard() and explainLastTap(), which read by slot index what is noted
// here. The last tap skills are taken from all allies, and explainLastTap() gives the hero's back.
void FirstBattleLesson::preparePeople() {
    constexpr int kHits = 4;
    m_run.battle->field.allies.each([this](Actor& ally) {
        m_lastTapSkills[ally.slotIndex] = std::exchange(ally.hasLastTapSkill, false);
        m_attacks[ally.slotIndex] = ally.parameter.baseAttack;
    });
    // Her hits are shown as the lesson tells them.
    if (Actor* const second = member(kSecond)) {
        second->parameter.combo = kHits;
        second->parameter.hitEffectSsd = "hit_effect_common_basic_04_hits.ssd";
        second->parameter.tapDifficulty = "a";
    }
}

// Works from the attack noted in preparePeople(), not from the present one, so repeated calls
// don't add up. An attack of 320 becomes 500 and later 320 again; one of 800 stays 800. An ally
// without a noted value is left as he is.
void FirstBattleLesson::letStrikeHard(bool isHard) {
    constexpr int kHard = 500;
    m_run.battle->field.allies.each([&](Actor& ally) {
        if (const auto before = m_attacks.find(ally.slotIndex); before != m_attacks.end()) {
            ally.parameter.baseAttack = isHard ? std::max(kHard, before->second) : before->second;
        }
    });
}

void FirstBattleLesson::letEnemiesWait(int turns) {
    m_run.battle->field.enemies.each([turns](Actor& enemy) { enemy.enemyAI.attackTurns = turns; });
}

// Counts standing enemies from 0 and settles for the last one if there are too few. With 0 the
// first is taken, and the count is -1 before the second is looked at. With 3 and just two
// standing, the second is taken. If none stands, the aim stays as it was.
void FirstBattleLesson::aimAt(int number) {
    Actor* target = nullptr;
    m_run.battle->field.enemies.each([&](Actor& enemy) {
        if (enemy.isStanding() && number-- >= 0) {
            target = &enemy;
        }
    });
    if (target) {
        m_run.battle->taps.isTargetChosen = true;
        moveCursor(*m_run.battle, target);
    }
}

void FirstBattleLesson::giveSlots(std::initializer_list<std::pair<int, Slot>> slots) {
    Outcome outcome;
    for (const auto& [id, slot] : slots) {
        if (Actor* const ally = member(id)) {
            setSlot(*ally, slot, outcome);
        }
    }
    m_run.logic->show(outcome);
    // The battle stands still while they are told of, and no chip can be tapped until they rest.
    constexpr int kMostTicks = 120;
    // The chips are ticked by hand, at least once and at most 120 times, and no longer than
    // something waits for the slots. Without the bound a wait that doesn't end would hang the game
    // here.
    const auto chips = m_run.elements->all<StatusChip>();
    int tick = 0;
    do {
        std::ranges::for_each(chips, &StatusChip::tick);
    } while (++tick < kMostTicks && m_run.waits->any({Wait::Slots}));
}

// Replaces the list instead of adding to it, so an empty call frees all chips. The list holds slot
// indices, not character ids, and an id without an ally is left out.
void FirstBattleLesson::letRest(std::initializer_list<int> characterIds) {
    m_restingTurn = turn();
    m_run.restingChips.clear();
    for (const int id : characterIds) {
        if (const Actor* const ally = member(id)) {
            m_run.restingChips.push_back(ally->slotIndex);
        }
    }
}

// ---- what is said -------------------------------------------------------------------------------

FirstBattleLesson::Steps FirstBattleLesson::announce() {
    preparePeople();
    return {{.picture = &look::BATTLESTART_BANNER}, {.picture = &look::BATTLESTART_BANNER02}};
}

FirstBattleLesson::Steps FirstBattleLesson::explainField() {
    constexpr const char* kController = "tutorial_02_controller_guide_in_anim.ssd";
    constexpr const char* kControllerEnd = "tutorial_02_controller_guide_out_anim.ssd";
    letEnemiesWait(5);
    // Of the three, the hero's chip alone stays free, as the last step asks for a tap on it.
    letRest({kSecond, kThird});
    aimAt(0);
    return {purpose(4),
            board(1),
            {.words = {QUEST_MESSAGE_BASIC_EXPLANATION}},
            {.words = {QUEST_MESSAGE_ALLIES_EXPLANATION}, .mask = kAllies},
            {.words = {QUEST_MESSAGE_ENEMIES_EXPLANATION}, .mask = kEnemies},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_01},
             .film = LessonFilm{.file = kController}},
            {.words = {QUEST_MESSAGE_CONTROLLER_EXPLANATION_02},
             .film = LessonFilm{.file = kController}},
            {.film = LessonFilm{.file = kControllerEnd, .leadsOn = true}},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_CONTROLLER_EXPLANATION}}, kHero)};
}

FirstBattleLesson::Steps FirstBattleLesson::leadToSecond() {
    aimAt(3);
    // The second's chip, which explainField() had put to rest, is free again for the tap this part
    // asks for.
    letRest({kThird});
    return {{.words = {QUEST_MESSAGE_OSKARIN_ATTACK}},
            {.words = {QUEST_MESSAGE_TAP_EXPLANATION_01}},
            tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_02}}, kSecond)};
}

FirstBattleLesson::Steps FirstBattleLesson::leadToThird() {
    letRest({kHero, kSecond});
    return {tapOnChip({.words = {QUEST_MESSAGE_TAP_EXPLANATION_03}}, kThird)};
}

FirstBattleLesson::Steps FirstBattleLesson::explainFinalTap() {
    // Lasts beyond this part: explainTiming() sets the attacks back.
    letStrikeHard(true);
    letRest({});
    const LessonArrow atButton(QUEST_MESSAGE_DON_ARROW);
    // Looks the button up whenever it is asked, since it may have gone after the steps were built;
    // the answer is then null.
    const auto button = [this]() -> engine::Node* {
        const auto* const shown = m_run.elements->find<FinalTapButton>();
        return shown ? shown->node() : nullptr;
    };
    Steps steps = {
        {.words = {QUEST_MESSAGE_DON_EXPLANATION_01}, .arrow = atButton, .lifted = {button}},
        {.words = {QUEST_MESSAGE_DON_EXPLANATION_02}, .arrow = atButton, .lifted = {button}}};
    // As ever, that tap may be anywhere.
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(UtilityForKorvel::getGameWindowCenter());
        done(true);
    };
    return steps;
}

FirstBattleLesson::Steps FirstBattleLesson::explainTiming() {
    letStrikeHard(false);
    // Their chips rest: the lesson lets them strike.
    letRest({kHero, kSecond, kThird});
    aimAt(1);
    Steps steps = {{.words = {QUEST_MESSAGE_CHAIN_EXPLANATION},
                    .mask = kUpperHalf,
                    .picture = &look::CHAIN_EXPLANATION},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_01},
                    .mask = kUpperHalf,
                    .picture = &look::CHAIN_EXPLANATION},
                   {.words = {QUEST_MESSAGE_TIMING_EXPLANATION_02}, .mask = kUpperHalf}};
    // The tap is made when the step is acted on, not while the steps are built. It starts the
    // attack whose moment showTiming() waits for.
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
    // The battle has been standing at the second's moment, so the third's tap falls right into it.
    steps.back().act = [this](const std::function<void(bool)>& done) {
        touch(chipOf(kThird));
        done(true);
    };
    return steps;
}

// Nothing is said: he sees what becomes of a tap that comes too late.
FirstBattleLesson::Steps FirstBattleLesson::strikeLate() {
    // Tapped while the steps are built, as there is no step whose act could do it.
    touch(chipOf(kHero));
    return {};
}

FirstBattleLesson::Steps FirstBattleLesson::explainMiss() {
    return {
        {.words = {QUEST_MESSAGE_MISS_EXPLANATION_01}, .mask = nullptr, .film = demonstration()},
        {.words = {QUEST_MESSAGE_MISS_EXPLANATION_02}, .mask = nullptr, .film = demonstration()}};
}

FirstBattleLesson::Steps FirstBattleLesson::letTry() {
    letRest({kSecond, kThird});
    const Steps steps = {tapOnChip({.words = {QUEST_MESSAGE_TRY}}, kHero)};
    const JsonTree config(UtilityForFile::getFileContents("tutorial_config.json"));
    // Without the flag the steps go back to begin() and are shown at once.
    if (!ServerObject(config).flag("use_timing_explanation_detail")) {
        return steps;
    }
    // With the examples, the callback shows the steps later and sets m_lesson itself, so begin()
    // gets none. The steps are captured by value because this call has long returned by then, and
    // whileAlive() ties the callback to this lesson's life.
    m_examples = TimingExamples::show(
        m_screen, whileAlive(this, [this, steps] { m_lesson = Lesson::show(m_screen, steps); }));
    return {};
}

// Now the moment counts.
FirstBattleLesson::Steps FirstBattleLesson::letTrySecond() {
    letRest({kThird});
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    // The step has neither button nor act: he taps the chip himself while the battle runs.
    return {{.mask = kUpperHalf,
             .arrow = LessonArrow(chipOf(kSecond), kFromAbove, kDistance),
             .lifted = {lift(kSecond)},
             .isFree = true}};
}

FirstBattleLesson::Steps FirstBattleLesson::judgeTry() {
    m_run.battle->memory.chanceSlotEnabled = true;
    struct Verdict {
        const rzresource::TutorialPopupResource& first;
        const rzresource::TutorialPopupResource& second;
        const rzresource::AnimationResource& film;
    };
    const auto verdict = [](Timing timing) -> Verdict {
        switch (timing) {
        case Timing::Perfect:
            return {QUEST_MESSAGE_TRY_PERFECT_01, QUEST_MESSAGE_TRY_PERFECT_02,
                    QUEST_TAP_EXPLANATION_PERFECT};
        case Timing::Great:
            return {QUEST_MESSAGE_TRY_GREAT_01, QUEST_MESSAGE_TRY_GREAT_02,
                    QUEST_TAP_EXPLANATION_GREAT};
        case Timing::Good:
            return {QUEST_MESSAGE_TRY_GOOD_01, QUEST_MESSAGE_TRY_GOOD_02,
                    QUEST_TAP_EXPLANATION_GOOD};
        case Timing::Early:
            return {QUEST_MESSAGE_TRY_BAD_01, QUEST_MESSAGE_TRY_BAD_02, QUEST_TAP_EXPLANATION_BAD};
        case Timing::Late:
            return {QUEST_MESSAGE_TRY_MISS_01, QUEST_MESSAGE_TRY_MISS_02,
                    QUEST_TAP_EXPLANATION_MISS};
        default:
            return {QUEST_MESSAGE_TRY_FAILURE_01, QUEST_MESSAGE_TRY_FAILURE_02,
                    QUEST_TAP_EXPLANATION_MISS};
        }
    };
    // The first result is judged, not the last, since the lesson asked for the first tap after the
    // hero's strike. If he let the turn pass without a tap, the list is empty and None leads to
    // the failure texts.
    const auto& results = m_run.battle->taps.tapResults;
    const Timing timing = results.empty() ? Timing::None : results.front();
    // The reference keeps the returned Verdict alive to the end of the method.
    const Verdict& told = verdict(timing);
    Steps steps = {{.words = {told.first}, .film = LessonFilm{.file = told.film.get()}},
                   {.words = {told.second}}};
    // Whoever did worse than Great also hears the second text of a perfect try. Good thus gives
    // three steps, while Perfect, which has that text already, gives two.
    if (timing != Timing::Perfect && timing != Timing::Great) {
        steps.push_back({.words = {QUEST_MESSAGE_TRY_PERFECT_02}});
    }
    return steps;
}

FirstBattleLesson::Steps FirstBattleLesson::explainSlots() {
    // Set here too, because this part can be reached without judgeTry() having run.
    m_run.battle->memory.chanceSlotEnabled = true;
    giveSlots({{kHero, Slot::Power}, {kSecond, Slot::Heart}, {kThird, Slot::Speed}});
    letEnemiesWait(3);
    // The slots are settled by giveSlots() before this; now the second's chip is left free for the
    // tap at the end.
    letRest({kHero, kThird});
    aimAt(1);
    const LessonArrow atSlot(CHARACTER_CHIP_POS_2_SLOT_ARROW);
    const std::vector chip = {lift(kSecond)};
    return {board(2),
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_01}, .arrow = atSlot, .lifted = chip},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_02},
             .arrow = LessonArrow(CHARACTER_CHIP_POS_2_ATTRIBUTE_ARROW),
             .lifted = chip},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_03}, .arrow = atSlot, .lifted = chip},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_04}, .lifted = chip},
            {.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_05}, .lifted = chip},
            tapOnChip({.words = {QUEST_MESSAGE_CHANCE_SLOT_EXPLANATION_06}}, kSecond)};
}

FirstBattleLesson::Steps FirstBattleLesson::explainAttributes() {
    const LessonArrow atChart(QUEST_MESSAGE_ATTRIBUTE_ARROW);
    const rzlayout::Layout* const chart = &rzlayout::quest_ui::QUEST_ELEMENT;
    LessonStep atEnemy{.words = {QUEST_MESSAGE_ENEMY_ATTRIBUTE_01},
                       .arrow = LessonArrow(QUEST_MASSAGE_ENEMY_ARROW)};
    // Held by a Ref, which the function below copies, so the actor outlives this call for as long
    // as the step may ask for his bar.
    const engine::Ref<Actor> enemy =
        m_run.battle->field.enemies.find([](const Actor& each) { return each.isStanding(); });
    // With no enemy standing, the step keeps the arrow from the layout and lifts nothing.
    if (enemy) {
        atEnemy.arrow->place = EnemyBar::endOf(m_run, *enemy);
        atEnemy.lifted = {[this, enemy]() -> engine::Node* {
            const EnemyBar* const bar = EnemyBar::of(m_run, *enemy);
            return bar ? bar->node() : nullptr;
        }};
    }
    return {{.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_01}},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_02}, .arrow = atChart, .picture = chart},
            {.words = {QUEST_MESSAGE_ATTRIBUTE_EXPLANATION_03}, .arrow = atChart, .picture = chart},
            atEnemy};
}

FirstBattleLesson::Steps FirstBattleLesson::explainMoney() {
    return {{.words = {QUEST_MESSAGE_CRELL_EXPLANATION}}};
}

FirstBattleLesson::Steps FirstBattleLesson::warnOfBoss() {
    giveSlots({{kThird, Slot::Technical}});
    return {{.words = {QUEST_MESSAGE_FIRST_BOSS}}};
}

FirstBattleLesson::Steps FirstBattleLesson::explainSkill() {
    Actor* const hero = member(kHero);
    // Makes the skill ready now. This has to come before light(), so that the chip's ticks can
    // show it.
    if (hero) {
        hero->skill.remainingTurns = 0;
    }
    aimAt(1);
    const engine::Point chip = chipOf(kHero);
    light(kHero);
    // The finger may leave the chip upwards, as he is told.
    constexpr engine::Size kSwipe{kChip.width, 300};
    // The area grows upwards only. Its centre lies (300 - 64) / 2 = 118 above the chip's, so it
    // reaches from 32 below the chip's centre, which is the chip's lower edge, to 268 above it.
    LessonStep use = tapOn({.words = {QUEST_MESSAGE_USE_ABILITY},
                            .lifted = {lift(kHero)},
                            .film = LessonFilm{.file = "special_attack_swipe.ssd",
                                               .place = chip,
                                               .hand = "tutorial_navi_02_anim.ssd",
                                               .isEndless = true}},
                           chip + engine::Point{0, (kSwipe.height - kChip.height) / 2}, kSwipe);
    // Replaces the act that tapOn() has set, so it must come after that call. The skill is asked
    // for directly instead of through a touch, and without a hero the step still ends.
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
    // Gives back what preparePeople() took; the other allies stay without theirs.
    if (Actor* const hero = member(kHero)) {
        hero->hasLastTapSkill = m_lastTapSkills[hero->slotIndex];
    }
    return {{.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_01},
             .picture = &look::LAST_TAP_SKILL_EXPLANATION},
            {.words = {QUEST_MESSAGE_FINAL_BOSS_DOVREL_SKILL_02},
             .picture = &look::LAST_TAP_SKILL_EXPLANATION}};
}

// ---- chips --------------------------------------------------------------------------------------

StatusChip* FirstBattleLesson::findChip(int characterId) const {
    // Null if the ally isn't in the battle, which the callers below all allow for.
    const Actor* const ally = member(characterId);
    return ally ? StatusChip::at(m_run, ally->slotIndex) : nullptr;
}

// Finds the chip anew on each call, so a step holds no pointer to a chip that may be gone.
std::function<engine::Node*()> FirstBattleLesson::lift(int characterId) const {
    return [this, characterId]() -> engine::Node* {
        const StatusChip* const chip = findChip(characterId);
        return chip ? chip->node() : nullptr;
    };
}

// Falls back to the middle of the window, so that arrows and spots have a place even without a
// chip.
engine::Point FirstBattleLesson::chipOf(int characterId) const {
    const StatusChip* const chip = findChip(characterId);
    return chip ? chip->touchPoint() : UtilityForKorvel::getGameWindowCenter();
}

// The battle stands still, but this chip is to be seen as it is now.
void FirstBattleLesson::light(int characterId) const {
    constexpr int kTicks = 12;
    StatusChip* const chip = findChip(characterId);
    // Ticks this one chip by hand, since the battle's own ticks wait during a lesson. A missing
    // chip ends the loop at once.
    for (int i = 0; chip && i < kTicks; ++i) {
        chip->tick();
    }
}

// Plays a whole tap, began and ended, at one place. The list of resting chips is emptied for it,
// so the lesson can tap a chip that the player can't, and is put back afterwards for his own taps.
void FirstBattleLesson::touch(const engine::Point& place) const {
    const std::vector<int> resting = std::exchange(m_run.restingChips, {});
    for (const auto kind : {Message::Kind::Began, Message::Kind::Ended}) {
        m_run.elements->message({kind, place, Message::AUTO_PLAY});
    }
    m_run.restingChips = resting;
}

// Lays a node of the given size with its centre on the place and makes it the step's button. An
// act already set in the step is overwritten, so a caller with one of his own sets it afterwards.
LessonStep FirstBattleLesson::tapOn(LessonStep step, const engine::Point& place,
                                    const engine::Size& size) {
    engine::Node* const spot = engine::Node::create();
    spot->setContentSize(size);
    spot->setAnchorPoint({0.5f, 0.5f});
    spot->setPosition(place);
    m_spots->addChild(spot);
    // The Ref keeps the spot valid for the step even after begin() has cleared m_spots.
    step.button = [this, kept = engine::Ref<engine::Node>(spot)] { return kept.get(); };
    // The battle gets its tap at the place itself, wherever in the spot the finger was.
    step.act = [this, place](const std::function<void(bool)>& done) {
        touch(place);
        done(true);
    };
    return step;
}

// The place is read once, while the steps are built, and arrow, spot and tap all share it.
LessonStep FirstBattleLesson::tapOnChip(LessonStep step, int characterId) {
    constexpr int kFromAbove = 90;
    constexpr int kDistance = 30;
    const engine::Point place = chipOf(characterId);
    light(characterId);
    step.arrow = LessonArrow(place, kFromAbove, kDistance);
    step.lifted = {lift(characterId)};
    return tapOn(std::move(step), place, kChip);
}

}  // namespace Quest
