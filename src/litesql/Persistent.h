#pragma once

#include <bitset>
#include <cstdint>
#include <iosfwd>
#include <string>

#include "litesql/Field.h"
#include "litesql/Table.h"

namespace litesql {

class Database;
class Record;
class Statement;

// Base of all record classes: one row of a table in memory. A new record's row is made by its first
// update().
class Persistent {
public:
    virtual ~Persistent() = default;

    // Writes what was modified since the record was read, or the whole row when there is none yet.
    virtual void update();
    virtual void del();

    // Lets a function change the value of a column, which it gets by its own type: for rows that are
    // filled by the names of their columns.
    template <class Change>
    void change(size_t column, Change&& change) {
        const Column& changed = m_table->columns[column];
        withValue(changed.kind, place(changed), change);
        m_modified.set(column);
    }

    // A line for each column, for test reports and the debugger.
    friend std::ostream& operator<<(std::ostream& out, const Persistent& record);

protected:
    Persistent(Database* database, const Table& table) : m_database(database), m_table(&table) {}
    Persistent(const Persistent&) = default;
    Persistent(Persistent&&) = default;
    Persistent& operator=(const Persistent& other);
    Persistent& operator=(Persistent&& other) noexcept;

    // Takes over a row. Columns that it lacks keep their defaults.
    void read(const Record& row);

private:
    friend void markModified(void* field, const Table& table, size_t column);

    template <class Use>
    static void withValue(Kind kind, void* place, Use&& use);
    void* place(const Column& column) const;

    int32_t& id() const;
    void takeState(const Persistent& other);
    void bindValue(Statement& statement, const Column& column) const;
    void insert();
    Database& database() const;

    static constexpr size_t kMaxColumns = 128;

    Database* m_database;
    const Table* m_table;
    std::bitset<kMaxColumns> m_modified = std::bitset<kMaxColumns>().set();
    int32_t m_storedId = 0;
    bool m_isStored = false;
};

template <class Use>
void Persistent::withValue(Kind kind, void* place, Use&& use) {
    switch (kind) {
    case Kind::Class: break;  // the same in every row, so no record holds it
    case Kind::Boolean: use(*static_cast<bool*>(place)); break;
    case Kind::Integer: use(*static_cast<int32_t*>(place)); break;
    case Kind::BigInteger: use(*static_cast<int64_t*>(place)); break;
    case Kind::Unsigned: use(*static_cast<uint64_t*>(place)); break;
    case Kind::Double: use(*static_cast<double*>(place)); break;
    case Kind::Text: use(*static_cast<std::string*>(place)); break;
    case Kind::Time: use(*static_cast<DateTime*>(place)); break;
    }
}

}  // namespace litesql
