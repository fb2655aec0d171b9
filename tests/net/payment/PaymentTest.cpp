/*
 * Drives the one payment manager against a simulated phone store and a test server, and checks
 * what it sends, what it tells the player and what stays in the purchase log. A test sets the mood
 * of the store, pays or writes a log record as a broken-off game would have left it, calls
 * resumeBGProcess for the return of the application, and lets the phone run until the manager is
 * idle. Purchases attached by a test report to their own callback, while those found again report
 * to restoredResults. Manager, phone and log outlive a single test, so what a test leaves in them
 * meets the next one. Requests are taken from the server, so a later look shows just the newer
 * ones.
 */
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

// A reader keeps everybody from writing.
struct ReadLog {
    // Stepping to the first row and stopping there leaves the query unfinished, which is what
    // holds the log. There must be a row to step to, so the log needs at least one record before
    // this is made.
    ReadLog() { EXPECT_TRUE(log.open() && (row = read())->next(nullptr)); }
    std::unique_ptr<hmdb::HMRecordReader> read() {
        return log.executeFormattedQueryForRead(nullptr, "SELECT * FROM transactions;");
    }

    hmdb::HMDatabase log{lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/btra",
                         hmdb::HMDatabase::READ};
    // Declared after the database, so it is destroyed first and the query ends before its
    // connection closes.
    std::unique_ptr<hmdb::HMRecordReader> row;
};

struct PaymentTest : testing::Test {
    // Starting the manager may already bring up leftovers in the store or the log. Their requests
    // and results are thrown away once it is idle, so a test begins with empty lists.
    PaymentTest() {
        testPhone();  // which has the store
        manager.startBGProcess([](PaymentResult result) { restoredResults.push_back(result); });
        waitUntilIdle();
        takeSteps();
        restoredResults.clear();
    }

    void waitUntilIdle() {
        // Leaves the loop as soon as the manager is idle. Running into the limit fails the test
        // but doesn't stop it, as this is an EXPECT.
        EXPECT_TRUE(testPhone().runUntil([this] { return !manager.isBusy(); }, 10));
    }

    // The result of a purchase that the player makes.
    std::pair<PaymentResult, PaymentFailure> buy(const std::string& productId) {
        // Stays empty until the callback has run, which tells "no answer yet" from any real
        // result.
        std::optional<std::pair<PaymentResult, PaymentFailure>> end;
        PaymentProcess purchase(productId, 5, 1, [&](PaymentResult result, PaymentFailure reason) {
            end = {result, reason};
        });
        EXPECT_TRUE(manager.attachPaymentProcess(&purchase));
        EXPECT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 20));
        // The process and the variable its callback writes to live on this stack frame, so the
        // manager must let go of it before the return.
        manager.detachPaymentProcess(&purchase);
        return *end;
    }

    // What purchases have told the server.
    std::vector<std::string> takeSteps() {
        std::vector<std::string> steps;
        for (const std::string& path : server.takePaths()) {
            // Keeps what follows the last slash: ".../purchase_transactions/9/completion" becomes
            // "completion", and the request that opens a purchase becomes "purchase_transactions".
            // The number of the transaction is lost here, so tests that need it read the paths
            // themselves.
            steps.push_back(path.substr(path.rfind('/') + 1));
        }
        return steps;
    }

    // Pays without anybody who waits for it, as when the game was killed.
    void payAndForget(const std::string& productId) {
        // Goes straight to the dispatcher, past the manager, so there is no PaymentProcess and no
        // new transaction on the server. The frame that follows lets the phone act on the request.
        lussetBase::payment::LTPaymentDispatcher::getInstance()->requestPayment(
            0, productId.c_str(), 1);
        testPhone().frame();
    }

    // The text serves as receipt and as signature, so a record has both or neither. Transaction 9
    // and point 5 give the path "/dpoint/points/5/android/purchase_transactions/9/" that the tests
    // prepare answers for. A failing assertion leaves this function, not the test that called it.
    static void addBrokenOff(RecordState state, const char* receipt) {
        ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                    .productId = "gems",
                                    .pointId = 5,
                                    .state = state,
                                    .receipt = receipt,
                                    .signature = receipt}),
                  0);
    }

    // What the store calls the first payment for a product.
    static std::string firstToken(const std::string& productId) {
        // For "gems" this is "token-gems-1.". With the dot at the end, a search for it doesn't
        // also find a token numbered 10 or 12. It fits a product that has been paid for once,
        // which is why many tests use a product of their own.
        return "token-" + productId + "-1.";
    }

    // Static because the manager keeps the callback from the constructor, while a new fixture is
    // made for each test. The callback captures nothing and so can't point to a fixture that is
    // gone.
    static inline std::vector<PaymentResult> restoredResults;
    // The comma operator brings up the phone before the manager is asked for. The call in the
    // constructor's body would come too late for that, as members are initialised first.
    PaymentProcessManager& manager = (testPhone(), PaymentProcessManager::getInstance());
    TestServer server;
};

