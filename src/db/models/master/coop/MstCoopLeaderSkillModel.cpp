/*
 * Looks up the texts and the cost of co-op leader skills, each time with a fresh query on the
 * table.
 */
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"

#include "db/models/Rows.h"

using Model = MstCoopLeaderSkillModel;

std::string Model::loadCoopLeaderSkillDescription(int attributeId, int level) {
    return findRows<Model>(TrademarkId == attributeId && Level == level)
        .first(&Model::description, "");
}

std::string Model::loadCoopLeaderSkillDescription(int leaderSkillId) {
    return findRows<Model>(ServerId == leaderSkillId).first(&Model::description, "");
}

int Model::loadCoopLeaderSkillMaxMaterialCount(int attributeId, bool isVersusCharacter) {
    // Sorting by level downwards puts the last level first. An attribute without rows costs 0, and
    // versus characters have their own column.
    const auto last = findRows<Model>(TrademarkId == attributeId).orderByDescending(Level).first();
    return !last               ? 0
           : isVersusCharacter ? last->versusCharacterConsumption.value()
                               : last->consumption.value();
}
