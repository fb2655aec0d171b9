/*
 * Stores the assets of a reply's bonus results one by one. Each result names one type for its
 * whole "sync_data", and creditAsset() sends each asset to the characters, the achievements or the
 * other goods, by the kind that Goods finds for the name.
 */
#include "data/errand/BonusResults.h"

#include "data/errand/BonusParser.h"
#include "data/user/Goods.h"
#include "db/models/user/UserAchievementsModel.h"
#include "framework/json/ServerObject.h"

void creditBonusResults(yajl_val results) {
    for (const yajl_val result : arrayItems(results)) {
        const ServerObject bonus(result);
        for (const yajl_val asset : bonus.items("sync_data")) {
            creditAsset(bonus.text("user_asset_type"), asset);
        }
    }
}

void creditAsset(const std::string& name, yajl_val asset) {
    const std::string kind = Goods::kindOf(name);
    const ServerObject json(asset);
    if (kind == "Character") {
        BonusParser::creditCharacter(asset);
    } else if (kind != "Achievement") {
        Goods::take(name, json);
    } else if (const uint64_t id = json.id("id")) {
        // An achievement without an id is passed over.
        UserAchievementsModel::insert(id, json.integer("achievement_id"), json.time("created_at"),
                                      json.time("updated_at"));
    }
}
