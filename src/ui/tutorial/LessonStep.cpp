/*
 * Turns tutorial records and layouts into the words and arrows of a lesson's steps. The
 * constructors build on each other: each starts from the plain record and then overrides what a
 * layout or a face decides.
 */
#include "ui/tutorial/LessonStep.h"

#include "ui/layout/tutorial.h"
#include "ui/richtext/RZTextParser.h"

namespace {

RZTextArea::Style styleOf(FontCodes::FONT_PATTERN pattern, FontCodes::FONT_ALIGNMENT alignment) {
    return {.pattern = pattern,
            .color = FontCodes::FONT_COLOR_BLACK,
            .alignment = alignment,
            .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER,
            .lineSpace = 3,
            .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType(),
            .hasShadow = false};
}

// Arrows at a button are told without a place.
std::optional<engine::Point> placeOf(float x, float y) {
    // An x of 0 alone means that there is no place, whatever y says.
    return x == 0 ? std::nullopt : std::optional(engine::Point{x, y});
}

}  // namespace

LessonWords::LessonWords(const std::string& text, const Balloon& balloon)
    : text(text),
      balloon(balloon),
      style(styleOf(FontCodes::FONT_PATTERN_10, FontCodes::FONT_ALIGNMENT_LEFT)) {}

LessonWords::LessonWords(const rzresource::TutorialPopupResource& record,
                         const rzlayout::Layout& look)
    : LessonWords(record) {
    // The size set here takes precedence over the speaker's own when the balloon lays out its
    // text.
    style = styleOf(look.getFontPattern(), look.getAlignment());
    size = look.getRect().size();
}

LessonWords LessonWords::byFace(int64_t characterId, FaceBalloon::Side side,
                                const rzresource::TutorialPopupResource& record) {
    LessonWords words(record, rzlayout::tutorial::CHARACTER_ID_BALLOON_TEXT_DEFAULT);
    words.face = characterId;
    words.side = side;
    return words;
}

LessonArrow::LessonArrow(const rzresource::TutorialArrowResource& record) {
    const auto& arrow = record.arrow.current();
    place = placeOf(static_cast<float>(arrow.x), static_cast<float>(arrow.y));
    angle = arrow.angle;
    distance = arrow.distance;
}

// The layout's rectangle is not an area here: its width is the angle and its height the distance.
// A rectangle of 120, 300, 90, 20 gives an arrow at (120, 300) that has angle 90 and distance 20.
LessonArrow::LessonArrow(const rzlayout::Layout& layout) {
    const engine::Rect rect = layout.getRect();
    place = placeOf(rect.x, rect.y);
    angle = static_cast<int>(rect.width);
    distance = static_cast<int>(rect.height);
}

LessonArrow LessonArrow::atButton(const rzlayout::Layout& layout) {
    LessonArrow arrow(layout);
    arrow.place.reset();
    return arrow;
}
