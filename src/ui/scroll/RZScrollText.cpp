/*
 * Scrolls a wide text by moving two equal labels one period apart, the period being the label's
 * width plus the margin. When a round is over, the second label stands where the first began, so
 * the jump back isn't seen.
 */
#include "ui/scroll/RZScrollText.h"

#include <algorithm>

#include "ui/layout/Layout.h"

RZScrollText* RZScrollText::create(const std::string& text, const Look& look) {
    return engine::make<RZScrollText>(text, look);
}

RZScrollText* RZScrollText::create(const std::string& text, const rzlayout::Layout& layout) {
    RZScrollText* scrollText = create(text, Look::of(layout));
    scrollText->setPosition(layout.getPoint());
    return scrollText;
}

void RZScrollText::rebuild() {
    OneLineText::rebuild();
    m_copies[0] = getChildren()[0];
    // Comes after the base rebuild, which measures the width that isScroll needs.
    m_copies[1] = isScroll() ? addLabel() : nullptr;
}

void RZScrollText::update(float dt) {
    if (!isScroll()) {
        return;
    }
    const float period = labelWidth() + static_cast<float>(m_margin);
    const float round = period / m_scrollSpeed;
    const auto wait = static_cast<float>(m_initialWait);
    m_elapsed += 60 * dt;
    if (m_elapsed > round + wait) {
        // With a period of 250, speed 1 and a wait of 120, frame 371 becomes 121, which skips the
        // wait; zero repeats it.
        m_elapsed = m_waitsEveryLoop ? 0 : m_elapsed - round;
    }
    const float offset = std::max(m_elapsed - wait, 0.0f) * m_scrollSpeed;
    for (int i = 0; i < 2; ++i) {
        m_copies[i]->setVisible(true);
        m_copies[i]->setPosition({static_cast<float>(i) * period - offset, 0});
    }
}

void RZScrollText::syncScrollWidth(const std::vector<RZScrollText*>& texts) {
    const auto widthOf = [](const RZScrollText* text) {
        return static_cast<int>(std::max(text->boxWidth(), text->labelWidth()));
    };
    int longest = 0;
    for (const RZScrollText* text : texts) {
        longest = std::max(longest, widthOf(text) + text->m_margin);
    }
    for (RZScrollText* text : texts) {
        // Labels of 200 and 260 with margins of 50 get margins of 110 and 50, so both periods are
        // 310.
        text->m_margin = longest - widthOf(text);
    }
}
