#pragma once

#include <optional>
#include <set>
#include <vector>

#include "db/models/AccountCache.h"
#include "litesql/DataSource.h"

// Base of the models that mark ids as new or as favourites. A table has a row for each; questions
// are answered from memory, since lists ask for every icon.
template <class Record, class Id, litesql::Field<Id> Record::*Field,
          const litesql::FieldType& Column>
class Marks {
public:
    // False when it was marked already.
    static bool insertIfNotExist(Id id) {
        if (litesql::select<Record>(Column == id).isExist()) {
            return false;
        }
        Record mark;
        mark.*Field = id;
        mark.update();
        updateCache();
        return true;
    }

    static void deleteIfExist(Id id) { deleteIfExist(std::vector{id}); }
    static void deleteIfExist(const std::vector<Id>& ids) {
        litesql::deleteFrom<Record>(Column.in(ids));
        updateCache();
    }

    static void deleteAll() {
        litesql::deleteFrom<Record>();
        updateCache();
    }

    static int getCount() { return litesql::select<Record>().count(); }

    // The next question reads the table again.
    static void updateCache() { cache().empty(); }

protected:
    static bool isMarked(Id id) {
        if (!Record::Database::current) {
            return false;
        }
        std::optional<std::set<Id>>& ids = cache().ids;
        if (!ids) {
            std::set<Id> read;
            for (const Record& mark : litesql::select<Record>().all()) {
                read.insert(mark.*Field);
            }
            ids = std::move(read);
        }
        return ids->contains(id);
    }

private:
    struct Cache final : AccountCache {
        void empty() override { ids.reset(); }
        std::optional<std::set<Id>> ids;
    };

    static Cache& cache() {
        static Cache cache;
        return cache;
    }
};
