#pragma once

#include "db/master/MstPiratesGpAbility.h"
#include "db/models/Rows.h"

// The leader skills and bursts of the grand party.
class MstPiratesGpAbilityModel : public masterdb2::MstPiratesGpAbility {
public:
    using MstPiratesGpAbility::MstPiratesGpAbility;

    static std::optional<MstPiratesGpAbilityModel> getModel(int64_t id) {
        return findRows<MstPiratesGpAbilityModel>(ServerId == id).first();
    }
};
