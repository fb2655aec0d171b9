#pragma once

#include <vector>

#include "battle/data/CharacterRecord.h"
#include "engine/Node.h"

namespace engine {
class Sprite;
}

namespace Quest {

// The health of an enemy whose attribute goes by how much of it is left: a piece of the bar for
// each attribute.
class HealthBands {
public:
    // The names of the pictures' files begin with "picture".
    HealthBands(engine::Node& bar, const std::vector<StaminaTrademark>& bands, float width,
                const std::string& picture);

    // What is left, and what a loss has left behind; from 0 to 1.
    void show(float health, float trail);
    void setVisible(bool isVisible) { m_node->setVisible(isVisible); }
    void setOpacity(int opacity);

private:
    struct Band {
        float from;
        float to;
        engine::Sprite* health;
        engine::Sprite* trail;
    };
    void stretch(engine::Sprite& piece, const Band& band, float value) const;

    engine::Node* m_node;
    float m_width;
    std::vector<Band> m_bands;
};

}  // namespace Quest
