#pragma once

#include "sample/server/Request.h"

namespace sample {

class Player;

// Crews of the arena, as fights and lists of opponents have them.
struct FightTeam {
    struct Member {
        int64_t position = 0;  // 1 to 5 fight, the others wait
        int64_t character = 0;
        int64_t level = 1;
    };
    std::string name;
    std::vector<Member> members;
    // In per cent.
    int64_t strength = 100;
    int64_t ranking = 0;
    // In a grand party.
    int64_t leader = 0;

    static FightTeam madeUp(const std::string& name, const std::vector<int64_t>& characters,
                            int64_t level, int64_t strength);
    // The player's own. Who has never made one sends his first five.
    static FightTeam of(const Player& player, const Json& crew);

    Json describe() const;
    // For lists.
    Json deck() const;
    // For its result, in which the fallen are marked.
    Json result() const;
};

// Whether a list has it.
bool holds(const Json& list, int64_t value);

void markFallen(Json& result, const Json& characters);

// What a fight is described by, but for its number.
Json describeFight(const FightTeam& own, const FightTeam& other, const std::string& stageKey,
                   const Json& stage);

}  // namespace sample
