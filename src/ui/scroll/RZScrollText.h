#pragma once

#include <vector>

#include "ui/scroll/OneLineText.h"

// Runs to the left without end, one copy of the text after the other.
class RZScrollText : public OneLineText {
public:
    static RZScrollText* create(const std::string& text, const Look& look);
    // In the place and look of the layout.
    static RZScrollText* create(const std::string& text, const rzlayout::Layout& layout);

    // The gap between the copies.
    void setMarginBetweenText(int margin) { m_margin = margin; }
    // Stands still before each round, not only before the first.
    void setWaitEveryLoop(bool waits) { m_waitsEveryLoop = waits; }

    // Lets texts that are seen together run in step.
    static void syncScrollWidth(const std::vector<RZScrollText*>& texts);

    void update(float dt) override;

protected:
    void rebuild() override;

private:
    int m_margin = 50;
    bool m_waitsEveryLoop = false;
    // Children; the second only when the text moves.
    engine::Node* m_copies[2] = {};
};
