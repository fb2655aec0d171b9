/*
 * Reads a table into rows of named cells, with the names from its first line. If the first column
 * is "times", each row is written out as often as that cell says, with its counting cells moved on
 * at each turn. A file that can't be opened gives no rows and no error.
 */
#include "sample/resources/TableFile.h"

#include <fstream>

namespace {

std::vector<std::string> split(const std::string& line) {
    std::vector<std::string> cells;
    // A start at the very end still counts, so a line that ends with a tab has an empty last cell,
    // and an empty line has one empty cell.
    for (size_t start = 0; start <= line.size();) {
        const size_t end = std::min(line.find('\t', start), line.size());
        cells.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    return cells;
}

// A row with a number of "times" comes so often; a cell "5+10" is 5 in the first, then 15, 25 …
std::string cellOf(const std::string& cell, int time) {
    const size_t plus = cell.find('+');
    if (plus == std::string::npos || cell.find_first_not_of("0123456789+") != std::string::npos) {
        return cell;
    }
    // stoll stops at the plus: "5+10" at time 2 is read as 5 and +10, which makes 25.
    return std::to_string(std::stoll(cell) + time * std::stoll(cell.substr(plus)));
}

}  // namespace

std::string TableFile::Row::text(const std::string& column) const {
    for (const auto& [name, value] : m_cells) {
        if (name == column) {
            return value;
        }
    }
    return {};
}

std::vector<TableFile::Row> TableFile::read(const std::filesystem::path& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    const std::vector<std::string> names = split(line);
    std::vector<Row> rows;
    while (std::getline(file, line)) {
        if (line.empty()) {
            continue;
        }
        const std::vector<std::string> values = split(line);
        const bool comesOften = names.front() == "times";
        const int times = comesOften ? std::stoi(values.front()) : 1;
        for (int time = 0; time < times; ++time) {
            Row::Cells cells;
            // Begins at 1 to pass over the "times" cell. A short row lacks its last columns, and
            // surplus values are dropped.
            for (size_t i = comesOften; i < std::min(names.size(), values.size()); ++i) {
                cells.emplace_back(names[i], comesOften ? cellOf(values[i], time) : values[i]);
            }
            rows.emplace_back(std::move(cells));
        }
    }
    return rows;
}
