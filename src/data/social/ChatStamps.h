#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// Small pictures that players send each other, known by their ids. The list shows first what the
// player has used last.
class ChatStamps {
public:
    // Every stamp that there is, for the partner of a battle.
    static const ChatStamps& ofBattles();
    // Those that the server lets the player use in the chat of his alliance.
    static const ChatStamps& ofAlliance();
    static void syncAvailable(RZHttpAgent& agent, AsyncCallback done);

    static std::string fileOf(int id);

    std::vector<int> ids() const;
    void noteUse(int id) const;

private:
    // How the times of use are stored.
    struct Names {
        const char* key;
        const char* list;
        const char* time;
    };
    explicit constexpr ChatStamps(const Names& names, bool hasAll)
        : m_names(names), m_hasAll(hasAll) {}

    // When each was used last, in seconds; 0 for never.
    using Uses = std::map<int, int64_t>;
    Uses uses() const;
    void store(const Uses& uses) const;

    Names m_names;
    bool m_hasAll;
};
