#pragma once

#include <vector>

#include "engine/Node.h"

// The numbers are those of the server's quests.
enum class ShakeType {
    None = 0,
    Alternate,
    RandomAlternate,  // another width each time
    RandomAround,
    RandomOneSided,
    Sweep,
};

// In ticks and points.
struct Shake {
    ShakeType type = ShakeType::None;
    std::vector<int> durations;  // of one cycle after the other
    int width = 0;
    int height = 0;
    bool fades = false;
    // Before each cycle, in turn.
    std::vector<int> pauses = {};
    bool repeats = false;
};

// Shakes a node about wherever it stands; several on one node add up.
class ShakeNode {
public:
    ~ShakeNode() { rest(); }

    // Takes the place of one that runs. What is held stays where it is on the screen; it lies
    // below the node.
    void start(engine::Node* node, const Shake& shake,
               const std::vector<engine::Ref<engine::Node>>& held = {});
    void stop();
    void tick();

    bool isRunning() const { return static_cast<bool>(m_node); }
    void suspend();
    void resume() { m_isSuspended = false; }

private:
    engine::Point offsetAt(int tick);
    void rest() { moveTo({}); }
    void moveTo(const engine::Point& offset);

    engine::Ref<engine::Node> m_node;
    std::vector<engine::Ref<engine::Node>> m_held;
    Shake m_shake;
    size_t m_cycle = 0;
    int m_waited = 0;
    bool m_isWaiting = false;
    int m_tick = 0;
    engine::Point m_offset;
    bool m_isSuspended = false;
};
