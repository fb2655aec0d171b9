#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/platform/LTPaymentProduct.h"

namespace engine {
class JavaInstance;
}

namespace lussetBase::payment {

class LTPaymentObserver;

// The phone's store. Requests are made on the main thread; each ends in a call of the observer
// there.
class LTPaymentDispatcher {
public:
    static LTPaymentDispatcher* getInstance();
    static void releaseInstance();

    bool isAvailablePayment() const;
    void requestPaymentDetails(const std::vector<std::string>& productIds);
    void requestPayment(uint64_t requestId, const char* productId, int quantity);
    void requestPurchases();
    // The purchase is one of those that requestPurchases found.
    void consumePurchase(uint64_t requestId, const LTPaymentProduct* purchase);
    void requestBillingConfig();

    // Null takes it away.
    void setPaymentObserver(LTPaymentObserver* observer) { m_observer = observer; }
    LTPaymentObserver* observer() const { return m_observer; }

    // The answers of the store arrive one by one, then the end of the list. A later record of a
    // product replaces the earlier one.
    void addProduct(std::shared_ptr<LTPaymentProduct> product);
    void didFinishLoadingProductList();
    void addPurchase(std::shared_ptr<LTPaymentProduct> purchase);
    void didFinishLoadingPurchaseList();

    ~LTPaymentDispatcher();

private:
    LTPaymentDispatcher();

    std::unique_ptr<engine::JavaInstance> m_bridge;
    LTPaymentObserver* m_observer = nullptr;
    std::map<std::string, std::shared_ptr<LTPaymentProduct>> m_products;
    std::map<std::string, std::shared_ptr<LTPaymentProduct>> m_purchases;
};

}  // namespace lussetBase::payment
