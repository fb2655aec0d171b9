#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "ui/reward/RewardIcon.h"

namespace rzlayout {
class Layout;
}

// Many rewards at once, with what is to be said about them: a list that scrolls on the plate of a
// reward's popup. It is built from the bottom up.
class RewardList {
public:
    struct Look {
        float height = 210;
        float icon = 38;
        float column = 40;
        float row = 48;
        RewardCount count = RewardCount::Below;
        uint8_t opacity = 255;  // of the ground
    };

    explicit RewardList(float width) : m_width(width) {}
    RewardList(float width, const Look& look) : m_width(width), m_look(look) {}

    // In rows of five, filled from the top.
    void addIcons(const std::vector<RewardContent>& rewards);
    void add(engine::Node* node, float gap = 8);
    void addPicture(const std::string& file);
    void addText(const std::string& text, const rzlayout::Layout& layout, float gap = 0);

    // Its middle lies at its origin; a short list hangs from the upper edge.
    engine::Node* build(int touchPriority) const;

private:
    float m_width;
    Look m_look;
    float m_height = 0;
    std::vector<engine::Ref<engine::Node>> m_items;
};
