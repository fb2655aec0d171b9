/*
 * Translates between parts of the game, their unlock levels and the ids of those rows. Lookups by
 * category use the table's key, while the way back from an id goes through all rows.
 */
#include "db/models/master/home/MstUnlockLevelModel.h"

#include "db/models/MasterTable.h"

using Model = MstUnlockLevelModel;

static auto& table() {
    static MasterTable<Model, &Model::category> table;
    return table;
}

int Model::getUnlockLevel(UNLOCK_CATEGORY category) {
    const Model* const row = table().first(category);
    // Without a row the level is 0, which leaves that part of the game open.
    return row ? row->level.value() : 0;
}

int64_t Model::getServerIdFromCategory(UNLOCK_CATEGORY category) {
    const Model* const row = table().first(category);
    return row ? row->serverId.value() : -1;
}

Model::UNLOCK_CATEGORY Model::getUnlockCategoryFromId(int64_t serverId) {
    for (const Model& row : table().all()) {
        if (row.serverId == serverId) {
            return static_cast<UNLOCK_CATEGORY>(row.category.value());
        }
    }
    return UNLOCK_CATEGORY_NONE;
}
