/*
 * Finds the co-op action of a character, either by its main and sub type or by the row's own id.
 * The two types are compared in order, so swapped arguments ask for another row.
 */
#pragma once

#include "db/master/MstCoopAction.h"
#include "db/models/Rows.h"

// What a character's pair of types does in co-op quests.
class MstCoopActionModel : public masterdb2::MstCoopAction {
public:
    using MstCoopAction::MstCoopAction;

    static std::optional<MstCoopActionModel> loadCoopActionDescription(int type, int subType) {
        return findRows<MstCoopActionModel>(CharacterTypeId == type &&
                                            SubCharacterTypeId == subType)
            .first();
    }
    static std::optional<MstCoopActionModel> loadCoopActionDescription(int actionId) {
        return findRows<MstCoopActionModel>(ServerId == actionId).first();
    }
};
