#pragma once

#include <functional>
#include <memory>
#include <string>

#include "net/http/RZHttpConnector.h"

namespace dal::payment {

struct PurchaseRecord;

// The game server's side of a purchase. These requests show nothing and are not repeated: a
// purchase goes on from its log. A request ends without its callback once its handle is cancelled.
namespace PaymentServer {

using Request = std::shared_ptr<RZHttpConnector>;

// Answers the server's id of the transaction, and whether the purchase was asked for before and
// still waits. An empty id stands for a refusal; nothing for a request that failed.
struct Start {
    std::string transactionId;
    bool isDeferred = false;
};
Request startTransaction(int64_t pointId, std::function<void(const Start*)> callback);

// What the store did. The server acknowledges it with true.
enum class Notice { Started, Succeeded, Cancelled, Failed, Deferred };
Request notify(Notice notice, const PurchaseRecord& purchase, const std::string& report,
               std::function<void(bool)> callback);
std::string makeErrorReport(int code, const std::string& message, const PurchaseRecord& purchase);

// Hands the currency out.
enum class Validation { Accepted, Refused, Unanswered };
Request validateReceipt(const PurchaseRecord& purchase, std::function<void(Validation)> callback);

}  // namespace PaymentServer

}  // namespace dal::payment
