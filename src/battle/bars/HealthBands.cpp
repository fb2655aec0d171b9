/*
 * Cuts the bar into bands, each with two pieces of the same picture: one for the health and a
 * fainter one for the trail. show() stretches every piece to the part of its band that the value
 * covers.
 */
#include "battle/bars/HealthBands.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/elements/Parts.h"

namespace Quest {

HealthBands::HealthBands(engine::Node& bar, const std::vector<StaminaTrademark>& bands, float width,
                         const std::string& picture)
    : m_node(engine::Node::create()), m_width(width) {
    // Shifted by half the width, so that x counts from the left end and a share times the width is
    // a place on the bar.
    m_node->setPosition({-width / 2, 0});
    bar.addChild(m_node, 30);
    const auto add = [&](int attribute, int depth) {
        engine::Sprite* const piece = addPicture(
            *m_node, picture + std::to_string(std::clamp(attribute, 1, 5)) + ".png", {}, depth);
        piece->setAnchorPoint({0, 0.5f});
        return piece;
    };
    // The health lies at depth 1, above the trail at 0, so the trail is seen only where it reaches
    // further.
    for (const StaminaTrademark& band : bands) {
        m_bands.push_back({std::clamp(static_cast<float>(band.rateBottom), 0.0f, 1.0f),
                           std::clamp(static_cast<float>(band.rateTop), 0.0f, 1.0f),
                           add(band.trademarkId, 1), add(band.trademarkId, 0)});
    }
    setOpacity(255);
}

void HealthBands::stretch(engine::Sprite& piece, const Band& band, float value) const {
    // For a band from 0.5 to 1, a width of 200 and a value of 0.75, the piece begins at 100 and is
    // 50 long. A value below the band gives length 0 and hides it.
    const float length = std::max(0.0f, std::min(value, band.to) - band.from);
    piece.setVisible(length > 0);
    piece.setPosition({band.from * m_width, 0});
    // The lower limit of 1 keeps a picture without width from dividing by zero.
    piece.setScaleX(length * m_width / std::max(1.0f, piece.getContentSize().width));
}

void HealthBands::show(float health, float trail) {
    for (const Band& band : m_bands) {
        stretch(*band.health, band, health);
        stretch(*band.trail, band, trail);
    }
}

void HealthBands::setOpacity(int opacity) {
    for (const Band& band : m_bands) {
        band.health->setOpacity(static_cast<uint8_t>(opacity));
        band.trail->setOpacity(static_cast<uint8_t>(opacity / 2));
    }
}

}  // namespace Quest
