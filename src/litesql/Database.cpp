/*
 * Opens one SQLite connection, runs SQL on it and keeps prepared statements for reuse. A Statement
 * borrows its handle through prepare() and gives it back through release(), which parks it under
 * its own SQL text for the next caller. SQLite's result codes become one of three faults, which
 * travel with the exceptions thrown here.
 */
#include "litesql/Database.h"

#include <sqlite3.h>

#include "litesql/Errors.h"
#include "litesql/Persistent.h"
#include "litesql/Statement.h"

namespace litesql {

namespace {

constexpr size_t kMaxIdleStatements = 64;

// The first pair with the key wins, and a missing key gives the same empty text as an empty value.
// For "database=a.db;vfs=x" and "vfs", the first pair has 13 characters, so 14 are cut off and
// "vfs=x" yields "x".
std::string parameter(std::string_view connInfo, std::string_view key) {
    while (!connInfo.empty()) {
        const std::string_view pair = connInfo.substr(0, connInfo.find(';'));
        const size_t equals = pair.find('=');
        if (equals != pair.npos && pair.substr(0, equals) == key) {
            return std::string(pair.substr(equals + 1));
        }
        // The last pair has no ";" after it, so the cut is capped at what is left.
        connInfo.remove_prefix(std::min(pair.size() + 1, connInfo.size()));
    }
    return {};
}

// The connection reports extended codes, whose low byte is the primary one: 2067, a broken UNIQUE
// rule, gives 19, SQLITE_CONSTRAINT, and so Misfit.
Fault faultOf(int result) {
    switch (result & 0xFF) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: return Fault::Damaged;
    case SQLITE_ERROR:
    case SQLITE_CONSTRAINT:
    case SQLITE_MISMATCH: return Fault::Misfit;
    default: return Fault::Passing;
    }
}

}  // namespace

Database::Database(const std::string& backendType, const std::string& connInfo) {
    if (backendType != "sqlite3") {
        throw DatabaseError("Unknown backend: " + backendType);
    }
    const std::string path = parameter(connInfo, "database");
    if (path.empty()) {
        throw DatabaseError("no database-param specified");
    }
    const std::string vfs = parameter(connInfo, "vfs");
    const int result = sqlite3_open_v2(
        path.c_str(), &m_connection,
        SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX | SQLITE_OPEN_EXRESCODE,
        vfs.empty() ? nullptr : vfs.c_str());
    if (result != SQLITE_OK) {
        // The message belongs to the connection and must be copied before the close. The
        // destructor doesn't run after a throw from here, so the handle is closed by hand.
        const std::string text =
            m_connection ? sqlite3_errmsg(m_connection) : sqlite3_errstr(result);
        sqlite3_close(m_connection);
        throw DatabaseError(text, faultOf(result));
    }
}

Database::~Database() {
    // SQLite refuses to close a connection that still has unfinalized statements, so these go
    // first.
    for (const auto& [sql, statement] : m_idleStatements) {
        sqlite3_finalize(statement);
    }
    sqlite3_close(m_connection);
}

void Database::execute(std::string_view sql) {
    Statement statement(*this, sql);
    while (statement.step()) {
    }
}

void Database::delete_(const Table& table, const Expr& condition) {
    Statement statement(*this, std::string("DELETE FROM ") + table.name +
                                   (condition.isEmpty() ? "" : " WHERE " + condition.sql()));
    statement.bind(condition.values());
    statement.step();
}

int64_t Database::lastInsertId() const {
    return sqlite3_last_insert_rowid(m_connection);
}

// Into an empty list nothing is put: the callback is dropped.
void Database::whenUndone(std::function<void()> tell) {
    if (!m_undoings.empty()) {
        m_undoings.push_back(std::move(tell));
    }
}

sqlite3_stmt* Database::prepare(std::string_view sql) {
    if (const auto idle = m_idleStatements.find(sql); idle != m_idleStatements.end()) {
        sqlite3_stmt* const statement = idle->second;
        // Taken out while in use, so a second Statement with the same text gets a handle of its
        // own.
        m_idleStatements.erase(idle);
        return statement;
    }
    sqlite3_stmt* statement = nullptr;
    const int result = sqlite3_prepare_v3(m_connection, sql.data(), static_cast<int>(sql.size()),
                                          SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
    if (result != SQLITE_OK) {
        fail(result);
    }
    return statement;
}

void Database::release(sqlite3_stmt* statement) {
    // Reset comes first, as a statement in the middle of its rows can't be bound anew. Clearing
    // then drops the pointers that bindLasting() left.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    if (m_idleStatements.size() >= kMaxIdleStatements) {
        for (const auto& [sql, idle] : m_idleStatements) {
            sqlite3_finalize(idle);
        }
        m_idleStatements.clear();
    }
    // The key views the text that SQLite keeps inside the statement, so it lives as long as its
    // entry. A twin with the same text may be parked already; then this one goes.
    if (!m_idleStatements.emplace(sqlite3_sql(statement), statement).second) {
        sqlite3_finalize(statement);
    }
}

// Must follow the failed call directly, since the next call on the connection replaces the
// message.
void Database::fail(int result) {
    throw SQLError(sqlite3_errmsg(m_connection), faultOf(result));
}

Database& openDatabase(Database* database) {
    if (!database) {
        throw DatabaseError("not open", Fault::Misfit);
    }
    return *database;
}

}  // namespace litesql
