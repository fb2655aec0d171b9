#pragma once

#include "engine/Node.h"
#include "text/FontCodes.h"

struct VoyageLevel;

// What a level of a voyage's quest demands, on a plate.
class VoyageLevelRow : public engine::Node {
public:
    // The first is always among the chosen ones.
    enum class Use { First, Chosen, Offered, Result };
    static constexpr engine::Size SIZE{256, 56};

    static VoyageLevelRow* create(const VoyageLevel& level, Use use);
    bool init(const VoyageLevel& level, Use use);
    using Node::init;

    // Chooses or drops the level; null where that can't be.
    engine::Node* getButton() const { return m_button; }

    // The harder, the more it warns.
    static FontCodes::FONT_COLOR colorOf(int level);

private:
    engine::Node* m_button = nullptr;  // a child
};
