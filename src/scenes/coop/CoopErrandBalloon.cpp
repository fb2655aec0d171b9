/*
 * Shows the titles of the open coop errands in a balloon, one at a time and round and round. The
 * titles are copied and sorted once in init(), and showNext() then schedules itself for each
 * change.
 */
#include "scenes/coop/CoopErrandBalloon.h"

#include <algorithm>

#include "data/errand/ErrandBook.h"
#include "engine/NineSlice.h"
#include "ui/layout/footer_deck.h"
#include "ui/scroll/RZSlideText.h"

CoopErrandBalloon* CoopErrandBalloon::create() {
    return engine::make<CoopErrandBalloon>();
}

bool CoopErrandBalloon::init() {
    std::vector<const Errand*> errands;
    for (const ErrandGroup& group :
         ErrandBook::getInstance().getGroups(MstErrandGroupModel::TYPE_SPECIAL)) {
        for (const Errand& errand : group.errands) {
            if (group.category == ErrandGroup::CATEGORY_COOP_EVENT && !errand.isFinished &&
                !errand.title.empty()) {
                errands.push_back(&errand);
            }
        }
    }
    // Higher priorities come first, and equal ones keep the book's order: 1, 3, 3 becomes 3, 3, 1.
    std::ranges::stable_sort(errands, std::ranges::greater(), &Errand::popupPriority);
    for (const Errand* const errand : errands) {
        m_titles.push_back(errand->title);
    }
    auto* const frame =
        engine::NineSlice::create(rzlayout::footer_deck::TOBBLE_ERRAND_BALLOON.getFilename(),
                                  {0, 0, 50, 37}, {24, 17.5f, 1, 1});
    // showNext() relies on this test: it needs a frame to write on and at least one title, or its
    // modulo would divide by zero.
    if (!m_titles.empty() && frame) {
        frame->setContentSize({224, 43});
        frame->setAnchorPoint({0, 0.5f});
        frame->setPosition({10, 80.5f});
        addChild(frame);
        m_frame = frame;
        showNext(0);
    }
    return Node::init();
}

void CoopErrandBalloon::showNext(float) {
    if (m_text) {
        m_text->removeFromParent();
    }
    m_text = RZSlideText::create(m_titles[m_next], {.width = 200,
                                                    .height = 14,
                                                    .pattern = FontCodes::FONT_PATTERN_10,
                                                    .color = FontCodes::FONT_COLOR_BLACK});
    m_text->setPosition({14, 13});
    m_frame->addChild(m_text);
    m_text->startInnerScheduler();
    // With three titles the index runs 0, 1, 2, 0. A single title is simply shown anew.
    m_next = (m_next + 1) % m_titles.size();
    // A long title stays until it has run through once.
    constexpr float kSeconds = 6;
    // A title that takes 480 frames stays for 8 seconds; one of 300 frames would need 5 and gets
    // 6.
    constexpr float kFramesPerSecond = 60;
    scheduleOnce(&CoopErrandBalloon::showNext,
                 std::max(kSeconds, m_text->getSequenceFrame() / kFramesPerSecond));
}
