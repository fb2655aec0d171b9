#pragma once

#include "data/errand/BonusParser.h"
#include "data/user/HeldBack.h"

// One thing that the player gets.
struct Reward {
    QuestResult::REWARD_KIND kind = QuestResult::REWARD_MONEY;
    int64_t quantity = 1;
    int64_t id = 0;                // of the item, character or ship
    uint64_t userCharacterId = 0;  // of a character that is the player's now
    bool isNew = false;
    std::string image;  // of sets, tickets and gifts, as the server names it
    std::string name;   // of gifts

    Reward() = default;
    Reward(QuestResult::REWARD_KIND kind, int64_t quantity, int64_t id = 0)
        : kind(kind), quantity(quantity), id(id) {}
    explicit Reward(const QuestResult::Bonus& bonus);

    // What it adds to the header.
    HeldBack::Figures getFigures() const;
};
