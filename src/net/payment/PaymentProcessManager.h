#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/platform/LTPaymentObserver.h"
#include "framework/platform/PhoneQuestion.h"
#include "net/payment/PaymentProcess.h"

namespace dal::payment {

// Stands between the phone's store and the purchases: one purchase at a time has the store, the
// player's before those that go on from the log. It also finds purchases in the store that were
// paid for and never finished. A question that the store doesn't answer has failed after some
// seconds, a payment only when the player has come back from its window. Main thread only.
class PaymentProcessManager final : public lussetBase::payment::LTPaymentObserver {
public:
    using Products = lussetBase::payment::LTPaymentProducts;

    static PaymentProcessManager& getInstance();

    // ---- purchases from earlier runs ----
    // Takes them from the log; nothing runs yet.
    void restorePaymentProcess();
    // From the login on they are finished, one after another, each once until the application comes
    // back to the foreground. The callback hears how they end.
    void startBGProcess(std::function<void(PaymentResult)> onResult);
    void resumeBGProcess();
    // Whether there is something to finish or to look for.
    bool isBusy() const { return m_restored || m_isChecking || !m_queue.empty(); }

    // ---- the player's purchase ----
    // It begins as soon as the store is free. False while another one runs.
    bool attachPaymentProcess(PaymentProcess* process);
    void detachPaymentProcess(PaymentProcess* process);

    // ---- questions of other screens ----
    bool isAvailablePayment() const;
    // Nothing when the store failed.
    using DetailsCallback = std::function<void(const Products* products)>;
    void requestPaymentDetails(const std::vector<std::string>& productIds,
                               DetailsCallback callback);
    using CountryCallback = std::function<void(const std::optional<std::string>& countryCode)>;
    void requestBillingConfig(CountryCallback callback);

    // ---- answers of the store ----
    void didStartLoadingProductList() override;
    bool didFinishLoadingProductList(const Products& products, const Products& invalid) override;
    bool didFailLoadingProductList(int code, const char* message) override;
    void didStartPurchaseProduct(uint64_t requestId) override;
    bool didFinishPurchaseProduct(uint64_t requestId, const char* productId,
                                  const char* purchaseData, const char* signature) override;
    bool didFailPurchaseProduct(uint64_t requestId, const char* productId, int code,
                                const char* message) override;
    bool didDeferredPurchaseProduct(uint64_t requestId, const char* productId, int code,
                                    const char* message) override;
    void didStartLoadingPurchaseList() override;
    bool didFinishLoadingPurchaseList(const Products& purchases) override;
    bool didFailLoadingPurchaseList(int code, const char* message) override;
    bool didStartConsumePurchase(uint64_t requestId) override;
    bool didFinishConsumePurchase(uint64_t requestId, const char* productId,
                                  const char* purchaseData, const char* signature) override;
    bool didFailConsumePurchase(uint64_t requestId, int code, const char* message) override;
    void didFinishLoadBillingConfig(const char* countryCode) override;
    void didFailLoadBillingConfig(int code, const char* message) override;

private:
    PaymentProcessManager();
    ~PaymentProcessManager() override;

    // The purchase that has the store.
    PaymentProcess* current() const;
    void loadQueue();
    void check();
    void adopt(const lussetBase::payment::LTPaymentProduct& owned);
    void proceed();
    void noteConsumed(const std::string& receipt, const std::string& signature);
    void didFinish(PaymentResult result);

    std::vector<PurchaseRecord> m_queue;
    std::set<int64_t> m_tried;
    std::unique_ptr<PaymentProcess> m_restored;  // the one of the queue that runs
    std::function<void(PaymentResult)> m_onResult;
    PaymentProcess* m_foreground = nullptr;
    bool m_hasForegroundBegun = false;
    bool m_isChecking = false;
    std::vector<std::string> m_consumed;  // the receipts of what was consumed in this run
    // The player's purchase has given up waiting for the store.
    bool m_mayBePaidLate = false;
    DetailsCallback m_onDetails;
    CountryCallback m_onCountry;
    const engine::Ref<PhoneQuestion> m_products;
    const engine::Ref<PhoneQuestion> m_purchases;
    const engine::Ref<PhoneQuestion> m_payment;
    const engine::Ref<PhoneQuestion> m_consumption;
    const engine::Ref<PhoneQuestion> m_country;
};

}  // namespace dal::payment
