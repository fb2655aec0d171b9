#pragma once

#include <vector>

#include "ui/scroll/OneLineText.h"

// Slides in from the right, waits, runs to its end, waits, and begins again.
class RZSlideText : public OneLineText {
public:
    static RZSlideText* create(const std::string& text, const Look& look);
    // In the place and look of the layout; for a parent that lies elsewhere, with its origin.
    static RZSlideText* create(const std::string& text, const rzlayout::Layout& layout,
                               const engine::Point& origin = {});
    // At the upper edge, the middle or the lower edge of the layout, as that says.
    static RZSlideText* createFromRZLayout(const std::string& text, const rzlayout::Layout& layout);

    void setTerminalWaitTime(int frames) { m_terminalWait = frames; }
    void setSlideSpeed(float speed) { m_slideSpeed = speed; }
    // How many frames a whole round takes.
    float getSequenceFrame() const;
    // Leaves out the first slide.
    void gotoInitialWaitFrame() { m_elapsed = slideFrames(); }
    float getDisplaySentenceWidth() const { return getContentSize().width; }

    // A text that fits stands in the middle of its box.
    void setLabelCenter();
    // On a sprite of that size, which the text was placed for by its layout: in the middle, or at
    // the right edge.
    void setRectCenter(const engine::Rect& rect, const rzlayout::Layout& layout);
    void setRectRight(const engine::Rect& rect);
    void setCutoff(bool isCutOff);

    // Lets texts that are seen together begin and end their rounds at the same time.
    static void syncSequenceFrame(const std::vector<RZSlideText*>& texts);
    // May be called again with other texts, which then wait in place. Starts them too if wanted.
    static void syncSequenceFrameForMultipleCall(const std::vector<RZSlideText*>& texts,
                                                 bool starts = true);

    void update(float dt) override;

protected:
    void rebuild() override;

private:
    float slideFrames() const { return boxWidth() / m_slideSpeed; }
    float scrollFrames() const { return (labelWidth() - boxWidth()) / m_scrollSpeed; }

    int m_terminalWait = 120;
    float m_slideSpeed = 5;
    // A child.
    engine::Node* m_label = nullptr;
};
