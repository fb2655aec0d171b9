#include "net/stores/PurchaseLog.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <memory>

#include "framework/core/Directory.h"
#include "framework/core/Log.h"
#include "framework/database/HMDatabase.h"
#include "net/stores/ReplacedFile.h"

namespace dal::payment {

namespace {

using hmdb::HMDatabase;
using hmdb::HMError;
using hmdb::HMRecordReader;

constexpr const char* kFileName = "btra";
constexpr const char* kCreate =
    "CREATE TABLE transactions (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, transaction_id "
    "INTEGER NOT NULL, product_id TEXT NOT NULL, point_id INTEGER NOT NULL, price REAL NOT NULL, "
    "currency_unit TEXT NOT NULL, state INTEGER NOT NULL, receipt TEXT, signature TEXT, create_at "
    "DATETIME NOT NULL, update_at DATETIME, price_str TEXT, disp_price TEXT, transaction_id_str "
    "TEXT NOT NULL);";

// Columns that logs of older versions lack.
struct Addition {
    const char* column;
    const char* statement;
};
constexpr std::array kAdditions{
    Addition{"price_str", "ALTER TABLE transactions ADD COLUMN price_str TEXT;"},
    Addition{"disp_price", "ALTER TABLE transactions ADD COLUMN disp_price TEXT;"},
    Addition{"transaction_id_str",
             "ALTER TABLE transactions ADD COLUMN transaction_id_str TEXT NOT NULL DEFAULT '-1';"},
};

bool isDamage(const HMError& error) {
    const int code = error.code & 0xFF;
    return code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
}

bool addMissingColumns(HMDatabase& database, HMError& error) {
    std::vector<std::string> columns;
    const auto reader =
        database.executeFormattedQueryForRead(&error, "PRAGMA table_info('transactions');");
    while (reader && reader->next(&error)) {
        columns.push_back(reader->textValue("name"));
    }
    if (error.code != 0) {
        return false;
    }
    for (const Addition& addition : kAdditions) {
        if (std::find(columns.begin(), columns.end(), addition.column) == columns.end() &&
            !database.executeFormattedQuery(&error, addition.statement)) {
            return false;
        }
    }
    return true;
}

bool prepareTable(HMDatabase& database, HMError& error) {
    auto reader = database.executeFormattedQueryForRead(
        &error, "SELECT 1 FROM sqlite_master where type='table' and name='transactions';");
    const bool hasTable = reader && reader->next(&error);
    reader.reset();
    if (error.code != 0) {
        return false;
    }
    return hasTable ? addMissingColumns(database, error)
                    : database.executeFormattedQuery(&error, kCreate);
}

// Null when the log can't be used now. Only a damaged file is replaced.
std::unique_ptr<HMDatabase> openLog() {
    const std::string path =
        lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/" + kFileName;
    for (const bool isRetry : {false, true}) {
        auto database =
            std::make_unique<HMDatabase>(path, HMDatabase::READ_WRITE | HMDatabase::CREATE);
        HMError error;
        if (database->open(&error) && prepareTable(*database, error)) {
            return database;
        }
        database.reset();
        logMessage(LogLevel::Error, "PurchaseLog", "can't be used: %d", error.code);
        if (isRetry || !isDamage(error) || !keepReplacedFile(path)) {
            break;
        }
    }
    return nullptr;
}

std::optional<std::string> nullableText(const HMRecordReader& row, const char* column) {
    return row.isNull(column) ? std::nullopt : std::optional(row.textValue(column));
}

std::string transactionId(const HMRecordReader& row) {
    const std::string text = row.textValue("transaction_id_str");
    if (text != PurchaseRecord::kUnknownTransaction) {
        return text;
    }
    const int64_t number = row.int64Value("transaction_id");
    return number > 0 ? std::to_string(number) : PurchaseRecord::kUnknownTransaction;
}

PurchaseRecord readRecord(const HMRecordReader& row) {
    return {
        .id = row.int64Value("id"),
        .transactionId = transactionId(row),
        .productId = row.textValue("product_id"),
        .pointId = row.int64Value("point_id"),
        .price = row.doubleValue("price"),
        .priceText = row.textValue("price_str"),
        .displayPrice = row.textValue("disp_price"),
        .currency = row.textValue("currency_unit"),
        .state = static_cast<RecordState>(row.intValue("state")),
        .receipt = nullableText(row, "receipt"),
        .signature = nullableText(row, "signature"),
    };
}

template <class... Values>
bool change(const char* statement, const Values&... values) {
    const auto database = openLog();
    return database && database->executeFormattedQuery(nullptr, statement, values...);
}

template <class... Values>
std::vector<PurchaseRecord> read(const char* statement, const Values&... values) {
    std::vector<PurchaseRecord> records;
    const auto database = openLog();
    if (!database) {
        return records;
    }
    HMError error;
    const auto reader = database->executeFormattedQueryForRead(&error, statement, values...);
    while (reader && reader->next(&error)) {
        records.push_back(readRecord(*reader));
    }
    return records;
}

}  // namespace

namespace PurchaseLog {

int64_t add(const PurchaseRecord& purchase) {
    const auto database = openLog();
    const bool isAdded =
        database &&
        database->executeFormattedQuery(
            nullptr,
            "INSERT INTO transactions (transaction_id, product_id, point_id, price, price_str, "
            "disp_price, currency_unit, state, create_at, transaction_id_str) VALUES (-1, %s, %d, "
            "%f, %s, %s, %s, 0, datetime('now'), %s);",
            purchase.productId, purchase.pointId, purchase.price, purchase.priceText,
            purchase.displayPrice, purchase.currency, purchase.transactionId);
    return isAdded ? database->lastInsertedRow() : 0;
}

bool setState(int64_t id, RecordState state) {
    return change("UPDATE transactions SET state = %d, update_at = datetime('now') WHERE id = %d;",
                  static_cast<int>(state), id);
}

bool storeReceipt(int64_t id, RecordState state, const std::string& receipt,
                  const std::string& signature) {
    return change(
        "UPDATE transactions SET receipt = %s, signature = %s, state = %d, update_at = "
        "datetime('now') WHERE id = %d;",
        receipt, signature, static_cast<int>(state), id);
}

bool remove(int64_t id) {
    return change("DELETE FROM transactions WHERE id = %d;", id);
}

std::optional<PurchaseRecord> find(int64_t id) {
    const auto found = read("SELECT * FROM transactions WHERE id = %d;", id);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::vector<PurchaseRecord> findUnfinished() {
    return read("SELECT * FROM transactions WHERE state > 0 ORDER BY id;");
}

std::optional<PurchaseRecord> findStarted(const std::string& productId) {
    const auto found =
        productId.empty()
            ? read("SELECT * FROM transactions WHERE state = 0 ORDER BY id DESC LIMIT 1;")
            : read(
                  "SELECT * FROM transactions WHERE state = 0 AND product_id = %s ORDER BY id "
                  "DESC LIMIT 1;",
                  productId);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

}  // namespace PurchaseLog

}  // namespace dal::payment
