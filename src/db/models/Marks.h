#pragma once

#include <optional>
#include <set>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"

// Base of the models that mark ids as new or as favourites. A table has a row for each; questions
// are answered from memory, since lists ask for every icon.
template <auto member>
class Marks;

template <class Id, class Record, size_t column, litesql::Field<Id, Record, column> Record::*member>
class Marks<member> {
public:
    // False when it was marked already.
    static bool insertIfNotExist(Id id) {
        if (litesql::select<Record>(litesql::columnOf(member) == id).isExist()) {
            return false;
        }
        Record mark;
        mark.*member = id;
        keepNote([&mark] { mark.update(); });
        updateCache();
        return true;
    }

    static void deleteIfExist(Id id) { deleteIfExist(std::vector{id}); }
    static void deleteIfExist(const std::vector<Id>& ids) {
        keepNote([&ids] { litesql::deleteFrom<Record>(litesql::columnOf(member).in(ids)); });
        updateCache();
    }

    static void deleteAll() {
        keepNote([] { litesql::deleteFrom<Record>(); });
        updateCache();
    }

    static int getCount() { return findRows<Record>().count(); }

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
                read.insert(mark.*member);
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
