#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/ShakeNode.h"

namespace Quest {

class Actor;
class CharacterScElm;

// What makes the whole screen shake.
enum class ScreenShake { Fall, EnemyHit, Tap, FinalTap };

// Owns all that is seen in the battle, and the two layers in which it lies.
class ScreenElementManager {
public:
    explicit ScreenElementManager(BattleRun& run);
    ~ScreenElementManager();

    // The element gets the BattleRun before the arguments. It is found at once, but ticks and hears
    // messages only from the next tick on.
    template <class T, class... Arguments>
    T* add(Arguments&&... arguments) {
        auto element = std::make_unique<T>(m_run, std::forward<Arguments>(arguments)...);
        T* added = element.get();
        m_elements.push_back(std::move(element));
        return added;
    }

    // The oldest one of the class, or null.
    template <class T>
    T* find() const {
        for (const auto& element : m_elements) {
            if (auto* found = as<T>(*element)) {
                return found;
            }
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> all() const {
        std::vector<T*> elements;
        for (const auto& element : m_elements) {
            if (auto* found = as<T>(*element)) {
                elements.push_back(found);
            }
        }
        return elements;
    }
    // Null when the actor isn't on the screen.
    CharacterScElm* character(const Actor& actor) const;

    // Stops, as long as somebody keeps it, what characters were doing when it began. What they
    // begin later goes on.
    using Pause = std::shared_ptr<const int>;
    [[nodiscard]] Pause pause();
    // Whether something that began in that tick has to stand still.
    bool isPaused(int since) const;

    // The newest first.
    void tick();
    // How many there have been.
    int tickCount() const { return m_ticks; }
    // To the oldest first, until one takes it.
    bool message(const Message& message);
    void removeEnded();
    bool mustShowEveryFrame() const;

    // Takes the place of one that runs.
    void shakeScreen(ScreenShake shake);
    void moveShake() { m_shake.tick(); }

    // Holds both layers.
    engine::Node& node() const { return *m_node; }
    engine::Node& fieldLayer() const { return *m_fieldLayer; }
    engine::Node& screenLayer() const { return *m_screenLayer; }

private:
    template <class T>
    static T* as(BaseScreenElement& element) {
        return element.hasEnded() ? nullptr : dynamic_cast<T*>(&element);
    }

    BattleRun& m_run;
    engine::Ref<engine::Node> m_node;
    engine::Ref<engine::Node> m_fieldLayer;
    engine::Ref<engine::Node> m_screenLayer;
    std::vector<std::unique_ptr<BaseScreenElement>> m_elements;
    // Those that have joined stand before the others.
    size_t m_joined = 0;
    std::vector<std::weak_ptr<const int>> m_pauses;
    ShakeNode m_shake;
    int m_ticks = 0;
};

}  // namespace Quest
