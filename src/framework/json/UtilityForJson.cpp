#include "framework/json/UtilityForJson.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>

#include "framework/json/JsonTree.h"

namespace {

template <class T>
T readElement(yajl_val value) {
    if constexpr (std::is_same_v<T, std::string>) {
        return YAJL_IS_STRING(value) ? YAJL_GET_STRING(value) : "";
    } else {
        if (!YAJL_IS_NUMBER(value)) {
            return 0;
        }
        if constexpr (std::is_floating_point_v<T>) {
            return static_cast<T>(YAJL_GET_DOUBLE(value));
        } else if (YAJL_IS_INTEGER(value)) {
            using Limits = std::numeric_limits<T>;
            const int64_t number = YAJL_GET_INTEGER(value);
            return std::cmp_less(number, Limits::min())      ? Limits::min()
                   : std::cmp_greater(number, Limits::max()) ? Limits::max()
                                                             : static_cast<T>(number);
        } else if constexpr (std::is_same_v<T, uint64_t>) {
            return std::strtoull(YAJL_GET_NUMBER(value), nullptr, 10);
        } else {
            const double number = YAJL_GET_DOUBLE(value);
            constexpr auto kMost = static_cast<double>(std::numeric_limits<T>::max());
            return std::isnan(number) ? 0
                   : number >= kMost  ? std::numeric_limits<T>::max()
                   : number <= -kMost ? std::numeric_limits<T>::min()
                                      : static_cast<T>(number);
        }
    }
}

}  // namespace

template <class T>
std::vector<T> UtilityForJson::json2vector(const std::string& json) {
    const JsonTree tree(json);
    std::vector<T> list;
    for (const yajl_val element : arrayItems(tree)) {
        list.push_back(readElement<T>(element));
    }
    return list;
}

template std::vector<int> UtilityForJson::json2vector(const std::string&);
template std::vector<int64_t> UtilityForJson::json2vector(const std::string&);
template std::vector<uint64_t> UtilityForJson::json2vector(const std::string&);
template std::vector<float> UtilityForJson::json2vector(const std::string&);
template std::vector<double> UtilityForJson::json2vector(const std::string&);
template std::vector<std::string> UtilityForJson::json2vector(const std::string&);