TEST_F(PaymentTest, sellsAndNotesEachStep) {
    testPhone().set("store", "sell");
    EXPECT_EQ(buy("gems"), std::pair(PaymentResult::Success, PaymentFailure::None));
    EXPECT_THAT(takeSteps(),
                testing::IsSupersetOf({"purchase_transactions", "purchase_success", "completion"}));
    // The callback of the purchase may come before the manager has finished its own work, so the
    // log is looked at only after this wait.
    waitUntilIdle();
    EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    EXPECT_THAT(takeSteps(), IsEmpty());

    EXPECT_EQ(buy("unknown").second, PaymentFailure::Store);
    testPhone().set("store", "defer");
    EXPECT_EQ(buy("gems").first, PaymentResult::Deferred);
    testPhone().set("store", "refuse");
    EXPECT_EQ(buy("gems").second, PaymentFailure::Store);
    // The phone is shared, so the store would go on refusing in the next test.
    testPhone().set("store", "sell");
    waitUntilIdle();
}

// Each case sets what the store holds against what the log knows. A payment the store still owns
// is completed whatever the log says. Without it, a consumed record needs its receipt, or it ends
// as an error. Only the Purchased record also sends purchase_success, as the later states come
// after that step.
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
        // Gives "gems1" to "gems7", so a payment from one case can't be taken for that of another.
        const std::string product = "gems" + std::to_string(++number);
        if (c.isOwned) {
            payAndForget(product);
        }
        if (c.logged) {
            PurchaseRecord purchase{.transactionId = "9", .productId = product, .state = *c.logged};
            if (c.hasReceipt) {
                // The receipt contains the token of the payment that payAndForget has just made,
                // such as "receipt of token-gems3-1.", so log and store speak of the same payment.
                purchase.receipt = "receipt of " + firstToken(product);
                purchase.signature = "signature";
            }
            ASSERT_GT(PurchaseLog::add(purchase), 0);
        }
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_EQ(takeSteps(), c.steps);
        // One payment gives one result, also where it is known both from the log and from the
        // store.
        EXPECT_EQ(restoredResults.size(), 1u);
        restoredResults.clear();
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());

        // A second return must find nothing to do: a request here would mean that a finished
        // payment was reported again.
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), IsEmpty());
    }
}

