#pragma once

#include "engine/ColorLayer.h"

// A see-through panel that fades together with opaque nodes: the alpha of its colour stays its
// most, whatever opacity it is given.
class RZAlphaLayer : public engine::ColorLayer {
public:
    static RZAlphaLayer* create(const engine::Color4& color, const engine::Size& size);

    bool initWithColor(const engine::Color4& color, const engine::Size& size) override;
    using ColorLayer::initWithColor;
    void setOpacity(uint8_t opacity) override;

private:
    uint8_t m_baseAlpha = 255;
};
