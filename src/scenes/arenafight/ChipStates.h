#pragma once

#include <map>

#include "arenafight/state/Fighter.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace engine {
class AtlasLabel;
}

namespace arenafight {

// The signs of what holds for somebody, over his chip, with their seconds. Four have a place; more
// of them take turns. Binds have places of their own.
class ChipStates {
public:
    explicit ChipStates(engine::Node& chip);

    // Once in each tick.
    void follow(const Fighter& fighter);
    // Where a state is shown; the chip's middle for others.
    engine::Point placeOf(State state) const;

private:
    // Children of the node.
    struct Sign {
        RZSSPlayer* icon = nullptr;
        RZSSPlayer* cover = nullptr;            // over the whole chip
        engine::AtlasLabel* seconds = nullptr;  // may be missing
        size_t poisons = 0;
    };

    Sign& signOf(size_t state, const Fighter& fighter);
    void place(Sign& sign, const engine::Point& icon, const engine::Point& seconds, int ticks,
               bool isShown);

    engine::Node* m_node;  // a child of the chip
    std::map<size_t, Sign> m_signs;
    int m_ticks = 0;
};

}  // namespace arenafight
