/*
 * Shows notes one after another in a balloon that grows from its point and shrinks back. The base
 * class calls open() and close(); each of them scales the frame and reports back through opened()
 * or closed() at the end of the action. m_current steps on with each open(), and the text is a
 * child only between the two actions.
 */
#include "scenes/home/MyPageEventBalloonLayer.h"

#include "engine/Actions.h"
#include "engine/NineSlice.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr engine::Size kEventSize{180, 61};
constexpr engine::Point kEventMiddle{-90, 17};
constexpr engine::Size kTextSize{148, 36};
constexpr float kPop = 0.3f;

}  // namespace

MyPageEventBalloonLayer* MyPageEventBalloonLayer::create(
    std::vector<Note> notes, std::function<void(int64_t errandId)> tapped,
    std::function<void()> ended, int priority) {
    // No notes, no balloon: open() divides by their number and init() takes the last one.
    return notes.empty() ? nullptr
                         : engine::make<MyPageEventBalloonLayer>(
                               std::move(notes), std::move(tapped), std::move(ended), priority);
}

bool MyPageEventBalloonLayer::init(std::vector<Note> notes,
                                   std::function<void(int64_t errandId)> tapped,
                                   std::function<void()> ended, int priority) {
    m_notes = std::move(notes);
    // Starts at the last note, as open() steps on first and so begins with note 0.
    m_current = m_notes.size() - 1;
    m_frame = engine::NineSlice::create("home_speech_balloon_frame.png", {}, {24, 17.5f, 1, 1});
    m_frame->setContentSize(kEventSize);
    // The balloon grows out of its point.
    m_frame->setAnchorPoint({1, 0.22f});
    addChild(m_frame);
    setUp({[this, tapped = std::move(tapped)] { tapped(m_notes[m_current].errandId); },
           std::move(ended)},
          kEventSize, kEventMiddle, priority);
    hide();
    return true;
}

void MyPageEventBalloonLayer::open() {
    using namespace engine;
    m_current = (m_current + 1) % m_notes.size();
    m_frame->setVisible(true);
    m_frame->runAction(
        Sequence::create({ScaleTo::create(kPop, 1), Call::create([this] { opened(addText()); })}));
}

float MyPageEventBalloonLayer::addText() {
    constexpr float kExtra = 2;
    const Note& note = m_notes[m_current];
    auto* text = RZVerticalSlideAlignmentText::create(
        note.text, kTextSize,
        {.pattern = FontCodes::FONT_PATTERN_9,
         .color = FontCodes::FONT_COLOR_BLACK,
         .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition(kEventMiddle + engine::Point{0, 2});
    text->startInnerScheduler();
    addChild(m_text = text, 1);
    // A note of 3 seconds whose text needs 5 stays for 7.
    return std::max(note.seconds, text->getDisplayTime()) + kExtra;
}

void MyPageEventBalloonLayer::close() {
    using namespace engine;
    removeChild(std::exchange(m_text, nullptr));
    m_frame->runAction(Sequence::create({ScaleTo::create(kPop, 0), Call::create([this] {
                                             hide();
                                             // Of three notes the first two give false, and the
                                             // third ends the round.
                                             closed(m_current + 1 == m_notes.size());
                                         })}));
}

void MyPageEventBalloonLayer::hide() {
    // The growing and shrinking run on the frame, so the base class's stopAllActions() doesn't
    // reach them. Left running, they would call opened() or closed() after a pause.
    m_frame->stopAllActions();
    m_frame->setScale(0);
    m_frame->setVisible(false);
    if (m_text) {
        removeChild(std::exchange(m_text, nullptr));
    }
}
