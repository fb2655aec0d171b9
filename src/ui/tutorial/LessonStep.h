#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "text/Resource.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/FaceBalloon.h"
#include "ui/layout/Layout.h"
#include "ui/richtext/RZTextArea.h"

// Words in the balloon of whoever says them.
struct LessonWords {
    using Balloon = rzresource::TutorialPopupResource::Balloon;

    LessonWords(const rzresource::TutorialPopupResource& record)
        : LessonWords(record, record.balloon.current()) {}
    // In the font and size of the layout.
    LessonWords(const rzresource::TutorialPopupResource& record, const rzlayout::Layout& look);
    // For records that name neither speaker nor place.
    LessonWords(const std::string& text, const Balloon& balloon);
    // In a small balloon with the character's face.
    static LessonWords byFace(int64_t characterId, FaceBalloon::Side side,
                              const rzresource::TutorialPopupResource& record);

    std::string text;
    Balloon balloon;
    RZTextArea::Style style;
    engine::Size size;         // of the text; without one, as the speaker's balloon has it
    engine::Point textOffset;  // likewise
    int64_t face = 0;
    FaceBalloon::Side side = FaceBalloon::Side::Left;
};

// Without a place of its own it points at the step's button.
struct LessonArrow {
    LessonArrow(const rzresource::TutorialArrowResource& record);
    LessonArrow(const rzlayout::Layout& layout);
    LessonArrow(const engine::Point& place, int angle, int distance)
        : place(place), angle(angle), distance(distance) {}
    // For layouts whose place means nothing.
    static LessonArrow atButton(const rzlayout::Layout& layout);

    std::optional<engine::Point> place;
    int angle = 0;     // degrees, counter-clockwise from the right
    int distance = 0;  // between the place and the arrow
    bool isLarge = false;
};

struct LessonFilm {
    std::string file;
    engine::Point place;
    bool leadsOn = false;  // by its end; taps do nothing then
    RZSSTextureChangeData pictures = {};
    std::string hand = {};  // shows there what to do
    bool isEndless = false;

    bool operator==(const LessonFilm&) const = default;
};

// One moment of a lesson. What it doesn't name goes; what the step before it has named too stays as
// it is.
struct LessonStep {
    static constexpr const char* WHOLE_SCREEN = "";

    std::vector<LessonWords> words;
    const char* mask = WHOLE_SCREEN;  // a picture with a hole; null: bright
    int darkness = 153;               // of 255
    std::optional<LessonArrow> arrow;
    // Parts of the screen that stand out from the dimming. A null is asked for again later.
    std::vector<std::function<engine::Node*()>> lifted;
    const rzlayout::Layout* picture = nullptr;  // fades in
    // It stands in a gap of the words, with its lower left corner at its place.
    bool isPictureInWords = false;
    std::optional<LessonFilm> film;
    float wait = 0;  // seconds before a tap counts
    // The only thing to tap; without it, or when it isn't there, a tap anywhere.
    std::function<engine::Node*()> button;
    bool isFree = false;  // the screen works as ever, and leads on by next()
    // What the tap does; else the button does what it always does. It ends by the call, and after a
    // false one the step stands there again.
    std::function<void(std::function<void(bool)> done)> act;
    // For a button whose work is done when the lesson has gone.
    static void goOn(const std::function<void(bool)>& done) { done(true); }
};