// The store lets a product be bought again once it has consumed it, and tells a receipt only once.
TEST_F(PaymentTest, settlesEachOfTwoPaymentsForOneProduct) {
    using enum RecordState;
    // The signature has two meanings. Beside a receipt it is the signature of that receipt; where
    // the receipt is empty it holds the store's token for the payment. Both empty is a record that
    // can't say which payment it means.
    struct Logged {
        RecordState state;
        std::string receipt;
        std::string signature;
    };
    struct Case {
        const char* name;
        std::vector<Logged> log;  // their transactions are numbered from 1
        // One entry for each request, made of transaction, step and the payments named in its
        // body. A payment without a record goes by transaction -1.
        std::vector<std::string> ends;
    };
    // Records are matched to payments by token, not by product. With {Restored, "", "second"} and
    // {Purchased, "second", ...} both speak of one payment, so record 2 completes it and record 1
    // goes without a purchase_error. With "first" in both, record 2 completes the first, and the
    // payment in the store is left without a record and completes as -1. A record without any
    // token takes the payment in the store if it is alone, but gives way to a second record.
    const Case cases[] = {
        {"the second is unheard of",
         {{Restored, "first", "signature"}, {Started}},
         {"1 completion first", "2 completion second"}},
        {"nor has the server heard of the first",
         {{Purchased, "first", "signature"}, {Started}},
         {"1 completion first", "2 completion second"}},
        {"the first is still to be validated",
         {{Consumed, "first", "signature"}, {Started}},
         {"1 completion first", "2 completion second"}},
        {"the second has no record",
         {{Restored, "first", "signature"}},
         {"1 completion first", "-1 completion second"}},
        {"both have receipts",
         {{Restored, "first", "signature"}, {Purchased, "second", "signature"}},
         {"1 completion first", "2 completion second"}},
        {"the first one's receipt is lost",
         {{Restored, "", "first"}, {Started}},
         {"1 purchase_error first", "2 completion second"}},
        {"only the second has a receipt",
         {{Restored, "", "first"}, {Purchased, "second", "signature"}},
         {"1 purchase_error first", "2 completion second"}},
        {"both were found in the store",
         {{Restored, "", "first"}, {Restored, "", "second"}},
         {"1 purchase_error first", "2 completion second"}},
        {"the support wasn't told of the first",
         {{Failed, "", "first"}, {Started}},
         {"1 purchase_error first", "2 completion second"}},
        {"the first was thought to be lost", {{Failed, "", "second"}}, {"1 completion second"}},
        {"the store told of the first as the second was bought",
         {{Restored, "", "second"}, {Purchased, "second", "signature"}},
         {"2 completion second"}},
        {"and has consumed it",
         {{Restored, "", "first"}, {Consumed, "first", "signature"}},
         {"2 completion first", "-1 completion second"}},
        {"an older log names no payment", {{Restored, "", ""}}, {"1 completion second"}},
        {"an older log, and a second start",
         {{Restored, "", ""}, {Started}},
         {"1 purchase_error ", "2 completion second"}},
        {"an older log, and a second receipt",
         {{Restored, "", ""}, {Purchased, "second", "signature"}},
         {"1 purchase_error ", "2 completion second"}},
    };
    // Keeps counting when the test is repeated in one process, so the product is new each time and
    // its token still ends in "-1.".
    static int number = 0;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const std::string product = "twice" + std::to_string(++number);
        const std::string second = firstToken(product);  // the first was made before the log
        // Puts the real token in place of the word "second". The store doesn't know the first
        // payment, so "first" can stay as plain text, as can "signature".
        const auto tell = [&](const std::string& text) { return text == "second" ? second : text; };
        payAndForget(product);
        for (size_t i = 0; i < c.log.size(); ++i) {
            ASSERT_GT(PurchaseLog::add({.transactionId = std::to_string(i + 1),
                                        .productId = product,
                                        .state = c.log[i].state,
                                        .receipt = tell(c.log[i].receipt),
                                        .signature = tell(c.log[i].signature)}),
                      0);
        }
        // One return needn't settle both payments. The further ones also show that what is settled
        // isn't sent again, since the requests of all three are compared together.
        for (int returns = 0; returns < 3; ++returns) {
            manager.resumeBGProcess();
            waitUntilIdle();
        }
        std::vector<std::string> ends;
        for (const auto& [method, path, session, body] : server.takeRequests()) {
            // Not an end: a Purchased record sends it on its way to the completion.
            if (path.ends_with("purchase_success")) {
                continue;
            }
            const size_t step = path.rfind('/');
            // Searching from before the last slash finds the one in front of the transaction.
            // ".../purchase_transactions/2/completion" gives "2 completion ", to which the name is
            // added below.
            const size_t transaction = path.rfind('/', step - 1) + 1;
            std::string end =
                path.substr(transaction, step - transaction) + " " + path.substr(step + 1) + " ";
            for (const auto& [token, name] : {std::pair(second, "second"), {"first", "first"}}) {
                // A body that names neither payment leaves the space at the end, as in "1
                // purchase_error ", and one that named both would give "secondfirst".
                end += body.find(token) == std::string::npos ? "" : name;
            }
            ends.push_back(end);
        }
        // The order of the two payments is left open, but their number isn't: a request sent twice
        // fails here.
        EXPECT_THAT(ends, testing::UnorderedElementsAreArray(c.ends));
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
    restoredResults.clear();
}

