#pragma once

#include "db/models/user/ShownFlags.h"

// Whether the errands still have to explain themselves to a player whom gifts have led there.
inline bool isErrandLessonDue() {
    return ShownFlags::isShowTobbleErrandTutorial() &&
           !ShownFlags::isAlreadyShowedTobbleErrandTutorial();
}
