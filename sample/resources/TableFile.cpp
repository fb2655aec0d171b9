#include "sample/resources/TableFile.h"

#include <fstream>

namespace {

std::vector<std::string> split(const std::string& line) {
    std::vector<std::string> cells;
    for (size_t start = 0; start <= line.size();) {
        const size_t end = std::min(line.find('\t', start), line.size());
        cells.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    return cells;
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
        Row::Cells cells;
        for (size_t i = 0; i < std::min(names.size(), values.size()); ++i) {
            cells.emplace_back(names[i], values[i]);
        }
        rows.emplace_back(std::move(cells));
    }
    return rows;
}
