#pragma once

#include <functional>

#include "data/quest/JewelOffers.h"
#include "framework/core/WeakPointer.h"

class RZNormalScene;

// Opens events for jewels: asks, pays, and tells how it went.
class JewelSale : public WeakTarget {
public:
    struct Outcomes {
        // The event's quests are there. The notice of it is still to be closed, which leads to
        // "ended".
        std::function<void()> opened;
        std::function<void()> ended;
    };
    explicit JewelSale(RZNormalScene& screen) : m_screen(screen) {}

    void offer(const JewelOffer& offer, Outcomes outcomes);

private:
    void askForShop();
    void askToOpen();
    void open();

    RZNormalScene& m_screen;
    JewelOffer m_offer;
    Outcomes m_outcomes;
};
