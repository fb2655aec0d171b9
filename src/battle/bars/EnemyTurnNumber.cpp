/*
 * Follows one enemy: each tick sets the number beside its top, rewrites the text when the count of
 * turns has changed, and scales it while a pulse runs. pulse() only loads a counter, which tick()
 * counts down, and the element ends itself once the enemy is dead.
 */
#include "battle/bars/EnemyTurnNumber.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/BattleRun.h"
#include "engine/AtlasLabel.h"

namespace Quest {
namespace {

constexpr int kMost = 99;
// A pulse waits until its cause has been seen, then grows and shrinks.
constexpr int kPulseTicks = 42;
constexpr int kGrowing = 11;
constexpr float kGrowth = 0.05f;

}  // namespace

EnemyTurnNumber::EnemyTurnNumber(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run),
      m_enemy(std::move(enemy)),
      m_number(engine::AtlasLabel::create("", "font_enemyturn.png", 11, 14, '0')) {
    auto* node = engine::Node::create();
    if (m_number) {
        m_number->setAnchorPoint({0.5f, 0.5f});
        node->addChild(m_number);
    }
    place(node, FieldDepth::TurnCounter);
}

void EnemyTurnNumber::pulse() {
    m_pulse = kPulseTicks;
}

void EnemyTurnNumber::tick() {
    if (m_enemy->isDead()) {
        end();
        return;
    }
    m_node->setVisible(m_enemy->isStanding() && m_enemy->motion != Motion::Entrance);
    if (!m_number) {
        return;
    }
    constexpr float kBesideBar = 24;
    const auto& stand = m_enemy->transform;
    m_node->setPosition({stand.x + kBesideBar,
                         stand.y + stand.scale * static_cast<float>(m_enemy->parameter.unitHeight())});
    const int turns = std::clamp(m_enemy->enemyAI.attackTurns, 0, kMost);
    // m_shown starts at -1, so the first tick writes the text in any case. A count of 0 leaves it
    // empty.
    if (turns != m_shown) {
        m_shown = turns;
        m_number->setString(turns > 0 ? std::to_string(turns) : "");
    }
    if (m_pulse > 0) {
        --m_pulse;
        // The counter falls from 42. For 20 ticks, down to 22, the scale stays 1; it then rises to
        // 1 + 0.05 * 11 = 1.55 at 11 and is back at exactly 1 when the counter reaches 0.
        const int step = std::max(0, kGrowing - std::abs(m_pulse - kGrowing));
        m_number->setScale(1 + kGrowth * static_cast<float>(m_pulse < 2 * kGrowing ? step : 0));
    }
}

}  // namespace Quest
