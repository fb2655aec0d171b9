#pragma once

#include <optional>
#include <string>

#include "data/FieldLists.h"
#include "data/arena/FightType.h"

// A fight of the arena from before the server is asked for it until its result is credited. It is
// kept, so that neither a lost reply nor the end of the game costs it.
struct ArenaFightRecord {
    // 0 until the server has opened it. This one and the type stay first: they are read of records
    // of other versions, too.
    int64_t number = 0;
    int type = 0;
    int stageId = 0;  // for rivals
    std::string userCode;
    int npcId = 0;  // in place of a code, in the arena event
    int deck = -1;  // within its kind, from 0; -1 leaves the choice to the server
    int ownPower = 0;
    int otherPower = 0;
    std::string description;
    // Once it is decided. From then on nobody fights it again.
    std::string report;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.number, self.type, self.stageId, self.userCode, self.npcId,
                   self.deck, self.ownPower, self.otherPower, self.description, self.report);
    }

    // The player's first one of all, which is a lesson.
    bool isWithLentCrew() const { return getType() == FightType::Computer && deck < 0; }
    FightType getType() const { return static_cast<FightType>(type); }
    bool isValid() const;

    // Those of a grand party are kept with their match.
    static std::optional<ArenaFightRecord> load();
    void keep() const;
    static void clear();

    // Fights that another version of the game began can't go on: their numbers are noted for the
    // settlement.
    static void putAwayOthers();
};
