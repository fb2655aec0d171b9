#pragma once

#include <yajl/yajl_tree.h>

#include <optional>
#include <string>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/actors/SavedActor.h"
#include "battle/partner/TurnKeeper.h"

namespace Quest {

class BattleRun;

// The battle as one player hands it over to the other by way of the game server. It is read whole
// or not at all.
struct TurnData {
    // Both parties are as the writer has them; six of each, whoever stands there.
    struct Characters {
        std::vector<SavedActor> allies;
        std::vector<SavedActor> enemies;
        UsedRescues rescues;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            auto& rescues = self.rescues;
            listFields(field, self.allies, self.enemies, rescues.revival[0], rescues.revival[1],
                       rescues.guts[0], rescues.guts[1], rescues.tolu[0], rescues.tolu[1]);
        }
    };

    int64_t userId = 0;
    bool isBattleOver = false;
    // The writer's party has no health left: the battle is lost for both.
    bool hasPartyFallen = false;
    HandOver handOver;
    Progress progress;
    Characters characters;
    TeamStatus status;
    std::vector<Territory> territories;
};

// At the end of a turn, or as the next wave stands.
enum class TurnStep { End, NextWave };
std::string writeTurn(const Battle& battle, const HandOver& handOver, TurnStep step);
std::optional<TurnData> readTurn(yajl_val json);

// The ground, and the states of the enemies' side, which outlive a wave.
void loadShared(BattleField& field, const TurnData& turn);
// Brings the enemies and what holds for them to where the partner has left them. The own party
// keeps what it has.
void loadTurn(BattleRun& run, const TurnData& turn);
// The partner has beaten the wave's enemies: ours fall, too.
void fellEnemies(BattleRun& run);
// The partner's characters, as the panel about him and the replay show them.
void loadPartnersCrew(Battle& battle, const TurnData& turn);

}  // namespace Quest
