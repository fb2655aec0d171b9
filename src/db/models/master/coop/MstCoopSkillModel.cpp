/*
 * Looks up co-op skills by style and level or by their own id, and tells what the last level
 * costs.
 */
#include "db/models/master/coop/MstCoopSkillModel.h"

#include "db/models/Rows.h"

using Model = MstCoopSkillModel;

std::optional<Model> Model::createCoopSkill(int style, int level) {
    return findRows<Model>(PiratesStyle == style && Level == level).first();
}

std::string Model::loadCoopSkillDescription(int style, int level) {
    return findRows<Model>(PiratesStyle == style && Level == level).first(&Model::description, "");
}

std::string Model::loadCoopSkillDescription(int skillId) {
    return findRows<Model>(ServerId == skillId).first(&Model::description, "");
}

int Model::loadCoopSkillMaxMaterialCount(int style, bool isVersusCharacter) {
    // The last level is the highest one in the table, not a fixed number. A style without rows
    // costs 0, so the row must be checked before its columns are read.
    const auto last = findRows<Model>(PiratesStyle == style).orderByDescending(Level).first();
    return !last               ? 0
           : isVersusCharacter ? last->versusCharacterConsumption.value()
                               : last->consumption.value();
}
