/*
 * Keeps purchases as rows of one SQLite table. Each function of PurchaseLog passes its work to
 * withLog, which opens the file, brings the table up to date and runs the work, with a new
 * database object for each try. When SQLite reports damage, the rows that can still be read are
 * copied to a second file, which takes the place of the first, and the work runs once more. Work
 * may therefore run twice and has to begin afresh each time.
 */
#include "net/stores/PurchaseLog.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <map>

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
// A column that is added here needs an entry in kAdditions too, as this statement doesn't run for
// a log that already has the table.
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
// SQLite adds a NOT NULL column only with a default that isn't null, so older rows get '-1' as
// their transaction_id_str.
constexpr std::array kAdditions{
    Addition{"price_str", "ALTER TABLE transactions ADD COLUMN price_str TEXT;"},
    Addition{"disp_price", "ALTER TABLE transactions ADD COLUMN disp_price TEXT;"},
    Addition{"transaction_id_str",
             "ALTER TABLE transactions ADD COLUMN transaction_id_str TEXT NOT NULL DEFAULT '-1';"},
};

bool isDamage(const HMError& error) {
    // Extended result codes carry the basic one in their low byte: 267 & 0xFF is 11, which is
    // SQLITE_CORRUPT.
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
    // The loop ends in the same way after the last column and at a fault; only the code tells them
    // apart. With a partial list, columns that exist would be added again.
    if (error.code != 0) {
        return false;
    }
    // If the game ends between two additions, the next opening adds only what is still missing.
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
    // Ends the query before the table is created or altered, which an unfinished read could block.
    reader.reset();
    if (error.code != 0) {
        return false;
    }
    return hasTable ? addMissingColumns(database, error)
                    : database.executeFormattedQuery(&error, kCreate);
}

// Keeps null apart from an empty text, so that a record is written back as it was read.
std::optional<std::string> nullableText(const HMRecordReader& row, const char* column) {
    return row.isNull(column) ? std::nullopt : std::optional(row.textValue(column));
}

std::string transactionId(const HMRecordReader& row) {
    const std::string text = row.textValue("transaction_id_str");
    // Rows from before the text column have their id only as a number: 1234 there becomes "1234",
    // while -1 stays unknown. New rows have -1 in the number column, so for them the text decides.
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

// Adds a record, or changes what a purchase changes on its way.
constexpr const char* kWrite =
    "INSERT INTO transactions (id, transaction_id, product_id, point_id, price, price_str, "
    "disp_price, currency_unit, state, receipt, signature, create_at, transaction_id_str) VALUES "
    "(%d, -1, %s, %d, %f, %s, %s, %s, %d, %s, %s, datetime('now'), %s) ON CONFLICT (id) DO UPDATE "
    "SET state = excluded.state, receipt = excluded.receipt, signature = excluded.signature, "
    "update_at = datetime('now');";

// The pointer is good only as long as the record it comes from.
const char* orNull(const std::optional<std::string>& text) {
    return text ? text->c_str() : nullptr;
}

bool write(HMDatabase& log, const PurchaseRecord& purchase, HMError& error) {
    // An id of 0 goes in as null, for which SQLite picks a new id. Any other id updates its row,
    // or inserts one if there is none. An update touches only state, receipt, signature and
    // update_at; a changed price or product is not stored.
    return log.executeFormattedQuery(
        &error, kWrite, purchase.id == 0 ? hmdb::HMValue(nullptr) : hmdb::HMValue(purchase.id),
        purchase.productId, purchase.pointId, purchase.price, purchase.priceText,
        purchase.displayPrice, purchase.currency, static_cast<int>(purchase.state),
        orNull(purchase.receipt), orNull(purchase.signature), purchase.transactionId);
}

// What a damaged log still tells; its newest rows may lie behind the damage.
std::map<int64_t, PurchaseRecord> salvage(HMDatabase& log) {
    // Each pass stops at the damage, so the table is read from both ends. With ten rows and the
    // fifth unreadable, the first pass can give 1 to 4 and the second 10 to 6. A row met twice is
    // kept once, by its id.
    std::map<int64_t, PurchaseRecord> records;
    for (const char* statement : {"SELECT * FROM transactions ORDER BY id;",
                                  "SELECT * FROM transactions ORDER BY id DESC;"}) {
        HMError error;
        const auto reader = log.executeFormattedQueryForRead(&error, statement);
        while (reader && reader->next(&error)) {
            const PurchaseRecord record = readRecord(*reader);
            records.emplace(record.id, record);
        }
    }
    return records;
}

// Writes a new log with what could be saved of a damaged one. It takes its place once it is whole;
// until then the damaged one stays.
bool replaceLog(const std::string& path, const std::map<int64_t, PurchaseRecord>& saved) {
    namespace fs = std::filesystem;
    const std::string successor = path + ".new";
    std::error_code ignored;
    // Remains of an earlier attempt have to go. SQLite would play a leftover journal back into the
    // new file.
    fs::remove(successor, ignored);
    fs::remove(successor + "-journal", ignored);
    {
        HMError error;
        HMDatabase log(successor, HMDatabase::READ_WRITE | HMDatabase::CREATE);
        // The copies keep their ids, so an id that a caller holds still finds its row. Their
        // create_at becomes the time of the copying.
        const bool isWhole = log.open(&error) && prepareTable(log, error) &&
                             std::ranges::all_of(saved, [&](const auto& entry) {
                                 return write(log, entry.second, error);
                             });
        if (!isWhole) {
            logMessage(LogLevel::Error, "PurchaseLog", "can't be replaced: %d", error.code);
            return false;
        }
    }
    std::error_code failure;
    // The damaged log gives up its name only now, when the new one is complete and closed.
    if (keepReplacedFile(path)) {
        fs::rename(successor, path, failure);
    }
    return !failure && fs::exists(path, ignored);
}

// Lets the work use the log; false when the log or the work failed. A damaged log, which may show
// only then, is replaced by a new one with what can be saved, and the work done again.
template <class Work>
bool withLog(const Work& work) {
    const std::string path =
        lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/" + kFileName;
    // The game was killed while a new log took the place of a damaged one.
    if (std::error_code ignored; !std::filesystem::exists(path, ignored)) {
        // If there is no such file either, as at the first use, this fails unnoticed and the
        // opening below creates an empty log.
        std::filesystem::rename(path + ".new", path, ignored);
    }
    // Two tries at most: the second runs only after damage and a replacement.
    for (const bool isRetry : {false, true}) {
        HMError error;
        std::map<int64_t, PurchaseRecord> saved;
        {
            HMDatabase log(path, HMDatabase::READ_WRITE | HMDatabase::CREATE);
            if (log.open(&error) && prepareTable(log, error) && work(log, error)) {
                return true;
            }
            if (isDamage(error)) {
                // Needs the connection that is still open. The block then closes it, before
                // replaceLog renames the file.
                saved = salvage(log);
            }
        }
        logMessage(LogLevel::Error, "PurchaseLog", "can't be used: %d", error.code);
        // Other faults, such as a full disk, leave the log as it is.
        if (isRetry || !isDamage(error) || !replaceLog(path, saved)) {
            break;
        }
    }
    return false;
}

template <class... Values>
std::optional<std::vector<PurchaseRecord>> read(const char* statement, const Values&... values) {
    std::vector<PurchaseRecord> records;
    const bool isRead = withLog([&](HMDatabase& log, HMError& error) {
        // Drops the rows of a first try that broke off, or they would be listed twice.
        records.clear();
        const auto reader = log.executeFormattedQueryForRead(&error, statement, values...);
        while (reader && reader->next(&error)) {
            records.push_back(readRecord(*reader));
        }
        // A fault halfway gives nothing instead of a shortened list, so an empty list really means
        // that no row matches.
        return error.code == 0;
    });
    return isRead ? std::optional(std::move(records)) : std::nullopt;
}

}  // namespace

