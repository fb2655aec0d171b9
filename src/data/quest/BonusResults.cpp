/*
 * Brings the local data up to date with the bonuses that a reply reports. creditBonusResults walks
 * the results and their assets, and credit picks the way by the asset type: characters and
 * achievements are handed on, super jewels are added, and other types go through saveTotal, which
 * replaces the stored amount by the server's total where it knows the type.
 */
#include "data/quest/BonusResults.h"

#include <map>

#include "data/arena/ArenaPlayer.h"
#include "data/quest/BonusParser.h"
#include "data/shop/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "db/models/user/MessageModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "framework/json/ServerObject.h"

namespace {

void saveTotal(MessageModel::GIFT_TYPE type, const ServerObject& asset) {
    const int64_t total = asset.integer("total", -1);
    const int count = static_cast<int>(total);
    // A missing total reads as -1 and leaves the stored amount alone; 0 is a real total and is
    // saved.
    if (total < 0) {
        return;
    }
    switch (type) {
    case MessageModel::GIFT_TYPE_MAGIC_STONE: UserCurrencies::saveMagicStone(count); break;
    // The total counts one kind of part, so content_id goes along with it.
    case MessageModel::GIFT_TYPE_SHIP_ENHANCE:
        UserCurrencies::saveShipParts(asset.integer("content_id"), count);
        break;
    case MessageModel::GIFT_TYPE_FELLOWSHIP_POINT: UserCurrencies::saveFriendPoint(count); break;
    case MessageModel::GIFT_TYPE_MONEY: UserCurrencies::saveCoin(total); break;
    case MessageModel::GIFT_TYPE_QUEST_KEY: UserCurrencies::saveAdventureKey(count); break;
    case MessageModel::GIFT_TYPE_EXCHANGE_POINT: UserCurrencies::saveExchangePoint(total); break;
    case MessageModel::GIFT_TYPE_VINCLA_BATTLE_STAMINA_RECOVER:
        UserCurrencies::saveVinclaStaminaRecoveryItem(count);
        break;
    case MessageModel::GIFT_TYPE_LIMITED_GACHA_MEDAL:
        UserCurrencies::saveLimitedGashaMedalQuantity(count);
        break;
    case MessageModel::GIFT_TYPE_PIRATES_TICKET: ArenaPlayer::getInstance().setTickets(count); break;
    case MessageModel::GIFT_TYPE_TRAIL_TICKET: HeldTickets::trailTickets().set(total); break;
    default: break;
    }
}

void credit(const std::string& name, yajl_val entry) {
    const ServerObject asset(entry);
    const auto type = MessageModel::giftTypeName2type(name);
    switch (type) {
    case MessageModel::GIFT_TYPE_USER_CHARACTER:
    case MessageModel::GIFT_TYPE_IMMERSIVE_ILLUST_CHARACTER:
        BonusParser::creditCharacter(entry);
        break;
    // Added and not replaced: a quantity of 3 counts again if the same results are passed in
    // twice.
    case MessageModel::GIFT_TYPE_SUPER_JEWEL:
        UserCurrencies::addSuperJewel(static_cast<int>(asset.integer("quantity")));
        break;
    case MessageModel::GIFT_TYPE_USER_ACHIEVEMENT:
        UserAchievementsModel::insert(asset.id("id"), asset.integer("achievement_id", -1),
                                      asset.time("created_at"), asset.time("updated_at"));
        break;
    // These tickets are done with their total; the default branch goes on to creditItem.
    case MessageModel::GIFT_TYPE_PIRATES_TICKET:
    case MessageModel::GIFT_TYPE_TRAIL_TICKET:
        saveTotal(type, asset);
        break;
    default:
        saveTotal(type, asset);
        // Of items the reply tells how many have come.
        BonusParser::creditItem(name, asset.integer("content_id", -1),
                                static_cast<int>(asset.integer("quantity")));
        break;
    }
}

}  // namespace

void creditBonusResults(yajl_val results) {
    for (const yajl_val result : arrayItems(results)) {
        const ServerObject bonus(result);
        // The type stands once per result and applies to each of its assets, so two assets mean
        // two calls of credit with the same name.
        for (const yajl_val asset : bonus.items("sync_data")) {
            credit(bonus.text("user_asset_type"), asset);
        }
    }
}
