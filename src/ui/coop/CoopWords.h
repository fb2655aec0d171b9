#pragma once

#include "ui/tutorial/LessonStep.h"

// Words of the guide through the co-op event, whose texts name neither speaker nor place.
inline LessonWords sayInCoop(rzresource::TutorialPopupResource::CHARACTER_TYPE speaker,
                             const rzresource::StringResource& text,
                             const engine::Point& place = {120, 250}) {
    LessonWords words(
        text.get(),
        {.characterType = speaker, .x = static_cast<int>(place.x), .y = static_cast<int>(place.y)});
    words.style.pattern = FontCodes::FONT_PATTERN_11;
    return words;
}
