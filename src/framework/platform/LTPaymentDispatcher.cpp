/*
 * Passes the game's store requests to a Java object and gathers the records that come back until a
 * list is complete. A request first tells the observer that it starts, except for the billing
 * settings, and then calls Java. If that call can't be made, the failure is reported before the
 * request returns; otherwise the answer comes later through the native callbacks. Without an
 * observer no request reaches Java.
 */
#include "framework/platform/LTPaymentDispatcher.h"

#include "engine/JavaClass.h"
#include "framework/platform/LTPaymentObserver.h"

namespace lussetBase::payment {

namespace {

// The dispatcher's own failures share the code parameter with those of the store, so they are
// negative and each has a fixed message.
constexpr int kNotConnected = -1;
constexpr const char* kNotConnectedMessage = "can not connect JNI.";
constexpr int kNoToken = -2;
constexpr const char* kNoTokenMessage = "can not read purchase token.";
constexpr int kNoProduct = -3;
constexpr const char* kNoProductMessage = "no product to purchase.";

const engine::JavaClass g_bridgeClass(JAVA_PACKAGE "LTPaymentBridge");

// Held by a pointer instead of a static object, so that releaseInstance can destroy it and a later
// getInstance can build a new one.
std::unique_ptr<LTPaymentDispatcher> g_dispatcher;

}  // namespace

LTPaymentDispatcher* LTPaymentDispatcher::getInstance() {
    if (!g_dispatcher) {
        // The constructor is private, so std::make_unique couldn't call it.
        g_dispatcher.reset(new LTPaymentDispatcher);
    }
    return g_dispatcher.get();
}

void LTPaymentDispatcher::releaseInstance() {
    // Pointers from getInstance end here. The next dispatcher starts with empty maps and needs its
    // observer set again, but it also asks for the Java object anew, which happens only in the
    // constructor.
    g_dispatcher.reset();
}

LTPaymentDispatcher::LTPaymentDispatcher()
    : m_bridge(g_bridgeClass.getObject("getBridge", JAVA_PACKAGE "LTPaymentBridge")) {}

// Defined here because the header only declares JavaInstance, and unique_ptr needs the full type
// to delete it.
LTPaymentDispatcher::~LTPaymentDispatcher() = default;

bool LTPaymentDispatcher::isAvailablePayment() const {
    return m_bridge && m_bridge->call<bool>("isAvailablePayment").value_or(false);
}

void LTPaymentDispatcher::requestPaymentDetails(const std::vector<std::string>& productIds) {
    // Cleared even without an observer, so that the next list doesn't contain products of an
    // earlier request.
    m_products.clear();
    if (!m_observer) {
        return;
    }
    m_observer->didStartLoadingProductList();
    if (!m_bridge || !m_bridge->call("requestPaymentDetails", productIds)) {
        m_observer->didFailLoadingProductList(kNotConnected, kNotConnectedMessage);
    }
}

void LTPaymentDispatcher::requestPayment(uint64_t requestId, const char* productId, int quantity) {
    if (!m_observer) {
        return;
    }
    m_observer->didStartPurchaseProduct(requestId);
    // With quantity 0 and product "a" the observer hears "a" and -3, and Java isn't called. A null
    // identifier is reported as empty text, so that the observer never gets null from here.
    if (!productId || quantity < 1) {
        m_observer->didFailPurchaseProduct(requestId, productId ? productId : "", kNoProduct,
                                           kNoProductMessage);
    } else if (!m_bridge || !m_bridge->call("requestPayment", static_cast<int64_t>(requestId),
                                            productId, quantity)) {
        m_observer->didFailPurchaseProduct(requestId, productId, kNotConnected,
                                           kNotConnectedMessage);
    }
}

void LTPaymentDispatcher::requestPurchases() {
    if (!m_observer) {
        return;
    }
    // Unlike the products, the old purchases stay when nobody listens.
    m_purchases.clear();
    m_observer->didStartLoadingPurchaseList();
    if (!m_bridge || !m_bridge->call("requestPurchases")) {
        m_observer->didFailLoadingPurchaseList(kNotConnected, kNotConnectedMessage);
    }
}

void LTPaymentDispatcher::consumePurchase(uint64_t requestId, const LTPaymentProduct* purchase) {
    if (!m_observer) {
        return;
    }
    m_observer->didStartConsumePurchase(requestId);
    // Gives null for a null purchase as well as for a product of another type.
    const auto* const owned = dynamic_cast<const LTPaymentProductIAB*>(purchase);
    // A missing bridge is reported as -1 whatever the purchase is. The second branch reads the
    // token only if there is a bridge, and then owned can't be null, because the first branch has
    // taken that case.
    if (m_bridge && !owned) {
        m_observer->didFailConsumePurchase(requestId, kNoToken, kNoTokenMessage);
    } else if (!m_bridge || !m_bridge->call("consumePurchase", static_cast<int64_t>(requestId),
                                            owned->token())) {
        m_observer->didFailConsumePurchase(requestId, kNotConnected, kNotConnectedMessage);
    }
}

void LTPaymentDispatcher::requestBillingConfig() {
    if (m_observer && (!m_bridge || !m_bridge->call("requestBillingConfig"))) {
        m_observer->didFailLoadBillingConfig(kNotConnected, kNotConnectedMessage);
    }
}

void LTPaymentDispatcher::addProduct(std::shared_ptr<LTPaymentProduct> product) {
    // The product must not be null, since its identifier becomes the key.
    const std::string id = product->productIdentifier();
    m_products[id] = std::move(product);
}

void LTPaymentDispatcher::addPurchase(std::shared_ptr<LTPaymentProduct> purchase) {
    const std::string id = purchase->productIdentifier();
    m_purchases[id] = std::move(purchase);
}

void LTPaymentDispatcher::didFinishLoadingProductList() {
    // The map sorts by identifier, so the order of arrival is lost: valid "b", invalid "c" and
    // valid "a" give the lists a, b and c. The map keeps its records afterwards.
    LTPaymentProducts valid;
    LTPaymentProducts invalid;
    for (const auto& [id, product] : m_products) {
        (product->isValid() ? valid : invalid).push_back(product);
    }
    if (m_observer) {
        m_observer->didFinishLoadingProductList(valid, invalid);
    }
}

void LTPaymentDispatcher::didFinishLoadingPurchaseList() {
    LTPaymentProducts purchases;
    for (const auto& [id, purchase] : m_purchases) {
        purchases.push_back(purchase);
    }
    if (m_observer) {
        m_observer->didFinishLoadingPurchaseList(purchases);
    }
}

}  // namespace lussetBase::payment
