/*
 * Shows which states the battle's sides and single enemies are under. SideStates lays out the
 * states in force on one side as a grid, while EnemyStates follows one enemy and shows his states
 * in turn. Both take their candidates from statesOf(), compare what is due with what was shown
 * last, and rebuild their nodes when the two differ.
 */
#include "battle/bars/StateIcons.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/StatePicture.h"
#include "battle/flow/BattleRun.h"
#include "battle/rules/Counters.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

constexpr int kColumns = 5;
constexpr float kRow = 25;
constexpr int kTicksOfEach = 90;

// In the order in which they are shown.
std::vector<StateInfo> statesOf(StateSide side) {
    // States without a picture are left out here, so the icons made from this list have a file
    // name to start from. Those with equal icon numbers keep the order of the table.
    std::vector<StateInfo> states;
    std::ranges::copy_if(STATES, std::back_inserter(states), [side](const StateInfo& info) {
        return info.side == side && info.picture && *info.picture;
    });
    std::ranges::stable_sort(states, {}, &StateInfo::icon);
    return states;
}

// Answers 0 for a state that has no counter or is not to be shown, which callers treat as not
// being in force.
int turnsOn(const Actor& enemy, StateKind state) {
    const Counter* const counter = counterOf(state);
    // The bar shows the barrier.
    return counter && *counter != Counter::Barrier ? turnsOf(enemy, *counter) : 0;
}

}  // namespace

SideStates::SideStates(BattleRun& run, Team side) : BaseScreenElement(run), m_side(side) {
    using namespace rzlayout::quest_ui;
    const auto& layout = side == Team::Allies ? QUEST_ABNORMALINFO_ALLY : QUEST_ABNORMALINFO_ENEMY;
    auto* node = engine::Node::create();
    node->setPosition(layout.getCenterPoint());
    place(node, ScreenDepth::AutoPlayButton);
}

void SideStates::tick() {
    // Both lists are built on the first tick and shared by all elements of this class.
    static const std::vector<StateInfo> kOfParty = statesOf(StateSide::Party);
    static const std::vector<StateInfo> kOfEnemies = statesOf(StateSide::Enemies);
    const TeamStatus& status = m_run.battle->field.status;
    Shown shown;
    for (const StateInfo& info : m_side == Team::Allies ? kOfParty : kOfEnemies) {
        const AbnormalState& state = status.state(info.kind);
        if (state.isInForce()) {
            shown.emplace_back(info.kind, state.left());
        }
    }
    // Without this the icons would be made anew each tick and their animations would not get past
    // the start.
    if (shown == m_shown) {
        return;
    }
    m_shown = shown;
    m_node->removeAllChildren();
    const bool isOfParty = m_side == Team::Allies;
    for (size_t i = 0; i < shown.size(); ++i) {
        // The seventh icon, i = 6, is in column 1 of row 1: at 24, -25 for the party, whose rows
        // run to the right, and at -25, -25 for the enemies, whose rows run to the left.
        const auto column = static_cast<float>(i % kColumns);
        const auto row = static_cast<float>(i / kColumns);
        engine::Node* icon = createStatePicture(shown[i].first, shown[i].second);
        icon->setPosition({isOfParty ? 26 * column - 2 : -25 * column, -kRow * row});
        m_node->addChild(icon);
    }
}

EnemyStates::EnemyStates(BattleRun& run, engine::Ref<Actor> enemy)
    : BaseScreenElement(run), m_enemy(std::move(enemy)) {
    place(engine::Node::create(), FieldDepth::StateIcon);
}

void EnemyStates::tick() {
    static const std::vector<StateInfo> kStates = statesOf(StateSide::Enemy);
    if (!m_enemy->isStanding()) {
        end();
        return;
    }
    const auto& stand = m_enemy->transform;
    m_node->setPosition({stand.currentX, stand.currentY});
    const auto current = std::ranges::find(kStates, m_shown.first, &StateInfo::kind);
    // The tick is counted last, so the time runs only while the shown state is still in force.
    const bool isDue = current == kStates.end() || turnsOn(*m_enemy, m_shown.first) < 1 ||
                       ++m_ticks >= kTicksOfEach;
    // While the state stays, its turns are read again, so a changed number shows at once.
    std::pair<StateKind, int> next{m_shown.first, turnsOn(*m_enemy, m_shown.first)};
    if (isDue) {
        m_ticks = 0;
        next = {};
        // The one behind it, around to itself.
        const size_t first = current == kStates.end() ? 0 : current - kStates.begin() + 1;
        // With four states and the third one shown, the order is 3, 0, 1, 2. The current one comes
        // last and is kept if no other is in force.
        for (size_t i = 0; i < kStates.size() && next.second < 1; ++i) {
            const StateKind kind = kStates[(first + i) % kStates.size()].kind;
            next = {kind, turnsOn(*m_enemy, kind)};
        }
        // With nothing in force this falls back to the default pair, which empties the node once
        // and then compares equal.
        next = next.second < 1 ? std::pair<StateKind, int>() : next;
    }
    if (next != m_shown) {
        m_shown = next;
        m_node->removeAllChildren();
        if (next.second > 0) {
            // Made without turns, because the number has its own place beside this icon.
            m_node->addChild(createStatePicture(next.first, 0));
            if (engine::Node* number = createTurnNumber(next.second)) {
                number->setPosition({15, 37});
                m_node->addChild(number, 1);
            }
        }
    }
}

}  // namespace Quest
