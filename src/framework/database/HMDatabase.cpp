#include "framework/database/HMDatabase.h"

#include <sqlite3.h>

#include "framework/database/EncryptingFileLayer.h"

namespace hmdb {

namespace {

constexpr int kBusyMilliseconds = 200;

const char* messageFor(int code) {
    switch (code) {
    case SQLITE_ERROR: return "SQL error or missing database";
    case SQLITE_BUSY: return "The database file is locked";
    case SQLITE_LOCKED: return "A table in the database is locked";
    case SQLITE_MISUSE: return "Library used incorrectly";
    default: return "Please refer to the error code(SQLITE result code) for more information.";
    }
}

void set(HMError* error, int code, const char* message) {
    if (error) {
        *error = {code, message};
    }
}

// The statement with "?" for each value.
std::string withMarkers(std::string_view format) {
    std::string statement;
    for (size_t i = 0; i < format.size(); ++i) {
        if (format[i] != '%') {
            statement += format[i];
        } else if (++i < format.size()) {
            const bool isValue = format[i] == 'd' || format[i] == 'f' || format[i] == 's';
            statement += isValue ? '?' : format[i];
        }
    }
    return statement;
}

}  // namespace

bool HMValue::bind(sqlite3_stmt* statement, int place) const {
    int result;
    if (auto* number = std::get_if<int64_t>(&m_value)) {
        result = sqlite3_bind_int64(statement, place, *number);
    } else if (auto* fraction = std::get_if<double>(&m_value)) {
        result = sqlite3_bind_double(statement, place, *fraction);
    } else if (auto* text = std::get_if<std::string_view>(&m_value)) {
        result = sqlite3_bind_text64(statement, place, text->data() ? text->data() : "",
                                     text->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    } else {
        result = sqlite3_bind_null(statement, place);
    }
    return result == SQLITE_OK;
}

HMRecordReader::~HMRecordReader() {
    sqlite3_finalize(m_statement);
}

bool HMRecordReader::next(HMError* error) {
    // Another step after the last would run the statement again.
    const int result = m_isDone ? SQLITE_DONE : sqlite3_step(m_statement);
    m_isDone = result != SQLITE_ROW;
    const bool isFailed = result != SQLITE_ROW && result != SQLITE_DONE;
    set(error, isFailed ? result : 0, isFailed ? messageFor(result) : "");
    return result == SQLITE_ROW;
}

bool HMRecordReader::isNull(int column) const {
    return sqlite3_column_type(m_statement, column) == SQLITE_NULL;
}

double HMRecordReader::doubleValue(int column) const {
    return sqlite3_column_double(m_statement, column);
}

int HMRecordReader::intValue(int column) const {
    return sqlite3_column_int(m_statement, column);
}

int64_t HMRecordReader::int64Value(int column) const {
    return sqlite3_column_int64(m_statement, column);
}

std::string HMRecordReader::textValue(int column) const {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(m_statement, column)))
                : std::string();
}

bool HMRecordReader::isNull(std::string_view name) const {
    const int column = find(name);
    return column >= 0 && isNull(column);
}

// -1 is no column to SQLite, which reads it as NULL.
int HMRecordReader::find(std::string_view name) const {
    for (int i = 0; i < sqlite3_column_count(m_statement); ++i) {
        const char* column = sqlite3_column_name(m_statement, i);
        if (column && name == column) {
            return i;
        }
    }
    return -1;
}

HMDatabase::HMDatabase(std::string path, int mode, std::string layer)
    : m_path(std::move(path)), m_layer(std::move(layer)), m_mode(mode) {}

bool HMDatabase::open(HMError* error) {
    if (m_handle) {
        return true;
    }
    const bool isEnciphered =
        HK_detect_hm40_header(m_path.c_str()) != 0 && HK_is_usable_hm40() == 0;
    const char* layer = isEnciphered      ? ENCRYPTING_FILE_LAYER
                        : m_layer.empty() ? "unix"
                                          : m_layer.c_str();
    const int flags = (m_mode & READ_WRITE ? SQLITE_OPEN_READWRITE : SQLITE_OPEN_READONLY) |
                      (m_mode & CREATE ? SQLITE_OPEN_CREATE : 0);
    const int result = sqlite3_open_v2(m_path.c_str(), &m_handle, flags, layer);
    if (result != SQLITE_OK) {
        set(error, result, messageFor(result));
        close();
        return false;
    }
    sqlite3_busy_timeout(m_handle, kBusyMilliseconds);
    return true;
}

void HMDatabase::close() {
    // Readers that are still there keep the connection until they end.
    sqlite3_close_v2(m_handle);
    m_handle = nullptr;
}

std::unique_ptr<HMRecordReader> HMDatabase::prepare(HMError* error, std::string_view format,
                                                    const std::vector<HMValue>& values) {
    set(error, 0, "");
    const std::string text = withMarkers(format);
    sqlite3_stmt* statement = nullptr;
    const int result = m_handle
                           ? sqlite3_prepare_v2(m_handle, text.c_str(), -1, &statement, nullptr)
                           : SQLITE_MISUSE;
    if (result != SQLITE_OK || !statement) {
        // What a damaged file says must reach the caller, who may replace the file then.
        const bool isDamaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
        set(error, isDamaged ? result : -1, "build statement error!");
        return nullptr;
    }
    auto reader = std::make_unique<HMRecordReader>(statement);
    for (size_t i = 0; i < values.size(); ++i) {
        if (!values[i].bind(statement, static_cast<int>(i) + 1)) {
            set(error, -1, "bind parameters error!");
            return nullptr;
        }
    }
    if (sqlite3_bind_parameter_count(statement) != static_cast<int>(values.size())) {
        set(error, -1, "bind parameters error! parameter count mismatch");
        return nullptr;
    }
    return reader;
}

bool HMDatabase::run(HMError* error, std::string_view format, const std::vector<HMValue>& values) {
    HMError own;
    const auto reader = prepare(&own, format, values);
    while (reader && reader->next(&own)) {
    }
    if (error) {
        *error = own;
    }
    return own.code == 0;
}

int64_t HMDatabase::lastInsertedRow() const {
    return m_handle ? sqlite3_last_insert_rowid(m_handle) : 0;
}

// SQLite refuses these itself when there is, or isn't, a transaction; it also ends one by itself
// after some errors.
bool HMDatabase::beginTransaction() {
    return run(nullptr, "BEGIN EXCLUSIVE TRANSACTION", {});
}

bool HMDatabase::commitTransaction() {
    return run(nullptr, "COMMIT TRANSACTION", {});
}

bool HMDatabase::rollbackTransaction() {
    return run(nullptr, "ROLLBACK TRANSACTION", {});
}

}  // namespace hmdb
