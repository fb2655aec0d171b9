/*
 * Goes from an ability's id to its limit break by first asking MstPiratesLimitBreakAbilityModel
 * for the limit break's id and then reading the row with that id.
 */
#pragma once

#include "db/master/MstPiratesLimitBreak.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"

// How much stronger limit breaks make characters in the arena.
class MstPiratesLimitBreakModel : public masterdb2::MstPiratesLimitBreak {
public:
    using MstPiratesLimitBreak::MstPiratesLimitBreak;

    static std::optional<MstPiratesLimitBreakModel> loadByPiratesLimitBreakAbilityId(
        int64_t abilityId) {
        // An unknown ability makes this a search for id -1.
        return findRows<MstPiratesLimitBreakModel>(
                   ServerId == MstPiratesLimitBreakAbilityModel::getPiratesLimitBreakId(abilityId))
            .first();
    }
};
