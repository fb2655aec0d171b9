#pragma once

#include <filesystem>
#include <string>
#include <vector>

// A text file of rows with one line of column names, separated by tabs.
namespace TableFile {

class Row {
public:
    using Cells = std::vector<std::pair<std::string, std::string>>;
    explicit Row(Cells cells) : m_cells(std::move(cells)) {}

    const Cells& cells() const { return m_cells; }
    // Empty when the table has no such column.
    std::string text(const std::string& column) const;
    int number(const std::string& column) const { return std::atoi(text(column).c_str()); }

private:
    Cells m_cells;
};

// A first column "times" lets rows come again, as the seasons of a year: "1+10" is 1 at first, then
// 11, 21 and so on.
std::vector<Row> read(const std::filesystem::path& path);

}  // namespace TableFile
