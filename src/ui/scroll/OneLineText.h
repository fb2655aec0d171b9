#pragma once

#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

namespace rzlayout {
class Layout;
}

// Base of the one-line texts that move when they are wider than their box. A text that doesn't fit
// is seen from the first update on: start the scheduler once the text is in its place.
class OneLineText : public engine::Node, public FontCodes {
public:
    struct Look {
        int width = 0;
        int height = 0;
        FONT_PATTERN pattern = FONT_PATTERN_13;
        FONT_COLOR color = FONT_COLOR_NORMAL;
        // Players write no tags: their texts are shown as they are.
        bool isPlain = false;

        static Look of(const rzlayout::Layout& layout);
    };

    bool init(const std::string& text, const Look& look);
    using Node::init;

    const std::string& getText() const { return m_text; }
    void setText(const std::string& text);
    void setSize(int width, int height);
    void setFontType(FONT_PATTERN pattern);
    void setBaseFontColor(FONT_COLOR color);

    // Whether the text is wider than its box.
    bool isScroll() const { return m_look.width < m_labelWidth; }
    void startInnerScheduler();

    // Times are counted in frames, 60 a second; speeds are points a frame.
    void setInitialWaitTime(int frames) { m_initialWait = frames; }
    void setScrollSpeed(float speed) { m_scrollSpeed = speed; }

    void visit() override;

protected:
    // Makes the label anew; the texts place it.
    virtual void rebuild();
    engine::Node* addLabel();

    float boxWidth() const { return static_cast<float>(m_look.width); }
    float boxHeight() const { return static_cast<float>(m_look.height); }
    float labelWidth() const { return static_cast<float>(m_labelWidth); }

    float m_elapsed = 0;
    int m_initialWait = 120;
    float m_scrollSpeed = 1;

private:
    std::string m_text;
    Look m_look;
    int m_labelWidth = 0;
};
