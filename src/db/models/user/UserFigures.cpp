/*
 * Copies level, stamina, money and limits into the player's object by asking the given function
 * for each figure by name, so the same list of names serves different sources. Nothing is saved
 * here; that is left to the caller.
 */
#include "db/models/user/UserFigures.h"

#include "db/models/user/UserModel.h"

void readFigures(UserModel& user, const std::function<int64_t(const char* name)>& read) {
    // Each result is assigned without a check, so "read" itself has to decide what a missing
    // figure becomes, for example the value the player has already.
    user.level = read("level");
    user.minExp = read("min_exp");
    user.exp = read("exp");
    user.maxExp = read("max_exp");
    user.maxStamina = read("max_stamina");
    user.staminaRecoverySecond = read("stamina_recovery_second");
    user.stamina = read("stamina");
    user.mapGameMaxStamina = read("max_map_game_stamina");
    user.mapGameStaminaRecoverySecond = read("map_game_stamina_recovery_second");
    user.mapGameStamina = read("map_game_stamina");
    user.vinclaMaxStamina = read("max_vincla_battle_stamina");
    user.vinclaStaminaRecoverySecond = read("vincla_battle_stamina_recovery_second");
    user.vinclaStamina = read("vincla_battle_stamina");
    user.currentMoney = read("current_money");
    user.dpoint = read("dpoint");
    user.currentSuperJewel = read("current_super_jewel");
    // Some names differ between field and server, as here and for the Vincla stamina above, so
    // they can't be derived from each other.
    user.adventureKey = read("current_item_quest_key_quantity");
    user.currentFellowshipPoint = read("current_fellowship_point");
    user.maxDeckTotal = read("max_deck_total");
    user.maxDeckCost = read("max_deck_cost");
    user.maxFellow = read("max_fellow");
    user.limitedGashaMedal = read("limited_gacha_medal");
}