// An earlier purchase has waited for it, but the store told of it as the player bought again.
TEST_F(PaymentTest, missesAPaymentOnlyWhenTheServerHasNotAcceptedIt) {
    // The answer gives the new purchase transaction 77, so its completion goes to
    // ".../77/completion", while the older record keeps transaction 9.
    const std::string path = "/dpoint/points/5/android/purchase_transactions";
    server.answer(path, {.body = R"({"transaction_id":77})"});
    testPhone().set("store", "sell");
    for (const bool isAccepted : {true, false}) {
        const std::string product = isAccepted ? "accepted" : "refused";
        SCOPED_TRACE(product);
        // Carries the token that the store will give to the purchase below, so transactions 9 and
        // 77 stand for the same payment.
        ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                    .productId = product,
                                    .state = RecordState::Restored,
                                    .receipt = "",
                                    .signature = firstToken(product)}),
                  0);
        server.answer(path + "/77/completion", {.body = isAccepted ? "{}" : R"({"error":1})"});
        EXPECT_EQ(buy(product).first, isAccepted ? PaymentResult::Success : PaymentResult::Failure);
        waitUntilIdle();
        // If the server accepts 77, the payment is credited and record 9 can go silently. If it
        // refuses, the player has paid for nothing, and one purchase_error has to tell of it.
        EXPECT_EQ(std::ranges::count(takeSteps(), "purchase_error"), isAccepted ? 0 : 1);
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
    restoredResults.clear();
}

TEST_F(PaymentTest, leavesAPurchaseInTheStoreThatCanNotBeNotedOrConsumed) {
    const ExpectedErrors errors;
    testPhone().set("store", "keep");
    payAndForget("gems");
    // Besides naming the transaction, this record is the row that ReadLog needs further down.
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
        // While this lives the log can't be written. The store would now sell, but a payment that
        // can't be noted must not be completed. The end of the block frees the log before the next
        // return.
        const ReadLog log;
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
    // Empty means no answer, false means an answer without a country. The wait below asks just
    // whether there is a value, since an optional in a condition doesn't look at what it holds.
    std::optional<bool> isCountryKnown;
    manager.requestBillingConfig(
        [&](const std::optional<std::string>& country) { isCountryKnown = country.has_value(); });
    manager.resumeBGProcess();
    // The store doesn't answer, so the manager has to give up by itself. That takes longer than an
    // answer, hence a higher limit than in waitUntilIdle.
    EXPECT_TRUE(testPhone().runUntil([&] { return isCountryKnown && !manager.isBusy(); }, 15));
    EXPECT_FALSE(*isCountryKnown);

    // It has lost one question, and answers the next. An older log doesn't tell which payment is
    // meant, so that waits for a check, too.
    testPhone().set("store", "sell");
    payAndForget("old");
    ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                .productId = "old",
                                .state = RecordState::Restored,
                                .receipt = "",
                                .signature = ""}),
              0);
    // The store is silent just while resumeBGProcess runs, so the question asked there is lost and
    // later ones are answered.
    testPhone().set("store", "silent");
    manager.resumeBGProcess();
    testPhone().set("store", "sell");
    EXPECT_TRUE(testPhone().runUntil([this] { return !manager.isBusy(); }, 15));
    manager.resumeBGProcess();
    waitUntilIdle();
    // Covers both returns: the one with the lost question has sent nothing, and the next has
    // completed the payment once.
    EXPECT_THAT(server.takePaths(), ElementsAre(testing::EndsWith("/9/completion")));
    EXPECT_EQ(buy("gems").first, PaymentResult::Success);
    waitUntilIdle();
    restoredResults.clear();
}

