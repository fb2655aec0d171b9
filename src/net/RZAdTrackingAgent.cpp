/*
 * Reports each moment twice: to the attribution service, under an event token that RZSecret gives
 * out, and to Firebase Analytics.
 */
#include "net/RZAdTrackingAgent.h"

#include "framework/core/RZSecret.h"
#include "framework/platform/Attribution.h"
#include "framework/platform/FirebaseAnalytics.h"

void RZAdTrackingAgent::trackTutorialCompleted() {
    Attribution::trackEvent(RZSecret::text("m_attribution_tutorial_event_token"));
    FirebaseAnalytics::sharedInstance()->logEvent("tutorial_complete");
}

void RZAdTrackingAgent::trackPurchased(double price, int quantity, const std::string& currency) {
    // The price is that of one piece: 3 pieces at 1.5 make 4.5, and both services get the same
    // sum.
    const double revenue = quantity * price;
    Attribution::trackRevenue(RZSecret::text("m_attribution_purchase_event_token"), revenue,
                              currency);
    FirebaseAnalytics::sharedInstance()->purchaseEvent(currency.c_str(), revenue);
}
