/*
 * Holds the labels and the emblem of one alliance, which init sets up and show fills.
 */
#pragma once

#include "engine/Node.h"

namespace engine {
class Sprite;
}
struct AllianceData;
class RZLabelAtlas;
class RZSlideText;

// An alliance in the header of its screens.
class HeaderAlliance : public engine::Node {
public:
    static HeaderAlliance* create();

    bool init() override;
    void show(const AllianceData& alliance);

private:
    // Children.
    RZLabelAtlas* m_level = nullptr;
    RZLabelAtlas* m_bounty = nullptr;
    RZSlideText* m_name = nullptr;
    // Null until the first show, which makes it; later calls replace it.
    engine::Sprite* m_emblem = nullptr;
};
