#pragma once

#include "db/master/MstWorldMapScenario.h"
#include "db/models/Rows.h"
#include "db/models/master/world/Scenes.h"

// The scenes of a change from one world map to another.
class MstWorldMapScenarioModel : public masterdb9::MstWorldMapScenario {
public:
    using MstWorldMapScenario::MstWorldMapScenario;

    // What the player has not read yet.
    static std::vector<MstScenarioModel> getShiftMapScenario(int prevMapTypeId, int nextMapTypeId) {
        return unread(PrevMapTypeId == prevMapTypeId && NextMapTypeId == nextMapTypeId);
    }
    static std::vector<MstScenarioModel> getNextMapScenario(int nextMapTypeId) {
        return unread(NextMapTypeId == nextMapTypeId);
    }

private:
    static std::vector<MstScenarioModel> unread(const litesql::Expr& condition) {
        return Scenes::unread(findRows<MstWorldMapScenario>(condition).orderBy(SeqNo).all(
            &MstWorldMapScenario::scenarioId));
    }
};
