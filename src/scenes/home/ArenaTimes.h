#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace engine {
class Node;
}

// How long something of the arena lasts, or when it begins again.
struct ArenaTimes {
    static ArenaTimes ofSeason(int64_t seasonId);
    static ArenaTimes ofGrandParty();
    static ArenaTimes ofAssaultRumble();

    std::string text() const;
    // A label that is kept up to date, with its origin in the middle.
    engine::Node* createLabel(int width) const;

    std::optional<int64_t> endAt;
    std::optional<int64_t> nextStartAt;
    // The text when neither is known.
    std::string rest;
};
