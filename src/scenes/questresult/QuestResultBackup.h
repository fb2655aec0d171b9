#pragma once

#include <optional>
#include <string>

#include "scenes/questresult/FinishedQuest.h"

// A result that the player hasn't seen to its end, for the next start.
struct KeptQuestResult {
    std::string reply;
    FinishedQuest quest;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.reply);
        FinishedQuest::keptFields(self.quest, field);
    }

    void save() const;
    static void forget();
    // Whether one of this version of the game is there.
    static bool exists();
    // Nothing when there is none. One that can't be read is forgotten.
    static std::optional<KeptQuestResult> load();

    // While the player fights whoever lay in wait after the quest, and over any restart, until he
    // comes to sea.
    static void layAside();
    static bool isAside();
    static void takeUp();
};
