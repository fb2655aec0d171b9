#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/Directory.h"
#include "framework/database/HMDatabase.h"
#include "framework/platform/LTPaymentDispatcher.h"
#include "net/payment/PaymentProcessManager.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/TestServer.h"

using namespace dal::payment;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct PaymentTest : testing::Test {
    PaymentTest() {
        testPhone();  // which has the store
        manager.startBGProcess([](PaymentResult result) { restoredResults.push_back(result); });
        waitUntilIdle();
        takeSteps();
        restoredResults.clear();
    }

    void waitUntilIdle() {
        EXPECT_TRUE(testPhone().runUntil([this] { return !manager.isBusy(); }, 10));
    }

    // The result of a purchase that the player makes.
    std::pair<PaymentResult, PaymentFailure> buy(const std::string& productId) {
        std::optional<std::pair<PaymentResult, PaymentFailure>> end;
        PaymentProcess purchase(productId, 5, 1, [&](PaymentResult result, PaymentFailure reason) {
            end = {result, reason};
        });
        EXPECT_TRUE(manager.attachPaymentProcess(&purchase));
        EXPECT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 20));
        manager.detachPaymentProcess(&purchase);
        return *end;
    }

    // What purchases have told the server.
    std::vector<std::string> takeSteps() {
        std::vector<std::string> steps;
        for (const std::string& path : server.takePaths()) {
            steps.push_back(path.substr(path.rfind('/') + 1));
        }
        return steps;
    }

    // Pays without anybody who waits for it, as when the game was killed.
    void payAndForget(const std::string& productId) {
        lussetBase::payment::LTPaymentDispatcher::getInstance()->requestPayment(
            0, productId.c_str(), 1);
        testPhone().frame();
    }

    static inline std::vector<PaymentResult> restoredResults;
    PaymentProcessManager& manager = (testPhone(), PaymentProcessManager::getInstance());
    TestServer server;
};

TEST_F(PaymentTest, sellsAndNotesEachStep) {
    testPhone().set("store", "sell");
    EXPECT_EQ(buy("gems"), std::pair(PaymentResult::Success, PaymentFailure::None));
    EXPECT_THAT(takeSteps(),
                testing::IsSupersetOf({"purchase_transactions", "purchase_success", "completion"}));
    waitUntilIdle();
    EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    EXPECT_THAT(takeSteps(), IsEmpty());

    EXPECT_EQ(buy("unknown").second, PaymentFailure::Store);
    testPhone().set("store", "defer");
    EXPECT_EQ(buy("gems").first, PaymentResult::Deferred);
    testPhone().set("store", "refuse");
    EXPECT_EQ(buy("gems").second, PaymentFailure::Store);
    testPhone().set("store", "sell");
    waitUntilIdle();
}

TEST_F(PaymentTest, finishesOnceWhatWasBrokenOff) {
    struct Case {
        const char* name;
        std::optional<RecordState> logged;
        bool hasReceipt;
        bool isOwned;
        std::vector<std::string> steps;
    };
    const Case cases[] = {
        {"killed after the payment", RecordState::Started, false, true, {"completion"}},
        {"without a log", std::nullopt, false, true, {"completion"}},
        {"before the server heard of it",
         RecordState::Purchased,
         true,
         true,
         {"purchase_success", "completion"}},
        {"before the consumption", RecordState::Restored, true, true, {"completion"}},
        {"before the currency came", RecordState::Consumed, true, false, {"completion"}},
        {"cancelled", RecordState::Cancelled, false, false, {"purchase_cancel"}},
        {"consumed without a receipt", RecordState::Consumed, false, false, {"purchase_error"}},
    };
    int number = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const std::string product = "gems" + std::to_string(++number);
        if (c.isOwned) {
            payAndForget(product);
        }
        if (c.logged) {
            PurchaseRecord purchase{.transactionId = "9", .productId = product, .state = *c.logged};
            if (c.hasReceipt) {
                purchase.receipt = "receipt";
                purchase.signature = "signature";
            }
            ASSERT_GT(PurchaseLog::add(purchase), 0);
        }
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_EQ(takeSteps(), c.steps);
        EXPECT_EQ(restoredResults.size(), 1u);
        restoredResults.clear();
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());

        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), IsEmpty());
    }
}

TEST_F(PaymentTest, leavesAPurchaseInTheStoreThatCanNotBeNotedOrConsumed) {
    const ExpectedErrors errors;
    testPhone().set("store", "keep");
    payAndForget("gems");
    ASSERT_GT(PurchaseLog::add({.transactionId = "9", .productId = "gems"}), 0);
    manager.resumeBGProcess();
    waitUntilIdle();
    EXPECT_THAT(restoredResults, IsEmpty());

    // It waits for the next return of the application, also when the store tells of it meanwhile.
    buy("unknown");
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), IsEmpty());
    ASSERT_EQ(PurchaseLog::findUnfinished()->size(), 1u);

    testPhone().set("store", "sell");
    {
        // A reader keeps everybody from writing.
        hmdb::HMDatabase log(lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/btra",
                             hmdb::HMDatabase::READ);
        ASSERT_TRUE(log.open());
        const auto row = log.executeFormattedQueryForRead(nullptr, "SELECT * FROM transactions;");
        ASSERT_TRUE(row->next(nullptr));
        manager.resumeBGProcess();
        waitUntilIdle();
    }
    EXPECT_THAT(takeSteps(), IsEmpty());

    manager.resumeBGProcess();
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), ElementsAre("completion"));
    EXPECT_THAT(restoredResults, ElementsAre(PaymentResult::Success));
    EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
}

