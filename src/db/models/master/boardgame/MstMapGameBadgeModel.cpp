#include "db/models/master/boardgame/MstMapGameBadgeModel.h"

#include "db/models/MasterTable.h"

std::string MstMapGameBadgeModel::getBadgeFileName(int ranking) {
    static MasterTable<MstMapGameBadge, int> badges(&MstMapGameBadge::lowestRank, LowestRank);
    for (const MstMapGameBadge& badge : badges.all()) {
        if (ranking > 0 && ranking <= badge.lowestRank) {
            return badge.fileName;
        }
    }
    return "";
}
