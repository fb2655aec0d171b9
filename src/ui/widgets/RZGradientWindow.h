#pragma once

#include "engine/Color.h"
#include "engine/NineSlice.h"

namespace engine {
class GradientLayer;
class Sprite;
}  // namespace engine

// The window of every popup: a frame around a gradient, with or without ornaments at its corners. A
// missing picture leaves out the frame, not the window.
class RZGradientWindow : public engine::NineSlice {
public:
    static constexpr engine::Color4 kBottomColor{14, 12, 5, 242};
    static constexpr engine::Color4 kTopColor{79, 65, 28, 242};

    static RZGradientWindow* createNormalGradientWindow(const engine::Size& size,
                                                        const engine::Color4& start = kBottomColor,
                                                        const engine::Color4& end = kTopColor);
    static RZGradientWindow* createDecorationGradientWindow(
        const engine::Size& size, const engine::Color4& start = kBottomColor,
        const engine::Color4& end = kTopColor);
    static RZGradientWindow* createSmallWindow(const engine::Size& size = {});
    static RZGradientWindow* createSmallDecorationWindow(const engine::Size& size = {});

    using NineSlice::init;
    bool init() override { return init(kBottomColor, kTopColor, {0, 1}, {}); }
    // The start colour stands at the bottom when the direction is (0, 1).
    bool init(const engine::Color4& start, const engine::Color4& end,
              const engine::Point& direction, const engine::Size& size);
    bool initSmallSize(const engine::Size& size = {});

    // How far the gradient stays from the edges.
    void setFrameLineSize(float width, float height);
    // The corner ornaments, in the size that fits the frame.
    void setDecoration();

    void setContentSize(const engine::Size& size) override;
    // Fades what the window holds, not the frame.
    void setBaseOpacity(uint8_t opacity);

private:
    struct Frame;
    static const Frame kNormal;
    static const Frame kSmall;

    bool initWithFrame(const Frame& frame, const engine::Color4& start, const engine::Color4& end,
                       const engine::Point& direction, const engine::Size& size);

    const Frame* m_frame = nullptr;
    engine::Size m_frameLine;
    // Children; the ornaments stand at the top left, top right, bottom left and bottom right.
    engine::GradientLayer* m_gradient = nullptr;
    engine::Sprite* m_ornaments[4] = {};
};
