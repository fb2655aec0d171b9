/*
 * The interface through which the game follows its store requests. A request is announced by a
 * start call, apart from the billing settings, and ends in a finish or failure call, which may
 * already come while the request is still being made. Neither the dispatcher nor the bridge uses
 * the results that these methods return. Text pointers hold only during the call.
 */
#pragma once

#include "framework/platform/LTPaymentProduct.h"

namespace lussetBase::payment {

// Hears on the main thread what the store answers. Results tell whether somebody waited for it.
class LTPaymentObserver {
public:
    virtual ~LTPaymentObserver() = default;

    virtual void didStartLoadingProductList() = 0;
    // A product lands in the second list if its record isn't marked as valid. The shared pointers
    // may be kept after the call.
    virtual bool didFinishLoadingProductList(const LTPaymentProducts& products,
                                             const LTPaymentProducts& invalidProducts) = 0;
    virtual bool didFailLoadingProductList(int code, const char* message) = 0;

    virtual void didStartPurchaseProduct(uint64_t requestId) = 0;
    virtual bool didFinishPurchaseProduct(uint64_t requestId, const char* productId,
                                          const char* purchaseData, const char* signature) = 0;
    // The identifier is empty, not null, if the request named no product.
    virtual bool didFailPurchaseProduct(uint64_t requestId, const char* productId, int code,
                                        const char* message) = 0;
    // The store waits for the player's payment.
    virtual bool didDeferredPurchaseProduct(uint64_t requestId, const char* productId, int code,
                                            const char* message) = 0;

    virtual void didStartLoadingPurchaseList() = 0;
    virtual bool didFinishLoadingPurchaseList(const LTPaymentProducts& purchases) = 0;
    virtual bool didFailLoadingPurchaseList(int code, const char* message) = 0;

    virtual bool didStartConsumePurchase(uint64_t requestId) = 0;
    virtual bool didFinishConsumePurchase(uint64_t requestId, const char* productId,
                                          const char* purchaseData, const char* signature) = 0;
    // Also called with -2 if the purchase passed to consumePurchase has no token to read.
    virtual bool didFailConsumePurchase(uint64_t requestId, int code, const char* message) = 0;

    virtual void didFinishLoadBillingConfig(const char* countryCode) = 0;
    virtual void didFailLoadBillingConfig(int code, const char* message) = 0;
};

}  // namespace lussetBase::payment
