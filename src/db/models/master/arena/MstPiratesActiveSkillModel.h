#pragma once

#include "db/master/MstPiratesActiveSkill.h"
#include "db/models/Rows.h"

// The skills that characters use in the arena.
class MstPiratesActiveSkillModel : public masterdb2::MstPiratesActiveSkill {
public:
    using MstPiratesActiveSkill::MstPiratesActiveSkill;

    static std::optional<MstPiratesActiveSkillModel> getModel(int64_t id) {
        return findRows<MstPiratesActiveSkillModel>(ServerId == id).first();
    }
};
