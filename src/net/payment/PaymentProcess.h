#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/platform/LTPaymentProduct.h"
#include "net/payment/PaymentServer.h"
#include "net/stores/PurchaseLog.h"

namespace dal::payment {

enum class PaymentResult {
    Success,
    Failure,
    Cancelled,
    Deferred,
    Unsettled,  // a restored purchase goes on at a later start; there is nothing to tell yet
};

// Why a purchase failed.
enum class PaymentFailure {
    None = 0,
    Server = 1,         // the server did not open a transaction
    Store = 2,          // the store can't take payments or doesn't know the product
    NoTransaction = 3,  // the server's answer has no transaction
    AlreadyAsked = 4,   // an earlier purchase still waits for its payment
    Log = 5,            // the purchase could not be noted on the device
    Other = 6,
};

// One purchase of game currency, from the question for its price to the currency in the player's
// hands. Each step is noted in the purchase log first, so that a purchase which was broken off goes
// on at a later start. The manager tells it what the store answers; it is over with its result, in
// whose call it may be deleted.
class PaymentProcess {
public:
    using ResultCallback = std::function<void(PaymentResult, PaymentFailure)>;

    // The player buys now.
    PaymentProcess(const std::string& productId, int64_t pointId, int quantity,
                   ResultCallback onResult);
    // A purchase goes on from its record.
    PaymentProcess(PurchaseRecord purchase, ResultCallback onResult);
    ~PaymentProcess();
    PaymentProcess(const PaymentProcess&) = delete;
    PaymentProcess& operator=(const PaymentProcess&) = delete;

    // Begins; the store must be free for it.
    void run();

    // Whether the store is to answer for this product, or for any when null.
    bool isWaitPurchaseFinish(const char* productId) const;
    // Whether the store is to consume what this receipt is for.
    bool isWaitConsumption(const std::string& receipt) const;

    // ---- what the store answers ----
    void didLoadDetails(const lussetBase::payment::LTPaymentProducts& products);
    void didFailDetails();
    void didStartPurchase();
    void didFinishPurchase(const std::string& receipt, const std::string& signature);
    void didFailPurchase(int code, const std::string& message);
    void didDeferPurchase();
    void didGetNoAnswer();
    void didLoadPurchases(const lussetBase::payment::LTPaymentProducts& purchases);
    void didFailPurchases();
    void didConsume(const std::string& receipt, const std::string& signature);
    void didFailConsume();

private:
    enum class Step { Waiting, Details, Start, Purchase, Report, Purchases, Consume, Validate };

    void startTransaction();
    void didStartTransaction(const PaymentServer::Start* start);
    // The server hears first that the store was asked, then how that ended.
    void reportPurchase(std::function<void()> report);
    void reportSuccess();
    void reportCancel();
    void reportError(int code, const std::string& message, PaymentFailure reason);
    void endReport(bool isTaken, PaymentResult result, PaymentFailure reason);
    void reportDeferral();
    void requestPurchases();
    // Whether its receipt is at hand, which the store gives for a payment only.
    bool isPaidFor() const { return !m_purchase.receipt.value_or("").empty(); }
    std::optional<bool> takeLateReceipt();
    void settleConsumed();
    void validate();
    // Notes the state in the purchase log; false on failure, which only holds up a consumption.
    bool note(RecordState state);
    // Paid for, but not settled with the server.
    void finishLater();
    void finish(PaymentResult result, PaymentFailure reason = PaymentFailure::None);

    PurchaseRecord m_purchase;
    const int m_quantity = 1;
    const bool m_isRestored;
    const ResultCallback m_onResult;
    std::string m_consumedToken;
    bool m_isNoted = true;
    Step m_step = Step::Waiting;
    PaymentServer::Request m_request;
    PaymentServer::Request m_startNotice;
    std::function<void()> m_report;  // waits for the answer to the start notice
};

}  // namespace dal::payment
