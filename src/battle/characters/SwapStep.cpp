/*
 * Brings a replacement in and sends him to his home place through a chain of phases: Waiting for a
 * cut-in to end, Coming in a bow, InDust on the stage, Acting while skills run, and Leaving.
 * m_isCalled picks the course: a called one goes through Acting and offers a shift at the end,
 * another goes home straight from the dust. m_ticks is set back wherever the next phase measures
 * by it. Wait::Change is held from the constructor on, given up for Acting and taken again for the
 * way home.
 */
#include "battle/characters/SwapStep.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/elements/FieldZoom.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/presentations/CutIn.h"
#include "battle/rules/CaptainShift.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

constexpr int kTicksWhenCalled = 20;
constexpr int kTicksBySkill = 15;
constexpr int kTicksHome = 10;
// Until the one who is replaced has gone.
constexpr int kTicksInDust = 20;

// Reaches 1 at the last tick and stays there, so nobody overshoots his goal.
float shareOf(int ticks, int all) {
    return std::min(1.0f, static_cast<float>(ticks) / static_cast<float>(all));
}

}  // namespace

SwapStep::SwapStep(CharacterScElm& character, bool isCalled)
    : m_character(character),
      m_isCalled(isCalled),
      m_wait(character.run().waits->hold(Wait::Change)) {}

void SwapStep::placeAt(const engine::Point& point) {
    CharacterPlace& place = m_character.actor().transform;
    place.currentX = point.x;
    place.currentY = point.y;
}

void SwapStep::enter() {
    BattleRun& run = m_character.run();
    const Actor& actor = m_character.actor();
    // With a fortress on the field, Coming is left out, and m_dustTicks is just a pause of 10
    // ticks before the next phase.
    if (run.battle->field.fortressActor()) {
        // The fortress hides them both: only his chip and his voice tell of him.
        if (StatusChip* const chip = StatusChip::at(run, actor.slotIndex)) {
            chip->exchangeFace();
        }
        m_character.changeLook();
        m_character.speak({actor.changeVoice});
        m_dustTicks = kTicksHome;
        m_phase = Phase::InDust;
        return;
    }
    const engine::Point stand = standOf(actor);
    constexpr engine::Point kAway{200, 0};
    constexpr engine::Point kBelow{200, 200};
    constexpr engine::Point kSide{-50, 350};
    if (FieldZoom* const camera = run.elements->find<FieldZoom>()) {
        m_stage = std::make_shared<const engine::Point>(STAGE);
        camera->lookAt(m_stage);
    }
    showReplacing(run, actor);
    // Called while the character still has his old place and look, which placeAt() and
    // changeLook() alter below.
    letRunOn(run, m_character,
             m_isCalled ? LastRun{homeOf(actor) - kAway, kTicksWhenCalled, true}
                        : LastRun{STAGE, kTicksBySkill, false, kTicksInDust});
    m_from = m_isCalled ? stand - kBelow : kSide;
    placeAt(m_from);
    m_character.changeLook();
    m_character.show(Motion::Go, Motion::Go);
    m_character.speak({actor.changeVoice});
    m_phase = Phase::Coming;
}

// In a bow: one comes up to the stage, the other one down.
void SwapStep::come() {
    const float share = shareOf(m_ticks, m_isCalled ? kTicksWhenCalled : kTicksBySkill);
    // Across he moves evenly, while the height follows a curve. Halfway, a called one has covered
    // 0.75 of his height and another 0.25, which bends the two paths opposite ways.
    const float rise = m_isCalled ? share * (2 - share) : share * share;
    placeAt({std::lerp(m_from.x, STAGE.x, share), std::lerp(m_from.y, STAGE.y, rise)});
    if (share < 1) {
        return;
    }
    m_character.show(Motion::Ready, Motion::Ready);
    m_dustTicks = showDust(m_character.run(), m_character);
    if (m_isCalled) {
        // The longer of the two times is halved: 20 and 30 give 15.
        m_dustTicks =
            std::max(m_dustTicks, showKeptSlots(m_character.run(), m_character.actor())) / 2;
    }
    m_phase = Phase::InDust;
    m_ticks = 0;
}

void SwapStep::goHome() {
    m_from = standOf(m_character.actor());
    m_character.show(Motion::Go, Motion::Go);
    m_phase = Phase::Leaving;
    m_ticks = 0;
}

bool SwapStep::tick() {
    BattleRun& run = m_character.run();
    ++m_ticks;
    switch (m_phase) {
    case Phase::Waiting:
        // Its cut-in comes first.
        if (!run.elements->find<CutIn>()) {
            enter();
            m_ticks = 0;
        }
        return true;
    case Phase::Coming: come(); return true;
    case Phase::InDust:
        if (m_ticks < m_dustTicks) {
            return true;
        }
        // Gives up this step's share in the point that the camera was given in enter().
        m_stage.reset();
        if (m_isCalled) {
            m_wait.reset();
            m_phase = Phase::Acting;
            if (StatusChip* const chip = StatusChip::at(run, m_character.actor().slotIndex)) {
                chip->flashForSkill();
            }
        } else {
            goHome();
        }
        return true;
    case Phase::Acting:
        // m_wait was given up before this phase; it is taken again so that the change counts as
        // running until he is home.
        if (!run.waits->any({Wait::Skill})) {
            m_wait = run.waits->hold(Wait::Change);
            goHome();
        }
        return true;
    default: break;
    }
    // Just Leaving comes down here; the other phases have returned above.
    const float share = shareOf(m_ticks, kTicksHome);
    const engine::Point home = homeOf(m_character.actor());
    placeAt(m_from + (home - m_from) * share);
    if (share < 1) {
        return true;
    }
    if (m_isCalled) {
        Outcome outcome;
        offerShift(*run.battle, m_character.actor(), outcome);
        run.logic->show(outcome);
    }
    return false;
}

}  // namespace Quest
