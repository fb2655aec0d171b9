#pragma once

#include <gtest/gtest.h>

#include "data/character/CharacterBox.h"
#include "engine/Director.h"
#include "phone/Phone.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/character/RZCharacterIconSprite.h"

inline CharacterBoxLayer* findBox(engine::Node* node) {
    if (auto* box = dynamic_cast<CharacterBoxLayer*>(node)) {
        return box;
    }
    for (engine::Node* const child : node->getChildren()) {
        if (auto* box = findBox(child)) {
            return box;
        }
    }
    return nullptr;
}

// In the list of characters that is open.
inline void tapIcon(Phone& phone, uint64_t id) {
    auto* box = findBox(engine::Director::instance().getRunningScene());
    ASSERT_TRUE(box);
    const auto* icon = box->findIcon(*CharacterBox::find(id));
    ASSERT_TRUE(icon);
    const engine::Point place = icon->convertToWorldSpace({28, 28});
    phone.tap(place.x, place.y);
}
