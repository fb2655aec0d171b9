#pragma once

#include <string>
#include <vector>

// Lists that tables hold as the text of a JSON array.
namespace UtilityForJson {

// For int, int64_t, uint64_t, float, double and std::string. Every element keeps its place: one of
// another type is 0 or empty, and numbers beyond the range stop at its end. Lists of ids, which
// leave such elements out, are read by readIds (JsonText.h).
template <class T>
std::vector<T> json2vector(const std::string& json);

}  // namespace UtilityForJson
