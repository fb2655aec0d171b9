/*
 * Interrupts every so-many-th query on one database file through SQLite's trace. prepare()
 * registers watch() for connections opened later, watch() sets count() on each, and the objects
 * only switch the interval on and off.
 */
#include "tests/kit/FailingReads.h"

#include <sqlite3.h>

#include <string_view>
#include <utility>

#include "framework/core/KorvelCommon.h"

namespace {

int g_interval = 0;
int g_questions = 0;
int g_failed = 0;

int count(unsigned, void* connection, void* statement, void*) {
    auto* const database = static_cast<sqlite3*>(connection);
    // Only statements that return columns count, so plain writes pass.
    const bool isQuestion = sqlite3_column_count(static_cast<sqlite3_stmt*>(statement)) > 0;
    const char* const file = sqlite3_db_filename(database, "main");
    // The counter stands last and moves only for matching queries: interval 3 hits the third and
    // the sixth.
    if (g_interval > 0 && isQuestion && file &&
        std::string_view(file).ends_with(KorvelCommon::m_litesql_db_path) &&
        ++g_questions % g_interval == 0) {
        sqlite3_interrupt(database);
        ++g_failed;
    }
    return 0;
}

int watch(sqlite3* database, char**, const sqlite3_api_routines*) {
    return sqlite3_trace_v2(database, SQLITE_TRACE_STMT, count, database);
}

}  // namespace

void FailingReads::prepare() {
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(watch));
}

FailingReads::FailingReads(int interval) {
    g_interval = interval;
}

FailingReads::~FailingReads() {
    g_interval = 0;
}

int FailingReads::takeCount() {
    // Starts again from zero with each call.
    return std::exchange(g_failed, 0);
}
