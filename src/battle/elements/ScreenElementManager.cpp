/*
 * Keeps the battle's elements in one list, hands ticks and messages on to them, and hangs the
 * field layer under the screen layer in one node. Its count of ticks is also the clock for pauses:
 * pause() notes the count, and isPaused() compares it with the tick in which something began.
 */
#include "battle/elements/ScreenElementManager.h"

#include <algorithm>

#include "battle/characters/CharacterScElm.h"

namespace Quest {

ScreenElementManager::ScreenElementManager(BattleRun& run)
    : m_run(run),
      m_node(engine::Node::create()),
      m_fieldLayer(engine::Node::create()),
      m_screenLayer(engine::Node::create()) {
    m_node->addChild(m_fieldLayer, 0);
    m_node->addChild(m_screenLayer, 1);
}

CharacterScElm* ScreenElementManager::character(const Actor& actor) const {
    return m_elements.find<CharacterScElm>(
        [&actor](const CharacterScElm& character) { return &character.actor() == &actor; });
}

ScreenElementManager::Pause ScreenElementManager::pause() {
    auto pause = std::make_shared<const int>(m_ticks);
    // Nobody reports the end of a pause, it ends with its last owner. Without this the list would
    // grow with each new one.
    std::erase_if(m_pauses, [](const auto& known) { return known.expired(); });
    m_pauses.push_back(pause);
    return pause;
}

bool ScreenElementManager::isPaused(int since) const {
    return std::any_of(m_pauses.begin(), m_pauses.end(), [since](const auto& known) {
        const Pause pause = known.lock();
        // Under a pause made at count 6, what began at 5 stands still and what began at 6 goes on.
        return pause && *pause > since;
    });
}

void ScreenElementManager::tick() {
    m_elements.tick();
    // What has begun by now is older than a pause that comes before the next tick.
    ++m_ticks;
}

bool ScreenElementManager::message(const Message& message) {
    return m_elements.offer([&message](BaseScreenElement& element) {
        // A hidden element is passed over, so the message reaches the next one.
        return element.isVisible() && element.message(message);
    });
}

void ScreenElementManager::shakeScreen(ScreenShake shake) {
    const auto look = [shake]() -> Shake {
        switch (shake) {
        case ScreenShake::Fall: return {ShakeType::Alternate, {4}, 6, 6, true};
        case ScreenShake::EnemyHit: return {ShakeType::Alternate, {2}, 1, 1};
        case ScreenShake::Tap: return {ShakeType::Alternate, {2}, 4, 4};
        case ScreenShake::FinalTap: return {ShakeType::Alternate, {4}, 8, 8};
        }
        return {};
    };
    // Shakes the node above both layers, while Scenery shakes the field layer alone.
    m_shake.start(m_node, look());
}

bool ScreenElementManager::mustShowEveryFrame() const {
    return m_elements.any(
        [](const BaseScreenElement& element) { return element.showsEveryFrame(); });
}

}  // namespace Quest
