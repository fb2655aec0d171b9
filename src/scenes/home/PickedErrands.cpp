/*
 * Cycles through a list of errands on one strip: the title stays, while the part under it shows
 * first the progress and then the gift. show() loads the current errand into the three text lines
 * and works out how long each phase lasts. update() counts the time, swaps the two parts and steps
 * to the next errand, wrapping around at the end. create() answers null for an empty list, and the
 * indexing and the modulo further down rely on that.
 */
#include "scenes/home/PickedErrands.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/errand/ErrandRow.h"
#include "ui/layout/tobble_errand.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr float kPart = 3;  // seconds
constexpr float kWhole = 6;
constexpr float kFramesInSecond = 60;

void set(RZSlideText& line, const std::string& text) {
    line.setText(text);
    line.gotoInitialWaitFrame();
    line.startInnerScheduler();
}

// Longer when the text runs.
float secondsFor(const RZSlideText& line, float seconds) {
    // A running text of 480 frames takes 480 / 60 = 8 seconds and so outlasts a phase of 3; one of
    // 120 frames keeps the 3.
    return line.isScroll() ? std::max(seconds, line.getSequenceFrame() / kFramesInSecond) : seconds;
}

}  // namespace

PickedErrands* PickedErrands::create(const std::vector<Errand>& errands, size_t first,
                                     const Chosen& challenge, int priority) {
    return errands.empty() ? nullptr
                           : engine::make<PickedErrands>(errands, first, challenge, priority);
}

bool PickedErrands::init(const std::vector<Errand>& errands, size_t first, const Chosen& challenge,
                         int priority) {
    using namespace rzlayout::tobble_errand;
    constexpr engine::Point kTitle{10, 35};
    constexpr int kTitleWidth = 230;
    m_errands = errands;
    // An index past the end falls back to the first errand.
    m_current = first < errands.size() ? first : 0;
    engine::Sprite* ground = safeCreateForCCSprite("common_event_tobbleman_base.png");
    setContentSize(ground->getContentSize());
    ground->setAnchorPoint({});
    addChild(ground);
    m_title = addText(this, kTitle, kTitleWidth, FontCodes::FONT_PATTERN_11);
    m_progress = addPart("common_event_tobbleman_label_progress.png",
                         CURRENT_EVENTS_MISSION_PROGRESS_TEXT, m_progressText);
    m_gift = addPart("common_event_tobbleman_label_reward.png", CURRENT_EVENTS_MISSION_REWARD_TEXT,
                     m_giftText);

    RZMenuItemSprite* button =
        RZMenuItemSprite::createWithFileName("common_event_btn_to_challange.png");
    const engine::Size size = button->getContentSize();
    button->setPosition({getContentSize().width - 1 - size.width / 2, size.height / 2 + 2});
    // Looks up m_current at the tap, so the button follows the rotation.
    button->setCallback([this, challenge] { challenge(m_errands[m_current]); });
    addChild(packageListButtons({button}, priority), 1);
    // Needs the three lines and both parts, so it comes after they are made.
    show();
    scheduleUpdate();
    return Node::init();
}

RZSlideText* PickedErrands::addText(Node* parent, const engine::Point& place, int width,
                                    int pattern) {
    constexpr int kHeight = 30;
    RZSlideText* text = RZSlideText::create(
        "", {.width = width, .height = kHeight, .pattern = FontCodes::FONT_PATTERN(pattern)});
    text->setAnchorPoint({0, 0.5f});
    text->setPosition(place);
    parent->addChild(text, 1);
    return text;
}

Node* PickedErrands::addPart(const char* picture, const rzlayout::Layout& text,
                             RZSlideText*& line) {
    constexpr float kRight = 152;
    Node* part = Node::create();
    part->setPosition({10, 4});
    engine::Sprite* label = safeCreateForCCSprite(picture);
    label->setAnchorPoint({});
    part->addChild(label);
    const float left = text.getPoint().x;
    // The line reaches from the text's place to kRight: a start at 60 leaves a width of 92.
    line = addText(part, {left, label->getContentSize().height / 2 + 1.5f},
                   static_cast<int>(kRight - left), FontCodes::FONT_PATTERN_10);
    addChild(part, 1);
    return part;
}

void PickedErrands::show() {
    const Errand& errand = m_errands[m_current];
    set(*m_title, errand.title);
    set(*m_progressText, ErrandRow::progressOf(errand));
    set(*m_giftText, ErrandRow::giftOf(errand));
    m_progressSeconds = secondsFor(*m_progressText, kPart);
    // A standing title asks for 6 seconds. With 3 for the progress and 5 for a running gift text,
    // the errand stays for max(6, 3 + 5) = 8.
    m_allSeconds =
        std::max(secondsFor(*m_title, kWhole), m_progressSeconds + secondsFor(*m_giftText, kPart));
    m_elapsed = 0;
    m_progress->setVisible(true);
    m_gift->setVisible(false);
}

void PickedErrands::update(float dt) {
    m_elapsed += dt;
    // The check of visibility lets the swap happen once for each errand.
    if (m_elapsed > m_progressSeconds && m_progress->isVisible()) {
        m_progress->setVisible(false);
        m_gift->setVisible(true);
        // This line was started in show() while still hidden, so it goes back to its beginning now
        // that it is seen.
        m_giftText->gotoInitialWaitFrame();
    }
    if (m_elapsed >= m_allSeconds) {
        // A single errand follows itself; show() sets the clock back to 0.
        m_current = (m_current + 1) % m_errands.size();
        show();
    }
}
