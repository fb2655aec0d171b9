/*
 * Sends product, purchase, consume and billing requests through the payment dispatcher and
 * compares the answers as text. The test phone plays the store, and its "store" setting decides
 * how a purchase ends. Buyer is the dispatcher's observer for as long as it lives and adds a line
 * to one string for the callbacks it cares about. A test makes its requests, then calls hear(),
 * which lets the phone run so that answers can arrive and hands over the string.
 */
#include "framework/platform/LTPaymentDispatcher.h"

#include <gtest/gtest.h>

#include "framework/platform/LTPaymentObserver.h"
#include "tests/kit/TestPhone.h"

namespace {

using namespace lussetBase::payment;

// A space follows each id, also the last, which is why the expected texts read "stone.a ; ". An
// empty list gives an empty string.
std::string idsOf(const LTPaymentProducts& products) {
    std::string ids;
    for (const auto& product : products) {
        ids += product->productIdentifier() + " ";
    }
    return ids;
}

// Writes down what it hears.
class Buyer : public LTPaymentObserver {
public:
    Buyer() { LTPaymentDispatcher::getInstance()->setPaymentObserver(this); }
    // The dispatcher is a singleton that outlives this object, so the observer must be taken out
    // before the Buyer is gone.
    ~Buyer() override { LTPaymentDispatcher::getInstance()->setPaymentObserver(nullptr); }

    // The next answers, after which the store has no more to say.
    std::string hear() {
        testPhone().run(0.1);
        // Emptying the string here means that the next call returns just what came after this one.
        return std::exchange(m_heard, "");
    }

    LTPaymentProducts purchases;

private:
    // Returns true so that callbacks with a bool result can write their line and answer in one
    // statement.
    bool note(const std::string& line) {
        m_heard += line + "; ";
        return true;
    }

    void didStartLoadingProductList() override {}
    bool didFinishLoadingProductList(const LTPaymentProducts& products,
                                     const LTPaymentProducts& invalid) override {
        return note("products " + idsOf(products) + "not " + idsOf(invalid));
    }
    bool didFailLoadingProductList(int, const char* message) override { return note(message); }
    void didStartPurchaseProduct(uint64_t request) override {
        note("start " + std::to_string(request));
    }
    bool didFinishPurchaseProduct(uint64_t request, const char* id, const char* data,
                                  const char* signature) override {
        return note("bought " + std::to_string(request) + id + data + signature);
    }
    bool didFailPurchaseProduct(uint64_t, const char* id, int code, const char*) override {
        return note("failed " + std::to_string(code) + id);
    }
    bool didDeferredPurchaseProduct(uint64_t, const char* id, int, const char*) override {
        return note(std::string("deferred ") + id);
    }
    void didStartLoadingPurchaseList() override {}
    bool didFinishLoadingPurchaseList(const LTPaymentProducts& owned) override {
        // Kept beyond the callback because consumePurchase() needs a product object from this
        // list, not an id.
        purchases = owned;
        return note("owned " + idsOf(owned));
    }
    bool didFailLoadingPurchaseList(int, const char* message) override { return note(message); }
    bool didStartConsumePurchase(uint64_t) override { return true; }
    bool didFinishConsumePurchase(uint64_t, const char* id, const char*, const char*) override {
        return note(std::string("consumed ") + id);
    }
    bool didFailConsumePurchase(uint64_t, int code, const char*) override {
        return note("not consumed " + std::to_string(code));
    }
    void didFinishLoadBillingConfig(const char* country) override { note(country); }
    void didFailLoadBillingConfig(int, const char* message) override { note(message); }

    std::string m_heard;
};

TEST(LTPaymentDispatcherTest, buysAndConsumes) {
    testPhone().set("store", "sell");
    Buyer buyer;
    LTPaymentDispatcher& store = *LTPaymentDispatcher::getInstance();
    EXPECT_TRUE(store.isAvailablePayment());
    // The ids go in as b, unknown, a. The known ones come back sorted, and the unknown one arrives
    // in the separate list of invalid products.
    store.requestPaymentDetails({"stone.b", "unknown", "stone.a"});
    EXPECT_EQ(buyer.hear(), "products stone.a stone.b not unknown ; ");

    store.requestPayment(7, "stone.a", 1);
    EXPECT_EQ(buyer.hear(),
              "start 7; bought 7stone.a{\"productId\":\"stone.a\",\"token\":\"token-stone.a-1.\"}"
              "signature-stone.a; ");
    store.requestPurchases();
    EXPECT_EQ(buyer.hear(), "owned stone.a ; ");
    store.consumePurchase(8, buyer.purchases.at(0).get());
    EXPECT_EQ(buyer.hear(), "consumed stone.a; ");
    // Request 8 has already consumed this product, and request 10 has no product at all. Both must
    // still end in a failure callback.
    store.consumePurchase(9, buyer.purchases.at(0).get());
    store.consumePurchase(10, nullptr);
    EXPECT_EQ(buyer.hear(), "not consumed -2; not consumed 1; ");
    store.requestBillingConfig();
    EXPECT_EQ(buyer.hear(), "JP; ");
}

TEST(LTPaymentDispatcherTest, endsEveryPurchaseInAnAnswer) {
    testPhone();
    Buyer buyer;
    LTPaymentDispatcher& store = *LTPaymentDispatcher::getInstance();
    // The missing id and the quantity of 0 are both announced with a start and then fail with -3.
    // For the missing id the observer must get an empty string, since adding a null pointer to a
    // std::string is undefined.
    store.requestPayment(1, nullptr, 1);
    store.requestPayment(2, "stone", 0);
    EXPECT_EQ(buyer.hear(), "start 1; failed -3; start 2; failed -3stone; ");
    // The same Buyer and dispatcher stay in use, so a changed setting has to take effect with the
    // next purchase.
    testPhone().set("store", "refuse");
    store.requestPayment(3, "stone", 1);
    EXPECT_EQ(buyer.hear(), "start 3; failed 1stone; ");
    testPhone().set("store", "defer");
    store.requestPayment(4, "stone", 1);
    EXPECT_EQ(buyer.hear(), "start 4; deferred stone; ");
    testPhone().set("store", "sell");
}

}  // namespace
