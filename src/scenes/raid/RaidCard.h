#pragma once

#include <cstdint>
#include <string>

// How a fight against a boss ended, as the player is told it.
struct RaidCard {
    enum class Kind {
        None,
        Won,
        SuperWon,
        HelpedSomebody,
        Lost,
        SuperLost,
        HelpLost,
        // What others have done meanwhile.
        HelpedBySomebody,
        SuperBeatenByMember,
    };
    struct Tickets {
        int base = 0;
        int total = 0;  // with what the crew adds
        std::string coefficient = "1.0";
    };

    Kind kind = Kind::None;
    int eventQuestId = -1;
    int level = -1;
    int64_t healthBefore = 0;
    int64_t healthAfter = 0;
    int64_t maxHealth = 1;
    int64_t damage = 0;

    Tickets tickets;
    Tickets superCoins;
    int64_t eventPoints = 0;
    int bondPoints = 0;

    std::string partner;  // who was helped, or has helped
    std::string finisher;
    std::string strongest;
    std::string alliance;  // empty for who isn't in one
    bool isFirstHelp = false;
    // Somebody else was faster: the coins weren't taken.
    bool hadFallenBefore = false;

    bool isWon() const {
        return kind != Kind::Lost && kind != Kind::SuperLost && kind != Kind::HelpLost;
    }
    bool isOfSuperBoss() const {
        return kind == Kind::SuperWon || kind == Kind::SuperLost ||
               kind == Kind::SuperBeatenByMember;
    }
};
