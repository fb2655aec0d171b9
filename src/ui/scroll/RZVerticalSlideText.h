#pragma once

#include <string>

#include "engine/Node.h"
#include "ui/richtext/RZTextArea.h"

// A text of several rows that rises into its box, waits, runs up to its last row, waits, and begins
// again. One that fits stands at the top and doesn't move.
class RZVerticalSlideText : public engine::Node, public FontCodes {
public:
    static RZVerticalSlideText* create(const std::string& text, const engine::Size& size,
                                       const RZTextArea::Style& style);
    // In the place and look of the layout, or in another colour.
    static RZVerticalSlideText* create(const std::string& text, const rzlayout::Layout& layout);
    static RZVerticalSlideText* create(const std::string& text, const rzlayout::Layout& layout,
                                       FONT_COLOR color);

    bool init(const std::string& text, const engine::Size& size, const RZTextArea::Style& style);
    using Node::init;

    void setSize(int width, int height);
    void setLineSpace(float space);
    // Players write no tags: their texts are shown as they are.
    void setPlainText(bool isPlain);

    void startInnerScheduler();
    void restart();
    // Seconds that a round is seen, without its first wait.
    float getDisplayTime() const;

    // Frames, 60 a second, and points a frame.
    void setInitialWaitTime(int frames) { m_initialWait = frames; }
    void setTerminalWaitTime(int frames) { m_terminalWait = frames; }
    void setScrollSpeed(float speed) { m_scrollSpeed = speed; }
    void setSlideSpeed(float speed) { m_slideSpeed = speed; }

    void update(float dt) override;
    void visit() override;

protected:
    // Where a text that fits stands.
    virtual FONT_VERTICAL_ALIGNMENT restingPlace() const { return FONT_VERTICAL_ALIGNMENT_TOP; }
    const RZTextArea::Style& getStyle() const { return m_style; }

private:
    void rebuild();
    // By how much the text is higher than the box.
    float excess() const;

    std::string m_text;
    RZTextArea::Style m_style;
    // A child.
    RZTextArea* m_textArea = nullptr;
    float m_elapsed = 0;
    int m_initialWait = 120;
    int m_terminalWait = 120;
    float m_scrollSpeed = 0.25f;
    float m_slideSpeed = 1;
};

// The same, but a text that fits stands where its vertical alignment says.
class RZVerticalSlideAlignmentText : public RZVerticalSlideText {
public:
    static RZVerticalSlideAlignmentText* create(const std::string& text, const engine::Size& size,
                                                const RZTextArea::Style& style);
    static RZVerticalSlideAlignmentText* create(const std::string& text,
                                                const rzlayout::Layout& layout);

protected:
    FONT_VERTICAL_ALIGNMENT restingPlace() const override { return getStyle().verticalAlignment; }
};
