/*
 * Fits the design space into the frame and turns the host's touches into touches in design points.
 * A change of frame, design size or shift recomputes one scale and viewport, which drawing,
 * clipping and touch conversion then share. A touch object is known by its id from its landing
 * until it ends, is cancelled or is dropped, and the dispatcher is told of these phases.
 */
#include "engine/GLView.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>

#include "engine/Director.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Clock.h"

namespace engine {

GLView& GLView::instance() {
    static auto& view = *new GLView();
    return view;
}

void GLView::setFrameSize(float width, float height) {
    m_frameSize = {width, height};
    updateViewport();
}

void GLView::setDesignSize(const Size& size) {
    m_designSize = size;
    updateViewport();
}

void GLView::setVerticalShift(float factor) {
    m_verticalShift = factor;
    updateViewport();
}

// The smaller ratio lets both sides fit. A frame of 1080 x 1920 and a design of 320 x 480 give a
// scale of 3.375 and a height of 1620, so each bar is 150; a shift of 0.5 lifts the viewport by 75
// to y = 225. Neither design side may be 0.
void GLView::updateViewport() {
    m_scale =
        std::min(m_frameSize.width / m_designSize.width, m_frameSize.height / m_designSize.height);
    const Size size = m_designSize * m_scale;
    const float bar = (m_frameSize.height - size.height) / 2;
    m_heightMargin = bar * m_verticalShift;
    m_viewport = {(m_frameSize.width - size.width) / 2, bar + m_heightMargin, size.width,
                  size.height};
    Director& director = Director::instance();
    director.setProjection(director.getProjection());
}

void GLView::applyViewport() const {
    const Rect& viewport = m_target ? m_target->viewport : m_viewport;
    glViewport(std::lround(viewport.x), std::lround(viewport.y), std::lround(viewport.width),
               std::lround(viewport.height));
}

void GLView::setScissor(const std::optional<Rect>& rect) {
    // What was drawn so far has to go out under the old clip.
    Renderer::instance().flush();
    m_scissor = rect;
    if (!rect) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    const auto [viewport, scale] = m_target.value_or(Target{m_viewport, m_scale});
    // Neighbouring rectangles meet at the same pixel.
    const long left = std::lround(viewport.x + rect->minX() * scale);
    const long bottom = std::lround(viewport.y + rect->minY() * scale);
    const long right = std::lround(viewport.x + rect->maxX() * scale);
    const long top = std::lround(viewport.y + rect->maxY() * scale);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, std::max(right - left, 0L), std::max(top - bottom, 0L));
}

// The result counts y downwards from the top of the design space, as the host does. The viewport
// counts from the bottom, so the bar above it is worked out first.
Point GLView::toDesign(float x, float y) const {
    const float topBar = m_frameSize.height - m_viewport.maxY();
    return {(x - m_viewport.x) / m_scale, (y - topBar) / m_scale};
}

void GLView::dropSecondTap() {
    constexpr int64_t kMilliseconds = 300;
    // With no touch since the last change, the earlier place is kept and only its time starts
    // anew.
    if (m_lastTouch) {
        m_touchBefore = std::exchange(m_lastTouch, {});
    }
    m_secondTapEnd = Clock::monotonicMilliseconds() + kMilliseconds;
}

bool GLView::isSecondTap(const Point& place) const {
    constexpr float kNear = 30;
    return m_touchBefore && place.distance(*m_touchBefore) < kNear &&
           Clock::monotonicMilliseconds() < m_secondTapEnd;
}

// A second press is refused only if dropSecondTap() ran in between, since that is what moves the
// first one to m_touchBefore.
bool GLView::takeBackKey() {
    // The key counts as a finger that comes down where no other one can.
    constexpr Point kPlace{-1000, -1000};
    if (isSecondTap(kPlace)) {
        return false;
    }
    m_lastTouch = kPlace;
    return true;
}

void GLView::touchesBegan(int count, const int* ids, const float* xs, const float* ys) {
    std::vector<Ref<Touch>> landed;
    TouchSet touches;
    for (int i = 0; i < count; ++i) {
        const Point place = toDesign(xs[i], ys[i]);
        // A finger that is down already can't land.
        if (m_touches.contains(ids[i]) || isSecondTap(place)) {
            continue;
        }
        m_lastTouch = place;
        landed.push_back(Ref<Touch>::adopt(new Touch(ids[i], place)));
        touches.push_back(landed.back());
    }
    TouchDispatcher::instance().dispatch(TouchDispatcher::Phase::Began, touches);
    // Entered only after the dispatch: a handler that calls dropTouches() then doesn't cancel the
    // touch it is just hearing of.
    for (const Ref<Touch>& touch : landed) {
        m_touches.emplace(touch->getId(), touch);
    }
}

void GLView::touchesMoved(int count, const int* ids, const float* xs, const float* ys) {
    goOn(TouchDispatcher::Phase::Moved, count, ids, xs, ys);
}

void GLView::touchesEnded(int count, const int* ids, const float* xs, const float* ys) {
    goOn(TouchDispatcher::Phase::Ended, count, ids, xs, ys);
}

void GLView::touchesCancelled(int count, const int* ids, const float* xs, const float* ys) {
    goOn(TouchDispatcher::Phase::Cancelled, count, ids, xs, ys);
}

void GLView::dropTouches() {
    // The count is raised and the map emptied before the dispatch, so handlers see the new count
    // and a nested call finds nothing to cancel twice.
    ++m_drops;
    TouchSet touches;
    for (const auto& [id, touch] : std::exchange(m_touches, {})) {
        // Whoever is hearing of the touch right now goes on with it.
        touches.push_back(autoreleased(touch));
    }
    TouchDispatcher::instance().dispatch(TouchDispatcher::Phase::Cancelled, touches);
}

void GLView::cancelTouches() {
    dropTouches();
    m_lastTouch = m_touchBefore = {};
}

// Unknown ids are skipped, such as those of dropped fingers that are still down. For an end or a
// cancel the touch leaves the map before the dispatch, and kept holds it until the handlers are
// done.
void GLView::goOn(TouchDispatcher::Phase phase, int count, const int* ids, const float* xs,
                  const float* ys) {
    std::vector<Ref<Touch>> kept;
    TouchSet touches;
    for (int i = 0; i < count; ++i) {
        const auto known = m_touches.find(ids[i]);
        if (known == m_touches.end()) {
            continue;
        }
        known->second->moveTo(toDesign(xs[i], ys[i]));
        kept.push_back(known->second);
        touches.push_back(known->second);
        if (phase != TouchDispatcher::Phase::Moved) {
            m_touches.erase(known);
        }
    }
    TouchDispatcher::instance().dispatch(phase, touches);
}

// Rectangles without a common part give an empty clip, which hides everything, and not a missing
// one, which would show it.
ScissorScope::ScissorScope(const Rect& inPoints) : m_outer(GLView::instance().getScissor()) {
    GLView::instance().setScissor(m_outer ? m_outer->intersection(inPoints) : inPoints);
}

ScissorScope::~ScissorScope() {
    GLView::instance().setScissor(m_outer);
}

}  // namespace engine
