/*
 * Fills rows of master tables from JSON objects. importRow() first asks importRulesOf() whether a
 * table has rules, then finds the old row with isSameRow() and hands it, or a new one, to
 * fillColumns(). A column without a rule of its own gets its key from its name. Both later steps
 * read the table's first rule without a check, so they need a table that has one.
 */
#include "db/models/RowImport.h"

#include <algorithm>
#include <cstdlib>
#include <map>

// Must be sorted by table. The first rule of a table also speaks for all of it: its key names the
// id column, its fallback serves integers that have none of their own.
std::span<const ImportRule> importRules();

namespace {

constexpr std::string_view kNotImported = "-";
constexpr std::string_view kNumber = "number";

// "mapTypeId" stands under "map_type_id".
std::string keyOf(std::string_view column) {
    static const std::map<std::string_view, const char*> others{{"insertTimestamp", "created_at"},
                                                                {"updateTimestamp", "updated_at"},
                                                                {"enable", "enabled"}};
    if (const auto other = others.find(column); other != others.end()) {
        return other->second;
    }
    std::string key;
    for (size_t i = 0; i < column.size(); ++i) {
        const bool isDigit = std::isdigit(column[i]);
        // A run of digits gets one underscore in front: "rank10Max" becomes "rank_10_max". The
        // character before a digit is read, so a name can't begin with one.
        if (std::isupper(column[i]) || (isDigit && !std::isdigit(column[i - 1]))) {
            key += '_';
        }
        key += static_cast<char>(std::tolower(column[i]));
    }
    return key;
}

// The place of a text among others that are joined by commas; -1 for none.
int placeOf(std::string_view text, std::string_view names) {
    // "b" in "a,b,c" gives 1. An empty text skips the loop and gives -1.
    for (int place = 0; !text.empty(); ++place) {
        const size_t end = names.find(',');
        if (names.substr(0, end) == text) {
            return place;
        }
        if (end == std::string_view::npos) {
            break;
        }
        names.remove_prefix(end + 1);
    }
    return -1;
}

int64_t integerOf(const ServerObject& json, const char* key, const std::string& form,
                  int64_t fallback) {
    const yajl_val value = json.member(key);
    // The form decides how the value is read. "number" takes a JSON number and cuts its fraction,
    // 2.9 to 2; other forms list names whose place is the value, so "rare" under "normal,rare"
    // gives 1. Without a form, true and false become 1 and 0.
    if (form == kNumber) {
        return YAJL_IS_NUMBER(value) ? static_cast<int64_t>(YAJL_GET_DOUBLE(value)) : fallback;
    }
    if (!form.empty()) {
        const int place = placeOf(json.text(key), form);
        return place < 0 ? fallback : place;
    }
    return YAJL_IS_TRUE(value) ? 1 : YAJL_IS_FALSE(value) ? 0 : json.integer(key, fallback);
}

// A key like "period.1" names an element of an array.
std::string textOf(const ServerObject& json, const std::string& key, const std::string& fallback) {
    const size_t dot = key.find('.');
    if (dot == std::string::npos) {
        return json.text(key.c_str(), fallback);
    }
    const auto items = json.items(key.substr(0, dot).c_str());
    const size_t index = std::strtoul(key.c_str() + dot + 1, nullptr, 10);
    // An index past the end, or an element that is no string, gives the fallback.
    return index < items.size() && YAJL_IS_STRING(items[index]) ? YAJL_GET_STRING(items[index])
                                                                : fallback;
}

}  // namespace

std::span<const ImportRule> importRulesOf(const litesql::Table& table) {
    // A binary search, which finds all rules of a table only while they lie together in sorted
    // order.
    const auto found = std::ranges::equal_range(
        importRules(), std::string_view(table.type), {},
        [](const ImportRule& rule) { return std::string_view(rule.table); });
    return {found.begin(), found.end()};
}

litesql::Expr isSameRow(const litesql::Table& table, const ServerObject& json) {
    const std::string idColumn = importRulesOf(table).front().key;
    if (idColumn.empty() || !json.has("id")) {
        return {};
    }
    // Column names in the table end in an underscore, those in the rules don't; fillColumns() cuts
    // it off for the same reason.
    const std::string name = idColumn + "_";
    return litesql::FieldType{name.c_str(), table.name} == json.integer("id");
}

void fillColumns(const litesql::Table& table, litesql::Persistent& row, const ServerObject& json) {
    const std::span<const ImportRule> rules = importRulesOf(table);
    for (size_t place = 0; place < table.columns.size(); ++place) {
        std::string_view column = table.columns[place].name;
        column.remove_suffix(1);
        if (column == "id" || column == "type") {
            continue;
        }
        const auto rule = std::ranges::find(
            rules, column, [](const ImportRule& each) { return std::string_view(each.column); });
        const bool hasRule = rule != rules.end();
        // The id column comes first, then a rule's key. A rule with an empty key changes only the
        // form or fallback and leaves the key to keyOf().
        const std::string key = column == rules.front().key     ? "id"
                                : hasRule && *rule->key != '\0' ? rule->key
                                                                : keyOf(column);
        if (key == kNotImported) {
            // The column keeps what the row already holds.
            continue;
        }
        const std::string form = hasRule ? rule->form : "";
        const std::string fallback = hasRule ? rule->fallback : "";
        // The column's own fallback goes first, then 0 for enable, then the table's. With "-1" for
        // the table, a column without a rule gets -1, but enable gets 0.
        const int64_t missing = std::strtoll(!fallback.empty()    ? fallback.c_str()
                                             : column == "enable" ? "0"
                                                                  : rules.front().fallback,
                                             nullptr, 10);
        // The column's type picks the branch. Only the last one uses missing; the table's fallback
        // doesn't reach texts, flags or fractions.
        row.change(place, [&]<class T>(T& value) {
            if constexpr (std::same_as<T, std::string>) {
                value = textOf(json, key, fallback);
            } else if constexpr (std::same_as<T, litesql::DateTime>) {
                // The rules' fallbacks have no effect on times.
                value = litesql::DateTime(json.time(key.c_str()));
            } else if constexpr (std::same_as<T, bool>) {
                // Only "1" makes a missing flag true.
                value = json.flag(key.c_str(), fallback == "1");
            } else if constexpr (std::same_as<T, double>) {
                const yajl_val number = json.member(key.c_str());
                value = YAJL_IS_NUMBER(number) ? YAJL_GET_DOUBLE(number)
                                               : std::strtod(fallback.c_str(), nullptr);
            } else {
                value = static_cast<T>(integerOf(json, key.c_str(), form, missing));
            }
        });
    }
}
