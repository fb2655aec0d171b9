/*
 * Gathers the names of the files that a scenario's commands refer to. The text is cut at its
 * newlines and each line at its commas; the first item is the command, and a table says at which
 * positions its file names stand. Lines with a command that isn't in the table are passed over.
 * The names are added to the caller's set, which keeps what it held and takes a repeated name
 * once.
 */
#include "resources/UtilityForScript.h"

#include <algorithm>
#include <map>
#include <vector>

#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"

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

// Without the comment at its end.
std::vector<std::string> itemsOf(std::string_view line) {
    // Without a "//", find() gives npos and substr() keeps the whole line.
    auto items = UtilityForKorvel::SplitString(line.substr(0, line.find("//")), ",");
    for (std::string& item : items) {
        item = UtilityForKorvel::TrimString(item, " \t\r\n");
    }
    return items;
}

void addParts(std::set<std::string>& files, const std::string& name, const std::string& count) {
    // A count of 3 for "op" adds op.00, op.01, op.02 and op.idx. With zero or less only the index
    // is added, and a huge count stops at the limit.
    const int parts = std::min(UtilityForKorvel::stringToInteger(count), kMostParts);
    for (int i = 0; i < parts; ++i) {
        files.insert(formatText("%s.%02d", name, i));
    }
    files.insert(name + ".idx");
}

}  // namespace

void UtilityForScript::samplingFilenameFromScenarioText(std::set<std::string>& files,
                                                        std::string_view text) {
    // The last line counts only when it is ended.
    for (size_t end = 0; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
        const std::vector<std::string> items = itemsOf(text.substr(0, end));
        const auto command = fileArguments().find(items[0]);
        if (command == fileArguments().end()) {
            continue;
        }
        for (const size_t position : command->second) {
            // A line may leave out later arguments: "SSCNG,a" adds a and skips position 2.
            if (position >= items.size()) {
                continue;
            }
            const std::string& name = items[position];
            if (command->first != kSplitMovie) {
                files.insert(name);
            } else if (items.size() > 2) {
                addParts(files, name, items[2]);
            }
        }
    }
}
