#pragma once

#include <yajl/yajl_tree.h>

#include <optional>
#include <span>
#include <vector>

#include "db/models/MasterCache.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

// How the JSON of a master table differs from what its columns' names suggest; see
// db/schema/README.md.
struct ImportRule {
    const char* table;
    const char* column;
    const char* key;
    const char* fallback;
    const char* form;
};

// Of one table; none when it doesn't come as JSON.
std::span<const ImportRule> importRulesOf(const litesql::Table& table);
// The row that an object stands for; an empty condition when rows have no id.
litesql::Expr isSameRow(const litesql::Table& table, const ServerObject& json);
void fillColumns(const litesql::Table& table, litesql::Persistent& row, const ServerObject& json);

// Takes over a row of master data that comes as JSON, in place of the one with the same id. False
// when there is no such import.
template <class Model>
bool importRow(yajl_val json) {
    if (!YAJL_IS_OBJECT(json) || importRulesOf(Model::table__).empty()) {
        return false;
    }
    const ServerObject object(json);
    const litesql::Expr sameRow = isSameRow(Model::table__, object);
    std::optional<Model> row;
    if (!sameRow.isEmpty()) {
        row = litesql::select<Model>(sameRow).first();
    }
    if (!row) {
        row.emplace();
    }
    fillColumns(Model::table__, *row, object);
    if constexpr (requires { row->importOthers(json); }) {
        row->importOthers(json);
    }
    row->update();
    MasterCache::emptyAll();
    return true;
}
