#include "litesql/Transaction.h"

#include <sqlite3.h>

#include "litesql/Database.h"

namespace litesql {

Transaction::Transaction(Database* database)
    : m_database(openDatabase(database)),
      m_isStep(!sqlite3_get_autocommit(m_database.m_connection)) {
    m_database.execute(m_isStep ? "SAVEPOINT step" : "BEGIN");
}

Transaction::~Transaction() {
    // After a full disk and the like SQLite has already undone everything.
    if (m_isOpen && !sqlite3_get_autocommit(m_database.m_connection)) {
        const char* undo = m_isStep ? "ROLLBACK TO step; RELEASE step" : "ROLLBACK";
        sqlite3_exec(m_database.m_connection, undo, nullptr, nullptr, nullptr);
    }
}

void Transaction::commit() {
    m_database.execute(m_isStep ? "RELEASE step" : "COMMIT");
    m_isOpen = false;
}

}  // namespace litesql
