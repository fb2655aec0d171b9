/*
 * Reads a room message from JSON and lists its members for sending. Both ways use the same table
 * of names, so what one side writes the other can read.
 */
#include "battle/partner/RoomPost.h"

#include "framework/json/ServerObject.h"

namespace Quest {
namespace {

constexpr struct {
    const char* whole;
    const char* brief;
} kEntries[RoomPost::MOST_ENTRIES]{{"base1", "lite1"}, {"base2", "lite2"}, {"base3", "lite3"}};

}  // namespace

void RoomPost::read(yajl_val json) {
    const ServerObject object(json);
    sender = object.integer("user_id");
    text = object.text("text");
    entries.clear();
    for (const auto& [whole, brief] : kEntries) {
        Entry entry{object.text(whole), object.text(brief)};
        // An entry without either form is dropped, and later ones move up: if only "base1" and
        // "base3" are filled, two entries remain, and members() would write them as "base1" and
        // "base2".
        if (!entry.whole.empty() || !entry.brief.empty()) {
            entries.push_back(std::move(entry));
        }
    }
}

std::vector<rizud::alt_json::JsonMember> RoomPost::members() const {
    std::vector<rizud::alt_json::JsonMember> members;
    const auto add = [&members](const char* name, const std::string& value) {
        if (!value.empty()) {
            members.emplace_back(name, value);
        }
    };
    add("text", text);
    for (size_t i = 0; i < entries.size() && i < MOST_ENTRIES; ++i) {
        add(kEntries[i].whole, entries[i].whole);
        add(kEntries[i].brief, entries[i].brief);
    }
    return members;
}

}  // namespace Quest
