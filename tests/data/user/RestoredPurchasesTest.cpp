/*
 * Checks how purchases left unfinished are completed at a later login. A test puts a record into
 * PurchaseLog, lets RestoredPurchases::finish work through it, and runs the phone until the
 * payment manager is idle. The results are read from the toast, the player's balance and the
 * requests that reached the server.
 */
#include "data/user/RestoredPurchases.h"

#include <gmock/gmock.h>

#include "db/models/user/UserModel.h"
#include "net/payment/PaymentProcessManager.h"
#include "net/session/Session.h"
#include "tests/kit/NewPlayer.h"
#include "text/common.h"

namespace {

using namespace dal::payment;

struct RestoredPurchasesTest : NewPlayer {
    RestoredPurchasesTest() {
        // Lets a first pass end before any record is added, so that it can't mix with the one
        // under test. The manager member is already set here, as member initialisers run before
        // this body.
        RestoredPurchases::finish();
        EXPECT_TRUE(phone.runUntil([this] { return !manager.isBusy(); }, 10));
    }

    // Finishes a purchase that was left in this state, and gives the toast that tells of it.
    std::string finish(RecordState state, const std::string& receipt = "receipt") {
        EXPECT_GT(PurchaseLog::add({.transactionId = "9",
                                    .productId = "gems",
                                    .state = state,
                                    .receipt = receipt,
                                    .signature = "signature"}),
                  0);
        return restore();
    }
    // As after each login, until a toast tells how it went.
    std::string restore() {
        // Old toasts are thrown away first, or the wait below could end on one from an earlier
        // purchase.
        phone.takeRecord();
        RestoredPurchases::finish();
        std::string toast;
        EXPECT_TRUE(phone.runUntil(
            [&] {
                // Each poll takes the record away, so the toast is kept outside the lambda until
                // the manager is idle too. If several come, the last one is returned.
                for (const std::string& entry : phone.takeRecord()) {
                    toast = entry.starts_with("toast: ") ? entry.substr(7) : toast;
                }
                return !toast.empty() && !manager.isBusy();
            },
            20));
        return toast;
    }

    PaymentProcessManager& manager = PaymentProcessManager::getInstance();
};

TEST_F(RestoredPurchasesTest, tellThePlayerHowTheyEnded) {
    using namespace rzresource::common;
    const auto balance = [] { return int{UserModel::getSelf().dpoint}; };
    EXPECT_EQ(balance(), 0);
    EXPECT_EQ(finish(RecordState::Consumed), PAYMENT_TOAST_SUCCESS.get());
    // The server's account starts with 5 and the purchase adds 10. The balance was 0 before
    // because it is the local copy, which now takes over the server's figure.
    EXPECT_EQ(balance(), 15);
    EXPECT_EQ(finish(RecordState::Cancelled), PAYMENT_TOAST_CANCEL.get());
    // Without a receipt a failed purchase stays failed; with one, as in the next test, it
    // succeeds.
    EXPECT_EQ(finish(RecordState::Failed, ""), PAYMENT_TOAST_FAIL.get());
}

// The game was killed while the store consumed them, so the store doesn't know them any more.
TEST_F(RestoredPurchasesTest, giveThePlayerWhatWasPaidFor) {
    for (const RecordState state :
         {RecordState::Purchased, RecordState::Restored, RecordState::Failed}) {
        EXPECT_EQ(finish(state), rzresource::common::PAYMENT_TOAST_SUCCESS.get());
    }
}

TEST_F(RestoredPurchasesTest, comeAfterANewLoginWhenTheSessionHadEnded) {
    ASSERT_GT(PurchaseLog::add({.transactionId = "9",
                                .productId = "gems",
                                .state = RecordState::Consumed,
                                .receipt = "receipt",
                                .signature = "signature"}),
              0);
    // With an ended session the purchase isn't credited and the server stays at 5. The record must
    // outlive this attempt, because restore() below adds none and still brings the 10.
    Session::instance().open("ended", "");
    RestoredPurchases::finish();
    // Waits for the manager alone, since restore() would insist on a toast.
    EXPECT_TRUE(phone.runUntil([this] { return !manager.isBusy(); }, 20));
    EXPECT_EQ(server.userValue("dpoint"), 5);
    Session::instance().close();
    EXPECT_EQ(restore(), rzresource::common::PAYMENT_TOAST_SUCCESS.get());
    EXPECT_EQ(server.userValue("dpoint"), 15);
}

TEST_F(RestoredPurchasesTest, bringTheServerWhatTheStoreSaid) {
    server.takeRequests();
    finish(RecordState::Purchased, "");  // the store doesn't know it any more
    finish(RecordState::Consumed);
    const auto requests = server.takeRequests();
    ASSERT_GE(requests.size(), 3u);
    // The record without a receipt is sent without android_purchase_data, and its country_code
    // stands inside "purchase". With a receipt, as in the third request, it stands beside it.
    EXPECT_EQ(requests[0].body,
              R"({"purchase":{"product_id":"gems","signature":"signature","country_code":"JP"}})");
    EXPECT_EQ(requests[1].body,
              R"({"error_code":-2,"error_message":"Not found purchase(internal eror).",)"
              R"("error_signature":"signature"})");
    EXPECT_EQ(requests[2].body,
              R"({"purchase":{"android_purchase_data":"receipt","android_product_id":"gems",)"
              R"("android_data_signature":"signature"},"country_code":"JP"})");
}

}  // namespace