std::string PurchaseRecord::payment() const {
    const std::string told = receipt.value_or("");
    // An empty receipt counts as none, and the signature takes its place.
    return told.empty() ? signature.value_or("") : told;
}

namespace PurchaseLog {

int64_t add(const PurchaseRecord& purchase) {
    int64_t id = 0;
    PurchaseRecord added = purchase;
    // Forces a new row, even when the caller's record already carries an id.
    added.id = 0;
    withLog([&](HMDatabase& log, HMError& error) {
        const bool isAdded = write(log, added, error);
        // Asked inside the work, as SQLite knows the last inserted row only for the connection
        // that wrote it. A failure gives 0.
        id = isAdded ? log.lastInsertedRow() : 0;
        return isAdded;
    });
    return id;
}

bool save(const PurchaseRecord& purchase) {
    // With an id of 0, write() would add a second row instead of changing one.
    return purchase.id != 0 &&
           withLog([&](HMDatabase& log, HMError& error) { return write(log, purchase, error); });
}

bool remove(int64_t id, const std::string& accepted) {
    return withLog([&](HMDatabase& log, HMError& error) {
        // Besides the row with this id, rows go that have no receipt and whose signature occurs in
        // the accepted text: "a-123-b" also removes a row with the signature "123". An empty text
        // removes only the row with the id.
        return log.executeFormattedQuery(
            &error,
            "DELETE FROM transactions WHERE id = %d OR (ifnull(receipt, '') = '' AND signature <> "
            "'' AND instr(%s, signature) > 0);",
            id, accepted);
    });
}

std::optional<std::vector<PurchaseRecord>> findUnfinished() {
    // Leaves out a row that has only a signature when another row's receipt contains it, so that
    // the same payment isn't listed twice. A row with neither of them stays in the list. The
    // oldest comes first.
    return read(
        "SELECT * FROM transactions AS one WHERE state > 0 AND NOT (ifnull(receipt, '') = '' AND "
        "signature <> '' AND EXISTS (SELECT 1 FROM transactions WHERE instr(receipt, "
        "one.signature) > 0)) ORDER BY id;");
}

std::optional<std::vector<PurchaseRecord>> findStarted(const std::string& productId) {
    // State 0 is what findUnfinished passes over, so no row is in both lists. Here the newest
    // comes first.
    return read("SELECT * FROM transactions WHERE state = 0 AND product_id = %s ORDER BY id DESC;",
                productId);
}

}  // namespace PurchaseLog

}  // namespace dal::payment
