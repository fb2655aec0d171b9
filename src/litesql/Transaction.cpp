#include "litesql/Transaction.h"

#include <sqlite3.h>

#include "litesql/Database.h"

namespace litesql {

Transaction::Transaction(Database* database)
    : m_database(openDatabase(database)),
      m_isStep(isUnderWay(database)),
      m_undoings(m_database.m_undoings.size()) {
    m_database.execute(m_isStep ? "SAVEPOINT step" : "BEGIN");
    if (!m_isStep) {
        // Stands for the transaction until its guard goes, also when SQLite has undone it.
        m_database.m_undoings.emplace_back([] {});
    }
}

Transaction::~Transaction() {
    if (!m_isOpen) {
        return;
    }
    // After a full disk and the like SQLite has already undone everything.
    if (!sqlite3_get_autocommit(m_database.m_connection)) {
        const char* undo = m_isStep ? "ROLLBACK TO step; RELEASE step" : "ROLLBACK";
        sqlite3_exec(m_database.m_connection, undo, nullptr, nullptr, nullptr);
    }
    auto& all = m_database.m_undoings;
    const std::vector undone(all.begin() + static_cast<std::ptrdiff_t>(m_undoings), all.end());
    all.resize(m_undoings);
    for (auto tell = undone.rbegin(); tell != undone.rend(); ++tell) {
        (*tell)();
    }
}

void Transaction::commit() {
    m_database.execute(m_isStep ? "RELEASE step" : "COMMIT");
    m_isOpen = false;
    if (!m_isStep) {
        m_database.m_undoings.clear();
    }
}

bool Transaction::isUnderWay(const Database* database) {
    return database && !database->m_undoings.empty();
}

}  // namespace litesql
