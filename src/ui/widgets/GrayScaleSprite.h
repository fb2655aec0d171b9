#pragma once

#include "engine/Sprite.h"

// A picture without its colours.
class GrayScaleSprite : public engine::Sprite {
public:
    // Null when the picture can't be loaded.
    static GrayScaleSprite* create(const std::string& fileName);
    bool initWithFile(const std::string& fileName) override;
};

// The white shape of a picture.
class ColorBlendSprite : public engine::Sprite {
public:
    static ColorBlendSprite* create(const std::string& fileName);
    void draw() override;
};
