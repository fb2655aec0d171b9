#pragma once

#include "engine/Sprite.h"

// Shows a sprite only where a mask's picture is opaque, as large as the mask. The sprite keeps its
// place, counted from the mask's lower left corner.
class CCMask : public engine::Sprite {
public:
    // Null when either is missing.
    static CCMask* create(engine::Sprite* mask, engine::Sprite* content);
    bool init(engine::Sprite* mask, engine::Sprite* content);
    using Sprite::init;

    void changeObject(engine::Sprite* content);

    void draw() override;

private:
    engine::Ref<engine::Texture> m_mask;
    engine::QuadBuffer m_placed{1};
};
