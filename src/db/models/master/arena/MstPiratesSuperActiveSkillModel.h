#pragma once

#include "db/master/MstPiratesSuperActiveSkill.h"
#include "db/models/Rows.h"

// The strongest skills that characters use in the arena.
class MstPiratesSuperActiveSkillModel : public masterdb2::MstPiratesSuperActiveSkill {
public:
    using MstPiratesSuperActiveSkill::MstPiratesSuperActiveSkill;

    static std::optional<MstPiratesSuperActiveSkillModel> getModel(int64_t id) {
        return findRows<MstPiratesSuperActiveSkillModel>(ServerId == id).first();
    }
};
