#pragma once

#include <cstdint>
#include <string>

#include "engine/Node.h"

// A piece of a rich text that can be tapped; the screen that shows the text acts on it.
struct TextAreaImageObject {
    enum Kind {
        URL,
        SCENE,
        SERIAL,
        GASHA_RATE,
        JUMP,
        TWITTER,
        FACEBOOK,
        NAVER_CAFE,
        CHARACTER,
    };

    Kind kind = URL;
    // What to tap.
    engine::Ref<engine::Node> node;
    // An address, the class of a scene, a serial code, or the head of the tag that made the piece.
    std::string target;
    std::string comment;
    // Where a jump leads; 0 for none.
    int32_t areaId = 0;
    int32_t questId = 0;
    int32_t eventId = 0;
    int32_t eventGroupId = 0;
    int64_t gashaId = 0;
    // The character of an icon, and how its details are shown: -1 for no limit break, illustration
    // or effect of its own.
    int64_t characterId = 0;
    int32_t limitBreak = -1;
    int64_t illustId = -1;
    int32_t effect = -1;
};