TEST_F(PaymentTest, keepsAReceiptThatComesTooLate) {
    for (const bool isReturningMeanwhile : {false, true}) {
        SCOPED_TRACE(isReturningMeanwhile);
        testPhone().set("store", "keep");
        payAndForget("late");
        manager.resumeBGProcess();
        // The store keeps the payment, but its token is now in the log.
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), IsEmpty());

        testPhone().set("store", "sell");
        lussetBase::payment::LTPaymentProductIAB purchase("late");
        // Read from the log because the second round pays for "late" again, and firstToken would
        // name the payment of the first round.
        purchase.setToken(PurchaseLog::findUnfinished()->at(0).signature.value());
        lussetBase::payment::LTPaymentDispatcher::getInstance()->consumePurchase(0, &purchase);
        // With a frame in between, the receipt can arrive before the application returns. Without
        // it, the manager is already looking at the record when the receipt comes.
        if (!isReturningMeanwhile) {
            testPhone().frame();
        }
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(takeSteps(), ElementsAre("completion"));
        // Takes the results and leaves the list empty for the second round.
        EXPECT_THAT(std::exchange(restoredResults, {}), ElementsAre(PaymentResult::Success));
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
}

// The support is told of it, and only that.
TEST_F(PaymentTest, validatesNoReceiptWithoutItsSignature) {
    ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                .productId = "unsigned",
                                .state = RecordState::Consumed,
                                .receipt = "receipt"}),
              0);
    manager.resumeBGProcess();
    waitUntilIdle();
    // Having a receipt isn't enough for a completion. The exact match also rules out that one was
    // tried before the error.
    EXPECT_THAT(takeSteps(), ElementsAre("purchase_error"));
    EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    restoredResults.clear();
}

// It comes while the support is told of a lost payment, or before a list that was made up earlier.
TEST_F(PaymentTest, keepsAReceiptThatComesWhileItsRecordIsAtWork) {
    const auto owned = std::make_shared<lussetBase::payment::LTPaymentProductIAB>("busy");
    owned->setToken("token-A");
    for (const bool isListed : {false, true}) {
        SCOPED_TRACE(isListed);
        ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                    .productId = "busy",
                                    .state = RecordState::Restored,
                                    .receipt = "",
                                    .signature = "token-A"}),
                  0);
        // A silent store leaves the manager waiting for a list, which the test then hands over
        // itself. Otherwise the store answers that it owns nothing, and the record is on its way
        // to being reported as lost.
        testPhone().set("store", isListed ? "silent" : "sell");
        manager.resumeBGProcess();
        if (isListed) {
            manager.didFinishLoadingPurchaseList({owned});
        } else {
            // Failed is the moment to hit: the payment has been given up, but its record is still
            // in the log for the receipt to go to.
            ASSERT_TRUE(testPhone().runUntil(
                [] { return PurchaseLog::findUnfinished()->at(0).state == RecordState::Failed; },
                10));
        }
        manager.didFinishConsumePurchase(0, "busy", "receipt of token-A", "signature");
        testPhone().set("store", "sell");
        if (isListed) {
            // This list still names token-A although its receipt has come. It must not make the
            // manager drop the receipt or start the payment anew.
            manager.didFinishLoadingPurchaseList({owned});
        }
        waitUntilIdle();
        // Contains, because a purchase_error may have gone out before the receipt came.
        EXPECT_THAT(takeSteps(), testing::Contains("completion"));
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
    restoredResults.clear();
}

