#pragma once

#include <vector>

#include "engine/Node.h"

class RZLabelAtlas;
class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// What a member is under, shown on its chip with the turns that are left.
class ChipMarks {
public:
    explicit ChipMarks(engine::Node& chip);

    // Once a tick.
    void update(const Actor& actor);

private:
    struct Badge {
        RZSSPlayer* player = nullptr;
        RZLabelAtlas* number = nullptr;
        int shown = 0;
    };
    void showBadges(const Actor& actor);
    void openBadge(size_t kind);
    void closeBadge(Badge& badge);
    void showCounter(const Actor& actor);

    engine::Node& m_chip;
    // One for each kind that there is; see the table.
    std::vector<Badge> m_badges;

    // Several counters take turns in one corner.
    engine::Sprite* m_frame = nullptr;
    RZLabelAtlas* m_number = nullptr;
    size_t m_counter = 0;
    int m_counterTicks = 0;
    std::pair<size_t, int> m_shownCounter{0, 0};
};

}  // namespace Quest
