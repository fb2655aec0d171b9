/*
 * Scales each opacity by the alpha of the layer's colour.
 */
#include "ui/widgets/RZAlphaLayer.h"

RZAlphaLayer* RZAlphaLayer::create(const engine::Color4& color, const engine::Size& size) {
    return engine::makeBy<RZAlphaLayer>(
        [&](RZAlphaLayer* layer) { return layer->initWithColor(color, size); });
}

bool RZAlphaLayer::initWithColor(const engine::Color4& color, const engine::Size& size) {
    // At 255 setOpacity passes values on unchanged, so an opacity set during the base
    // initialisation isn't scaled twice.
    m_baseAlpha = 255;
    const bool isMade = ColorLayer::initWithColor(color, size);
    m_baseAlpha = color.a;
    return isMade;
}

void RZAlphaLayer::setOpacity(uint8_t opacity) {
    // With a base alpha of 128, opacity 255 gives 128 and opacity 128 gives 64.
    ColorLayer::setOpacity(static_cast<uint8_t>(opacity * m_baseAlpha / 255));
}