// The store may answer for the first payment only while it consumes the second.
TEST_F(PaymentTest, givesEachPaymentItsOwnReceipt) {
    const PurchaseRecord first{.transactionId = "1",
                               .productId = "twin",
                               .state = RecordState::Restored,
                               .receipt = "",
                               .signature = "token-A"};
    // The two records differ in transaction and token alone, so a match by product would mix them
    // up.
    PurchaseRecord second = first;
    second.transactionId = "2";
    second.signature = "token-B";
    ASSERT_GT(PurchaseLog::add(first), 0);
    // The number from the log ties the process below to its stored record.
    second.id = PurchaseLog::add(second);
    const auto owned = std::make_shared<lussetBase::payment::LTPaymentProductIAB>("twin");
    owned->setToken("token-B");

    std::optional<PaymentResult> end;
    PaymentProcess purchase(second, [&](PaymentResult result, PaymentFailure) { end = result; });
    ASSERT_TRUE(manager.attachPaymentProcess(&purchase));
    manager.didFinishLoadingPurchaseList({owned});
    // The attached purchase waits for token-B, so this receipt isn't its own and the answer is
    // false. It must not be lost either: the completion of transaction 1 at the end depends on it.
    EXPECT_FALSE(manager.didFinishConsumePurchase(0, "twin", "receipt of token-A", "signature"));
    EXPECT_TRUE(manager.didFinishConsumePurchase(0, "twin", "receipt of token-B", "signature"));
    ASSERT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 10));
    manager.detachPaymentProcess(&purchase);
    waitUntilIdle();
    std::vector<std::string> receipts;
    for (const auto& request : server.takeRequests()) {
        const size_t token = request.body.find("token-");
        // The inner search finds the last slash and the outer one the slash before it, which
        // leaves "/2/completion". Seven characters from "token-" on give "token-B". A request
        // without a token would make substr throw.
        receipts.push_back(
            request.path.substr(request.path.rfind('/', request.path.rfind('/') - 1)) + " " +
            request.body.substr(token, 7));
    }
    // The order counts here: the attached purchase comes first, and the other record follows once
    // it is out of the way.
    EXPECT_THAT(receipts, ElementsAre("/2/completion token-B", "/1/completion token-A"));
    restoredResults.clear();
}

TEST_F(PaymentTest, leavesAPaymentAloneThatTheStoreStillListsAfterItsConsumption) {
    testPhone().set("store", "sell");
    EXPECT_EQ(buy("listed").first, PaymentResult::Success);
    waitUntilIdle();
    takeSteps();
    const auto owned = std::make_shared<lussetBase::payment::LTPaymentProductIAB>("listed");
    owned->setToken(firstToken("listed"));
    testPhone().set("store", "silent");
    // Asked while the store is silent, so the list that counts is the outdated one below, with a
    // token that has already been completed.
    manager.resumeBGProcess();
    testPhone().set("store", "sell");
    manager.didFinishLoadingPurchaseList({owned});
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), IsEmpty());
    EXPECT_THAT(restoredResults, IsEmpty());
}

// The player has come back from the store, which still waits for his bank.
TEST_F(PaymentTest, finishesAPaymentThatTheStoreTellsOfLate) {
    testPhone().set("store", "vanish");
    std::optional<PaymentResult> end;
    PaymentProcess purchase("slow", 5, 1,
                            [&](PaymentResult result, PaymentFailure) { end = result; });
    ASSERT_TRUE(manager.attachPaymentProcess(&purchase));
    // The return must come while the purchase waits for the store, as it is this wait that the
    // return cuts short. Deferred then leaves the payment open instead of calling it failed.
    ASSERT_TRUE(testPhone().runUntil([&] { return purchase.isWaitPurchaseFinish(nullptr); }, 10));
    manager.resumeBGProcess();
    ASSERT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 15));
    EXPECT_EQ(end, PaymentResult::Deferred);
    manager.detachPaymentProcess(&purchase);
    waitUntilIdle();
    takeSteps();

    testPhone().set("store", "sell");
    // Stands for the store's late word. There is no resumeBGProcess here, so the news alone has to
    // start the completion, and with no process attached the result goes to restoredResults.
    payAndForget("slow");
    waitUntilIdle();
    EXPECT_THAT(takeSteps(), ElementsAre("completion"));
    EXPECT_THAT(restoredResults, ElementsAre(PaymentResult::Success));
}

