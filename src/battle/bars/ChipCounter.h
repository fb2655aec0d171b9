#pragma once

#include "engine/Color.h"
#include "engine/Node.h"

namespace engine {
class AtlasLabel;
class Sprite;
}  // namespace engine

namespace Quest {

// The turns that are left of something, beside a small sign on a chip.
class ChipCounter {
public:
    struct Look {
        // Where the sign ends and the number begins.
        engine::Point place;
        int depth = 0;
        const char* sign = "quest_frame_count.png";
        const char* digits = "font_number_16.png";
        engine::Size digit{8, 13};
        float scale = 1;
    };

    ChipCounter(engine::Node& chip, const Look& look);

    // Hidden when none are left.
    void show(int turns);
    void setColor(const engine::Color3& color);

private:
    engine::Sprite* m_sign;
    engine::AtlasLabel* m_number;
    int m_shown = 0;
};

}  // namespace Quest
