/*
 * Leads through the lesson as a chain of parts that tick drives. Each part first shows its words,
 * one per waiting time, and then goOn tests every tick whether the next part may begin. The fight
 * is held through the value tick returns, so the caller must ask before each tick and obey it.
 */
#include "scenes/arenafight/FightLesson.h"

#include <vector>

#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightView.h"
#include "text/zurovez_eraro_tutorial_1.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/Lesson.h"

using namespace rzresource::zurovez_eraro_tutorial_1;

namespace arenafight {
namespace {

constexpr int kTicksToRead = 200;
constexpr int kPause = 120;
// The first of the player's.
constexpr FighterId kLeader = 1;

}  // namespace

FightLesson::FightLesson(RZNormalScene& screen, FightView& view, Fight& fight)
    : m_screen(screen), m_view(view), m_fight(fight) {
    // The wait is still 0 here, so the first tick already speaks.
    begin(Part::Automatic);
}

FightLesson::~FightLesson() = default;

bool FightLesson::tick() {
    // The end of the fight overrides every part: words vanish and the hold is released, so the
    // fight can't get stuck in a lesson.
    if (m_fight.phase() >= FightPhase::Finish) {
        leave();
        m_part = Part::Over;
        m_isHeld = false;
    } else if (m_part != Part::Over && --m_wait <= 0) {
        goOn();
    }
    return m_isHeld;
}

void FightLesson::goOn() {
    // Rules has three words: speak shows the first, next brings the others after 200 and 400
    // ticks, and after 600 the part is left.
    if (m_wordsLeft > 0) {
        m_wait = kTicksToRead;
        if (m_words) {
            m_words->next();
        } else {
            speak(m_part);
        }
        --m_wordsLeft;
        return;
    }
    leave();
    // Parts that would stop the fight or judge the skill wait until none of this is going on.
    const bool isShowing =
        m_fight.state().isClockStanding() || m_view.isOpening() || m_view.holdsFight();
    switch (m_part) {
    case Part::Automatic:
        if (!isShowing) {
            m_isHeld = true;
            begin(Part::Rules);
        }
        break;
    case Part::Rules:
        m_isHeld = false;
        begin(Part::Reserves);
        m_wait = kPause;
        break;
    case Part::Reserves:
        // Without a leader or his skill there is nothing to demonstrate, so both skill parts are
        // skipped.
        if (isLeaderOut() || !m_fight.state()[kLeader].activeSkill()) {
            begin(Part::End);
        } else if (hasFullGauge() && !isShowing) {
            m_isHeld = true;
            begin(Part::Skill);
        }
        break;
    case Part::Skill:
        // This case is passed through repeatedly. First the fight is released and the leader told
        // to act; later ticks watch whether he falls or his gauge empties, which shows that the
        // skill was used.
        if (m_isHeld) {
            m_isHeld = false;
            m_fight.letActNext(kLeader);
        } else if (isLeaderOut()) {
            begin(Part::End);
        } else if (!hasFullGauge() && !isShowing) {
            begin(Part::SkillUsed);
        }
        break;
    case Part::SkillUsed:
        begin(Part::End);
        m_wait = kPause;
        break;
    default: m_part = Part::Over;
    }
}

void FightLesson::begin(Part part) {
    // Indexed by Part in its declared order. Each number must equal the count of steps speak gives
    // for that part.
    constexpr int kWords[]{1, 3, 2, 3, 1, 1, 0};
    m_part = part;
    m_wordsLeft = kWords[static_cast<size_t>(part)];
}

void FightLesson::speak(Part part) {
    const auto steps = [this, part]() -> std::vector<LessonStep> {
        const auto chip = [this]() -> engine::Node* {
            // Looked up when the step asks for it, since the chip may be missing by then.
            const CharacterChip* const leaders = chipOf(m_view, kLeader);
            return leaders ? leaders->node() : nullptr;
        };
        switch (part) {
        case Part::Automatic: return {{.words = {IN_01}}};
        case Part::Rules: return {{.words = {IN_02}}, {.words = {IN_03}}, {.words = {IN_04}}};
        case Part::Reserves: return {{.words = {IN_05}}, {.words = {IN_06}}};
        case Part::Skill:
            return {{.words = {IN_07}, .lifted = {chip}},
                    {.words = {IN_08}, .lifted = {chip}},
                    {.words = {IN_09}, .lifted = {chip}}};
        case Part::SkillUsed: return {{.words = {IN_10}}};
        default: return {{.words = {IN_11}}};
        }
    };
    std::vector<LessonStep> all = steps();
    for (LessonStep& step : all) {
        step.isFree = true;
        // Only the Skill part keeps the mask, as it alone lifts something out.
        if (part != Part::Skill) {
            step.mask = nullptr;
        }
    }
    m_words = Lesson::show(m_screen, std::move(all));
}

void FightLesson::leave() {
    if (m_words) {
        m_words->removeFromParent();
        m_words = nullptr;
    }
}

bool FightLesson::isLeaderOut() const {
    const Fighter& leader = m_fight.state()[kLeader];
    // A place without a description counts as out, and is tested before stands is asked.
    return !leader.description || !leader.stands();
}

bool FightLesson::hasFullGauge() const {
    return m_fight.state()[kLeader].isGaugeFull();
}

}  // namespace arenafight
