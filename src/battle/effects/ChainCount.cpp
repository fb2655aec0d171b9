/*
 * Keeps a badge in step with the turn's tap counters: a tick works out the number to show and
 * rebuilds the animation when that number differs from the one on screen. Hiding sets a flag that
 * holds until the count is back at 0, so a later chain shows again. hideChain also ends the factor
 * and combo elements.
 */
#include "battle/effects/ChainCount.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/ChainFactor.h"
#include "battle/effects/ComboCount.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "battle/special/SpecialActions.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr engine::Point kCountPlace{160, 250};
constexpr int kMostChains = 9;

const char* fileFor(float chain) {
    return chain >= 10     ? "chain_cut_rainbow.ssd"
           : chain >= 2    ? "chain_cut_red.ssd"
           : chain >= 1.5f ? "chain_cut_orange.ssd"
                           : "chain_cut_blue.ssd";
}

}  // namespace

ChainCount::ChainCount(BattleRun& run) : BaseScreenElement(run) {
    place(engine::Node::create(), ScreenDepth::ChainCount);
}

void ChainCount::tick() {
    const TapTurn& taps = m_run.battle->taps;
    // A single hit counts when something special has raised what a chain is worth.
    const bool isRaised = taps.attackCount > 0 && withSpecialChain(*m_run.battle, 1) > 1;
    // chainCount is one behind the number shown: 1 gives 2, 8 and more give 9, and a raised single
    // hit with 0 gives 1.
    const int count =
        taps.chainCount > 0 || isRaised ? std::min(taps.chainCount + 1, kMostChains) : 0;
    m_isOver &= count > 0;
    if (const int shown = m_isOver ? 0 : count; shown != m_shown) {
        show(shown);
    }
    if (m_badge) {
        m_badge->next();
    }
}

void ChainCount::show(int count) {
    m_shown = count;
    removePart(m_badge);
    if (count > 0) {
        // The colour is picked when the count changes; a chain value that moves alone leaves it as
        // it is.
        m_badge = addAnimation(*m_node, fileFor(m_run.battle->taps.shownChainValue), 0, kCountPlace,
                               0, {{"0_chain.png", std::to_string(count) + "_chain.png"}});
    }
}

void hideChain(BattleRun& run) {
    if (ChainCount* const count = run.elements->find<ChainCount>()) {
        count->hide();
    }
    for (ChainFactor* const factor : run.elements->all<ChainFactor>()) {
        factor->end();
    }
    for (ComboCount* const combo : run.elements->all<ComboCount>()) {
        combo->end();
    }
}

}  // namespace Quest
