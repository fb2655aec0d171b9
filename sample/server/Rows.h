#pragma once

#include <vector>

#include "sample/server/Request.h"

namespace sample {

// The rows of a table of text, with numbers where they have some.
const std::vector<Json>& rowsOf(const std::string& file);
// The first one with that number in the column; an empty object when there is none.
const Json& findRow(const std::vector<Json>& rows, const std::string& column, int64_t number);

// The same for the made-up master data.
const std::vector<Json>& masterRows(const std::string& table);
const Json& masterRow(const std::string& table, const std::string& column, int64_t number);

}  // namespace sample
