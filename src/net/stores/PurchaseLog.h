#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace dal::payment {

// How far a purchase went. Rows that were answered for by the server are deleted.
enum class RecordState {
    Started = 0,    // the server accepted the start; the store may have charged the player
    Purchased = 1,  // the store reported it done
    Restored = 2,   // the server acknowledged it, or it was found among the owned purchases
    Cancelled = 3,
    Failed = 4,
    Consumed = 5,
};

struct PurchaseRecord {
    static constexpr const char* kUnknownTransaction = "-1";

    int64_t id = 0;
    std::string transactionId = kUnknownTransaction;
    std::string productId;
    int64_t pointId = 0;
    double price = 0;
    std::string priceText;
    std::string displayPrice;
    std::string currency;
    RecordState state = RecordState::Started;
    std::optional<std::string> receipt;
    std::optional<std::string> signature;

    // What is known of its payment: the receipt, which contains the store's token for it, or only
    // the token, which stands in place of the signature until the store tells the receipt. Empty
    // when nothing was paid, and in records of older versions that wait for their receipt.
    std::string payment() const;
};

// The log of purchases under way, from which a purchase goes on after the application was killed.
// Each operation opens the file and closes it again. A log that can't be used answers 0, false or
// nothing; a damaged one is replaced, with what it still told.
namespace PurchaseLog {

// A new record, whatever its id says; answers the one that it got, which is never 0.
[[nodiscard]] int64_t add(const PurchaseRecord& purchase);
// Notes its state, receipt and signature.
[[nodiscard]] bool save(const PurchaseRecord& purchase);
// With the receipt of a payment that the server has accepted, all that is noted of this payment.
[[nodiscard]] bool remove(int64_t id, const std::string& accepted = {});

// All whose purchase got beyond its start, oldest first. The store may tell of a payment only as
// the product is being bought again: of its two records only the one with the receipt counts.
std::optional<std::vector<PurchaseRecord>> findUnfinished();
// Those of a product in state Started, the newest first.
std::optional<std::vector<PurchaseRecord>> findStarted(const std::string& productId);

}  // namespace PurchaseLog

}  // namespace dal::payment
