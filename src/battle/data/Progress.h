#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/FieldLists.h"

namespace Quest {

struct GatheredItem {
    DropKind type = DropKind::None;
    // Of a wanted poster.
    int rarity = -1;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.type, self.rarity);
    }
};

// How far the player has come in a battle.
struct Progress {
    int continues = 0;
    int wave = 0;  // from 0
    std::vector<GatheredItem> items;
    int money = 0;
    int experience = 0;
    // The player's turns that have ended in this wave.
    int waveTurns = 0;
    // One for each effect that the map has at the end of a turn.
    std::vector<int> mapEffectTurns;
    int battleTurns = 0;
    int turnsSinceContinue = 0;
    // A rush and a joint attack are one each.
    int attacks = 0;
    // Taps, by how well they were timed.
    int perfectTaps = 0;
    int greatTaps = 0;
    int goodTaps = 0;
    int combos = 0;
    int64_t damage = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.continues, self.wave, self.items, self.money, self.experience,
                   self.waveTurns, self.mapEffectTurns, self.battleTurns, self.turnsSinceContinue,
                   self.attacks, self.perfectTaps, self.greatTaps, self.goodTaps, self.combos,
                   self.damage);
    }
};

}  // namespace Quest
