/*
 * Drives a wide text through a round of four phases, all worked out from one frame counter in
 * update. The lengths of the phases come from the widths, speeds and waits, so changing any of
 * them shifts the running round. The static functions even out these values among several texts,
 * which keeps their counters in step if they start together.
 */
#include "ui/scroll/RZSlideText.h"

#include <algorithm>

#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

// These repeat the defaults in the header, so change both together.
constexpr float kSlideSpeed = 5;
constexpr int kTerminalWait = 120;

void setCutoffBelow(Node* node, bool isCutOff) {
    for (Node* child : node->getChildren()) {
        if (auto* label = dynamic_cast<RZLabelTTF*>(child)) {
            label->setCutoff(isCutOff);
        } else {
            // Labels may lie deeper in the parsed text, so other nodes are searched down to their
            // leaves.
            setCutoffBelow(child, isCutOff);
        }
    }
}

}  // namespace

RZSlideText* RZSlideText::create(const std::string& text, const Look& look) {
    return engine::make<RZSlideText>(text, look);
}

RZSlideText* RZSlideText::create(const std::string& text, const rzlayout::Layout& layout,
                                 const Point& origin) {
    RZSlideText* slideText = create(text, Look::of(layout));
    slideText->setPosition(layout.getPoint() - origin);
    return slideText;
}

RZSlideText* RZSlideText::createFromRZLayout(const std::string& text,
                                             const rzlayout::Layout& layout) {
    RZSlideText* slideText = create(text, Look::of(layout));
    const Rect rect = layout.getRect();
    const float height = layout.getVerticalAlignment() == FONT_VERTICAL_ALIGNMENT_CENTER   ? 0.5f
                         : layout.getVerticalAlignment() == FONT_VERTICAL_ALIGNMENT_BOTTOM ? 0
                                                                                           : 1;
    slideText->setAnchorPoint({0, height});
    // The anchor and the point in the rect use the same fraction, so the text touches the chosen
    // edge or middle whatever its own height is.
    slideText->setPosition({rect.x, rect.y + height * rect.height});
    return slideText;
}

void RZSlideText::rebuild() {
    OneLineText::rebuild();
    // The base rebuild has removed the label this pointed to.
    m_label = getChildren()[0];
}

float RZSlideText::getSequenceFrame() const {
    return slideFrames() + static_cast<float>(m_initialWait + m_terminalWait) + scrollFrames();
}

void RZSlideText::update(float dt) {
    if (!isScroll()) {
        return;
    }
    m_elapsed += 60 * dt;
    if (m_elapsed > getSequenceFrame()) {
        m_elapsed = 0;
    }
    const float slide = slideFrames();
    // With a box of 100, a label of 200, slide speed 5, scroll speed 1 and waits of 120, the text
    // slides in over 20 frames and stands until 140. It reaches -100 at 240 and rests there until
    // the round ends at 360.
    const float scrolled = m_elapsed - slide - static_cast<float>(m_initialWait);
    float x = 0;
    if (m_elapsed < slide) {
        x = boxWidth() - m_slideSpeed * m_elapsed;
    } else if (scrolled > 0) {
        // The lower bound keeps the label's right end at the box's right edge during the last
        // wait.
        x = std::max(-m_scrollSpeed * scrolled, boxWidth() - labelWidth());
    }
    m_label->setPosition({x, 0});
    m_label->setVisible(true);
}

void RZSlideText::setLabelCenter() {
    // A rebuild puts the label back in the corner, so call this after the last change of text or
    // look.
    if (!isScroll()) {
        // The content is as large as the label; the box is what it is centred in.
        m_label->setAnchorPoint({0.5f, 0.5f});
        m_label->setPosition({boxWidth() / 2, boxHeight() / 2});
    }
}

void RZSlideText::setRectCenter(const Rect& rect, const rzlayout::Layout& layout) {
    const Point corner = getPosition() - Point{rect.width / 2, rect.height / 2};
    setPosition(layout.getRelativeCoordinateRect(corner).origin());
    setAnchorPoint({0.5f, 0.5f});
}

void RZSlideText::setRectRight(const Rect& rect) {
    // A text that fits is moved to the right edge and hangs from it by its label's right end; one
    // that scrolls fills its box and stays centred.
    const float x = isScroll() ? 0 : rect.width / 2;
    setPosition(getPosition() + Point{x, -rect.height / 2});
    if (isScroll()) {
        setAnchorPoint({0.5f, 0.5f});
    } else {
        m_label->setAnchorPoint({1, 0.5f});
    }
}

void RZSlideText::setCutoff(bool isCutOff) {
    setCutoffBelow(m_label, isCutOff);
}

void RZSlideText::syncSequenceFrame(const std::vector<RZSlideText*>& texts) {
    float slide = 0;
    int wait = 0;
    float tail = 0;
    for (const RZSlideText* text : texts) {
        slide = std::max(slide, text->slideFrames());
        wait = std::max(wait, text->m_initialWait);
        tail = std::max(tail, text->scrollFrames() + static_cast<float>(text->m_terminalWait));
    }
    for (RZSlideText* text : texts) {
        if (slide > 0 && text->boxWidth() > 0) {
            // All slides take as long as the longest. Boxes of 100 and 200 at speed 5 need 20 and
            // 40 frames, so the first slows to 2.5.
            text->m_slideSpeed = text->boxWidth() / slide;
        }
        text->m_initialWait = wait;
        // Fills up what a shorter scroll leaves over. Fractions are cut off, so rounds may differ
        // by less than a frame.
        text->m_terminalWait = static_cast<int>(tail - text->scrollFrames());
    }
}

void RZSlideText::syncSequenceFrameForMultipleCall(const std::vector<RZSlideText*>& texts,
                                                   bool starts) {
    for (RZSlideText* text : texts) {
        // An earlier sync has changed these for other texts. Values set by the caller are lost
        // here too.
        text->m_slideSpeed = kSlideSpeed;
        text->m_terminalWait = kTerminalWait;
    }
    syncSequenceFrame(texts);
    for (RZSlideText* text : texts) {
        // Must follow the sync, since the frame where the slide ends depends on the new speed.
        text->gotoInitialWaitFrame();
        if (starts) {
            text->startInnerScheduler();
        }
    }
}
