#pragma once

#include <string>

#include "engine/Sprite.h"

// Shows a sprite only where a mask's picture is opaque, as large as the mask. Behind it heights
// count downwards: the sprite's place from the mask's upper left corner, its anchor from its own.
class CCMask : public engine::Sprite {
public:
    // Null when either is missing.
    static CCMask* create(engine::Sprite* mask, engine::Sprite* content);
    static CCMask* createFromCorner(const std::string& mask, const std::string& picture,
                                    const engine::Point& place, float scale = 1,
                                    const engine::Point& anchor = {0.5f, 0.5f});
    // The picture's middle lies so far from the mask's.
    static CCMask* createFromMiddle(const std::string& mask, const std::string& picture,
                                    const engine::Point& shift = {}, float scale = 1);
    bool init(engine::Sprite* mask, engine::Sprite* content);
    using Sprite::init;

    void changeObject(engine::Sprite* content);

    void draw() override;

private:
    engine::Ref<engine::Texture> m_mask;
    engine::QuadBuffer m_placed{1};
};
