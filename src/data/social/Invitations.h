#pragma once

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// What the server says of friends who bring new players into the game.
class Invitations final : private AccountCache {
public:
    static Invitations& getInstance();

    void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    bool isOpen() const { return m_isOpen; }
    // A friend has invited the player, who does errands for both of them.
    bool hasFriendErrands() const { return m_isOpen && m_hasFriendErrands; }

private:
    void empty() override;

    bool m_isOpen = true;
    bool m_hasFriendErrands = false;
};
