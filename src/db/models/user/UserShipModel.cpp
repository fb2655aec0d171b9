/*
 * Stores a ship from the server's JSON under its unique id and answers that id, so that the caller
 * can tell a stored ship from an entry that was none.
 */
#include "db/models/user/UserShipModel.h"

#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

uint64_t UserShipModel::updateOrInsertFromJson(yajl_val ship) {
    const ServerObject json(ship);
    const uint64_t id = json.id("id");
    if (!id) {
        return 0;
    }
    // Reuses the row of a known ship, so receiving it again overwrites its values instead of
    // adding a second one.
    auto model = litesql::select<UserShip>(UniqueId == id).firstOrNew();
    model.uniqueId = id;
    model.shipId = json.integer("ship_id", -1);
    model.level = json.integer("level", -1);
    model.shipLevelBoostPhase = json.integer("ship_level_boost_phase");
    model.modCount = json.integer("mod_count");
    // The phase counts as 1 if the server leaves it out, whereas a missing ship_id or level is
    // stored as -1.
    model.modHelpPhase = json.integer("mod_help_phase", 1);
    model.modHelpPercentage = json.integer("mod_help_percentage");
    model.staminaRank = json.integer("stamina_rank");
    model.staminaBuff = json.integer("stamina_buff");
    model.attackRank = json.integer("attack_rank");
    model.attackBuff = json.integer("attack_buff");
    model.healingRank = json.integer("healing_rank");
    model.healingBuff = json.integer("healing_buff");
    model.insertTimestamp = json.time("created_at");
    model.updateTimestamp = json.time("updated_at");
    model.update();
    return id;
}
