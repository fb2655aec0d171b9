#pragma once

#include "data/boardgame/BoardPlay.h"
#include "data/user/HeldBack.h"
#include "db/models/AccountCache.h"

// The play of the board game that is under way, in memory and for the next start. Crews, battles
// and results ask it, too.
class BoardRecord final : private AccountCache {
public:
    static BoardRecord& getInstance();

    // As it was kept, if memory has none.
    BoardPlay& play();
    // Whether the server may still have it.
    bool exists() { return play().userMapGameId != 0; }
    bool isOnBoard() { return play().isOnBoard; }
    // His crew fights the intruder, whom also those may meet who have fought before.
    bool isAtIntruder();

    void save();
    // Before a request whose reply may get lost: without one the server is asked where the play
    // stands.
    void saveUnsure();
    // A lost battle goes on for a jewel: only what moves the ship stays in force.
    void endBattleEffects();
    // The screens of the board are left; the play can be taken up again.
    void leaveBoard();
    // The play is over. What the selection of areas shows of it stays in memory.
    void end();

    // The header leaves out what the player hasn't seen. To be called when that has changed.
    void holdBack();
    // Whoever shows these gifts now holds them back himself.
    void handOver(const std::vector<BoardReward>& gifts);
    int unseenStamina = 0;  // isn't kept

private:
    void empty() override;
    void load();

    BoardPlay m_play;
    std::string m_keptMap;
    bool m_isLoaded = false;
    HeldBack m_heldBack;
};
