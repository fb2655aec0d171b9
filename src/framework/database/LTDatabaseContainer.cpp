#include "framework/database/LTDatabaseContainer.h"

#include "framework/core/File.h"

namespace lussetBase::Database {

namespace {

struct Line {
    std::string_view text;
    std::string_view lineBreak;
};

Line takeLine(std::string_view& script) {
    const size_t end = std::min(script.find('\n'), script.size());
    const size_t next = std::min(end + 1, script.size());
    const size_t length = end > 0 && end < script.size() && script[end - 1] == '\r' ? end - 1 : end;
    const Line line{script.substr(0, length), script.substr(length, next - length)};
    script.remove_prefix(next);
    return line;
}

std::string join(const std::vector<Line>& lines, std::string_view lastBreak) {
    std::string query;
    for (const Line& line : lines) {
        if (&line == &lines.back()) {
            query.append(line.text).append(line.lineBreak).append(lastBreak);
        } else if (line.text.size() > 1) {
            query.append(line.text);
        }
    }
    return query;
}

}  // namespace

void LTDatabaseContainer::addString(std::string_view script) {
    script = script.substr(0, script.find('\0'));
    std::vector<Line> lines;
    while (!script.empty() || !lines.empty()) {
        const Line line = takeLine(script);
        if (line.text.starts_with("--")) {
            continue;
        }
        if (!line.text.empty()) {
            lines.push_back(line);
        } else if (!lines.empty()) {
            m_queries.push_back(join(lines, line.lineBreak));
            lines.clear();
        }
    }
}

bool LTDatabaseContainer::addFile(const std::string& path) {
    const auto file = IO::File::open(path, FILE_MODE_READ);
    if (!file) {
        return false;
    }
    const auto script = IO::readWhole(*file);
    if (script) {
        addString(*script);
    }
    return script.has_value();
}

}  // namespace lussetBase::Database
