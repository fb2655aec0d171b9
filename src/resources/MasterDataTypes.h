#pragma once

#include <yajl/yajl_tree.h>

#include <span>
#include <string_view>

namespace litesql {
class Database;
}

// A kind of master data as the server delivers it: its name there, and the table that it fills.
struct MasterDataType {
    std::string_view name;
    void (*clear)();
    // Takes a row over; false when it can't be one.
    bool (*importRow)(yajl_val json);
    int (*countRows)();
    litesql::Database* (*getDatabase)();
};

std::span<const MasterDataType> masterDataTypes();
// Null for an unknown name.
const MasterDataType* findMasterDataType(std::string_view name);
