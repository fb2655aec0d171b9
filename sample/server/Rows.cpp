/*
 * Turns text tables into JSON rows and keeps them for the life of the process. masterRow() goes
 * through masterRows() to rowsOf(), which reads a table with its side files when it is first asked
 * for, and findRow() then searches it from the top. Later changes to the files aren't seen until a
 * restart.
 */
#include "sample/server/Rows.h"

#include <filesystem>
#include <map>
#include <mutex>

#include "sample/resources/PlayDay.h"
#include "sample/resources/TableFile.h"

namespace sample {

namespace {

Json valueOf(const std::string& cell) {
    char* end = nullptr;
    const double number = std::strtod(cell.c_str(), &end);
    // Only a cell that is a number to its end becomes one: "12" and "12.0" give 12, "0.5" gives
    // 0.5, "12a" stays text.
    if (cell.empty() || *end != '\0') {
        return cell;
    }
    const auto whole = static_cast<int64_t>(number);
    return static_cast<double>(whole) == number ? Json(whole) : Json(number);
}

void readRows(const std::filesystem::path& file, std::vector<Json>& rows) {
    for (const TableFile::Row& row : TableFile::read(file)) {
        Json& values = rows.emplace_back(Json::object());
        for (const auto& [column, cell] : row.cells()) {
            values[column] =
                PlayDay::isRelative(cell) ? Json(PlayDay::valueOf(cell, column)) : valueOf(cell);
        }
    }
}

// Other files may go on with the rows of a table: "MstCharacter.pairs.tsv".
std::vector<Json> readTable(const std::filesystem::path& file) {
    // The dot keeps "MstCharacterSkill.tsv" out of the table "MstCharacter".
    const std::string start = file.stem().string() + ".";
    std::vector<Json> rows;
    // The table's own file comes first, so findRow() prefers its rows. The side files follow in
    // whatever order the directory lists them.
    readRows(file, rows);
    for (const auto& other : std::filesystem::directory_iterator(file.parent_path())) {
        if (other.path() != file && other.path().filename().string().starts_with(start)) {
            readRows(other.path(), rows);
        }
    }
    return rows;
}

}  // namespace

const std::vector<Json>& rowsOf(const std::string& file) {
    static std::mutex mutex;
    static std::map<std::string, std::vector<Json>> tables;
    const std::lock_guard lock(mutex);
    const auto found = tables.find(file);
    // References into the map stay good while other tables are added, so callers may hold them
    // after the lock is gone. If reading throws, no entry is left behind and the next call tries
    // again.
    return found == tables.end() ? tables[file] = readTable(file) : found->second;
}

const std::vector<Json>& masterRows(const std::string& table) {
    return rowsOf("sample/resources/rows/" + table + ".tsv");
}

const Json& findRow(const std::vector<Json>& rows, const std::string& column, int64_t number) {
    // An empty object lets callers use value() with a fallback without asking whether there was a
    // row.
    static const Json none = Json::object();
    for (const Json& row : rows) {
        if (const auto value = row.find(column); value != row.end() && *value == number) {
            return row;
        }
    }
    return none;
}

const Json& masterRow(const std::string& table, const std::string& column, int64_t number) {
    return findRow(masterRows(table), column, number);
}

}  // namespace sample
