#include "litesql/Persistent.h"

#include <algorithm>
#include <ostream>

#include "litesql/Database.h"
#include "litesql/Statement.h"

namespace litesql {

// Cuts the first name off a list that is joined by ",".
static std::string_view takeName(std::string_view& names) {
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(std::min(name.size() + 1, names.size()));
    return name;
}

Persistent& Persistent::operator=(const Persistent& other) {
    if (this != &other) {
        const std::vector<AnyField*> own = fields();
        const std::vector<AnyField*> others = const_cast<Persistent&>(other).fields();
        for (size_t i = 0; i < own.size(); ++i) {
            own[i]->copy(*others[i]);
        }
        m_database = other.m_database;
        m_isStored = other.m_isStored;
        m_storedId = other.m_storedId;
    }
    return *this;
}

void Persistent::read(const Record& record) {
    const std::vector<AnyField*> columns = fields();
    const int count = std::min(record.size(), static_cast<int>(columns.size()));
    for (int i = 0; i < count; ++i) {
        columns[i]->read(record, i);
    }
    m_isStored = true;
    m_storedId = id;
}

Database& Persistent::database() const {
    return openDatabase(m_database);
}

void Persistent::update() {
    if (!m_isStored) {
        insert();
        return;
    }
    std::string assignments;
    std::vector<const AnyField*> modified;
    std::string_view names = m_table->columns;
    for (const AnyField* field : fields()) {
        const std::string_view name = takeName(names);
        if (field->isModified()) {
            assignments.append(assignments.empty() ? "" : ",").append(name).append("=?");
            modified.push_back(field);
        }
    }
    if (!modified.empty()) {
        Statement statement(database(), std::string("UPDATE ") + m_table->name + " SET " +
                                            assignments + " WHERE id_=?");
        for (const AnyField* field : modified) {
            field->bind(statement);
        }
        statement.bind(m_storedId);
        statement.step();
    }
    m_storedId = id;
}

void Persistent::insert() {
    type = m_table->type;
    const std::vector<AnyField*> columns = fields();
    std::string places(2 * columns.size() - 1, ',');
    for (size_t i = 0; i < places.size(); i += 2) {
        places[i] = '?';
    }
    Statement statement(database(), std::string("INSERT INTO ") + m_table->name + " (" +
                                        m_table->columns + ") VALUES (" + places + ")");
    for (const AnyField* column : columns) {
        if (column == &id && id == 0) {
            statement.bindNull();
        } else {
            column->bind(statement);
        }
    }
    statement.step();
    if (id == 0) {
        id = static_cast<int32_t>(m_database->lastInsertId());
    }
    for (AnyField* column : columns) {
        column->setModified(false);
    }
    m_isStored = true;
    m_storedId = id;
}

void Persistent::del() {
    if (m_isStored) {
        Statement statement(database(),
                            std::string("DELETE FROM ") + m_table->name + " WHERE id_=?");
        statement.bind(m_storedId);
        statement.step();
        m_isStored = false;
    }
}

std::ostream& operator<<(std::ostream& out, const Persistent& record) {
    const std::string line(37, '-');
    out << line << '\n';
    std::string_view names = record.m_table->columns;
    for (const AnyField* field : const_cast<Persistent&>(record).fields()) {
        out << takeName(names) << " = ";
        field->print(out);
        out << '\n';
    }
    return out << line << '\n';
}

}  // namespace litesql
