#pragma once

#include "db/master/MstPiratesAbility.h"
#include "db/models/Rows.h"

// What a limit break for the arena adds to a character.
class MstPiratesAbilityModel : public masterdb2::MstPiratesAbility {
public:
    using MstPiratesAbility::MstPiratesAbility;

    static std::optional<MstPiratesAbilityModel> getModel(int64_t id) {
        return findRows<MstPiratesAbilityModel>(ServerId == id).first();
    }
};
