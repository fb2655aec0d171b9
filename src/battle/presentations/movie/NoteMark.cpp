/*
 * Draws a note as a ring and a middle, which move on by one frame with each step(). The mark
 * starts to fade when its ring has run out or when judge() says so, and then takes itself off its
 * parent. A held note swaps both animations for a turning one and fades once it is judged again.
 */
#include "battle/presentations/movie/NoteMark.h"

#include <algorithm>
#include <cmath>

#include "battle/effects/FullColours.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

constexpr int FADE_FRAMES = 16;

RZSSPlayer* add(engine::Node& parent, const std::string& file) {
    RZSSPlayer* const player = RZSSPlayer::create(file, 1);
    if (player) {
        player->stop();
        parent.addChild(player);
    }
    return player;
}

struct Files {
    const char* ring;
    const char* middle;
};
Files filesOf(const MovieNote& note) {
    switch (note.kind) {
    case MovieNote::Kind::Hold: return {"circle_timing_4_1c_2.ssd", "circle_timing_hold_1.ssd"};
    case MovieNote::Kind::Flick: return {"circle_timing_4_1c_3.ssd", "circle_timing_swipe.ssd"};
    case MovieNote::Kind::Tap: break;
    }
    return {note.isLast ? "circle_timing_4_1c_finish.ssd" : "circle_timing_4_1c_1.ssd",
            "circle_timing_tap.ssd"};
}

}  // namespace

NoteMark* NoteMark::create(const MovieNote& note, const std::string& skill) {
    return engine::makeBy<NoteMark>(&NoteMark::initWithNote, note, skill);
}

bool NoteMark::initWithNote(const MovieNote& note, const std::string& skill) {
    const FullColours fullColours;
    const Files files = filesOf(note);
    setPosition(note.place);
    m_ring = add(*this, files.ring);
    m_middle = add(*this, files.middle);
    if (m_middle && note.kind == MovieNote::Kind::Flick) {
        // The flick's arrow points upwards by itself.
        constexpr float DEGREES = 57.29578f;
        // With x as the first argument the angle counts from upwards: (0, 1) gives 0 degrees, (1,
        // 0) gives 90 and (0, -1) gives 180.
        m_middle->setRotation(std::atan2(note.direction.x, note.direction.y) * DEGREES);
    }
    m_turning = "circle_timing_hold_" + skill + ".ssd";
    return true;
}

void NoteMark::step() {
    // Read before anything changes, so the step that starts a fade doesn't count it down as well.
    const bool isFading = m_fadeLeft >= 0;
    if (m_middle) {
        m_middle->next();
    }
    if (m_ring && !isFading) {
        m_ring->next();
    }
    if (!isFading && (!m_ring || m_ring->isEndOfAnimation())) {
        m_fadeLeft = FADE_FRAMES;
    } else if (isFading && m_fadeLeft-- == 0) {
        removeFromParent();
    } else if (isFading && m_ring) {
        // What turns stays a little longer.
        const int frames = m_isHeld ? FADE_FRAMES / 2 : FADE_FRAMES;
        // After the first fading step 15 are left: a usual ring has 15 * 255 / 16 = 239, a held
        // one still 255. That one begins to pale at 7 * 255 / 8 = 223.
        m_ring->setOpacity(std::min(m_fadeLeft, frames) * 255 / frames);
    }
}

void NoteMark::judge(const MovieNotes::Judgement& judgement) {
    if (judgement.isHeld) {
        const FullColours fullColours;
        // Both animations are children and go here, so both pointers must be set anew. The fade is
        // reset too, as the ring may have run out already.
        removeAllChildren();
        m_middle = nullptr;
        m_ring = add(*this, m_turning);
        m_isHeld = true;
        m_fadeLeft = -1;
    } else {
        m_fadeLeft = FADE_FRAMES;
    }
}

}  // namespace Quest
