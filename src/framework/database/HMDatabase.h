#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// A small wrapper for databases that are used without the object-relational layer.
namespace hmdb {

// SQLite's code, or -1 for a statement that doesn't fit its values; 0 when nothing is wrong.
struct HMError {
    int code = 0;
    std::string message;
};

// A value bound to a statement; a null text is SQL's NULL.
class HMValue {
public:
    HMValue(std::integral auto value) : m_value(static_cast<int64_t>(value)) {}
    HMValue(double value) : m_value(value) {}
    HMValue(std::string_view text) : m_value(text) {}
    HMValue(const std::string& text) : m_value(std::string_view(text)) {}
    HMValue(const char* text) {
        if (text) {
            m_value = std::string_view(text);
        }
    }

    bool bind(sqlite3_stmt* statement, int place) const;

private:
    std::variant<std::monostate, int64_t, double, std::string_view> m_value;
};

// The rows that a statement gives, one after another. It may outlive its database object.
class HMRecordReader {
public:
    explicit HMRecordReader(sqlite3_stmt* statement) : m_statement(statement) {}
    ~HMRecordReader();
    HMRecordReader(const HMRecordReader&) = delete;
    HMRecordReader& operator=(const HMRecordReader&) = delete;

    // Goes to the next row; false at the end, and on a failure, which the error tells.
    bool next(HMError* error);

    // Columns count from 0. A name that the result doesn't have, and NULL, read as 0 or nothing.
    bool isNull(int column) const;
    double doubleValue(int column) const;
    int intValue(int column) const;
    int64_t int64Value(int column) const;
    std::string textValue(int column) const;
    bool isNull(std::string_view name) const;
    double doubleValue(std::string_view name) const { return doubleValue(find(name)); }
    int intValue(std::string_view name) const { return intValue(find(name)); }
    int64_t int64Value(std::string_view name) const { return int64Value(find(name)); }
    std::string textValue(std::string_view name) const { return textValue(find(name)); }

private:
    int find(std::string_view name) const;

    sqlite3_stmt* m_statement;
    bool m_isDone = false;
};

// One database file, used by one thread at a time. It is enciphered when it exists and was made so.
class HMDatabase {
public:
    enum Mode { READ = 0, READ_WRITE = 1, CREATE = 2 };

    HMDatabase(std::string path, int mode, std::string layer = "");
    ~HMDatabase() { close(); }
    HMDatabase(const HMDatabase&) = delete;
    HMDatabase& operator=(const HMDatabase&) = delete;

    bool open(HMError* error = nullptr);
    void close();

    // Each "%d", "%f" and "%s" of the statement takes the next value as a bound parameter; "%%" is
    // a percent sign. Null, with the error, when the statement can't be made.
    template <class... Values>
    std::unique_ptr<HMRecordReader> executeFormattedQueryForRead(HMError* error,
                                                                 std::string_view format,
                                                                 const Values&... values) {
        return prepare(error, format, {HMValue(values)...});
    }
    // Runs the statement to its end; false when any step failed.
    template <class... Values>
    bool executeFormattedQuery(HMError* error, std::string_view format, const Values&... values) {
        return run(error, format, {HMValue(values)...});
    }
    int64_t lastInsertedRow() const;

    // The first one is false inside a transaction, the others outside of one.
    bool beginTransaction();
    bool commitTransaction();
    bool rollbackTransaction();

private:
    std::unique_ptr<HMRecordReader> prepare(HMError* error, std::string_view format,
                                            const std::vector<HMValue>& values);
    bool run(HMError* error, std::string_view format, const std::vector<HMValue>& values);

    const std::string m_path;
    const std::string m_layer;
    const int m_mode;
    sqlite3* m_handle = nullptr;
};

}  // namespace hmdb
