/*
 * Takes one purchase through the store, the log and the server: details, transaction, payment,
 * report, consumption, validation. The step tells which answer is awaited, and store answers that
 * come in another step are dropped. The record is logged before the payment is requested and noted
 * again as its state changes, so a process made from a logged record can go on where the last one
 * stopped. Each way ends in finish, which hands the result to the owner.
 */
#include "net/payment/PaymentProcess.h"

#include <algorithm>
#include <map>

#include "framework/core/Log.h"
#include "framework/platform/LTPaymentDispatcher.h"
#include "net/RZAdTrackingAgent.h"

namespace dal::payment {

namespace {

using lussetBase::payment::LTPaymentDispatcher;
using lussetBase::payment::LTPaymentProducts;
using PaymentServer::Notice;
using PaymentServer::Validation;

constexpr int kCancelledByPlayer = 1;  // the store's code
// These three are our own codes for the error report. In reportError, 0 stands for having nothing
// to report.
constexpr int kNotSaved = -1;
constexpr int kNotOwned = -2;
constexpr int kNoReceipt = -3;

const lussetBase::payment::LTPaymentProduct* find(const LTPaymentProducts& products,
                                                  const std::string& productId) {
    for (const auto& product : products) {
        if (product->productIdentifier() == productId) {
            // The list keeps the product, so the pointer holds only as long as the list does.
            return product.get();
        }
    }
    return nullptr;
}

}  // namespace

PaymentProcess::PaymentProcess(const std::string& productId, int64_t pointId, int quantity,
                               ResultCallback onResult)
    : m_purchase{.productId = productId, .pointId = pointId},
      m_quantity(quantity),
      m_isRestored(false),
      m_onResult(std::move(onResult)) {}

// No quantity is needed, as a restored purchase is never requested from the store again.
PaymentProcess::PaymentProcess(PurchaseRecord purchase, ResultCallback onResult)
    : m_purchase(std::move(purchase)), m_isRestored(true), m_onResult(std::move(onResult)) {}

PaymentProcess::~PaymentProcess() {
    // The callbacks of both requests hold "this", so neither may come after the process is gone.
    for (const auto& request : {m_request, m_startNotice}) {
        if (request) {
            request->cancel();
        }
    }
}

void PaymentProcess::run() {
    if (!m_isRestored) {
        auto* const store = LTPaymentDispatcher::getInstance();
        if (m_purchase.productId.empty() || !store->isAvailablePayment()) {
            finish(PaymentResult::Failure, PaymentFailure::Store);
            return;
        }
        m_step = Step::Details;
        store->requestPaymentDetails({m_purchase.productId});
        return;
    }
    const RecordState state = m_purchase.state;
    const bool hasReceipt = m_purchase.receipt && m_purchase.signature;
    // Cancelled purchases, and failed ones without a payment, come before the check of the
    // receipt, because they may rightly have none.
    if (state == RecordState::Cancelled) {
        reportCancel();
    } else if (state == RecordState::Failed && m_purchase.payment().empty()) {
        reportError(0, {}, PaymentFailure::Other);
    } else if (!hasReceipt) {
        // It was paid for, so its record only goes once the server has heard of it.
        reportError(kNoReceipt, "No receipt(internal error).", PaymentFailure::Other);
    } else if (state == RecordState::Purchased) {
        // The server hasn't acknowledged the success yet, so it is told again before anything is
        // consumed.
        reportSuccess();
    } else if (state == RecordState::Consumed) {
        // The store is done with it, so only the server's validation is left.
        validate();
    } else {
        requestPurchases();  // also for a payment that was missing, and nobody has heard of that
    }
}

bool PaymentProcess::isWaitPurchaseFinish(const char* productId) const {
    // A null id asks about any product, as long as this process waits for a payment.
    return m_step == Step::Purchase && (!productId || productId == m_purchase.productId);
}

bool PaymentProcess::isWaitConsumption(const std::string& receipt) const {
    return m_step == Step::Consume && receipt.find(m_consumedToken) != std::string::npos;
}

// ---- the purchase ------------------------------------------------------------------------------

void PaymentProcess::didLoadDetails(const LTPaymentProducts& products) {
    // An answer that comes too late, or belongs to another process, must not start a second
    // transaction.
    if (m_step != Step::Details) {
        return;
    }
    const auto* const product = find(products, m_purchase.productId);
    if (!product) {
        finish(PaymentResult::Failure, PaymentFailure::Store);
        return;
    }
    // Filled in before the transaction starts, so that the record has the prices when it is first
    // logged.
    m_purchase.price = product->price();
    m_purchase.priceText = product->priceString();
    m_purchase.displayPrice = product->displayPrice();
    m_purchase.currency = product->currencyCode();
    startTransaction();
}

void PaymentProcess::didFailDetails() {
    if (m_step == Step::Details) {
        finish(PaymentResult::Failure, PaymentFailure::Other);
    }
}

void PaymentProcess::startTransaction() {
    m_step = Step::Start;
    m_request = PaymentServer::startTransaction(
        m_purchase.pointId,
        [this](const PaymentServer::Start* start) { didStartTransaction(start); });
}

void PaymentProcess::didStartTransaction(const PaymentServer::Start* start) {
    if (!start) {
        finish(PaymentResult::Failure, PaymentFailure::Server);
    } else if (start->isDeferred) {
        finish(PaymentResult::Failure, PaymentFailure::AlreadyAsked);
    } else if (start->transactionId.empty()) {
        finish(PaymentResult::Failure, PaymentFailure::NoTransaction);
    } else {
        m_purchase.transactionId = start->transactionId;
        // Logged before the store is asked, so that a payment leaves a trace even if the game ends
        // in the middle of it. Without an id there is no record, so nothing is bought, and the
        // server hears that its transaction failed.
        m_purchase.id = PurchaseLog::add(m_purchase);
        if (m_purchase.id == 0) {
            reportError(kNotSaved, "Fail to save transaction(internal error).",
                        PaymentFailure::Log);
            return;
        }
        // Set before the request, so that an answer given within the call isn't dropped.
        m_step = Step::Purchase;
        LTPaymentDispatcher::getInstance()->requestPayment(0, m_purchase.productId.c_str(),
                                                           m_quantity);
    }
}

void PaymentProcess::didStartPurchase() {
    if (m_step != Step::Purchase) {
        return;
    }
    // Kept apart from m_request, because the store may answer while this notice is still under
    // way. reportPurchase sees by it whether to wait.
    m_startNotice = PaymentServer::notify(Notice::Started, m_purchase, {}, [this](bool) {
        m_startNotice.reset();
        // Taken out of the member before it runs, so a report that waited runs only once. It runs
        // whether or not the server took the notice.
        if (const auto report = std::exchange(m_report, {})) {
            report();
        }
    });
}

void PaymentProcess::reportPurchase(std::function<void()> report) {
    // The step changes at once, even if the report has to wait, so a second answer of the store
    // finds no purchase to end. The wait keeps the server from hearing of the end before the
    // notice of the start is through.
    m_step = Step::Report;
    if (m_startNotice) {
        m_report = std::move(report);
    } else {
        report();
    }
}

void PaymentProcess::didFinishPurchase(const std::string& receipt, const std::string& signature) {
    if (m_step != Step::Purchase) {
        return;
    }
    m_purchase.receipt = receipt;
    m_purchase.signature = signature;
    // Noted together with the receipt before the server is told, so that a restored purchase can
    // repeat the report.
    note(RecordState::Purchased);
    RZAdTrackingAgent::trackPurchased(m_purchase.price, 1, m_purchase.currency);
    reportPurchase([this] { reportSuccess(); });
}

void PaymentProcess::didFailPurchase(int code, const std::string& message) {
    if (m_step != Step::Purchase) {
        return;
    }
    const bool isCancelled = code == kCancelledByPlayer;
    // Code 1 gives Cancelled, every other code Failed. The state decides after a restart which of
    // the two is reported again.
    note(isCancelled ? RecordState::Cancelled : RecordState::Failed);
    reportPurchase([this, isCancelled, code, message] {
        isCancelled ? reportCancel() : reportError(code, message, PaymentFailure::Other);
    });
}

void PaymentProcess::didDeferPurchase() {
    if (m_step == Step::Purchase) {
        // No new state is noted and the record isn't removed, so the purchase can still be looked
        // into later.
        reportPurchase([this] { reportDeferral(); });
    }
}

// If it was paid for, the store is asked later. The server isn't told that it was put off, as it
// might refuse the next purchase for that.
void PaymentProcess::didGetNoAnswer() {
    if (m_step == Step::Purchase) {
        finish(PaymentResult::Deferred);
    }
}

// ---- what the server hears ---------------------------------------------------------------------

void PaymentProcess::reportSuccess() {
    m_step = Step::Report;
    m_request =
        PaymentServer::notify(Notice::Succeeded, m_purchase, {}, [this](bool isAcknowledged) {
            // Without an acknowledgement the state stays Purchased, and a later run reports the
            // success again. Consumption goes on in both cases.
            if (isAcknowledged) {
                note(RecordState::Restored);
            }
            requestPurchases();
        });
}

void PaymentProcess::reportCancel() {
    m_step = Step::Report;
    m_request = PaymentServer::notify(Notice::Cancelled, m_purchase, {}, [this](bool isTaken) {
        endReport(isTaken, PaymentResult::Cancelled, PaymentFailure::None);
    });
}

void PaymentProcess::reportError(int code, const std::string& message, PaymentFailure reason) {
    m_step = Step::Report;
    const std::string report =
        code == 0 ? "" : PaymentServer::makeErrorReport(code, message, m_purchase);
    m_request =
        PaymentServer::notify(Notice::Failed, m_purchase, report, [this, reason](bool isDone) {
            // Asked only now, since the store may have consumed the purchase while the notice was
            // under way. A receipt found then turns the failure into a validation.
            const std::optional<bool> hasLateReceipt = takeLateReceipt();
            if (hasLateReceipt == true) {
                settleConsumed();
                return;
            }
            // Nobody misses a failure that the server can't assign, unless something was paid.
            const bool isUnknown = m_purchase.state == RecordState::Failed &&
                                   m_purchase.payment().empty() &&
                                   m_purchase.transactionId == PurchaseRecord::kUnknownTransaction;
            // When the log couldn't be read, the report counts as not taken, whatever the server
            // said: the record may hold a receipt that we can't see.
            endReport(hasLateReceipt.has_value() && (isDone || isUnknown), PaymentResult::Failure,
                      reason);
        });
}

// What the server hasn't taken is reported again, and a restored purchase tells the player then,
// unless he knows it already. Only a success is news to whoever was told of a failure.
void PaymentProcess::endReport(bool isTaken, PaymentResult result, PaymentFailure reason) {
    // In this run, by purchases that are still in the log.
    static std::map<int64_t, bool> knowsOfPayment;
    const bool isPaid = result == PaymentResult::Success;
    bool isNews = false;
    // Say a new purchase fails and isn't taken: its entry is made with false, and the player is
    // told. A restored run that fails again finds the entry and stays silent. If one succeeds, the
    // exchange gives false and sets true, so that is news once. A restored report that isn't taken
    // leaves the map alone.
    if (isTaken || !m_isRestored) {
        const auto [known, isFirst] = knowsOfPayment.try_emplace(m_purchase.id, isPaid);
        isNews = isFirst || (isPaid && !std::exchange(known->second, true));
    }
    if (isTaken) {
        if (PurchaseLog::remove(m_purchase.id, isPaid ? m_purchase.receipt.value_or("") : "")) {
            // If the record can't be removed, the entry stays too, so that the next restored run
            // doesn't tell the player the same again.
            knowsOfPayment.erase(m_purchase.id);
        } else {
            logMessage(LogLevel::Error, "PaymentProcess", "a settled purchase stays in the log");
        }
    }
    // A new purchase always gives its own result, as somebody waits for it. A restored one without
    // news ends as Unsettled.
    finish(isNews || !m_isRestored ? result : PaymentResult::Unsettled, reason);
}

void PaymentProcess::reportDeferral() {
    m_request = PaymentServer::notify(Notice::Deferred, m_purchase, {},
                                      [this](bool) { finish(PaymentResult::Deferred); });
}

// ---- consumption and currency ------------------------------------------------------------------

void PaymentProcess::requestPurchases() {
    m_step = Step::Purchases;
    LTPaymentDispatcher::getInstance()->requestPurchases();
}

void PaymentProcess::didLoadPurchases(const LTPaymentProducts& purchases) {
    if (m_step != Step::Purchases) {
        return;
    }
    // The log is asked before the store's list is judged, because a purchase that was consumed
    // meanwhile is missing there and would pass for one never owned.
    const std::optional<bool> hasLateReceipt = takeLateReceipt();
    if (!hasLateReceipt) {
        finishLater();
        return;
    }
    if (*hasLateReceipt) {
        settleConsumed();
        return;
    }
    // The player may have paid for the same product again since.
    const auto purchase = std::ranges::find_if(purchases, [this](const auto& owned) {
        return owned->productIdentifier() == m_purchase.productId &&
               m_purchase.payment().find(tokenOf(*owned)) != std::string::npos;
    });
    if (purchase != purchases.end()) {
        // Once it is consumed, only the log knows that it was paid for.
        if (!note(m_purchase.state)) {
            finishLater();
            return;
        }
        m_step = Step::Consume;
        // isWaitConsumption compares receipts with this token, so it is set before the store is
        // asked to consume.
        m_consumedToken = tokenOf(**purchase);
        LTPaymentDispatcher::getInstance()->consumePurchase(0, purchase->get());
    } else if (!m_isRestored ||
               (m_purchase.payment().empty() && find(purchases, m_purchase.productId))) {
        // Of a record that names no payment the next check says whether this one is its own.
        finishLater();
    } else if (isPaidFor()) {
        // The game ended before the consumption was noted. What was refunded the server refuses.
        settleConsumed();
    } else {
        // Nothing is left that speaks for a payment: no owned purchase that matches, and no
        // receipt of a consumed one, here or in the log.
        note(RecordState::Failed);
        reportError(kNotOwned, "Not found purchase(internal eror).", PaymentFailure::Other);
    }
}

// Whether the store has consumed this purchase and told its receipt to the log, since it was taken
// from there. Nothing when the log can't be read now.
std::optional<bool> PaymentProcess::takeLateReceipt() {
    if (isPaidFor()) {
        // False means that nothing came late, also when the purchase was known as paid for from
        // the start. Only a change found in the log gives true.
        return false;
    }
    const auto unfinished = PurchaseLog::findUnfinished();
    if (!unfinished) {
        return std::nullopt;
    }
    const auto noted = std::ranges::find(*unfinished, m_purchase.id, &PurchaseRecord::id);
    if (noted != unfinished->end()) {
        // Only the receipt and its signature are taken over; the state is for the caller to note.
        m_purchase.receipt = noted->receipt;
        m_purchase.signature = noted->signature;
    }
    return isPaidFor();
}

void PaymentProcess::didFailPurchases() {
    if (m_step == Step::Purchases) {
        finishLater();
    }
}

void PaymentProcess::didConsume(const std::string& receipt, const std::string& signature) {
    if (m_step != Step::Consume) {
        return;
    }
    // A receipt that already proves the payment is kept and not overwritten by the one that comes
    // with the consumption.
    if (!isPaidFor()) {
        m_purchase.receipt = receipt;
        m_purchase.signature = signature;
    }
    settleConsumed();
}

void PaymentProcess::settleConsumed() {
    // Validation goes on even if this can't be saved. Once it is saved, a restart goes straight to
    // validate and doesn't look for a purchase that the store no longer lists.
    note(RecordState::Consumed);
    validate();
}

void PaymentProcess::didFailConsume() {
    if (m_step == Step::Consume) {
        finishLater();
    }
}

void PaymentProcess::validate() {
    m_step = Step::Validate;
    m_request = PaymentServer::validateReceipt(m_purchase, [this](Validation validation) {
        if (validation == Validation::Unanswered) {
            // Nothing but the log can bring the currency now, so it gets a second chance.
            if (!m_isNoted) {
                note(m_purchase.state);
            }
            // The record stays in the log, so a later run can ask the server again.
            finishLater();
            return;
        }
        if (validation == Validation::Accepted) {
            endReport(true, PaymentResult::Success, PaymentFailure::None);
        } else {
            // A refusal is an answer too: the record is removed, and the receipt isn't sent again.
            endReport(true, PaymentResult::Failure, PaymentFailure::Other);
        }
    });
}

bool PaymentProcess::note(RecordState state) {
    m_purchase.state = state;
    // Tells of the last attempt only. The new state holds in memory even when the log has not
    // taken it, so validate can try to save it again.
    m_isNoted = PurchaseLog::save(m_purchase);
    if (!m_isNoted) {
        logMessage(LogLevel::Error, "PaymentProcess", "state %d of a purchase isn't noted",
                   static_cast<int>(state));
    }
    return m_isNoted;
}

void PaymentProcess::finishLater() {
    // A new purchase gets here only after the store has reported a payment, so the player sees a
    // success though the rest is still to come. A restored one stays silent.
    finish(m_isRestored ? PaymentResult::Unsettled : PaymentResult::Success);
}

void PaymentProcess::finish(PaymentResult result, PaymentFailure reason) {
    m_step = Step::Waiting;
    // The owner may destroy this process within the callback, so a copy is called and no member is
    // touched afterwards. The step is set before, so that late answers of the store find nothing
    // to do.
    const ResultCallback callback = m_onResult;
    callback(result, reason);
}

}  // namespace dal::payment
