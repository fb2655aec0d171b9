/*
 * Turns experience into levels and buffs. reachedLevels() sorts the levels already reached from
 * the highest down, so its first row is the current level.
 */
#include "db/models/master/trail/MstTrailCharacterLevelModel.h"

#include "db/models/Rows.h"

using Model = MstTrailCharacterLevelModel;

static Rows<Model> reachedLevels(int64_t characterEventId, int experience) {
    return findRows<Model>(Model::TrailGridEventId == characterEventId &&
                           Model::MinExp <= experience)
        .orderByDescending(Model::Level);
}

// True if a threshold lies above "before" and at or below "after". With one at 100, going from 90
// to 100 is a level-up, from 100 to 120 isn't.
bool Model::isLevelup(int64_t characterEventId, int before, int after) {
    return findRows<Model>(TrailGridEventId == characterEventId && MinExp > before &&
                           MinExp <= after)
        .isExist();
}

int Model::getLevel(int64_t characterEventId, int experience) {
    return reachedLevels(characterEventId, experience).first(&Model::level, 1);
}

std::optional<Model::Buffs> Model::getTrademarksBuffDiff(int64_t characterEventId, int before,
                                                         int after) {
    const auto from = reachedLevels(characterEventId, before).first();
    const auto to = reachedLevels(characterEventId, after).first();
    // Without a reached level on either side there is nothing to subtract. The same level on both
    // sides gives five zeros.
    if (!from || !to) {
        return std::nullopt;
    }
    return Buffs{to->trademarkBuffStr - from->trademarkBuffStr,
                 to->trademarkBuffDex - from->trademarkBuffDex,
                 to->trademarkBuffQck - from->trademarkBuffQck,
                 to->trademarkBuffPsy - from->trademarkBuffPsy,
                 to->trademarkBuffInt - from->trademarkBuffInt};
}
