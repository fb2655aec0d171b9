#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>
#include <vector>

#include "framework/json/JsonText.h"

namespace Quest {

// A message in the room of a battle for two: a word, or up to three entries of the log.
struct RoomPost {
    struct Entry {
        // An entry's text, in the long or the short form; the other one is empty.
        std::string whole;
        std::string brief;
    };
    static constexpr size_t MOST_ENTRIES = 3;

    int64_t sender = 0;
    std::string text;
    std::vector<Entry> entries;

    void read(yajl_val json);
    // All but the sender, whom the room knows.
    std::vector<rizud::alt_json::JsonMember> members() const;
};

}  // namespace Quest
