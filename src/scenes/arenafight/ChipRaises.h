#pragma once

#include <array>
#include <vector>

#include "arenafight/state/Fighter.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace arenafight {

// What rises and falls for somebody, under his chip: five values at a time.
class ChipRaises {
public:
    using Values = std::array<int, FighterLog::RAISES>;

    explicit ChipRaises(engine::Node& chip);

    // Once in each tick. A change flashes at its value.
    void follow(const Fighter& fighter, const Values& values);
    // Where a value is shown; the chip's middle for those that aren't.
    static engine::Point placeOf(int raise);
    static engine::Point placeOf(State halved);

private:
    void flashChanges(const Values& values);

    engine::Node* m_node;  // children of the chip
    engine::Node* m_flashNode;
    std::vector<RZSSPlayer*> m_halved;
    std::vector<RZSSPlayer*> m_flashes;
    std::vector<int> m_shown;
    Values m_values{};
    bool m_hasValues = false;
    int m_ticks = 0;
};

}  // namespace arenafight
