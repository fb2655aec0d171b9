#pragma once

#include <array>
#include <optional>

#include "engine/Sprite.h"
#include "engine/gl/Quad.h"

// How a colour that an animation puts over a part mixes with its picture.
enum class SSColorBlend { Mix, Multiply, Add, Subtract };

// What is drawn of a part in one frame.
struct SSPartPicture {
    engine::Texture* texture = nullptr;
    engine::Rect source;  // points of the texture
    bool isFlippedX = false;
    bool isFlippedY = false;
    int alphaBlend = 0;  // as the files have it: mix, multiply, add, subtract
    float opacity = 1;
    // Without a colour blend the part is drawn in this one.
    engine::Color3 color;
    std::optional<SSColorBlend> colorBlend;
    // Top left, top right, bottom left, bottom right; alpha is the strength.
    std::array<engine::Color4, 4> corners;
};

// Draws one part of an animation.
class SSPartSprite : public engine::Sprite {
public:
    static SSPartSprite* create() { return engine::make<SSPartSprite>(); }
    // Null when the graphics processor refuses it; the part is then drawn without the colours.
    static engine::Program* programOf(SSColorBlend blend);

    // Answers the quad, for changes by setQuad().
    engine::Quad show(const SSPartPicture& picture);
    void draw() override;

private:
    bool m_isTinted = false;
    float m_strength = 1;
};