// The game ended while the store consumed it: the support finds it by the store's word for it.
TEST_F(PaymentTest, tellsTheServerWhatTheStoreCallsALostPayment) {
    for (const std::string transaction : {"9", PurchaseRecord::kUnknownTransaction}) {
        SCOPED_TRACE(transaction);
        const std::string product = "lost" + transaction;
        testPhone().set("store", "keep");
        payAndForget(product);
        // Without a record of the test's own, the manager has to write one when it finds the
        // payment in the store. In both cases exactly one is expected afterwards.
        if (transaction != PurchaseRecord::kUnknownTransaction) {
            ASSERT_GT(PurchaseLog::add({.transactionId = transaction, .productId = product}), 0);
        }
        manager.resumeBGProcess();
        waitUntilIdle();
        const std::vector<PurchaseRecord> kept = PurchaseLog::findUnfinished().value();
        ASSERT_EQ(kept.size(), 1u);
        EXPECT_EQ(kept[0].signature, firstToken(product));
        EXPECT_EQ(kept[0].receipt, "");

        testPhone().set("store", "sell");
        lussetBase::payment::LTPaymentProductIAB purchase(product);
        purchase.setToken(firstToken(product));
        // Consumes the payment behind the manager's back. Once the older record is restored below,
        // the store no longer lists the payment and the log has no receipt, just the token.
        lussetBase::payment::LTPaymentDispatcher::getInstance()->consumePurchase(0, &purchase);
        testPhone().frame();
        ASSERT_TRUE(PurchaseLog::save(kept[0]));  // as if the game had ended before
        // The point is 0 because the record was made without one.
        const std::string path =
            "/dpoint/points/0/android/purchase_transactions/" + transaction + "/purchase_error";
        server.answer(path, {.status = 503, .times = 1});
        // The 503 is given once, so the first return keeps the record and the second clears it.
        // Both reports must carry the token.
        for (const size_t left : {1, 0}) {
            manager.resumeBGProcess();
            waitUntilIdle();
            EXPECT_THAT(server.takeBodies(path),
                        ElementsAre(testing::HasSubstr(firstToken(product))));
            EXPECT_EQ(PurchaseLog::findUnfinished()->size(), left);
        }
    }
    restoredResults.clear();
}

