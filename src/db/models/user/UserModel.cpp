#include "db/models/user/UserModel.h"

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
    const auto seconds = [&](const char* name) {
        return json.integer(name, UtilityForDateTime::getUnsetTime());
    };
    code = json.text("code", code);
    userId = json.integer("id");
    nickname = json.text("nickname", nickname);
    achievement = json.text("achievement", achievement);
    maxLevel = json.integer("max_level");
    level = json.integer("level");
    minExp = json.integer("min_exp");
    exp = json.integer("exp");
    maxExp = json.integer("max_exp");
    maxStamina = json.integer("max_stamina");
    staminaRecoverySecond = json.integer("stamina_recovery_second");
    stamina = json.integer("stamina");
    staminaRecoveredAt = seconds("stamina_recovered_at_sec");
    mapGameMaxStamina = json.integer("max_map_game_stamina");
    mapGameStaminaRecoverySecond = json.integer("map_game_stamina_recovery_second");
    mapGameStamina = json.integer("map_game_stamina");
    mapGameStaminaRecoveredAt = seconds("map_game_stamina_recovered_at_sec");
    vinclaMaxStamina = json.integer("max_vincla_battle_stamina");
    vinclaStaminaRecoverySecond = json.integer("vincla_battle_stamina_recovery_second");
    vinclaStamina = json.integer("vincla_battle_stamina");
    vinclaStaminaRecoveredAt = seconds("vincla_battle_stamina_recovered_at_sec");
    currentMoney = json.integer("current_money");
    currentExchangePoint = json.integer("current_exchange_point");
    dpoint = json.integer("dpoint");
    currentSuperJewel = json.integer("current_super_jewel");
    adventureKey = json.integer("current_item_quest_key_quantity");
    currentFellowshipPoint = json.integer("current_fellowship_point");
    maxFellowshipPoint = json.integer("max_fellowship_point");
    currentBounty = json.text("current_bounty", currentBounty);
    maxDeckTotal = json.integer("max_deck_total");
    maxCharacterTotal = json.integer("max_character_total");
    maxCharacterTotalUpperLimit = json.integer("max_character_total_upper_limit");
    allowableMaxCharacterTotalUpperLimit =
        json.integer("allowable_max_character_total_upper_limit");
    maxDeckCost = json.integer("max_deck_cost");
    maxFellow = json.integer("max_fellow");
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
    snsCampaignDailyFinishedPositionIdJsons =
        json.text("sns_campaign_daily_finished_position_ids_json");
    onSale = json.flag("on_sale");
    vinclaStaminaRecoveryItemNum = json.integer(
        "current_item_vincla_battle_stamina_recover_quantity", vinclaStaminaRecoveryItemNum);
    saleStartAt = json.time("sale_start_at");
    jewelConstraintStartAt = json.time("jewel_constraint_start_at");
    piratesDefenseBattleWinAttention = json.flag("pirates_defense_battle_win_attention");
    coopMedalQuantity = json.integer("current_coop_medal");
    limitedGashaMedal = json.integer("limited_gacha_medal");
}

std::vector<int> UserModel::getsnsCampaignDailyFinishedPositionIds() const {
    const auto ids = rizud::alt_json::readIds(snsCampaignDailyFinishedPositionIdJsons);
    return {ids.begin(), ids.end()};
}
