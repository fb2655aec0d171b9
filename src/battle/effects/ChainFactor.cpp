/*
 * Shows the chain's multiplier as a rated number, with particles from 2.00 on and signs for states
 * that weaken the attacker. The look is settled on construction; afterwards tick advances the
 * players and compares the factor with the battle's current one. showChainFactor lets the numbers
 * on screen run out and adds a new one.
 */
#include "battle/effects/ChainFactor.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/rules/StateValues.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr engine::Point kFactorPlace{160, 250};
constexpr int kLingering = 10;
constexpr int kMostFactor = 9999;

// In hundredths.
const char* ratingOf(int factor) {
    return factor < 150    ? "rate_good.ssd"
           : factor < 200  ? "rate_great.ssd"
           : factor < 1000 ? "rate_perfect.ssd"
                           : "rate_perfect_double.ssd";
}

// Takes the hundredths apart digit by digit: 254 gives 4, 5, 2 and 0. A last digit of 0 becomes an
// empty picture, so 250 shows as 2.5.
RZSSTextureChangeData picturesOf(int factor) {
    const auto digit = [](int value) { return std::to_string(value % 10) + "_rate.png"; };
    return {{"rate_001.png", factor % 10 == 0 ? "empty_rate.png" : digit(factor)},
            {"rate_0.png", digit(factor / 10)},
            {"rate_00.png", digit(factor / 100)},
            {"rate_000.png", digit(factor / 1000)}};
}

}  // namespace

ChainFactor::ChainFactor(BattleRun& run, float factor) : BaseScreenElement(run), m_factor(factor) {
    place(engine::Node::create(), ScreenDepth::ChainFactor);
    // Capping at 100 before the multiplication keeps the product within int; 100.0 gives 10000,
    // which the clamp brings down to 9999.
    const int shown =
        std::clamp(static_cast<int>(std::lround(std::min(factor, 100.0f) * 100)), 0, kMostFactor);
    add(ratingOf(shown), kFactorPlace, 10, picturesOf(shown));
    if (shown >= 200) {
        add("rate_particle.ssd", kFactorPlace, 11);
    }
    const Actor* const attacker = run.battle->taps.lastAttacker.get();
    if (!attacker) {
        return;
    }
    // Signs of the states that weaken attacks because of the chain.
    const float wide = shown >= 1000 ? 20 : 0;
    // With both signs at a factor of 12.5, they stand 53 and 73 along x from the number: 33, plus
    // 20 for the wide number, plus 20 for the second sign.
    const bool isLow = isWeakenedByChain(*run.battle, *attacker, StateKind::LowChainAttackDown);
    if (isLow) {
        add("chain_cut_damagedown.ssd", kFactorPlace + engine::Point{33 + wide, 10}, 12);
    }
    if (isWeakenedByChain(*run.battle, *attacker, StateKind::HighChainAttackDown)) {
        add("chain_cut_209_skill.ssd",
            kFactorPlace + engine::Point{33 + wide + (isLow ? 20 : 0), 10}, 12);
    }
}

void ChainFactor::add(const std::string& file, const engine::Point& place, int depth,
                      const RZSSTextureChangeData& changes) {
    if (auto* player = addAnimation(*m_node, file, 1, place, depth, changes)) {
        m_players.push_back(player);
    }
}

void ChainFactor::giveWay() {
    // Starts the countdown, which is off at -1. Ten ticks bring it to 0 and the next one ends the
    // element; another call starts it over.
    m_ticksLeft = kLingering;
}

void ChainFactor::tick() {
    for (RZSSPlayer* player : m_players) {
        player->next();
    }
    // The factor was copied from this very field, so the exact comparison holds until the field
    // gets another value. A number that gives way therefore lingers just while the value stays the
    // same.
    if (m_run.battle->taps.shownChainValue != m_factor || m_ticksLeft == 0) {
        end();
    } else if (m_ticksLeft > 0) {
        --m_ticksLeft;
    }
}

void showChainFactor(BattleRun& run, bool hasRisen) {
    for (ChainFactor* shown : run.elements->all<ChainFactor>()) {
        shown->giveWay();
    }
    if (const float factor = run.battle->taps.shownChainValue; factor > 1 || hasRisen) {
        run.elements->add<ChainFactor>(factor);
    }
}

}  // namespace Quest
