/*
 * Buys a prize with one request, or with two where the store wants a confirmation: the first then
 * brings a transaction id, which the second executes. Either way the last reply goes through take,
 * which books characters, ships, goods, balance and the count left, in that order. A shared Deal
 * carries the purchase through the callbacks and brings the new character's id back to the caller.
 * An earlier failure skips the booking and goes straight to the caller's callback.
 */
#include "data/shop/PrizePurchase.h"

#include "data/character/CharacterDataManager.h"
#include "data/errand/BonusParser.h"
#include "data/errand/GiftCall.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/shop/PrizeContent.h"
#include "data/user/Goods.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"

using Prize = MstPrizeExchangeModel;
using rizud::alt_json::jsonObject;

namespace {

struct Deal {
    // Only a reference, unlike the prize, which is copied: the store must live until the last
    // callback has run.
    const ExchangeStore& store;
    Prize prize;
    int number;
    uint64_t newCharacter = 0;
};

// Answers how many characters and ships have come.
int takePrizes(const ServerObject& reply, Deal& deal) {
    int count = 0;
    for (const yajl_val entry : reply.items("prizes")) {
        const yajl_val character = ServerObject(entry).member("user_character");
        // Prizes that aren't characters have no such object; take books them by the deal's content
        // type instead.
        if (!YAJL_IS_OBJECT(character)) {
            continue;
        }
        // Asked first: once the character is added, the logbook has him.
        const bool isNew = !UserCharacterDictionaryModel::IsExistsByCharacterId(
            ServerObject(character).integer("character_id", -1));
        const uint64_t id = CharacterDataManager::addNewHoldCharacter(character);
        // Of several new characters the first one stays: if the 2nd and 3rd of three are new, the
        // 2nd is reported.
        if (isNew && deal.newCharacter == 0) {
            deal.newCharacter = id;
        }
        ++count;
    }
    // Here "prizes" is read as one object, whereas the loop above reads it as a list.
    if (const yajl_val ship = reply.object("prizes").member("user_ship"); YAJL_IS_OBJECT(ship)) {
        BonusParser::creditShip(ship);
        ++count;
    }
    return count;
}

// Who pays with what only "current_user" tells needs that: without it the reply counts as lost, so
// that all is fetched anew.
ASYNC_RESULT take(const JsonTree& json, Deal& deal) {
    const ServerObject reply(json);
    const yajl_val user = reply.member("current_user");
    const int remaining = static_cast<int>(reply.integer("remain_count", -1));
    const bool isBody = PrizeContent::isCharacter(deal.prize) || deal.prize.contentType == "ship";
    const bool isTold = YAJL_IS_OBJECT(user);
    // Nothing has been booked up to here, so this failure leaves the player's data as they were.
    if (!isTold && !deal.store.takeBalance) {
        return ASYNC_RESULT_FAILURE;
    }
    // Whoever has come without being named is found by the next synchronisation.
    if (takePrizes(reply, deal) == 0 && isBody) {
        UserCharacterModel::setDirty();
        UserShipModel::setDirty();
    }
    // First, since where the reply tells a total, that holds.
    constexpr bool kAreFiguresTold = false;
    // Widened before the multiplication, so that a large quantity times the number can't overflow
    // an int. A quantity of 10 bought 3 times adds 30.
    Goods::add(deal.prize.contentType, deal.prize.contentId,
               int64_t{deal.prize.quantity} * deal.number, kAreFiguresTold);
    // A balance that isn't told stays.
    if (deal.store.takeBalance) {
        deal.store.takeBalance(reply, ExchangeStore::UNCHANGED);
    }
    // Comes after the goods were added, so that the totals in "current_user" replace the reckoned
    // ones.
    if (isTold) {
        UserDataManager::getInstance().saveUserJSON(user);
    }
    // A reply without a count gives -1, and the known count stays.
    if (remaining >= 0) {
        ItemExchangeManager::getInstance().setExchangedItemRemainCount(deal.prize.serverId,
                                                                       remaining);
    }
    return ASYNC_RESULT_SUCCESS;
}

void execute(RZHttpAgent& agent, const std::string& path, const std::string& body,
             const std::shared_ptr<Deal>& deal, const AsyncCallback& done) {
    // This is the request that makes the purchase, and it alone is marked isOnce; the confirmation
    // goes without. The reply handler holds its own share of the deal, since buyPrize has long
    // returned when it runs.
    callServerForGifts<UserModel>(
        agent,
        {.path = path,
         .body = body,
         .isOnce = true,
         .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
         .judge = judgeNews},
        [deal](const JsonTree& reply) { return take(reply, *deal); }, done);
}

}  // namespace

void buyPrize(RZHttpAgent& agent, const ExchangeStore& store, const Prize& prize, int number,
              PrizeCallback done) {
    const auto deal = std::make_shared<Deal>(store, prize, number);
    const AsyncCallback end = inOneBracket(
        agent,
        AsyncCallback([deal, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // The id is read only now, after take may have set it; it is still 0 if the purchase
            // failed before or brought nobody new.
            done(same, result, deal->newCharacter);
        }));
    const std::string id = std::to_string(prize.serverId);
    const std::string count = jsonObject({{"number", number}});
    if (!store.isConfirmed) {
        execute(agent, "/prize_exchange/" + id + "/execute.json", count, deal, end);
        return;
    }
    // Shared because the reader of the first reply writes it and the callback after it reads it,
    // both after this function has returned.
    const auto transaction = std::make_shared<int64_t>(-1);
    const auto readId = [transaction](const JsonTree& reply) {
        *transaction = ServerObject(reply).integer("transaction_id", -1);
        // Without an id the confirmation counts as failed, so the execution isn't sent.
        return *transaction < 0 ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
    };
    callServer(agent,
               {.path = "/jewel_prize_exchange/" + id + "/confirm.json",
                .body = count,
                .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}},
                .judge = judgeNews},
               ReplyReader(readId),
               [deal, transaction, end](RZHttpAgent& same, ASYNC_RESULT result) {
                   if (result == ASYNC_RESULT_SUCCESS) {
                       // The body names only the transaction; prize and number went with the
                       // confirmation.
                       execute(same, "/jewel_prize_exchange/execute.json",
                               jsonObject({{"transaction_id", *transaction}}), deal, end);
                   } else {
                       end(same, result);
                   }
               });
}
