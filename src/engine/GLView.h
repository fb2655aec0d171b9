#pragma once

#include <map>
#include <optional>

#include "engine/Geometry.h"
#include "engine/Touch.h"
#include "engine/TouchDispatcher.h"

namespace engine {

// The surface that the host gives: its size, the design space's place in it, and its touches. The
// design space is shown whole and centred; bars are left over at two sides.
class GLView {
public:
    static GLView& instance();

    // Pixels.
    const Size& getFrameSize() const { return m_frameSize; }
    void setFrameSize(float width, float height);
    // Points.
    const Size& getDesignSize() const { return m_designSize; }
    void setDesignSize(const Size& size);
    // Pixels for each point.
    float getScale() const { return m_scale; }
    // The design space in the frame, in pixels from the bottom left.
    const Rect& getViewport() const { return m_viewport; }
    // How much of the lower bar the viewport is shifted up by, and the pixels that this makes.
    void setVerticalShift(float factor);
    float getHeightMargin() const { return m_heightMargin; }

    // What is drawn into, when it is not the frame: where the points lie in it, and the pixels for
    // each of them.
    struct Target {
        Rect viewport;
        float scale;
    };
    const std::optional<Target>& getTarget() const { return m_target; }
    void setTarget(const std::optional<Target>& target) { m_target = target; }
    void applyViewport() const;
    // Whether nobody looks at the frame, so only what is drawn into textures has to be there.
    bool isUnseen() const { return m_isUnseen && !m_target; }
    void setUnseen(bool isUnseen) { m_isUnseen = isUnseen; }

    // Clips what is drawn to a rectangle in points; nothing clips without one.
    const std::optional<Rect>& getScissor() const { return m_scissor; }
    void setScissor(const std::optional<Rect>& rect);

    // The host's touches: ids, and pixels from the top left.
    void touchesBegan(int count, const int* ids, const float* xs, const float* ys);
    void touchesMoved(int count, const int* ids, const float* xs, const float* ys);
    void touchesEnded(int count, const int* ids, const float* xs, const float* ys);
    void touchesCancelled(int count, const int* ids, const float* xs, const float* ys);
    // Called when another screen or popup is there: the second of two quick taps was still meant
    // for what stood there before.
    void dropSecondTap();
    // Notes that the back key is pressed; false for the second of two quick presses.
    bool takeBackKey();
    // Something has come over the screen: what fingers were doing there ends without effect, but
    // for one that is just landing.
    void dropTouches();
    // How often that happened: whoever acts a moment after a tap sees whether it still counts.
    int countDrops() const { return m_drops; }
    // For hosts that lose the screen and don't tell about the fingers.
    void cancelTouches();

private:
    void updateViewport();
    Point toDesign(float x, float y) const;
    bool isSecondTap(const Point& place) const;
    void goOn(TouchDispatcher::Phase phase, int count, const int* ids, const float* xs,
              const float* ys);

    Size m_frameSize{640, 960};
    Size m_designSize{320, 480};
    Rect m_viewport{0, 0, 640, 960};
    float m_scale = 2;
    float m_verticalShift = 0;
    float m_heightMargin = 0;
    std::optional<Target> m_target;
    bool m_isUnseen = false;
    std::optional<Rect> m_scissor;
    std::map<int, Ref<Touch>> m_touches;
    int m_drops = 0;
    // Where a finger came down last, since the last change and before it.
    std::optional<Point> m_lastTouch;
    std::optional<Point> m_touchBefore;
    int64_t m_secondTapEnd = 0;  // by the monotonic clock
};

// Clips to a rectangle for the life of the object. Inside another one only the common part is
// drawn; the outer one holds again afterwards.
class ScissorScope {
public:
    explicit ScissorScope(const Rect& inPoints);
    ~ScissorScope();
    ScissorScope(const ScissorScope&) = delete;
    ScissorScope& operator=(const ScissorScope&) = delete;

private:
    std::optional<Rect> m_outer;
};

}  // namespace engine
