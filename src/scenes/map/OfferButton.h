#pragma once

#include <vector>

#include "scenes/map/MapEntry.h"
#include "ui/widgets/RZMenuItemSprite.h"

// Leads to the events that jewels open. It bears a mark while one of them is new, and a lock until
// the player may play events.
class OfferButton : public RZMenuItemSprite {
public:
    // Null without offers.
    static OfferButton* create(const std::vector<MapEntry>& offers);

    bool isLocked() const { return m_lock; }
    void unlock();
    void removeMark();

private:
    // Children.
    engine::Node* m_mark = nullptr;
    engine::Node* m_lock = nullptr;
};