// The shop has told him at once.
TEST_F(PaymentTest, tellsOnlyOnceThatAPurchaseCameToNothing) {
    const std::string path = "/dpoint/points/5/android/purchase_transactions";
    server.answer(path, {.body = R"({"transaction_id":77})"});
    for (const auto& [code, step, told] :
         {std::tuple{1, "purchase_cancel", PaymentResult::Cancelled},
          {2, "purchase_error", PaymentResult::Failure}}) {
        SCOPED_TRACE(step);
        testPhone().set("store", "vanish");
        // The first report is turned away, so the log still holds the record when the shop tells
        // the player.
        server.answer(path + "/77/" + step, {.status = 503, .times = 1});
        std::optional<PaymentResult> end;
        PaymentProcess purchase("gems", 5, 1,
                                [&](PaymentResult result, PaymentFailure) { end = result; });
        ASSERT_TRUE(manager.attachPaymentProcess(&purchase));
        ASSERT_TRUE(
            testPhone().runUntil([&] { return purchase.isWaitPurchaseFinish(nullptr); }, 10));
        // The store has vanished, so its refusal is handed over by hand: code 1 ends as cancelled
        // and code 2 as failed.
        manager.didFailPurchaseProduct(0, "gems", code, "");
        ASSERT_TRUE(testPhone().runUntil([&] { return end.has_value(); }, 10));
        EXPECT_EQ(end, told);
        manager.detachPaymentProcess(&purchase);
        waitUntilIdle();
        // The process has told the end through its callback. Getting rid of the record afterwards
        // must not tell it a second time.
        EXPECT_THAT(restoredResults, IsEmpty());
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
    takeSteps();
    testPhone().set("store", "sell");
}

TEST_F(PaymentTest, tellsOnlyOnceOfAnEndThatTheLogCanNotForget) {
    const ExpectedErrors errors;
    const struct {
        RecordState state;
        const char* receipt;
        // The visit, counted from 0, at which the server refuses the completion, or -1 for none.
        int refusedVisit;
        std::vector<PaymentResult> told;
    } cases[]{
        {RecordState::Cancelled, "", -1, {PaymentResult::Cancelled}},
        {RecordState::Failed, "", -1, {PaymentResult::Failure}},
        {RecordState::Consumed, "receipt", -1, {PaymentResult::Success}},
        {RecordState::Consumed, "receipt", 1, {PaymentResult::Success}},
        // He has been credited after all.
        {RecordState::Consumed, "receipt", 0, {PaymentResult::Failure, PaymentResult::Success}},
    };
    for (const auto& [state, receipt, refusedVisit, told] : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(state) << " " << refusedVisit);
        addBrokenOff(state, receipt);
        for (int visit = 0; visit < 3; ++visit) {
            if (visit == refusedVisit) {
                server.answer("/dpoint/points/5/android/purchase_transactions/9/completion",
                              {.body = R"({"error":1})", .times = 1});
            }
            // Visits 0 and 1 run with the log held, so a settled record can't be removed and is
            // found again. The reader goes at the end of each round, and visit 2 can clear the
            // log.
            const auto log = visit < 2 ? std::make_unique<ReadLog>() : nullptr;
            manager.resumeBGProcess();
            waitUntilIdle();
        }
        // A repeated end is told once, and a refusal at visit 1 can't take back the Success of
        // visit 0. The other way round the news is real: refused at visit 0 and accepted at visit
        // 1 gives Failure, then Success.
        EXPECT_EQ(std::exchange(restoredResults, {}), told);
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
    }
}

// And tells the player how it ended once the server has taken it.
TEST_F(PaymentTest, triesAgainOnlyWhenTheApplicationComesBack) {
    struct Case {
        RecordState state;
        const char* receipt;
        std::string step;
        PaymentResult end;
    };
    const Case cases[] = {
        {RecordState::Consumed, "receipt", "completion", PaymentResult::Success},
        {RecordState::Cancelled, "", "purchase_cancel", PaymentResult::Cancelled},
        {RecordState::Failed, "", "purchase_error", PaymentResult::Failure},
    };
    for (const auto& [state, receipt, step, end] : cases) {
        SCOPED_TRACE(step);
        const std::string path = "/dpoint/points/5/android/purchase_transactions/9/" + step;
        addBrokenOff(state, receipt);
        // The last come from whoever owns the line.
        for (const auto& [status, body] :
             {std::pair{503, "{}"}, {200, "\n<html>Log in</html>"}, {200, "Please sign in"}}) {
            // None of these three is an answer from the game's server, whatever the status says.
            // Taking a login page for a yes would drop a payment that was never credited, and
            // taking it for a no would tell the player of a failure. So the record stays and the
            // player hears nothing.
            server.answer(path, {.status = status, .body = body});
            manager.resumeBGProcess();
            waitUntilIdle();
            // Exactly one request for each return: a failed one isn't repeated until the
            // application comes back.
            EXPECT_THAT(takeSteps(), ElementsAre(step));
            EXPECT_THAT(restoredResults, IsEmpty());
            EXPECT_EQ(PurchaseLog::findUnfinished()->size(), 1u);
        }

        // A blank body counts as taken, unlike the text above, so the record goes and the player
        // is told.
        server.answer(path, {.body = " "});
        manager.resumeBGProcess();
        waitUntilIdle();
        EXPECT_THAT(restoredResults, ElementsAre(end));
        EXPECT_THAT(PurchaseLog::findUnfinished().value(), IsEmpty());
        takeSteps();
        restoredResults.clear();
    }
}

}  // namespace
