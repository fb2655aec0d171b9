/*
 * Shows the states that an enemy is under, one icon at a time over it. While the enemy lives,
 * tick() asks the battle field afresh which states of kRows are in force: one that has just begun
 * is shown at once, otherwise the icons take turns in the order of the table. Icon and help are
 * built and dropped in show(), while tick() keeps the number up to date. Two sets steer this:
 * m_known tells a new state from an old one, m_seen tells whether an icon has come before.
 */
#include "battle/signs/EnemyStates.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/Counters.h"
#include "battle/rules/States.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateHelp.h"

namespace Quest {
namespace {

using K = StateKind;

struct Row {
    K state;
    bool hasNumber = false;
    int ticks = 90;
};
// The order decides which of several new states is shown first, and how the icons follow each
// other.
constexpr std::array kRows{
    Row{K::Delay, false, 60},
    Row{K::Berserk, false, 60},
    Row{K::DeadlyPoison, true},
    Row{K::EnemyGuts, true},
    Row{K::Counter},
    Row{K::Formidable},
    Row{K::EnemyParalysis, true},
    Row{K::BountyHead, true},
};

// Turns that are left, or 1 where the enemies have them in common.
int turnsOn(const BattleField& field, const Actor& enemy, K kind) {
    const AbnormalState& state = field.status.state(kind);
    switch (kind) {
    case K::Delay:
        return state.isInForce() && contains(state.delayTargets, enemy.originalSlotIndex);
    case K::Berserk: return state.isInForce() && affects(field, state, enemy);
    // Every other kind in kRows needs a counter, as the answer is dereferenced.
    default: return std::max(0, turnsOf(enemy, *counterOf(kind)));
    }
}

}  // namespace

EnemyStates::EnemyStates(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run), m_enemy(std::move(enemy)) {
    place(engine::Node::create(), FieldDepth::StateIcon);
}

void EnemyStates::show(K state) {
    m_ticks = 0;
    // The help goes before the icon, on whose node it listens.
    m_help.reset();
    m_icon.reset();
    m_state = {};
    m_state.abnormalState = state;
    if (state == K::None) {
        return;
    }
    const bool comesBack = state == K::Delay || state == K::EnemyParalysis;
    // isBack has to be asked before the insert below, or the first showing would count as a
    // return.
    const StateIcon::Form form{.number = {15, 37},
                               .touched = {3, 36, 34, 34},
                               .file = state == K::Berserk ? "berserk_mark_wait.ssd" : "",
                               .isBack = comesBack && m_seen.contains(state),
                               .shots = {15, 50}};
    m_seen.insert(state);
    m_icon = std::make_unique<StateIcon>(*m_node, m_state, form);
    m_icon->setPosition({});
    m_help.emplace(m_run, m_icon->node(), [this, state] {
        const TeamStatus& status = m_run.battle->fieldOf(*m_enemy).status;
        const bool isCommon = state == K::Delay || state == K::Berserk;
        return m_run.elements->add<StateHelp>(isCommon ? status.state(state) : m_state, status,
                                              Team::Enemies, m_enemy.get());
    });
}

StateKind EnemyStates::findNew() {
    const BattleField& field = m_run.battle->fieldOf(*m_enemy);
    K found = K::None;
    // Goes through the whole table even after a find, so that states begun in the same tick are
    // all remembered. The later ones wait for their place in the round.
    for (const Row& row : kRows) {
        if (turnsOn(field, *m_enemy, row.state) < 1) {
            // Once forgotten, a state counts as new when it begins again.
            m_known.erase(row.state);
        } else if (m_known.insert(row.state).second && found == K::None) {
            found = row.state;
        }
    }
    return found;
}

void EnemyStates::tick() {
    if (m_enemy->isDead()) {
        end();
        return;
    }
    // Hidden while the enemy is dying, though a last act may save it.
    setVisible(m_enemy->isStanding());
    BattleField& field = m_run.battle->fieldOf(*m_enemy);
    m_node->setPosition({m_enemy->transform.currentX, m_enemy->transform.currentY});
    const auto* const current = std::ranges::find(kRows, m_state.abnormalState, &Row::state);
    const bool isOver =
        current == kRows.end() || turnsOn(field, *m_enemy, m_state.abnormalState) < 1;
    // The icon about which the player reads stays.
    const bool isRead = m_help && m_help->isPressed();
    // findNew() runs even while the player reads: a state begun meanwhile is remembered as known
    // and comes up in the round.
    if (const K begun = findNew(); begun != K::None && !isRead) {
        show(begun);
    } else if (isOver || (!isRead && ++m_ticks >= current->ticks)) {
        // Looks for the next state in force, round to the one that is shown now.
        const size_t first = current == kRows.end() ? 0 : current - kRows.begin() + 1;
        K next = K::None;
        for (size_t i = 0; i < kRows.size() && next == K::None; ++i) {
            const K kind = kRows[(first + i) % kRows.size()].state;
            next = turnsOn(field, *m_enemy, kind) > 0 ? kind : K::None;
        }
        m_ticks = 0;
        std::erase_if(m_seen, [&](K kind) { return turnsOn(field, *m_enemy, kind) < 1; });
        if (next != m_state.abnormalState) {
            show(next);
        }
    }
    if (!m_icon) {
        return;
    }
    // Finds a row whenever there is an icon, since show() gets either None or a state from kRows.
    const auto* const shown = std::ranges::find(kRows, m_state.abnormalState, &Row::state);
    m_state.turn = shown->hasNumber ? turnsOn(field, *m_enemy, shown->state) : 0;
    // Erasing the slot uses the request up, so the next tick doesn't find it again.
    if (std::erase(field.status.state(K::Delay).delayExtendTargets, m_enemy->originalSlotIndex) >
        0) {
        m_state.extendTurnRequested = true;
    }
    m_icon->update(m_state);
    m_help->tick();
}

bool EnemyStates::message(const Message& message) {
    if (m_help) {
        m_help->message(message);
    }
    return false;
}

}  // namespace Quest
