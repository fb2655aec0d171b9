#pragma once

#include <string>

#include "litesql/Database.h"
#include "litesql/Persistent.h"

// The ten master databases, empty and in memory. Tests leave their tables as they are.
class MasterDatabases {
public:
    MasterDatabases();
    ~MasterDatabases();

    MasterDatabases(const MasterDatabases&) = delete;
    MasterDatabases& operator=(const MasterDatabases&) = delete;
};

// The rows of the try-out, as players get them.
void addSampleRows();

void addRows(litesql::Database& database, const litesql::Table& table, std::string columns,
             const std::string& rows);

// addRows<MstArea>("areaId, name", "(1, 'Bay'), (2, 'Reef')")
template <class T>
void addRows(const std::string& columns, const std::string& rows) {
    addRows(litesql::openDatabase(T::Database::current.get()), T::table__, columns, rows);
}
