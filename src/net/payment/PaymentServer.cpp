/*
 * Sends a purchase's steps to the game server and boils each answer down to what the purchase must
 * decide on. Every request goes through post(), which hands its callback the response, or null
 * when the request failed. The path carries the point and the transaction, the body what the store
 * told. startTransaction() comes first, as its answer brings the id that the later paths need;
 * notices and validation then judge the answer by different rules.
 */
#include "net/payment/PaymentServer.h"

#include <array>

#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "framework/platform/LTAppPlatform.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpError.h"
#include "net/http/RZHttpResponse.h"
#include "net/stores/PurchaseLog.h"

namespace dal::payment::PaymentServer {

namespace {

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::ValueMediator;

// Has two uses here: it fills the place of the id in a path when the record has none, and it is
// the default when an answer brings no id.
constexpr const char* kUnknownTransaction = PurchaseRecord::kUnknownTransaction;

using Members = std::vector<JsonMember>;

// An empty value leaves its key out of the JSON instead of sending an empty text.
void addIfAny(Members& members, const char* key, const std::string& value) {
    if (!value.empty()) {
        members.emplace_back(key, value);
    }
}

Request post(const std::string& path, const std::string& body,
             std::function<void(const RZHttpResponse*)> callback) {
    auto request = RZHttpConnector::create(KorvelCommon::m_host_app + path,
                                           lussetBase::Net::WebRequest::METHOD_POST);
    request->setRequestBody(body);
    // Both callbacks are set before connect(). The response is passed by the address of a
    // reference, so the receiver must not keep the pointer after its call.
    request->setAsyncCallback([callback](const RZHttpResponse& answer) { callback(&answer); });
    request->setAsyncErrorCallback([callback](const RZHttpError&) { callback(nullptr); });
    request->connect();
    return request;
}

// Point 12 with transaction 77 and step "start" gives
// "/dpoint/points/12/android/purchase_transactions/77/start". A real id is encoded, since it comes
// from the server and may hold characters that would split the path.
std::string transactionPath(const PurchaseRecord& purchase, const char* step) {
    const std::string& id = purchase.transactionId;
    return "/dpoint/points/" + std::to_string(purchase.pointId) +
           "/android/purchase_transactions/" +
           (id.empty() || id == kUnknownTransaction ? kUnknownTransaction : urlEncode(id)) + "/" +
           step;
}

// A page in the server's place, as a hotel's login, says nothing about the purchase.
bool isForeign(const RZHttpResponse& answer) {
    const std::string& body = answer.getResponseBody();
    // Text that isn't JSON is foreign, but an empty or blank body is not, so a bare 200 or 204 can
    // still acknowledge a notice.
    return !answer.json() && body.find_first_not_of(" \t\r\n") != std::string::npos;
}

// A refusal that a repetition would not change settles a notice too.
bool isAcknowledged(const RZHttpResponse& answer) {
    // A 204 without a body and a 404 both settle the notice; a 500, a 302 or a 200 with an HTML
    // page does not. The three excepted statuses are refusals that may pass, so they leave the
    // notice open.
    const int status = answer.getStatusCode();
    const bool isFinalRefusal = status >= 400 && status < 500 && status != HTTP_STATUS_NO_SESSION &&
                                status != HTTP_STATUS_TOO_SLOW && status != HTTP_STATUS_TOO_MANY;
    return (status >= 200 && status < 300 && !isForeign(answer)) || isFinalRefusal;
}

std::string makeSuccessReport(const PurchaseRecord& purchase) {
    Members details;
    addIfAny(details, "price_string", purchase.priceText);
    addIfAny(details, "product_id", purchase.productId);
    addIfAny(details, "receipt", purchase.receipt.value_or(""));
    addIfAny(details, "signature", purchase.signature.value_or(""));
    addIfAny(details, "currency_unit", purchase.currency);
    addIfAny(details, "country_code", lussetBase::LTAppPlatform::instance()->countryCode);
    // JsonMember::json() puts the inner object in as JSON; as a plain member it would become a
    // quoted text.
    return jsonObject({JsonMember::json("purchase", jsonObject(details))});
}

}  // namespace

Request startTransaction(int64_t pointId, std::function<void(const Start*)> callback) {
    const std::string path =
        "/dpoint/points/" + std::to_string(pointId) + "/android/purchase_transactions";
    return post(path, {}, [callback](const RZHttpResponse* answer) {
        if (!answer) {
            callback(nullptr);
            return;
        }
        const ServerObject reply(answer->json());
        // The status isn't looked at: an answer without an id is what counts as a refusal. The
        // default is turned into an empty id below, so callers needn't know the placeholder.
        const std::string id =
            ValueMediator::asNumber(reply.member("transaction_id"), kUnknownTransaction);
        const Start start{id == kUnknownTransaction ? "" : id, reply.flag("deferred")};
        // The callback gets the address of a local, which is valid during the call only, so it
        // must copy what it needs.
        callback(&start);
    });
}

Request notify(Notice notice, const PurchaseRecord& purchase, const std::string& report,
               std::function<void(bool)> callback) {
    // Indexed by the value of Notice, so both must keep the same order: Cancelled is 2 and gives
    // "purchase_cancel".
    static constexpr std::array kSteps{"start", "purchase_success", "purchase_cancel",
                                       "purchase_error", "purchase_deferred"};
    // For Succeeded the body is built from the record and the report argument is ignored; the
    // other notices send the report as it is.
    const std::string body = notice == Notice::Succeeded ? makeSuccessReport(purchase) : report;
    return post(
        transactionPath(purchase, kSteps[static_cast<size_t>(notice)]), body,
        [callback](const RZHttpResponse* answer) { callback(answer && isAcknowledged(*answer)); });
}

std::string makeErrorReport(int code, const std::string& message, const PurchaseRecord& purchase) {
    // Code and message are sent even when empty or zero, while receipt and signature go along if
    // the record has them.
    Members report{{"error_code", code}, {"error_message", message}};
    addIfAny(report, "error_receipt", purchase.receipt.value_or(""));
    addIfAny(report, "error_signature", purchase.signature.value_or(""));
    return jsonObject(report);
}

Request validateReceipt(const PurchaseRecord& purchase, std::function<void(Validation)> callback) {
    // Unlike in the success report, these three keys are sent even when their value is empty.
    // Country, currency and price stand beside "purchase" here, not inside it.
    const std::string details =
        jsonObject({{"android_purchase_data", purchase.receipt.value_or("")},
                    {"android_product_id", purchase.productId},
                    {"android_data_signature", purchase.signature.value_or("")}});
    Members members{JsonMember::json("purchase", details)};
    addIfAny(members, "country_code", lussetBase::LTAppPlatform::instance()->countryCode);
    addIfAny(members, "currency_unit", purchase.currency);
    addIfAny(members, "price", purchase.priceText);
    return post(
        transactionPath(purchase, "completion"), jsonObject(members),
        [callback](const RZHttpResponse* answer) {
            // Stricter than isAcknowledged(): a 404 settles a notice but leaves a validation
            // unanswered. A refusal therefore has to come with HTTP_STATUS_OK and an "error"
            // member.
            if (!answer || answer->getStatusCode() != HTTP_STATUS_OK || isForeign(*answer)) {
                callback(Validation::Unanswered);
                return;
            }
            const bool isRefused = ServerObject(answer->json()).has("error");
            callback(isRefused ? Validation::Refused : Validation::Accepted);
        });
}

}  // namespace dal::payment::PaymentServer
