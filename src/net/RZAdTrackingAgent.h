#pragma once

#include <string>

// Tells the attribution service and the analytics of single moments in a player's life.
class RZAdTrackingAgent {
public:
    static void trackTutorialCompleted();
    static void trackPurchased(double price, int quantity, const std::string& currency);
};
