/*
 * Compares the taps to be guided with those shown on every tick and starts again from the first
 * when they differ. A countdown then leads from one group of lights to the next, round and round,
 * while the chips of the whole cooperation stay marked.
 */
#include "battle/presentations/CooperationGuide.h"

#include <algorithm>
#include <span>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"

namespace Quest {

void CooperationGuide::tick() {
    // The list stays empty while the player may not act, which differs from a shown one and so
    // clears the guide.
    std::vector<GuidedTap> taps;
    if (m_run.logic->mayPlayerAct()) {
        taps = guidedTaps(*m_run.battle);
    }
    if (taps != m_taps) {
        clear();
        m_taps = std::move(taps);
        m_next = 0;
        // The countdown below takes this to -1, so the first light comes in the same tick.
        m_ticksLeft = 0;
    }
    if (!m_taps.empty() && --m_ticksLeft <= 0) {
        showNext();
    }
}

template <class Test>
void CooperationGuide::guideChips(const Test& isGuided) {
    for (int place = 0; place < Party::PLACES; ++place) {
        if (StatusChip* const chip = StatusChip::at(m_run, place)) {
            chip->setGuided(isGuided(place));
        }
    }
}

void CooperationGuide::clear() {
    for (const WeakPointer<Effect>& light : std::exchange(m_lights, {})) {
        if (light) {
            light->end();
        }
    }
    guideChips([](int) { return false; });
}

void CooperationGuide::markChips() {
    // Numbers rise within a cooperation.
    size_t first = m_next;
    // With numbers 0, 0, 1, 0, 1 and m_next at 3, the walk back stops at once because 1 is above
    // 0, and the walk forward takes in the last entry: places 3 and 4 are shown.
    while (first > 0 && m_taps[first - 1].number <= m_taps[first].number) {
        --first;
    }
    size_t end = m_next + 1;
    while (end < m_taps.size() && m_taps[end].number >= m_taps[end - 1].number) {
        ++end;
    }
    const std::span<const GuidedTap> shown(&m_taps[first], end - first);
    guideChips([shown](int place) {
        return std::ranges::find(shown, place, &GuidedTap::place) != shown.end();
    });
}

void CooperationGuide::showNext() {
    constexpr int kPause = 15;
    const int number = m_taps[m_next].number;
    // After the first tap they don't lead anywhere else any more.
    const std::string ending = m_taps.front().number > 0 ? "_loop.ssd" : ".ssd";
    int frames = 0;
    markChips();
    // Lights that are gone are dropped here, or the list would grow with every round.
    std::erase_if(m_lights, [](const WeakPointer<Effect>& light) { return !light; });
    do {
        const GuidedTap& tap = m_taps[m_next];
        if (const StatusChip* const chip = StatusChip::at(m_run, tap.place)) {
            auto* const light =
                m_run.elements->add<Effect>("coop_guide_" + std::to_string(tap.number + 1) + ending,
                                            chip->touchPoint(), ScreenDepth::CooperationGuide);
            m_lights.emplace_back(light);
            frames = std::max(frames, light->frames());
        }
        m_next = (m_next + 1) % m_taps.size();
    } while (m_next > 0 && m_taps[m_next].number == number);
    // The next one follows halfway, and the first one after a pause.
    m_ticksLeft = m_taps[m_next].number > number ? frames / 2 : frames + kPause;
}

}  // namespace Quest
