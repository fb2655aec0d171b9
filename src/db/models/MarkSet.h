#pragma once

#include <optional>
#include <set>
#include <vector>

#include "db/models/AccountCache.h"
#include "litesql/DataSource.h"

// Ids that are marked as new or as a favourite: a table with a row for each, answered from memory,
// since lists ask for every icon.
template <class Record, class Id>
class MarkSet final : public AccountCache {
public:
    MarkSet(litesql::Field<Id> Record::*id, const litesql::FieldType& column)
        : m_id(id), m_column(column) {}

    bool has(Id id) {
        if (!m_ids) {
            std::set<Id> ids;
            for (const Record& mark : litesql::select<Record>().all()) {
                ids.insert(mark.*m_id);
            }
            if (!Record::Database::current) {
                return false;
            }
            m_ids = std::move(ids);
        }
        return m_ids->contains(id);
    }

    int count() const { return litesql::select<Record>().count(); }

    // False when it was marked already.
    bool add(Id id) {
        if (litesql::select<Record>(m_column == id).isExist()) {
            return false;
        }
        Record mark;
        mark.*m_id = id;
        mark.update();
        empty();
        return true;
    }

    void remove(Id id) { remove(std::vector{id}); }
    void remove(const std::vector<Id>& ids) {
        litesql::deleteFrom<Record>(m_column.in(ids));
        empty();
    }

    void removeAll() {
        litesql::deleteFrom<Record>();
        empty();
    }

    // The next question reads the table again.
    void empty() override { m_ids.reset(); }

private:
    litesql::Field<Id> Record::*const m_id;
    const litesql::FieldType m_column;
    std::optional<std::set<Id>> m_ids;
};
