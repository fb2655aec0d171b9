#include "battle/elements/ScreenElementManager.h"

#include <algorithm>
#include <functional>
#include <iterator>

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

ScreenElementManager::~ScreenElementManager() {
    // One that goes may still ask for those before it.
    while (!m_elements.empty()) {
        m_elements.pop_back();
    }
}

CharacterScElm* ScreenElementManager::character(const Actor& actor) const {
    for (const auto& element : m_elements) {
        auto* character = as<CharacterScElm>(*element);
        if (character && &character->actor() == &actor) {
            return character;
        }
    }
    return nullptr;
}

ScreenElementManager::Pause ScreenElementManager::pause() {
    auto pause = std::make_shared<const int>(m_ticks);
    std::erase_if(m_pauses, [](const auto& known) { return known.expired(); });
    m_pauses.push_back(pause);
    return pause;
}

bool ScreenElementManager::isPaused(int since) const {
    return std::any_of(m_pauses.begin(), m_pauses.end(), [since](const auto& known) {
        const Pause pause = known.lock();
        return pause && *pause > since;
    });
}

void ScreenElementManager::tick() {
    ++m_ticks;
    m_joined = m_elements.size();
    for (size_t i = m_joined; i > 0; --i) {
        m_elements[i - 1]->tick();
    }
}

bool ScreenElementManager::message(const Message& message) {
    for (size_t i = 0; i < m_joined; ++i) {
        BaseScreenElement& element = *m_elements[i];
        if (element.isVisible() && !element.hasEnded() && element.message(message)) {
            return true;
        }
    }
    return false;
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
    m_shake.start(m_node, look());
}

bool ScreenElementManager::mustShowEveryFrame() const {
    return std::any_of(m_elements.begin(), m_elements.end(),
                       [](const auto& element) { return element->showsEveryFrame(); });
}

void ScreenElementManager::removeEnded() {
    const auto hasEnded = [](const auto& element) { return element->hasEnded(); };
    m_joined -= std::count_if(m_elements.begin(), m_elements.begin() + m_joined, hasEnded);
    const auto firstGone =
        std::stable_partition(m_elements.begin(), m_elements.end(), std::not_fn(hasEnded));
    // What goes may add others, so it leaves the list first.
    const std::vector gone(std::make_move_iterator(firstGone),
                           std::make_move_iterator(m_elements.end()));
    m_elements.erase(firstGone, m_elements.end());
}

}  // namespace Quest
