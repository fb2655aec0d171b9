/*
 * Keeps the number of turns until an enemy acts at the end of its bar, and lets the charm sign
 * take its place while that is shown. tick() first moves and hides the node, then writes the
 * number, then updates the sign and its help. pulse() only sets counters, which showNumber() works
 * off in the ticks that follow.
 */
#include "battle/signs/EnemyTurnNumber.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/EnemyBar.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateHelp.h"
#include "engine/AtlasLabel.h"

namespace Quest {
namespace {

constexpr int kMostTurnsShown = 99;
constexpr int kTicksOfNewColour = 5;

}  // namespace

// The members are built in the order of the header: place() has to set m_node before m_charm gets
// it, and m_charmHelp needs the node of m_charm.
EnemyTurnNumber::EnemyTurnNumber(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run),
      m_enemy(std::move(enemy)),
      m_number(engine::AtlasLabel::create("", "font_enemyturn.png", 11, 14, '0')),
      m_attribute(m_enemy->attributeInForce()),
      m_charm((place(engine::Node::create(), FieldDepth::TurnCounter), *m_node)),
      m_charmHelp(run, m_charm.node(), [this]() -> HelpWindow* {
          if (!m_charm.isShown()) {
              return nullptr;
          }
          AbnormalState state;
          state.abnormalState = m_charm.isLocked() ? StateKind::CharmLock : StateKind::Charm;
          return m_run.elements->add<StateHelp>(state, m_run.battle->fieldOf(*m_enemy).status,
                                                Team::Enemies, m_enemy.get());
      }) {
    if (m_number) {
        m_number->setAnchorPoint({0, 0.5f});
        m_number->setPosition({0, 1});
        m_node->addChild(m_number);
    }
}

void EnemyTurnNumber::tick() {
    if (m_enemy->isDead()) {
        end();
        return;
    }
    const Attribute attribute = m_enemy->attributeInForce();
    if (std::exchange(m_attribute, attribute) != attribute) {
        // Counted down after the visibility is set, so the number is gone for 5 ticks, this one
        // included.
        m_hiddenTicks = kTicksOfNewColour;
    }
    // It hides with the bar behind which it stands.
    m_node->setVisible(m_enemy->status.actionState == ActionState::Idle &&
                       m_enemy->motion != Motion::None && m_enemy->motion != Motion::Entrance &&
                       m_hiddenTicks == 0);
    m_hiddenTicks = std::max(0, m_hiddenTicks - 1);
    m_node->setPosition(EnemyBar::endOf(m_run, *m_enemy));
    showNumber();
    m_charm.update(*m_enemy);
    m_charmHelp.tick();
}

void EnemyTurnNumber::pulse(bool isLater, int added) {
    constexpr int kTicks = 20;
    m_pulse.start();
    m_ticksUntilSound = isLater ? kTicks : 0;
    m_added = added;
}

void EnemyTurnNumber::showNumber() {
    // Comes before the test for the label, so the sound is played without the picture, too.
    if (m_ticksUntilSound > 0 && --m_ticksUntilSound == 0) {
        playBattleSE("se_status_attack_up.ogg");
    }
    if (!m_number) {
        return;
    }
    // With 5 attackTurns of which 2 were added later, 3 is shown until the count reaches 0; in
    // that same tick 5 appears and the sound plays.
    const int unseen = m_ticksUntilSound > 0 ? m_added : 0;
    const int turns = std::clamp(m_enemy->enemyAI.attackTurns - unseen, 0, kMostTurnsShown);
    if (turns != m_shown) {
        m_shown = turns;
        m_number->setString(turns > 0 ? std::to_string(turns) : "");
    }
    m_number->setVisible(!m_charm.isShown());
    if (m_pulse.isRunning()) {
        m_number->setScale(m_pulse.next());
    }
}

bool EnemyTurnNumber::message(const Message& message) {
    m_charmHelp.message(message);
    return false;
}

}  // namespace Quest
