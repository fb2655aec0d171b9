/*
 * Turns nested values into flat lines of text, so that two large structures can be compared and
 * only their differences shown. add() picks a way by the value's type and calls itself for the
 * parts, with a longer place each time, until something can be printed. lines() then sorts the
 * result, which differences() needs on both sides.
 */
#pragma once

#include <algorithm>
#include <map>
#include <sstream>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "battle/data/Packing.h"

namespace Quest {

// A line for each value: the places of its field in the lists above it, and what it holds.
class Describer {
public:
    // The order of the cases matters: what a stream can print ends here, and only the rest is
    // taken apart. If field 1 of a record at "a" is the list {5, 7}, the lines are "a.1[0] = 5"
    // and "a.1[1] = 7". Empty lists and maps leave no line.
    template <class Value>
    void add(const std::string& place, const Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            // A scoped enum can't be printed by a stream, so its number is.
            add(place, static_cast<int64_t>(value));
        } else if constexpr (requires { std::ostringstream() << value; }) {
            // Floating point values are printed with the stream's usual six significant digits;
            // smaller differences don't show.
            std::ostringstream text;
            text << place << " = " << value;
            m_lines.push_back(text.str());
        } else if constexpr (std::is_same_v<Value, Arguments>) {
            add(place, value.texts());
        } else if constexpr (IsRecord<Value>) {
            int field = 0;
            Value::fields(value, [&](const auto& part, const auto&...) {
                add(place + "." + std::to_string(field++), part);
            });
        } else {
            addParts(place, value);
        }
    }

    // Takes the lines out of the object, hence only for one that is given up. They are sorted as
    // text: "[10]" comes before "[2]".
    std::vector<std::string> lines() && {
        std::ranges::sort(m_lines);
        return std::move(m_lines);
    }

private:
    template <class First, class Second>
    void addParts(const std::string& place, const std::pair<First, Second>& value) {
        add(place + ".0", value.first);
        add(place + ".1", value.second);
    }
    template <class Key, class Value, class Order>
    void addParts(const std::string& place, const std::map<Key, Value, Order>& values) {
        for (const auto& [key, value] : values) {
            std::ostringstream text;
            text << place << "[" << key << "]";
            add(text.str(), value);
        }
    }
    template <class Value>
    void addParts(const std::string& place, const std::vector<Value>& list) {
        for (size_t i = 0; i < list.size(); ++i) {
            add(place + "[" + std::to_string(i) + "]", list[i]);
        }
    }

    std::vector<std::string> m_lines;
};

// What each of two sorted descriptions has alone; empty when they are the same.
inline std::string differences(const std::vector<std::string>& ours,
                               const std::vector<std::string>& theirs) {
    std::ostringstream text;
    const auto list = [&text](const auto& lines, const auto& others, const char* sign) {
        std::vector<std::string> missing;
        std::ranges::set_difference(lines, others, std::back_inserter(missing));
        constexpr size_t kMost = 400;
        // At most 400 lines for each side; those beyond are cut off without a note.
        missing.resize(std::min(missing.size(), kMost));
        for (const std::string& line : missing) {
            text << "\n  " << sign << " " << line;
        }
    };
    // "-" marks what only the first has, "+" what only the second has; a changed value shows up as
    // one of each.
    list(ours, theirs, "-");
    list(theirs, ours, "+");
    return text.str();
}

}  // namespace Quest
