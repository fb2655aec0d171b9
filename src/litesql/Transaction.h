#pragma once

#include <cstddef>

namespace litesql {

class Database;

// Keeps several writes together: what was not committed when the guard goes is undone, also when an
// exception ends it. Inside an open transaction it is a step of that one.
class Transaction {
public:
    explicit Transaction(Database* database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    void commit();

    // Whether one is open, of anybody.
    static bool isUnderWay(const Database* database);

private:
    Database& m_database;
    const bool m_isStep;
    const size_t m_undoings;  // those of the steps before
    bool m_isOpen = true;
};

}  // namespace litesql
