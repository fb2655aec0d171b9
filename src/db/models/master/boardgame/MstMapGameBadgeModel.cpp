/*
 * Finds the first badge, going by lowestRank, that reaches down to a given rank; ranks of zero or
 * less get none.
 */
#include "db/models/master/boardgame/MstMapGameBadgeModel.h"

#include "db/models/MasterTable.h"

std::string MstMapGameBadgeModel::getBadgeFileName(int ranking) {
    static MasterTable<MstMapGameBadge, &MstMapGameBadge::lowestRank> badges;
    for (const MstMapGameBadge& badge : badges.allByKey()) {
        if (ranking > 0 && ranking <= badge.lowestRank) {
            return badge.fileName;
        }
    }
    return "";
}
