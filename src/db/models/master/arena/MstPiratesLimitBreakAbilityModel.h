#pragma once

#include "db/master/MstPiratesLimitBreakAbility.h"
#include "db/models/Rows.h"

// A character's limit break for the arena: which one it is, and the ability that it adds.
class MstPiratesLimitBreakAbilityModel : public masterdb2::MstPiratesLimitBreakAbility {
public:
    using MstPiratesLimitBreakAbility::MstPiratesLimitBreakAbility;

    static std::optional<MstPiratesLimitBreakAbilityModel> loadByPiratesLimitBreakAbilityId(
        int64_t abilityId) {
        return findRows<MstPiratesLimitBreakAbilityModel>(ServerId == abilityId).first();
    }
    // -1 for none.
    static int64_t getPiratesLimitBreakId(int64_t abilityId) {
        const auto ability = loadByPiratesLimitBreakAbilityId(abilityId);
        return ability ? ability->piratesLimitBreakId.value() : -1;
    }
};
