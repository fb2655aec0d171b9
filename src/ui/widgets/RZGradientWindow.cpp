/*
 * Builds a popup window from a stretched frame picture, a gradient inside it and up to four corner
 * ornaments. The factories and init overloads choose one of two Frame records and meet in
 * initWithFrame, which keeps the record for later. All placing is done in setContentSize, so the
 * methods that change the frame line or add ornaments call it again with the present size.
 */
#include "ui/widgets/RZGradientWindow.h"

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color4;
using engine::Point;
using engine::Size;

// The pictures and measures that belong to one style of window. m_frame points at one of the two
// static records, so nothing has to free it.
struct RZGradientWindow::Frame {
    const char* image;
    float side;
    float corner;
    float line;
    // How far the ornaments stick out sideways.
    float ornamentOffset;
    const char* ornaments[4];
};

const RZGradientWindow::Frame RZGradientWindow::kNormal{
    "common_popup_frame_9_image_01.png",
    12,
    6,
    5,
    4,
    {"common_popup_frame_line_top_ornament_left_01.png",
     "common_popup_frame_line_top_ornament_right_01.png",
     "common_popup_frame_line_down_ornament_left_01.png",
     "common_popup_frame_line_down_ornament_right_01.png"}};

const RZGradientWindow::Frame RZGradientWindow::kSmall{
    "common_popup_frame_9_image_02.png",
    8,
    4,
    3,
    3,
    {"common_popup_frame_line_top_ornament_left_02.png",
     "common_popup_frame_line_top_ornament_right_02.png",
     "common_popup_frame_line_down_ornament_left_02.png",
     "common_popup_frame_line_down_ornament_right_02.png"}};

RZGradientWindow* RZGradientWindow::createNormalGradientWindow(const Size& size,
                                                               const Color4& start,
                                                               const Color4& end) {
    return engine::make<RZGradientWindow>(start, end, Point{0, 1}, size);
}

RZGradientWindow* RZGradientWindow::createDecorationGradientWindow(const Size& size,
                                                                   const Color4& start,
                                                                   const Color4& end) {
    RZGradientWindow* window = createNormalGradientWindow(size, start, end);
    // Needs the finished window, as the ornaments' names come from the m_frame that init has set.
    window->setDecoration();
    return window;
}

RZGradientWindow* RZGradientWindow::createSmallWindow(const Size& size) {
    return engine::makeBy<RZGradientWindow>(&RZGradientWindow::initSmallSize, size);
}

RZGradientWindow* RZGradientWindow::createSmallDecorationWindow(const Size& size) {
    RZGradientWindow* window = createSmallWindow(size);
    window->setDecoration();
    return window;
}

bool RZGradientWindow::init(const Color4& start, const Color4& end, const Point& direction,
                            const Size& size) {
    return initWithFrame(kNormal, start, end, direction, size);
}

bool RZGradientWindow::initSmallSize(const Size& size) {
    return initWithFrame(kSmall, kBottomColor, kTopColor, {0, 1}, size);
}

bool RZGradientWindow::initWithFrame(const Frame& frame, const Color4& start, const Color4& end,
                                     const Point& direction, const Size& size) {
    // The whole square picture is used, and a patch of 0.1 at its middle is what stretches: with
    // side 12 and corner 6, the corners keep their shape at every window size.
    NineSlice::init(frame.image, {0, 0, frame.side, frame.side},
                    {frame.corner, frame.corner, 0.1f, 0.1f});
    m_frame = &frame;
    m_frameLine = {frame.line, frame.line};
    m_gradient = engine::GradientLayer::create(start, end, direction);
    addChild(m_gradient, 0);
    // Comes last, since it lays out the gradient made above. An empty size falls back to the frame
    // picture's own, 12 by 12 for the normal frame and 8 by 8 for the small one.
    setContentSize(size == Size() ? Size{frame.side, frame.side} : size);
    return true;
}

void RZGradientWindow::setFrameLineSize(float width, float height) {
    m_frameLine = {width, height};
    // The size stays the same; the call only lays out the gradient with the new line.
    setContentSize(getContentSize());
}

void RZGradientWindow::setDecoration() {
    for (int i = 0; i < 4; ++i) {
        // A second call adds no second set of ornaments.
        if (!m_ornaments[i]) {
            m_ornaments[i] = UtilityForLayout::safeCreateForCCSprite(m_frame->ornaments[i]);
            addChild(m_ornaments[i], 0);
        }
    }
    setContentSize(getContentSize());
}

void RZGradientWindow::setContentSize(const Size& size) {
    NineSlice::setContentSize(size);
    // There is no gradient yet if the base class sets a size during its own init.
    if (!m_gradient) {
        return;
    }
    // A window of 300 by 200 with a frame line of 5 gets a gradient of 290 by 190 at (5, 5).
    m_gradient->setContentSize(
        {size.width - 2 * m_frameLine.width, size.height - 2 * m_frameLine.height});
    m_gradient->setPosition({m_frameLine.width, m_frameLine.height});
    for (int i = 0; i < 4; ++i) {
        if (engine::Sprite* ornament = m_ornaments[i]) {
            const Size& own = ornament->getContentSize();
            // The ornament's middle, counted from the window's side: one 20 wide with an offset of
            // 4 has it at 6, so it reaches 4 beyond the edge. The right side mirrors this.
            const float x = own.width / 2 - m_frame->ornamentOffset;
            // Follows the order of the names in Frame: even indices are left, the first two are
            // top.
            const bool isLeft = i % 2 == 0;
            const bool isTop = i < 2;
            ornament->setPosition({isLeft ? x : size.width - x,
                                   isTop ? size.height - own.height / 2 : own.height / 2});
        }
    }
}

void RZGradientWindow::setBaseOpacity(uint8_t opacity) {
    for (engine::Node* child : getChildren()) {
        // A child that can't be tinted is passed over together with everything below it.
        if (auto* tintable = dynamic_cast<engine::Tintable*>(child)) {
            tintable->setOpacity(opacity);
            UtilityForKorvel::setOpacityRecursive(child, opacity);
        }
    }
}
