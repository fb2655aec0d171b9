/*
 * Loads, writes and deletes one row, led by the table's column list: each column's offset and kind
 * show where its value lies in the record and as what type to treat it. One bit per column tells
 * update() what to write, and the stored id tells which row. Both are renewed only after a
 * statement has succeeded, so a failed write can be repeated.
 */
#include "litesql/Persistent.h"

#include <algorithm>
#include <concepts>
#include <ostream>

#include "litesql/Database.h"
#include "litesql/Statement.h"

namespace litesql {

namespace {

// Serves the whole numbers, booleans and times; the overloads below win for double and text. NULL
// reads as 0, which makes a DateTime the current time.
void readValue(const Record& row, int column, auto& value) {
    value = static_cast<std::remove_reference_t<decltype(value)>>(row.integer(column));
}
void readValue(const Record& row, int column, double& value) {
    value = row.real(column);
}
void readValue(const Record& row, int column, std::string& value) {
    value = row.text(column);
}

}  // namespace

void markModified(void* field, const Table& table, size_t column) {
    // A field knows its column but not its record, so the way back is its address less the offset:
    // a field at 1048 with offset 48 lies in the record at 1000. Offsets must therefore count from
    // the start of the Persistent part.
    auto* const start = static_cast<std::byte*>(field) - table.columns[column].offset;
    reinterpret_cast<Persistent*>(start)->m_modified.set(column);
}

void* Persistent::place(const Column& column) const {
    return reinterpret_cast<std::byte*>(const_cast<Persistent*>(this)) + column.offset;
}

// Values are copied as plain types, past the assignment that sets marks; the marks then come from
// the other record. The table isn't taken over, so both records must belong to the same one.
Persistent& Persistent::operator=(const Persistent& other) {
    for (const Column& column : m_table->columns) {
        withValue(column.kind, place(column),
                  [&]<class T>(T& value) { value = *static_cast<const T*>(other.place(column)); });
    }
    takeState(other);
    return *this;
}

Persistent& Persistent::operator=(Persistent&& other) noexcept {
    for (const Column& column : m_table->columns) {
        withValue(column.kind, place(column), [&]<class T>(T& value) {
            value = std::move(*static_cast<T*>(other.place(column)));
        });
    }
    takeState(other);
    return *this;
}

void Persistent::takeState(const Persistent& other) {
    m_database = other.m_database;
    m_modified = other.m_modified;
    m_storedId = other.m_storedId;
    m_isStored = other.m_isStored;
}

// Matches by position, not by name: the query must give the columns in the table's order. Columns
// beyond a shorter row keep their marks as well as their values.
void Persistent::read(const Record& row) {
    const int count = std::min(row.size(), static_cast<int>(m_table->columns.size()));
    for (int i = 0; i < count; ++i) {
        const Column& column = m_table->columns[i];
        withValue(column.kind, place(column), [&](auto& value) { readValue(row, i, value); });
        m_modified.reset(i);
    }
    m_isStored = true;
    m_storedId = id();
}

// Relies on the first column of each table being the 32-bit id.
int32_t& Persistent::id() const {
    return *static_cast<int32_t*>(place(m_table->columns.front()));
}

Database& Persistent::database() const {
    return openDatabase(m_database);
}

// Binds exactly one parameter for each column. A Class column has no value in the record, so the
// table's type name is bound and withValue() does nothing. Texts are bound without a copy, so the
// record must stay unchanged until the statement is done.
void Persistent::bindValue(Statement& statement, const Column& column) const {
    if (column.kind == Kind::Class) {
        statement.bindLasting(m_table->type);
    }
    withValue(column.kind, place(column), [&](const auto& value) {
        if constexpr (requires { value.timeStamp(); }) {
            statement.bind(value.timeStamp());
        } else if constexpr (std::convertible_to<decltype(value), std::string_view>) {
            statement.bindLasting(value);
        } else {
            statement.bind(value);
        }
    });
}

void Persistent::update() {
    if (!m_isStored) {
        insert();
        return;
    }
    std::string assignments;
    std::vector<const Column*> modified;
    for (size_t i = 0; i < m_table->columns.size(); ++i) {
        if (m_modified[i]) {
            modified.push_back(&m_table->columns[i]);
            assignments.append(assignments.empty() ? "" : ",")
                .append(modified.back()->name)
                .append("=?");
        }
    }
    // With nothing modified no statement runs, and the database need not be open.
    if (!modified.empty()) {
        Statement statement(database(), std::string("UPDATE ") + m_table->name + " SET " +
                                            assignments + " WHERE id_=?");
        for (const Column* column : modified) {
            bindValue(statement, *column);
        }
        // The id under which the row was last stored, not the present one: a record read as 5 and
        // changed to 9 binds 9 in the assignments and 5 here.
        statement.bind(m_storedId);
        statement.step();
    }
    m_modified.reset();
    m_storedId = id();
}

void Persistent::insert() {
    Statement statement(database(), m_table->insertion);
    // An id of 0 means that none is given yet. NULL is bound instead, and the id is fetched after
    // the insert.
    if (id() == 0) {
        statement.bindNull();
    } else {
        statement.bind(id());
    }
    for (const Column& column : m_table->columns.subspan(1)) {
        bindValue(statement, column);
    }
    statement.step();
    if (id() == 0) {
        // Has to come before any other insert on this connection, which would replace the number.
        id() = static_cast<int32_t>(m_database->lastInsertId());
    }
    m_modified.reset();
    m_isStored = true;
    m_storedId = id();
}

void Persistent::del() {
    if (m_isStored) {
        Statement statement(database(),
                            std::string("DELETE FROM ") + m_table->name + " WHERE id_=?");
        statement.bind(m_storedId);
        statement.step();
        // The values and the id stay in memory, so a later update() inserts the row again.
        m_isStored = false;
    }
}

std::ostream& operator<<(std::ostream& out, const Persistent& record) {
    const std::string line(37, '-');
    out << line << '\n';
    for (const Column& column : record.m_table->columns) {
        // withValue() skips a Class column, so its text is printed here; for the other kinds this
        // adds nothing.
        out << column.name << " = " << (column.kind == Kind::Class ? record.m_table->type : "");
        record.withValue(column.kind, record.place(column), [&](const auto& value) {
            if constexpr (requires { value.timeStamp(); }) {
                out << value.timeStamp();
            } else {
                out << value;
            }
        });
        out << '\n';
    }
    return out << line << '\n';
}

}  // namespace litesql
