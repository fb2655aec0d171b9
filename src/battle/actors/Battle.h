#pragma once

#include "battle/actors/Party.h"

namespace Quest {

// What stands on the field. The partner of a battle for two has one of his own.
struct BattleField {
    Party allies;
    // The supporter of each ally, at the same place.
    Party supports;
    Party enemies;

    Party& party(Team team) { return team == Team::Enemies ? enemies : allies; }
    const Party& party(Team team) const { return team == Team::Enemies ? enemies : allies; }
};

// All data of one battle. It is handed to whoever asks; nothing global holds any of it.
struct Battle {
    BattleField field;
};

}  // namespace Quest
