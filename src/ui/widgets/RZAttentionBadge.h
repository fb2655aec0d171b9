#pragma once

#include "engine/Sprite.h"

// The number at a button's corner that says how much waits behind it. Hidden in the tutorial.
class RZAttentionBadge : public engine::Sprite {
public:
    // Null when there is nothing to count.
    static RZAttentionBadge* create(int count);

    bool init(int count);
    using Sprite::init;

    void updateNumber(int count);
    // The number fades with the badge.
    void setOpacity(uint8_t opacity) override;
};
