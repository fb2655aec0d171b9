#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// The title that a player shows: two achievements and a word between them.
struct PlayerTitle {
    static constexpr int64_t NONE = -1;
    // In French a title is one achievement, and nothing else.
    static bool isComposed();

    int64_t front = NONE;
    int64_t conjunction = NONE;
    int64_t back = NONE;

    // What he has chosen on this device.
    static PlayerTitle read();
    // Shows it to others from now on.
    void save(RZHttpAgent& agent, AsyncCallback done) const;
    // Only tells the server.
    void send(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0) const;
};

// In quotes, on one line or on two.
std::vector<std::string> composeTitle(const std::string& front, const std::string& conjunction,
                                      const std::string& back);

// What he can choose from, read once for a screen.
struct TitleChoices {
    struct Entry {
        int64_t id = 0;
        std::string text;
        int64_t category = 0;
    };
    std::vector<Entry> achievements;  // those he has earned
    std::vector<Entry> conjunctions;

    static TitleChoices read();
    // Empty for an entry that is gone.
    static std::string textOf(const std::vector<Entry>& entries, int64_t id);
};
