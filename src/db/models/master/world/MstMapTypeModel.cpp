/*
 * Finds the names and ids of world maps, leaving out disabled ones. The period counts only for the
 * ids.
 */
#include "db/models/master/world/MstMapTypeModel.h"

#include "db/models/Period.h"
#include "db/models/Rows.h"

std::string MstMapTypeModel::getMapTypeName(int mapTypeId) {
    return findRows<MstMapType>(MapTypeId == mapTypeId && Enable == true)
        .first(&MstMapType::name, "");
}

std::vector<int> MstMapTypeModel::getAllMapTypeIds(WorldMap::WorldMapMode mode, int64_t now) {
    // Other modes, such as the tutorial, get an empty list, since the split by id below knows only
    // two sides.
    if (mode != WorldMap::STORY && mode != WorldMap::VOYAGE) {
        return {};
    }
    const litesql::Expr isOfMode =
        mode == WorldMap::STORY ? MapTypeId <= VOYAGE_MAP_TYPE_ID : MapTypeId > VOYAGE_MAP_TYPE_ID;
    return findRows<MstMapType>(isOfMode && Enable == true && isOpen<MstMapType>(now))
        .all(&MstMapType::mapTypeId);
}