TEST_F(PaymentTest, waitsForNoStoreThatStaysSilent) {
    testPhone().set("store", "silent");
    std::optional<bool> isCountryKnown;
    manager.requestBillingConfig(
        [&](const std::optional<std::string>& country) { isCountryKnown = country.has_value(); });
    manager.resumeBGProcess();
    EXPECT_TRUE(testPhone().runUntil([&] { return isCountryKnown && !manager.isBusy(); }, 15));
    EXPECT_FALSE(*isCountryKnown);

    // It has lost one question, and answers the next.
    manager.resumeBGProcess();
    testPhone().set("store", "sell");
    EXPECT_EQ(buy("gems").first, PaymentResult::Success);
    waitUntilIdle();
}

TEST_F(PaymentTest, keepsAReceiptThatComesTooLate) {
    for (const bool isReturningMeanwhile : {false, true}) {
        SCOPED_TRACE(isReturningMeanwhile);
        testPhone().set("store", "keep");
        payAndForget("late");
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), IsEmpty());

        testPhone().set("store", "sell");
        lussetBase::payment::LTPaymentProductIAB purchase("late");
        purchase.setToken("token-late");
        lussetBase::payment::LTPaymentDispatcher::getInstance()->consumePurchase(0, &purchase);
        if (!isReturningMeanwhile) {
            testPhone().frame();
        }
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), ElementsAre("completion"));
        EXPECT_THAT(std::exchange(restoredResults, {}), ElementsAre(PaymentResult::Success));
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
}

// The player has come back from the store, which still waits for his bank.
TEST_F(PaymentTest, finishesAPaymentThatTheStoreTellsOfLate) {
    testPhone().set("store", "vanish");
    std::optional<PaymentResult> end;
    PaymentProcess purchase("slow", 5, 1,
                            [&](PaymentResult result, PaymentFailure) { end = result; });
    ASSERT_TRUE(manager.attachPaymentProcess(&purchase));
    ASSERT_TRUE(testPhone().runUntil([&] { return purchase.isWaitPurchaseFinish(nullptr); }, 10));
    manager.resumeBGProcess();
    ASSERT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 15));
    EXPECT_EQ(end, PaymentResult::Deferred);
    manager.detachPaymentProcess(&purchase);
    waitUntilIdle();
    takeSteps();

    testPhone().set("store", "sell");
    payAndForget("slow");
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), ElementsAre("completion"));
    EXPECT_THAT(restoredResults, ElementsAre(PaymentResult::Success));
}

// The game ended while the store consumed it: the support finds it by the store's word for it.
TEST_F(PaymentTest, tellsTheServerWhatTheStoreCallsALostPayment) {
    testPhone().set("store", "keep");
    payAndForget("lost");
    ASSERT_GT(PurchaseLog::add({.transactionId = "9", .productId = "lost"}), 0);
    manager.resumeBGProcess();
    waitUntilIdle();
    const std::vector<PurchaseRecord> kept = PurchaseLog::findUnfinished().value();
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(kept[0].signature, "token-lost");
    EXPECT_EQ(kept[0].receipt, "");

    testPhone().set("store", "sell");
    lussetBase::payment::LTPaymentProductIAB purchase("lost");
    purchase.setToken("token-lost");
    lussetBase::payment::LTPaymentDispatcher::getInstance()->consumePurchase(0, &purchase);
    testPhone().frame();
    ASSERT_TRUE(PurchaseLog::save(kept[0]));  // as if the game had ended before
    manager.resumeBGProcess();
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), ElementsAre("purchase_error"));
}

TEST_F(PaymentTest, triesAgainOnlyWhenTheApplicationComesBack) {
    const std::string path = "/dpoint/points/5/android/purchase_transactions/9/completion";
    ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                .productId = "gems",
                                .pointId = 5,
                                .state = RecordState::Consumed,
                                .receipt = "receipt",
                                .signature = "signature"}),
              0);
    for (const auto& [status, body] : {std::pair{503, "{}"}, {200, "<html>Maintenance</html>"}}) {
        server.answer(path, {.status = status, .body = body});
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), ElementsAre("completion"));
        EXPECT_THAT(restoredResults, IsEmpty());
        EXPECT_EQ(PurchaseLog::findUnfinished()->size(), 1u);
    }

    server.answer(path, {});
    manager.resumeBGProcess();
    waitUntilIdle();
    EXPECT_THAT(restoredResults, ElementsAre(PaymentResult::Success));
}

}  // namespace
