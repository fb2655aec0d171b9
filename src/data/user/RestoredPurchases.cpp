/*
 * Gives the payment manager a handler for the results of background purchases and sets the process
 * going. A success asks the server for the player's data, saves them through UserDataManager and
 * only then shows its toast; a failure or a cancel shows its toast at once.
 */
#include "data/user/RestoredPurchases.h"

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/WNToast.h"
#include "litesql/Errors.h"
#include "net/http/RZHttpConnector.h"
#include "net/http/RZHttpResponse.h"
#include "net/payment/PaymentProcessManager.h"
#include "text/common.h"

using dal::payment::PaymentResult;
using lussetApp::ui::WNToast;

namespace {

// The try covers the whole function: an error of the database while saving is logged and goes no
// further, and as the toast comes after the saving, none is shown then.
void takePlayer(const RZHttpResponse& response) try {
    const yajl_val user = ServerObject(response.json()).member("current_user");
    // A reply without the player's object ends here without a word.
    if (YAJL_IS_OBJECT(user)) {
        UserDataManager::getInstance().saveUserJSON(user);
        WNToast::showMessage(rzresource::common::PAYMENT_TOAST_SUCCESS.get());
    }
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "RestoredPurchases", "%s", fault.what());
}

// Unlike other requests it has no overlay and no popups: the player is busy with something else.
void showNewBalance() {
    const auto request = RZHttpConnector::create(KorvelCommon::m_host_app + "/users/mydata.json");
    request->setAsyncCallback(takePlayer);
    request->connect();
}

}  // namespace

void RestoredPurchases::finish() {
    auto& manager = dal::payment::PaymentProcessManager::getInstance();
    manager.startBGProcess([](PaymentResult result) {
        switch (result) {
        case PaymentResult::Success: showNewBalance(); break;
        case PaymentResult::Failure:
            WNToast::showMessage(rzresource::common::PAYMENT_TOAST_FAIL.get());
            break;
        case PaymentResult::Cancelled:
            WNToast::showMessage(rzresource::common::PAYMENT_TOAST_CANCEL.get());
            break;
        // Other results are passed over without a toast.
        default: break;
        }
    });
    // After a new login of the same run it has begun already.
    manager.resumeBGProcess();
}
