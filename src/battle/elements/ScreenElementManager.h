#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "ui/elements/ElementList.h"
#include "ui/elements/ShakeNode.h"

namespace Quest {

class Actor;
class CharacterScElm;

// What makes the whole screen shake.
enum class ScreenShake { Fall, EnemyHit, Tap, FinalTap };

// Owns all that is seen in the battle, and the two layers in which it lies.
class ScreenElementManager {
public:
    explicit ScreenElementManager(BattleRun& run);

    // The element gets the BattleRun before the arguments. It is found at once, but ticks and hears
    // messages only from the next tick on.
    template <class T, class... Arguments>
    T* add(Arguments&&... arguments) {
        return m_elements.add(std::make_unique<T>(m_run, std::forward<Arguments>(arguments)...));
    }

    // The oldest one of the class, or null.
    template <class T>
    T* find() const {
        return m_elements.find<T>();
    }
    template <class T>
    std::vector<T*> all() const {
        return m_elements.all<T>();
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
    void removeEnded() { m_elements.removeEnded(); }
    bool mustShowEveryFrame() const;

    // Takes the place of one that runs.
    void shakeScreen(ScreenShake shake);
    void moveShake() { m_shake.tick(); }
    void endShake() { m_shake.stop(); }

    // Holds both layers.
    engine::Node& node() const { return *m_node; }
    engine::Node& fieldLayer() const { return *m_fieldLayer; }
    engine::Node& screenLayer() const { return *m_screenLayer; }

private:
    BattleRun& m_run;
    engine::Ref<engine::Node> m_node;
    engine::Ref<engine::Node> m_fieldLayer;
    engine::Ref<engine::Node> m_screenLayer;
    ElementList<BaseScreenElement> m_elements;
    std::vector<std::weak_ptr<const int>> m_pauses;
    ShakeNode m_shake;
    int m_ticks = 0;
};

}  // namespace Quest
