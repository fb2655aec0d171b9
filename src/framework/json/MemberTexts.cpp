#include "framework/json/MemberTexts.h"

#include <algorithm>

namespace {

constexpr size_t NONE = std::string_view::npos;

// The place behind the text whose first quote stands at "start".
size_t endOfText(std::string_view json, size_t start) {
    size_t end = json.find('"', start + 1);
    for (; end != NONE; end = json.find('"', end + 1)) {
        size_t slashes = 0;
        while (json[end - 1 - slashes] == '\\') {
            ++slashes;
        }
        if (slashes % 2 == 0) {
            return end + 1;
        }
    }
    return NONE;
}

// The place behind the value that begins at "start".
size_t endOfValue(std::string_view json, size_t start) {
    int depth = 0;
    for (size_t i = start; i < json.size();) {
        const char letter = json[i];
        if (letter == '"') {
            i = endOfText(json, i);
            if (i == NONE || depth == 0) {
                return i;
            }
            continue;
        }
        const bool isClosing = letter == '}' || letter == ']';
        if (depth == 0 && (isClosing || letter == ',')) {
            return i;
        }
        depth += (letter == '{' || letter == '[') - isClosing;
        ++i;
        if (isClosing && depth == 0) {
            return i;
        }
    }
    return NONE;
}

}  // namespace

std::vector<std::pair<std::string_view, std::string_view>> memberTexts(std::string_view object) {
    constexpr std::string_view kSpace = " \t\r\n";
    std::vector<std::pair<std::string_view, std::string_view>> members;
    // Moves on to the next sign and answers it; 0 at the end.
    size_t place = 0;
    const auto next = [&] {
        place = std::min(object.find_first_not_of(kSpace, place), object.size());
        return place < object.size() ? object[place] : '\0';
    };
    if (next() != '{') {
        return {};
    }
    do {
        ++place;
        if (members.empty() && next() == '}') {
            return {};
        }
        const size_t key = next() == '"' ? place : NONE;
        place = key == NONE ? NONE : endOfText(object, key);
        if (place == NONE || next() != ':') {
            return {};
        }
        const size_t keyEnd = object.rfind('"', place);
        ++place;
        next();
        const size_t value = place;
        place = endOfValue(object, value);
        if (place == NONE) {
            return {};
        }
        members.emplace_back(object.substr(key + 1, keyEnd - key - 1),
                             object.substr(value, place - value));
    } while (next() == ',');
    return object.substr(place, 1) == "}" ? std::move(members) : decltype(members)();
}
