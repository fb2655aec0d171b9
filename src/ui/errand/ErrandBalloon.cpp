/*
 * Shows the sayings of the errand book one after the other in a balloon, as a ring of phases.
 * update() adds up the time, lets show() draw how far the phase has got, and calls begin() for the
 * next one, which makes the text when the balloon grows and drops it when it rests. m_current
 * picks the saying, and m_size is the open size that growing and shrinking share.
 */
#include "ui/errand/ErrandBalloon.h"

#include <algorithm>
#include <limits>

#include "engine/NineSlice.h"
#include "ui/layout/footer_deck.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZSceneBase.h"

using engine::Size;
using namespace rzlayout::footer_deck;

namespace {

constexpr Size kClosed{40, 37};
constexpr float kFade = 0.5f;
constexpr float kRest = 2;

}  // namespace

ErrandBalloon* ErrandBalloon::create(const RZSceneBase& screen) {
    return engine::make<ErrandBalloon>(screen);
}

bool ErrandBalloon::init(const RZSceneBase& screen) {
    // Kept as a bare pointer, so the screen has to outlive the balloon.
    m_screen = &screen;
    m_sayings = ErrandBook::getInstance().getSayings();
    m_frame = engine::NineSlice::create(TOBBLE_ERRAND_BALLOON.getFilename(), {0, 0, 50, 37},
                                        {24, 17.5f, 1, 1});
    // Later steps index the sayings and take a remainder by their number, so an empty list must
    // not get past here.
    if (m_sayings.empty() || !m_frame) {
        return false;
    }
    m_frame->setAnchorPoint({0, 1});
    m_frame->setPosition(TOBBLE_ERRAND_BALLOON.getPoint());
    m_frame->setOpacity(0);
    addChild(m_frame);
    scheduleUpdate();
    return Node::init();
}

float ErrandBalloon::secondsOf(Phase phase) const {
    switch (phase) {
    case Phase::Resting: return kRest;
    case Phase::Saying:
        // Elapsed time doesn't reach infinity, so a saying that stays keeps its phase for good.
        return m_sayings[m_current].stays ? std::numeric_limits<float>::infinity()
                                          : static_cast<float>(m_sayings[m_current].seconds);
    default: return kFade;
    }
}

void ErrandBalloon::update(float dt) {
    if (m_screen->isBusy()) {
        return;
    }
    m_elapsed += dt;
    const float seconds = secondsOf(m_phase);
    // Drawn before the change of phase, so that each one ends at its full share: 0.6 of 0.5
    // seconds is cut to 1. A phase of no seconds isn't divided by and ends in the same frame.
    show(seconds > 0 ? std::min(m_elapsed / seconds, 1.0f) : 1);
    if (m_elapsed >= seconds) {
        // Adding one relies on the phases being declared in the order they are run through, with
        // Shrinking last.
        begin(m_phase == Phase::Shrinking ? Phase::Resting
                                          : static_cast<Phase>(static_cast<int>(m_phase) + 1));
    }
}

void ErrandBalloon::begin(Phase phase) {
    m_phase = phase;
    m_elapsed = 0;
    if (phase == Phase::Resting) {
        removeChild(std::exchange(m_text, nullptr));
        m_current = (m_current + 1) % m_sayings.size();
    } else if (phase == Phase::Growing) {
        constexpr engine::Point kInside{7, -15};
        constexpr Size kAround{14, 30};
        const rzlayout::Layout& look = m_sayings[m_current].stays
                                           ? ROOKIE_TOBBLE_ERRAND_BALLOON_TEXT
                                           : TOBBLE_ERRAND_BALLOON_TEXT;
        m_text = RZTextArea::createTextAreaAutoResizeHeight(m_sayings[m_current].text,
                                                            look.getRect().width,
                                                            {.pattern = look.getFontPattern(),
                                                             .color = FontCodes::FONT_COLOR_BLACK,
                                                             .hasShadow = false});
        const Size& text = m_text->getContentSize();
        // The text decides how far the frame opens: 100 by 20 gives 114 by 50, while a text 5 high
        // would give 35 and is raised to 37.
        m_size = {text.width + kAround.width,
                  std::max(text.height + kAround.height, kClosed.height)};
        m_text->setAnchorPoint({0, 1});
        m_text->setPosition(m_frame->getPosition() + kInside);
        m_text->setOpacity(0);
        addChild(m_text, 1);
    }
}

void ErrandBalloon::show(float share) {
    const auto opacity = [](float part) { return static_cast<uint8_t>(part * 255); };
    switch (m_phase) {
    case Phase::Growing:
    case Phase::Shrinking: {
        const float open = m_phase == Phase::Growing ? share : 1 - share;
        // Between 40 and 114 wide, a half-open balloon is 77.
        m_frame->setContentSize({kClosed.width + (m_size.width - kClosed.width) * open,
                                 kClosed.height + (m_size.height - kClosed.height) * open});
        m_frame->setOpacity(opacity(open));
        break;
    }
    case Phase::Appearing: m_text->setOpacity(opacity(share)); break;
    case Phase::Vanishing: m_text->setOpacity(opacity(1 - share)); break;
    default: break;
    }
}
