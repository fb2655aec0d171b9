#pragma once

#include "data/errand/ErrandBook.h"
#include "engine/Node.h"

namespace engine {
class NineSlice;
}
class RZSceneBase;
class RZTextArea;

// What the mascot says, one thing after the other. It rests while the player is busy.
class ErrandBalloon : public engine::Node {
public:
    // Null when there is nothing to say.
    static ErrandBalloon* create(const RZSceneBase& screen);
    bool init(const RZSceneBase& screen);
    using Node::init;

    void update(float dt) override;

private:
    enum class Phase { Resting, Growing, Appearing, Saying, Vanishing, Shrinking };

    float secondsOf(Phase phase) const;
    void begin(Phase phase);
    void show(float share);

    const RZSceneBase* m_screen = nullptr;
    std::vector<ErrandBook::Saying> m_sayings;
    size_t m_current = 0;
    Phase m_phase = Phase::Resting;
    float m_elapsed = 0;
    engine::Size m_size;  // around the present text
    // Children.
    engine::NineSlice* m_frame = nullptr;
    RZTextArea* m_text = nullptr;
};
