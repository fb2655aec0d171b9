/*
 * Maps each currency and item to a column of the player's row through pointers to members. Nothing
 * is kept here: reads fetch the row anew, and the writes for single columns go through the private
 * save() and add() at the end. Bounds are set case by case, so whether a figure can fall below
 * zero or rise above a limit depends on its own method.
 */
#pragma once

#include <yajl/yajl_tree.h>

#include <algorithm>
#include <cstdint>

#include "db/models/user/UserModel.h"

// What the player owns in numbers. Each call is one write to the player's row; an error of the
// database reaches the caller. "save" takes the server's figure over, "add" counts on.
class UserCurrencies {
public:
    // ---- money of all kinds ----
    static void saveCoin(int64_t coins) { save(&UserModel::currentMoney, coins); }
    // No bound in either direction: a negative amount is subtracted as it is.
    static void addCoin(int coins) { add(&UserModel::currentMoney, coins); }
    // A negative figure is stored as 0. This holds for saving only; addMagicStone() doesn't cut
    // its sum.
    static void saveMagicStone(int stones) { save(&UserModel::dpoint, std::max(stones, 0)); }
    static void addMagicStone(int stones) { add(&UserModel::dpoint, stones); }
    static void saveSuperJewel(int jewels) {
        save(&UserModel::currentSuperJewel, std::max(jewels, 0));
    }
    static void addSuperJewel(int jewels) { add(&UserModel::currentSuperJewel, jewels); }
    static void saveExchangePoint(int64_t points) {
        save(&UserModel::currentExchangePoint, points);
    }
    static void addExchangePoint(int points) { add(&UserModel::currentExchangePoint, points); }
    static void saveFriendPoint(int points) {
        save(&UserModel::currentFellowshipPoint, std::max(points, 0));
    }
    // The sum is cut at the limit in the player's own row, which saveFriendPoint() doesn't look
    // at.
    static void addFriendPoint(int points) {
        add(&UserModel::currentFellowshipPoint, points, &UserModel::maxFellowshipPoint);
    }

    // ---- things ----
    static void saveAdventureKey(int keys) { save(&UserModel::adventureKey, std::max(keys, 0)); }
    // The sum is stored uncut, whereas saveAdventureKey() raises a negative figure to 0.
    static void addAdventureKey(int keys) { add(&UserModel::adventureKey, keys); }
    static void saveVinclaStaminaRecoveryItem(int items) {
        save(&UserModel::vinclaStaminaRecoveryItemNum, items);
    }
    static void addVinclaStaminaRecoveryItem(int items) {
        add(&UserModel::vinclaStaminaRecoveryItemNum, items);
    }
    // Touches this one column and leaves the rest of the row alone.
    static void saveMapStamina_OnlyStaminaSpot(int stamina) {
        save(&UserModel::mapGameStamina, stamina);
    }
    static int getCoopMedalQuantity() { return UserModel::getSelf().coopMedalQuantity; }
    static void saveCoopMedalQuantity(int medals) { save(&UserModel::coopMedalQuantity, medals); }
    static void addCoopMedals(int medals) { add(&UserModel::coopMedalQuantity, medals); }
    static int getLimitedGashaMedalQuantity() { return UserModel::getSelf().limitedGashaMedal; }
    static void saveLimitedGashaMedalQuantity(int medals) {
        save(&UserModel::limitedGashaMedal, medals);
    }
    static void addLimitedGashaMedal(int medals) { add(&UserModel::limitedGashaMedal, medals); }

    // ---- ship parts: one item is the super ones, any other the normal ones ----
    static int getNormalShipPartsNum() { return UserModel::getSelf().shipParts; }
    static int getSuperShipPartsNum() { return UserModel::getSelf().superShipParts; }
    // One limit for both kinds. addShipParts() keeps to it, while the save methods store the given
    // number as it is.
    static int getMaxShipPartsNum() { return UserModel::getSelf().maxShipParts; }
    static void saveNormalShipParts(int parts) { save(&UserModel::shipParts, parts); }
    static void saveSuperShipParts(int parts) { save(&UserModel::superShipParts, parts); }
    static int getShipPartsNum(int64_t itemId);
    static void saveShipParts(int64_t itemId, int parts);
    static void addShipParts(int64_t itemId, int parts);

    // ---- plus points ----
    static void saveStockPlusPoint(int attack, int stamina, int healing);
    // Takes changes, which may be negative, where saveStockPlusPoint() takes the new totals.
    static void addStockPlusPoint(int attack, int stamina, int healing);
    // From the members that replies have for them.
    static void saveStockPlusValue(yajl_val values);
    static void saveMaxPlusValue(yajl_val values);

private:
    // The column is a pointer to a member of UserModel, which lets one function serve columns of
    // different types.
    static void save(auto column, const auto& value) { UserModel::change(column, value); }
    // Adds to the figure in a freshly read row, not to one the caller may have read earlier.
    static void add(auto column, int value) { save(column, UserModel::getSelf().*column + value); }
    // The limit is a column too, and both are taken from the same reading of the row.
    static void add(auto column, int value, auto limit) {
        const UserModel user = UserModel::getSelf();
        // std::min needs two arguments of one type, hence value(). With 95 and a limit of 100,
        // adding 10 gives 100. A figure above the limit is pulled down to it: 120 plus 5 gives 100
        // as well. There is no lower bound.
        save(column, std::min(user.*column + value, (user.*limit).value()));
    }
};
