#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace lussetBase::Database {

// The queries of SQL scripts, in order. In a script an empty line ends a query and a line that
// starts with "--" is a comment. The lines of a query are joined without their breaks, but for the
// last, which keeps its own; a line of one character is dropped.
class LTDatabaseContainer {
public:
    // Both add to what is there.
    void addString(std::string_view script);
    bool addFile(const std::string& path);
    void clear() { m_queries.clear(); }

    const std::vector<std::string>& queries() const { return m_queries; }

private:
    std::vector<std::string> m_queries;
};

}  // namespace lussetBase::Database
