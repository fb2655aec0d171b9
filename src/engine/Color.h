#pragma once

#include <cstdint>

namespace engine {

struct Color3 {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;

    friend bool operator==(const Color3&, const Color3&) = default;
};

struct Color4 {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;

    Color3 rgb() const { return {r, g, b}; }
    friend bool operator==(const Color4&, const Color4&) = default;
};

constexpr Color3 kWhite{255, 255, 255};
constexpr Color3 kBlack{0, 0, 0};

// The colour and opacity of a node that has them; ask with dynamic_cast. Opacity is a node's own:
// children keep theirs when a parent fades.
class Tintable {
public:
    virtual ~Tintable() = default;

    virtual Color3 getColor() const = 0;
    virtual void setColor(const Color3& color) = 0;
    virtual uint8_t getOpacity() const = 0;
    virtual void setOpacity(uint8_t opacity) = 0;
};

}  // namespace engine
