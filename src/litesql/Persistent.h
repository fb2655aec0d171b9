#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "litesql/Field.h"

namespace litesql {

class Database;

struct Table {
    const char* type;  // the class of its records, which every row names
    const char* name;
    const char* columns;  // joined by ","
};

// Base of all record classes: one row of a table in memory. A new record's row is made by its first
// update().
class Persistent {
public:
    virtual ~Persistent() = default;

    // The row's key; 0 lets the database choose one.
    Field<int32_t> id;
    Field<std::string> type;

    // Writes what was modified since the record was read, or the whole row when there is none yet.
    virtual void update();
    virtual void del();

    // A line for each column, for test reports and the debugger.
    friend std::ostream& operator<<(std::ostream& out, const Persistent& record);

protected:
    Persistent(Database* database, const Table& table) : m_database(database), m_table(&table) {}
    Persistent(const Persistent&) = default;
    Persistent(Persistent&&) = default;
    Persistent& operator=(const Persistent& other);

    // All fields in the order of the columns.
    virtual std::vector<AnyField*> fields() = 0;
    // Takes over a row. Columns that it lacks keep their defaults.
    void read(const Record& record);

private:
    void insert();
    Database& database() const;

    Database* m_database;
    const Table* m_table;
    bool m_isStored = false;
    int32_t m_storedId = 0;
};

}  // namespace litesql
