/*
 * Shows a text in a fixed box and, when it is higher than the box, moves it upwards round after
 * round. rebuild() lays the text out at the box's width whenever text, size or style is set.
 * excess() then decides the rest: above zero, the text starts below the box, update() works out
 * its place from the frames elapsed and visit() clips it; otherwise it rests where restingPlace()
 * says. The rounds run only after startInnerScheduler(), which needs init() before it.
 */
#include "ui/scroll/RZVerticalSlideText.h"

#include <cmath>

#include "engine/GLView.h"
#include "ui/layout/Layout.h"
#include "ui/richtext/RZTextParser.h"

using engine::Rect;
using engine::Size;

namespace {

RZTextArea::Style styleOf(const rzlayout::Layout& layout, FontCodes::FONT_COLOR color) {
    return {.pattern = layout.getFontPattern(),
            .color = color,
            .alignment = layout.getAlignment(),
            .verticalAlignment = layout.getVerticalAlignment(),
            .lineSpace = 2,
            .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()};
}

// Serves both classes: T's own create() with size and style makes the right type, and the layout's
// rectangle becomes the box.
template <class T>
T* createInPlace(const std::string& text, const rzlayout::Layout& layout,
                 FontCodes::FONT_COLOR color) {
    T* slideText = T::create(text, layout.getRect().size(), styleOf(layout, color));
    slideText->setPosition(layout.getPoint());
    return slideText;
}

}  // namespace

RZVerticalSlideText* RZVerticalSlideText::create(const std::string& text, const Size& size,
                                                 const RZTextArea::Style& style) {
    return engine::make<RZVerticalSlideText>(text, size, style);
}

RZVerticalSlideText* RZVerticalSlideText::create(const std::string& text,
                                                 const rzlayout::Layout& layout) {
    return create(text, layout, layout.getFontColor());
}

RZVerticalSlideText* RZVerticalSlideText::create(const std::string& text,
                                                 const rzlayout::Layout& layout, FONT_COLOR color) {
    return createInPlace<RZVerticalSlideText>(text, layout, color);
}

RZVerticalSlideAlignmentText* RZVerticalSlideAlignmentText::create(const std::string& text,
                                                                   const Size& size,
                                                                   const RZTextArea::Style& style) {
    return engine::make<RZVerticalSlideAlignmentText>(text, size, style);
}

RZVerticalSlideAlignmentText* RZVerticalSlideAlignmentText::create(const std::string& text,
                                                                   const rzlayout::Layout& layout) {
    return createInPlace<RZVerticalSlideAlignmentText>(text, layout, layout.getFontColor());
}

bool RZVerticalSlideText::init(const std::string& text, const Size& size,
                               const RZTextArea::Style& style) {
    m_text = text;
    m_style = style;
    setContentSize(size);
    rebuild();
    return true;
}

void RZVerticalSlideText::setSize(int width, int height) {
    setContentSize({static_cast<float>(width), static_cast<float>(height)});
    rebuild();
}

void RZVerticalSlideText::setLineSpace(float space) {
    m_style.lineSpace = space;
    rebuild();
}

void RZVerticalSlideText::setPlainText(bool isPlain) {
    m_style.isPlain = isPlain;
    rebuild();
}

float RZVerticalSlideText::excess() const {
    return m_textArea->getContentSize().height - getContentSize().height;
}

void RZVerticalSlideText::rebuild() {
    // m_elapsed is kept, so a running text goes on from the same frame of its round in the new
    // layout.
    removeAllChildren();
    m_textArea =
        RZTextArea::createTextAreaAutoResizeHeight(m_text, getContentSize().width, m_style);
    m_textArea->setAnchorPoint({0, 0});
    addChild(m_textArea);
    const float free = -excess();
    if (free < 0) {
        // Below the box, ready to rise.
        m_textArea->setPositionY(-m_textArea->getContentSize().height);
        return;
    }
    switch (restingPlace()) {
    // Whole points only: 15 free points put the text at 7, not at 7.5.
    case FONT_VERTICAL_ALIGNMENT_CENTER: m_textArea->setPositionY(std::trunc(free / 2)); break;
    case FONT_VERTICAL_ALIGNMENT_BOTTOM: m_textArea->setPositionY(0); break;
    default: m_textArea->setPositionY(free);
    }
}

void RZVerticalSlideText::startInnerScheduler() {
    // Asked only at this moment: a text that fits now and outgrows the box in a later rebuild()
    // needs another call.
    if (excess() > 0) {
        scheduleUpdate();
    }
}

void RZVerticalSlideText::restart() {
    m_elapsed = 0;
    update(0);
}

float RZVerticalSlideText::getDisplayTime() const {
    // For a box of 40, a text of 100 and the default speeds and waits: 40 frames to rise, 60 /
    // 0.25 = 240 to scroll and 120 to wait, 400 in all or about 6.7 seconds. Both speeds are
    // divisors and must not be zero.
    return (getContentSize().height / m_slideSpeed + excess() / m_scrollSpeed +
            static_cast<float>(m_terminalWait)) /
           60;
}

void RZVerticalSlideText::update(float dt) {
    const float most = excess();
    if (most <= 0) {
        return;
    }
    const float rise = getContentSize().height / m_slideSpeed;
    const float scroll = most / m_scrollSpeed;
    m_elapsed += 60 * dt;
    // Both waits count here, 520 frames in the example of getDisplayTime(). Time beyond the end is
    // dropped, not carried into the next round.
    if (m_elapsed > rise + static_cast<float>(m_initialWait + m_terminalWait) + scroll) {
        m_elapsed = 0;
    }
    const float scrolled = m_elapsed - rise - static_cast<float>(m_initialWait);
    // In the same example y rises from -100 to -60, where the first row reaches the box's top.
    // During the first wait scrolled is negative and counts as 0, which holds y there; then y
    // climbs to 0, the last row at the bottom, and min() keeps it there for the last wait.
    m_textArea->setPositionY(m_elapsed < rise
                                 ? m_slideSpeed * m_elapsed - m_textArea->getContentSize().height
                                 : std::min(m_scrollSpeed * std::max(scrolled, 0.0f) - most, 0.0f));
}

void RZVerticalSlideText::visit() {
    if (excess() <= 0) {
        Node::visit();
        return;
    }
    // The clip is taken in world coordinates, and scope has to live until the children are drawn.
    const engine::ScissorScope scope(getNodeToWorldTransform().apply(Rect({}, getContentSize())));
    Node::visit();
}
