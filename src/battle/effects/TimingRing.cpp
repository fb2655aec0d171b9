#include "battle/effects/TimingRing.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/Places.h"
#include "battle/elements/SteppedPlayer.h"
#include "battle/flow/BattleRun.h"
#include "framework/core/FileName.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

// It shakes, then fades.
constexpr int kFadeStart = 9;
constexpr int kEnd = 24;

}  // namespace

TimingRing::TimingRing(BattleRun& run, engine::Ref<Actor> attacker, engine::Ref<Actor> target)
    : BaseScreenElement(run), m_attacker(std::move(attacker)), m_target(std::move(target)) {
    BaseScreenElement::place(engine::Node::create(), FieldDepth::Ring);
    const CharacterParameter& own = m_attacker->parameter;
    // Nobody taps along with the partner.
    if (m_attacker->team == Team::Allies && !m_attacker->isPartners) {
        constexpr float kSize = 1 / 1.3f;
        m_ring = add("gion_timing_" + std::to_string(own.combo) + "_" + own.tapDifficulty + ".ssd",
                     {{"timing_gion_01.png",
                       formatText("timing_gion_%02d.png", own.imitativeEffectId)}},
                     20);
        if (m_ring) {
            m_ring->setScale(kSize);
        }
    }
    // An empty name stands for the animation's first picture.
    m_hits = own.hitEffectSsd.empty()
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
               ? addPlayer(*m_node, file, {place(0), depth, 1, changes})
               : nullptr;
}

engine::Point TimingRing::place(int step) const {
    constexpr std::array<float, 10> kShake{0, 3, -3, 0, 0, 0, 3, -3, 0, 0};
    const float shake = kShake[static_cast<size_t>(step) % kShake.size()];
    return overOf(*m_target) + engine::Point{shake, shake};
}

void TimingRing::stop() {
    if (m_stopped < 0) {
        m_stopped = 0;
    }
}

void TimingRing::tick() {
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
        if (m_ring->isEndOfAnimation()) {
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
