/*
 * Reads the player's row, copies the server's JSON object into it and answers values taken from
 * it. getSelf() selects the first row, or starts a new one, and notes its id for getKnownId().
 * setData() changes only the object in memory: the caller has to call update(), which stores the
 * row and raises the revision.
 */
#include "db/models/user/UserModel.h"

#include "db/models/user/UserFigures.h"
#include "framework/core/Log.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

UserModel UserModel::getSelf() {
    UserModel self = litesql::select<UserModel>().firstOrNew();
    self.noteId();
    return self;
}

// The try block encloses the whole body, so a database error from getSelf() is logged and answered
// with an empty text instead of reaching the caller.
std::string UserModel::getCode() try {
    return getSelf().code;
} catch (const litesql::Except& error) {
    logFailure(error);
    return {};
}

void UserModel::logFailure(const litesql::Except& error) {
    logMessage(LogLevel::Error, "UserModel", "%s", error.what());
}

void UserModel::setData(yajl_val user) {
    const ServerObject json(user);
    // Gives a missing time the project's unset time as its value.
    const auto seconds = [&](const char* name) {
        return json.integer(name, UtilityForDateTime::getUnsetTime());
    };
    // Passing the current value as the fallback keeps the stored text when the server leaves the
    // key out. The numbers read without a fallback don't keep theirs.
    code = json.text("code", code);
    userId = json.integer("id");
    nickname = json.text("nickname", nickname);
    achievement = json.text("achievement", achievement);
    readFigures(*this, [&json](const char* name) { return json.integer(name); });
    maxLevel = json.integer("max_level");
    staminaRecoveredAt = seconds("stamina_recovered_at_sec");
    mapGameStaminaRecoveredAt = seconds("map_game_stamina_recovered_at_sec");
    vinclaStaminaRecoveredAt = seconds("vincla_battle_stamina_recovered_at_sec");
    currentExchangePoint = json.integer("current_exchange_point");
    maxFellowshipPoint = json.integer("max_fellowship_point");
    currentBounty = json.text("current_bounty", currentBounty);
    maxCharacterTotal = json.integer("max_character_total");
    maxCharacterTotalUpperLimit = json.integer("max_character_total_upper_limit");
    allowableMaxCharacterTotalUpperLimit =
        json.integer("allowable_max_character_total_upper_limit");
    shipParts = json.integer("current_item_ship_enhance_quantity");
    superShipParts = json.integer("current_item_super_ship_enhance_quantity");
    maxShipParts = json.integer("max_item_ship_enhance_quantity");
    fullSync = json.flag("full_sync_enabled");
    characterSync = json.flag("character_sync_enabled");
    questSync = json.flag("quest_sync_enabled");
    mapGameSync = json.flag("map_game_sync_enabled");
    scenarioSync = json.flag("scenario_sync_enabled");
    tutee = json.flag("tutee");
    eventGroup = json.integer("event_group");
    snsCampaignDailyRemainPostCount = json.integer("sns_campaign_daily_remain_post_count");
    // Has no fallback to the old value, so a list stored earlier isn't kept when the key is
    // missing.
    snsCampaignDailyFinishedPositionIdJsons =
        json.text("sns_campaign_daily_finished_position_ids_json");
    onSale = json.flag("on_sale");
    // Unlike the ship parts above, this quantity stays as it was when the key is missing.
    vinclaStaminaRecoveryItemNum = json.integer(
        "current_item_vincla_battle_stamina_recover_quantity", vinclaStaminaRecoveryItemNum);
    saleStartAt = json.time("sale_start_at");
    jewelConstraintStartAt = json.time("jewel_constraint_start_at");
    piratesDefenseBattleWinAttention = json.flag("pirates_defense_battle_win_attention");
    coopMedalQuantity = json.integer("current_coop_medal");
}

// Parses the stored JSON text anew at each call and copies the ids into a vector of int.
std::vector<int> UserModel::getsnsCampaignDailyFinishedPositionIds() const {
    const auto ids = rizud::alt_json::readIds(snsCampaignDailyFinishedPositionIdJsons);
    return {ids.begin(), ids.end()};
}
