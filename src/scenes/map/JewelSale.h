#pragma once

#include <functional>

#include "framework/core/WeakPointer.h"
#include "scenes/map/MapEntry.h"

class RZNormalScene;

// Opens events for jewels: lists them, asks, pays, and tells how it went.
class JewelSale : public WeakTarget {
public:
    struct Outcomes {
        // The event's quests are there. The notice of it is still to be closed, which leads to
        // "ended".
        std::function<void(int eventId)> opened;
        std::function<void()> ended;
    };
    explicit JewelSale(RZNormalScene& screen) : m_screen(screen) {}

    void showOffers(const std::vector<MapEntry>& offers, Outcomes outcomes);

private:
    void offer(const JewelOffer& offer);
    void askForShop();
    void askToOpen();
    void open();

    RZNormalScene& m_screen;
    JewelOffer m_offer;
    Outcomes m_outcomes;
};
