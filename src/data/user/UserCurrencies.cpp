/*
 * Holds the parts of the player's figures that need more than one column or a choice between
 * columns. Ship parts are led to one of two columns by the item's id, and the three plus points
 * and their maxima are written together in one update of the row.
 */
#include "data/user/UserCurrencies.h"

#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/json/ServerObject.h"

static bool isSuperPart(int64_t itemId) {
    return itemId == MstLimitBreakItemModel::UNIQUE_ID_SUPER_COLA;
}

int UserCurrencies::getShipPartsNum(int64_t itemId) {
    // Any id but the one super item counts as normal parts, even an unknown one.
    return isSuperPart(itemId) ? getSuperShipPartsNum() : getNormalShipPartsNum();
}

void UserCurrencies::saveShipParts(int64_t itemId, int parts) {
    isSuperPart(itemId) ? saveSuperShipParts(parts) : saveNormalShipParts(parts);
}

void UserCurrencies::addShipParts(int64_t itemId, int parts) {
    // Both kinds have the same limit, and each is compared with it on its own, not as a sum.
    if (isSuperPart(itemId)) {
        add(&UserModel::superShipParts, parts, &UserModel::maxShipParts);
    } else {
        add(&UserModel::shipParts, parts, &UserModel::maxShipParts);
    }
}

void UserCurrencies::saveStockPlusPoint(int attack, int stamina, int healing) {
    // Reads the row once, sets three columns and writes once, so that the three figures change
    // together.
    UserModel user = UserModel::getSelf();
    user.stockPlusAttack = attack;
    user.stockPlusStamina = stamina;
    user.stockPlusHealing = healing;
    user.update();
}

void UserCurrencies::addStockPlusPoint(int attack, int stamina, int healing) {
    const UserModel user = UserModel::getSelf();
    // Negative amounts take points away, but not below zero: 3 and -5 give 0. There is no upper
    // limit here.
    saveStockPlusPoint(std::max(user.stockPlusAttack + attack, 0),
                       std::max(user.stockPlusStamina + stamina, 0),
                       std::max(user.stockPlusHealing + healing, 0));
}

void UserCurrencies::saveStockPlusValue(yajl_val values) {
    // Anything but an object leaves the stock as it is.
    if (YAJL_IS_OBJECT(values)) {
        const ServerObject stock(values);
        saveStockPlusPoint(static_cast<int>(stock.integer("stock_plus_attack")),
                           static_cast<int>(stock.integer("stock_plus_stamina")),
                           static_cast<int>(stock.integer("stock_plus_healing")));
    }
}

void UserCurrencies::saveMaxPlusValue(yajl_val values) {
    // A JSON null keeps the stored maxima. In an object, each member that is missing sets its
    // maximum to 100.
    if (YAJL_IS_NULL(values)) {
        return;
    }
    constexpr int kUsual = 100;
    const ServerObject maximum(values);
    UserModel user = UserModel::getSelf();
    user.maxPlusStamina = maximum.integer("max_plus_stamina", kUsual);
    user.maxPlusAttack = maximum.integer("max_plus_attack", kUsual);
    user.maxPlusHealing = maximum.integer("max_plus_healing", kUsual);
    user.update();
}
