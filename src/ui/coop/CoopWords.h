#pragma once

#include "ui/tutorial/LessonStep.h"

// The guide through the co-op event speaks. Its texts say neither who does nor where.
inline LessonWords sayInCoop(rzresource::TutorialPopupResource::CHARACTER_TYPE speaker,
                             const rzresource::StringResource& text,
                             const engine::Point& place = {120, 250}) {
    LessonWords words(
        text.get(),
        {.characterType = speaker, .x = static_cast<int>(place.x), .y = static_cast<int>(place.y)});
    words.style.pattern = FontCodes::FONT_PATTERN_11;
    return words;
}
