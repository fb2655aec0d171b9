#include "resources/UtilityForScript.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <vector>

#include "framework/core/TextFormat.h"

namespace {

// A movie has never had nearly as many parts.
constexpr int kMostParts = 1'000;
constexpr std::string_view kSplitMovie = "SPLITMOVIEPLAY";

// Which arguments of a command name files.
const std::map<std::string_view, std::vector<size_t>>& fileArguments() {
    static const std::map<std::string_view, std::vector<size_t>> arguments{
        {"DISP", {2}},      {"SE", {1}},      {"BGM", {1}},       {"ON", {2}},
        {"SSPLAY", {1}},    {"TITLE", {1}},   {"SSPLAYTAP", {1}}, {"SSSKIP", {1}},
        {"SSCNG", {1, 2}},  {"SSPLAY2", {1}}, {"SINPRESET", {2}}, {"MOVIEPLAY", {1}},
        {kSplitMovie, {1}},
    };
    return arguments;
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view kSpaces = " \t\r\n";
    const size_t start = std::min(text.find_first_not_of(kSpaces), text.size());
    return text.substr(start, text.find_last_not_of(kSpaces) + 1 - start);
}

std::vector<std::string_view> split(std::string_view line) {
    std::vector<std::string_view> items;
    for (size_t end = 0; end != line.npos; line.remove_prefix(std::min(end + 1, line.size()))) {
        end = line.find(',');
        items.push_back(trim(line.substr(0, end)));
    }
    return items;
}

void addParts(std::set<std::string>& files, const std::string& name, std::string_view count) {
    int parts = 0;
    std::from_chars(count.data(), count.data() + count.size(), parts);
    for (int i = 0; i < std::min(parts, kMostParts); ++i) {
        files.insert(formatText("%s.%02d", name, i));
    }
    files.insert(name + ".idx");
}

}  // namespace

void UtilityForScript::samplingFilenameFromScenarioText(std::set<std::string>& files,
                                                        std::string_view text) {
    // The last line counts only when it is ended.
    for (size_t end = 0; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        const std::string_view line = text.substr(0, end);
        const auto items = split(line.substr(0, line.find("//")));
        const auto command = fileArguments().find(items[0]);
        if (command == fileArguments().end()) {
            continue;
        }
        for (const size_t position : command->second) {
            if (position >= items.size()) {
                continue;
            }
            const std::string name(items[position]);
            if (command->first != kSplitMovie) {
                files.insert(name);
            } else if (items.size() > 2) {
                addParts(files, name, items[2]);
            }
        }
    }
}
