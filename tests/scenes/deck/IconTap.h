/*
 * Finds a character's icon in the list on the running scene and taps a point 28 units inside it.
 * The id must belong to a character in CharacterBox, since the result of find is dereferenced.
 */
#pragma once

#include <gtest/gtest.h>

#include "data/character/CharacterBox.h"
#include "engine/Director.h"
#include "phone/Phone.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/tutorial/LessonTargets.h"

// In the list of characters that is open.
inline void tapIcon(Phone& phone, uint64_t id) {
    auto* box = LessonTargets::findBelow<CharacterBoxLayer>(
        *engine::Director::instance().getRunningScene());
    // A failed ASSERT leaves only this function, and the calling test runs on.
    ASSERT_TRUE(box);
    const auto* icon = box->findIcon(*CharacterBox::find(id));
    ASSERT_TRUE(icon);
    const engine::Point place = icon->convertToWorldSpace({28, 28});
    phone.tap(place.x, place.y);
}
