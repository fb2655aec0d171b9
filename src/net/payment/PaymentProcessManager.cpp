/*
 * Routes the store's answers to the purchase that waits for them and decides which purchase gets
 * the store next. check() asks for the owned purchases, adopt() turns those the log doesn't know
 * as paid into records in m_queue, and proceed() starts the player's purchase or the front of the
 * queue. When a restored purchase ends, didFinish() posts another proceed(), so the queue runs
 * down one by one. m_isChecking and m_restored hold proceed() back, so code that clears one of
 * them must see to it that proceed() is called again.
 */
#include "net/payment/PaymentProcessManager.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "framework/platform/LTPaymentDispatcher.h"
#include "framework/platform/MainThread.h"

namespace dal::payment {

using lussetBase::payment::LTPaymentDispatcher;

// Passed as the code when a question runs out of time. The failure handlers here leave that
// parameter unnamed, so its value changes nothing in them.
static constexpr int kUnanswered = -4;

PaymentProcessManager& PaymentProcessManager::getInstance() {
    static PaymentProcessManager manager;
    return manager;
}

// Four of the questions end in the same handler as a failure told by the store, so whoever waits
// has one path for both. The payment differs: m_mayBePaidLate is set before the purchase is told,
// since a payment may still arrive after the purchase has given up and gone.
PaymentProcessManager::PaymentProcessManager()
    : m_products(PhoneQuestion::create([this] { didFailLoadingProductList(kUnanswered, ""); })),
      m_purchases(PhoneQuestion::create([this] { didFailLoadingPurchaseList(kUnanswered, ""); })),
      m_payment(PhoneQuestion::create([this] {
          if (m_foreground) {
              m_mayBePaidLate = true;
              m_foreground->didGetNoAnswer();
          }
      })),
      m_consumption(PhoneQuestion::create([this] { didFailConsumePurchase(0, kUnanswered, ""); })),
      m_country(PhoneQuestion::create([this] { didFailLoadBillingConfig(kUnanswered, ""); })) {
    LTPaymentDispatcher::getInstance()->setPaymentObserver(this);
}

PaymentProcessManager::~PaymentProcessManager() = default;

// ---- purchases from earlier runs ---------------------------------------------------------------

void PaymentProcessManager::restorePaymentProcess() {
    m_tried.clear();
    loadQueue();
}

void PaymentProcessManager::loadQueue() {
    // Without a result from the log the queue is empty. Records in m_tried are left out, or one
    // that stays unfinished would be started again and again: with 3, 5 and 8 in the log and 5
    // tried, the queue holds 3 and 8.
    m_queue = PurchaseLog::findUnfinished().value_or(std::vector<PurchaseRecord>());
    std::erase_if(m_queue, [this](const auto& purchase) { return m_tried.contains(purchase.id); });
}

void PaymentProcessManager::startBGProcess(std::function<void(PaymentResult)> onResult) {
    // The first callback stays and later calls change nothing. A set m_onResult is also what
    // allows proceed() to run the queue.
    if (!m_onResult) {
        m_onResult = std::move(onResult);
        check();
    }
}

void PaymentProcessManager::resumeBGProcess() {
    // The phone may have closed the store's window meanwhile, and nobody tells.
    if (m_foreground && m_foreground->isWaitPurchaseFinish(nullptr)) {
        m_payment->begin();
    }
    // Clearing m_tried and reloading during a run could put the running record into the queue a
    // second time, so this waits until nothing has the store.
    if (m_onResult && !isBusy() && !m_foreground) {
        m_tried.clear();
        loadQueue();
        check();
    }
}

// Asks the store for purchases that nobody finishes.
void PaymentProcessManager::check() {
    // The flag keeps a second request from going out, and it marks the next purchase list as one
    // for adopt() instead of for a running purchase.
    if (!m_isChecking) {
        m_isChecking = true;
        LTPaymentDispatcher::getInstance()->requestPurchases();
    }
}

void PaymentProcessManager::adopt(const lussetBase::payment::LTPaymentProduct& owned) {
    const std::string& productId = owned.productIdentifier();
    const std::string token = tokenOf(owned);
    // The store's list may lag behind.
    if (std::ranges::any_of(m_consumed, [&token](const std::string& receipt) {
            return receipt.find(token) != std::string::npos;
        })) {
        return;
    }
    // The log also has those that were tried already and wait for the next return.
    const auto unfinished = PurchaseLog::findUnfinished();
    const auto started = PurchaseLog::findStarted(productId);
    // Without both lists it can't be told whether the payment is noted already, and it might get a
    // second record.
    if (!unfinished || !started) {
        return;
    }
    // It belongs to the latest record that knows of no payment yet.
    PurchaseRecord purchase =
        started->empty() ? PurchaseRecord{.productId = productId} : started->front();
    for (const PurchaseRecord& known : *unfinished) {
        if (known.productId != productId) {
            continue;
        }
        if (known.payment().find(token) != std::string::npos) {
            return;
        }
        // If findStarted() gave record 7 and a Restored record 9 has no payment, 9 is taken; a
        // Restored record 4 would leave 7 in place.
        if (known.state == RecordState::Restored && known.payment().empty() &&
            known.id > purchase.id) {
            purchase = known;
        }
    }
    // The store tells the receipt when the purchase is consumed.
    purchase.state = RecordState::Restored;
    purchase.receipt = "";
    // If that gets lost, the support finds the payment by what the store calls it.
    purchase.signature = token;
    if (purchase.id == 0) {
        purchase.id = PurchaseLog::add(purchase);
    } else if (!PurchaseLog::save(purchase)) {
        // Zero marks a record that couldn't be saved, so the test below keeps it out of the queue.
        purchase.id = 0;
    }
    // What can't be noted stays in the store until a later check.
    if (purchase.id != 0) {
        // loadQueue() may have put the same record in with its old state, and it must not run
        // twice.
        std::erase_if(m_queue, [&](const auto& queued) { return queued.id == purchase.id; });
        m_queue.push_back(std::move(purchase));
    }
}

// Lets the next purchase have the store, if it is free.
void PaymentProcessManager::proceed() {
    if (m_isChecking || m_restored) {
        return;
    }
    if (m_foreground) {
        // proceed() may be called repeatedly while the purchase is attached; the flag lets run()
        // happen once. The queue rests as long as m_foreground is set.
        if (!std::exchange(m_hasForegroundBegun, true)) {
            m_foreground->run();
        }
    } else if (m_onResult && !m_queue.empty()) {
        // Noted before the run, so that a reload of the queue leaves this record out even if it
        // ends unsettled.
        m_tried.insert(m_queue.front().id);
        m_restored = std::make_unique<PaymentProcess>(
            std::move(m_queue.front()),
            [this](PaymentResult result, PaymentFailure) { didFinish(result); });
        // The moved-from front goes before run(), which may reach its end within the call.
        // m_restored is set by then too, because current() finds the purchase for the store's
        // answers through it.
        m_queue.erase(m_queue.begin());
        m_restored->run();
    }
}

void PaymentProcessManager::didFinish(PaymentResult result) {
    // The purchase is still in the call that brought its end.
    const std::shared_ptr<PaymentProcess> ended = std::move(m_restored);
    // m_restored is empty from here on, while the posted lambda keeps the object alive until the
    // calls below it have returned. It is shared because a lambda that holds a unique_ptr can't be
    // copied.
    postToMainThread([ended, this] { proceed(); });
    if (result != PaymentResult::Unsettled) {
        m_onResult(result);
    }
}

// ---- the player's purchase ---------------------------------------------------------------------

bool PaymentProcessManager::attachPaymentProcess(PaymentProcess* process) {
    if (m_foreground) {
        return false;
    }
    // The pointer is borrowed, so the owner must detach the purchase before deleting it. proceed()
    // may call run() right here; otherwise that waits for the check or the restored purchase that
    // has the store.
    m_foreground = process;
    m_hasForegroundBegun = false;
    proceed();
    return true;
}

void PaymentProcessManager::detachPaymentProcess(PaymentProcess* process) {
    if (m_foreground != process) {
        return;
    }
    m_foreground = nullptr;
    m_payment->end();
    // One that runs has the store, and the rest of the queue after it.
    if (m_onResult && !m_restored) {
        // The purchase may have left an unfinished record in the log, which can now go on from the
        // queue.
        loadQueue();
        check();
    }
}

PaymentProcess* PaymentProcessManager::current() const {
    // A purchase that is attached but hasn't begun is not returned, as the store still works for
    // another. After a detach m_foreground is null, so the flag may stay true.
    return m_restored ? m_restored.get() : m_hasForegroundBegun ? m_foreground : nullptr;
}

// ---- questions of other screens ----------------------------------------------------------------

bool PaymentProcessManager::isAvailablePayment() const {
    return LTPaymentDispatcher::getInstance()->isAvailablePayment();
}

void PaymentProcessManager::requestPaymentDetails(const std::vector<std::string>& productIds,
                                                  DetailsCallback callback) {
    // Stored before the request, so that an answer given within the call finds it. There is one
    // place, so a new question replaces a waiting one.
    m_onDetails = std::move(callback);
    LTPaymentDispatcher::getInstance()->requestPaymentDetails(productIds);
}

void PaymentProcessManager::requestBillingConfig(CountryCallback callback) {
    m_onCountry = std::move(callback);
    // The list questions begin their wait when the store tells that loading has started; this one
    // begins with the request.
    m_country->begin();
    LTPaymentDispatcher::getInstance()->requestBillingConfig();
}

// ---- answers of the store ----------------------------------------------------------------------

void PaymentProcessManager::didStartLoadingProductList() {
    m_products->begin();
}

bool PaymentProcessManager::didFinishLoadingProductList(const Products& products, const Products&) {
    m_products->end();
    if (m_foreground) {
        m_foreground->didLoadDetails(products);
        return true;
    }
    // Emptied before the call, so that the callback can ask a new question without losing its
    // entry afterwards.
    const auto callback = std::exchange(m_onDetails, {});
    if (callback) {
        callback(&products);
    }
    return bool(callback);
}

bool PaymentProcessManager::didFailLoadingProductList(int, const char*) {
    m_products->end();
    if (m_foreground) {
        m_foreground->didFailDetails();
        return true;
    }
    const auto callback = std::exchange(m_onDetails, {});
    if (callback) {
        callback(nullptr);
    }
    return bool(callback);
}

void PaymentProcessManager::didStartPurchaseProduct(uint64_t) {
    if (m_foreground) {
        m_foreground->didStartPurchase();
    }
}

bool PaymentProcessManager::didFinishPurchaseProduct(uint64_t, const char* productId,
                                                     const char* purchaseData,
                                                     const char* signature) {
    if (m_foreground && m_foreground->isWaitPurchaseFinish(productId)) {
        m_foreground->didFinishPurchase(purchaseData, signature);
    } else if (!m_foreground && std::exchange(m_mayBePaidLate, false)) {
        // Nobody is attached to take the receipt. If the manager is idle, a check looks the
        // payment up in the store and adopt() gives it a record.
        resumeBGProcess();
    }
    return true;
}

bool PaymentProcessManager::didFailPurchaseProduct(uint64_t, const char*, int code,
                                                   const char* message) {
    if (m_foreground && m_foreground->isWaitPurchaseFinish(nullptr)) {
        m_foreground->didFailPurchase(code, message);
    }
    return true;
}

bool PaymentProcessManager::didDeferredPurchaseProduct(uint64_t, const char*, int, const char*) {
    if (m_foreground && m_foreground->isWaitPurchaseFinish(nullptr)) {
        m_foreground->didDeferPurchase();
    }
    return true;
}

void PaymentProcessManager::didStartLoadingPurchaseList() {
    m_purchases->begin();
}

bool PaymentProcessManager::didFinishLoadingPurchaseList(const Products& purchases) {
    m_purchases->end();
    // The flag falls before proceed(), which would return at once otherwise. The payments are
    // adopted first, so that they are in the queue when it looks.
    if (std::exchange(m_isChecking, false)) {
        for (const auto& purchase : purchases) {
            adopt(*purchase);
        }
        proceed();
    } else if (PaymentProcess* const process = current()) {
        process->didLoadPurchases(purchases);
    }
    return true;
}

bool PaymentProcessManager::didFailLoadingPurchaseList(int, const char*) {
    m_purchases->end();
    // The records from the log can go on without the store's list.
    if (std::exchange(m_isChecking, false)) {
        proceed();
    } else if (PaymentProcess* const process = current()) {
        process->didFailPurchases();
    }
    return true;
}

bool PaymentProcessManager::didStartConsumePurchase(uint64_t) {
    m_consumption->begin();
    return current();
}

bool PaymentProcessManager::didFinishConsumePurchase(uint64_t, const char*,
                                                     const char* purchaseData,
                                                     const char* signature) {
    // Kept whatever happens next, because adopt() uses it to pass over a payment that the store
    // still lists after its consumption.
    m_consumed.emplace_back(purchaseData);
    PaymentProcess* const process = current();
    if (!process || !process->isWaitConsumption(purchaseData)) {
        // The current purchase, if there is one, doesn't wait for this receipt, so the wait for
        // its own consumption isn't ended here.
        noteConsumed(purchaseData, signature);
        return false;
    }
    m_consumption->end();
    process->didConsume(purchaseData, signature);
    return true;
}

// The purchase has given up waiting by now, but the store tells a receipt only once.
void PaymentProcessManager::noteConsumed(const std::string& receipt, const std::string& signature) {
    auto purchases = PurchaseLog::findUnfinished().value_or(std::vector<PurchaseRecord>());
    // The test for an empty payment() matters: an empty text is found in every receipt, so the
    // first such record would take a receipt that isn't its own.
    const auto purchase = std::ranges::find_if(purchases, [&receipt](const auto& unfinished) {
        return unfinished.receipt.value_or("").empty() && !unfinished.payment().empty() &&
               receipt.find(unfinished.payment()) != std::string::npos;
    });
    if (purchase != purchases.end()) {
        purchase->state = RecordState::Consumed;
        purchase->receipt = receipt;
        purchase->signature = signature;
        if (!PurchaseLog::save(*purchase)) {
            logMessage(LogLevel::Error, "PaymentProcessManager", "a receipt isn't noted");
        }
    }
}

bool PaymentProcessManager::didFailConsumePurchase(uint64_t, int, const char*) {
    m_consumption->end();
    PaymentProcess* const process = current();
    if (process) {
        process->didFailConsume();
    }
    return process;
}

void PaymentProcessManager::didFinishLoadBillingConfig(const char* countryCode) {
    m_country->end();
    if (const auto callback = std::exchange(m_onCountry, {})) {
        callback(countryCode);
    }
}

void PaymentProcessManager::didFailLoadBillingConfig(int, const char*) {
    m_country->end();
    if (const auto callback = std::exchange(m_onCountry, {})) {
        callback(std::nullopt);
    }
}

}  // namespace dal::payment
