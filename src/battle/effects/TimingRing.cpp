#include "battle/effects/TimingRing.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Timing.h"
#include "framework/core/FileName.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

// A ring that was stopped shakes, then fades.
constexpr int kFadeStart = 9;
constexpr int kEnd = 24;
constexpr int kTicksWhenAnswered = 20;

std::string ringOf(const Actor& attacker) {
    const std::string rhythm =
        std::to_string(attacker.parameter.combo) + "_" + attacker.parameter.tapDifficulty;
    const std::string own = "gion_timing_" + attacker.fileKey() + "_" + rhythm;
    switch (attacker.motion) {
    case Motion::Rush1: return own + "_start.ssd";
    case Motion::Rush2:
    case Motion::Rush3: return own + "_rush.ssd";
    case Motion::Rush4: return own + "_finish.ssd";
    // Who is paralysed doesn't strike, but the next tap counts all the same.
    default:
        return isParalysed(attacker) ? "gion_timing_4_a_paralysis.ssd"
                                     : "gion_timing_" + rhythm + ".ssd";
    }
}

}  // namespace

TimingRing::TimingRing(BattleRun& run, engine::Ref<Actor> attacker, engine::Ref<Actor> target)
    : BaseScreenElement(run),
      m_attacker(std::move(attacker)),
      m_target(std::move(target)),
      m_isAnswered(m_attacker->status.attackRequested),
      m_start(run.elements->tickCount()) {
    BaseScreenElement::place(engine::Node::create(), FieldDepth::Ring);
    const CharacterParameter& own = m_attacker->parameter;
    // Nobody taps along with the partner.
    if (m_attacker->team == Team::Allies && !m_attacker->isPartners) {
        constexpr float kSize = 1 / 1.3f;
        m_ring =
            add(ringOf(*m_attacker),
                {{"timing_gion_01.png", formatText("timing_gion_%02d.png", own.imitativeEffectId)}},
                20);
        if (m_ring) {
            m_ring->setScale(kSize);
        }
    }
    // An empty name stands for the animation's first picture.
    m_hits = own.hitEffectSsd.empty() || isParalysed(*m_attacker)
                 ? nullptr
                 : add(own.hitEffectSsd, {{std::string(), own.hitEffectTexture}}, 10);
    if (m_hits) {
        m_hits->setReverse(m_attacker->team == Team::Enemies);
    }
    // Who is blinded sees no ring.
    m_node->setVisible(!run.battle->field.status.isInForce(StateKind::Blind));
}

RZSSPlayer* TimingRing::add(const std::string& file, const RZSSTextureChangeData& changes,
                            int depth) {
    return isSafeFileName(file) && isSafeFileName(changes.front().second)
               ? addAnimation(*m_node, file, 1, place(0), depth, changes)
               : nullptr;
}

engine::Point TimingRing::place(int step) const {
    constexpr std::array<float, 10> kShake{0, 3, -3, 0, 0, 0, 3, -3, 0, 0};
    const float shake = kShake[static_cast<size_t>(step) % kShake.size()];
    // Who is still being drawn to the attacker is struck where he will stand.
    const CharacterStatus& status = m_target->status;
    const engine::Point struck =
        status.pulled ? engine::Point{status.pullTargetX, status.pullTargetY} + liftOf(*m_target)
                      : overOf(*m_target);
    return struck + engine::Point{shake, shake};
}

void TimingRing::stop() {
    if (m_stopped < 0) {
        // The ring of a paralysed ally goes at once.
        m_stopped = isParalysed(*m_attacker) ? kEnd : 0;
    }
}

void TimingRing::tick() {
    // It keeps step with the attack, whatever holds that up.
    if (m_run.elements->isPaused(m_start)) {
        return;
    }
    const bool areHitsOver = !m_hits || m_hits->isEndOfAnimation();
    if (!areHitsOver) {
        m_hits->next();
    }
    if (!m_ring) {
        if (areHitsOver) {
            end();
        }
        return;
    }
    if (m_stopped < 0) {
        if (m_ring->isEndOfAnimation() || (m_isAnswered && ++m_ticks >= kTicksWhenAnswered)) {
            stop();
        } else {
            m_ring->next();
        }
        return;
    }
    if (++m_stopped >= kEnd) {
        end();
    } else if (m_stopped < kFadeStart) {
        m_ring->setPosition(place(m_stopped));
    } else {
        m_ring->setOpacity(static_cast<uint8_t>(255 * (kEnd - m_stopped) / (kEnd - kFadeStart)));
    }
}

}  // namespace Quest
