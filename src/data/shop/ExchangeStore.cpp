/*
 * Describes each store as a table of functions and paths, so that the same few methods serve them
 * whatever the currency. The count functions read a balance from where the game holds it, and the
 * take functions write it there from a reply. fetchBalance asks the server and passes the reply to
 * takeBalance, then to takeItems where a store has more to know. Stores with getLists sell by
 * event or character, and the id of such a list is what getOffers expects.
 */
#include "data/shop/ExchangeStore.h"

#include <algorithm>
#include <set>

#include "data/arena/ArenaShopLesson.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/user/HeldTickets.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstZurovezEraro.h"
#include "db/models/Rows.h"
#include "db/models/master/boardgame/MstMapGameEventModel.h"
#include "db/models/master/raid/MstVinclaBattleEventModel.h"
#include "db/models/user/MapGameSettings.h"
#include "db/models/user/SeenTimes.h"
#include "framework/core/UtilityForDateTime.h"

using Prize = MstPrizeExchangeModel;
using List = ExchangeStore::List;

namespace {

// ---- balances -----------------------------------------------------------------------------------

int64_t countPoints(const Prize&) {
    return UserDataManager::getInstance().createUserData().getExchangePoint();
}

int64_t countJewels(const Prize&) {
    return UserDataManager::getInstance().createUserData().getMagicStone();
}

int64_t countTreasureTickets(const Prize&) {
    return ItemExchangeManager::getInstance().currentTreasureTicket;
}

// Depends on the prize, because one store takes both red and silver coins.
int64_t countCoins(const Prize& prize) {
    return UserGashaCoinManager::getInstance().getGashaCoinQuantity(prize.getGashaCoinType());
}

int64_t countArenaTickets(const Prize&) {
    return HeldTickets::arenaTickets().count();
}

int64_t countRaidProofs(const Prize&) {
    return HeldTickets::raidProofs().count();
}

int64_t countTrailTickets(const Prize&) {
    return HeldTickets::trailTickets().count();
}

// "take" gets the count that the reply has under that name.
template <class Take>
void takeCount(const ServerObject& reply, const char* name, int64_t missing, const Take& take) {
    // "missing" stands in for a count that isn't in the reply. With UNCHANGED, which is -1, the
    // balance stays as it is, while 0 sets it to nothing.
    const int64_t count = reply.integer(name, missing);
    if (count >= 0) {
        take(count);
    }
}

void takeTreasureTickets(const ServerObject& reply, int64_t missing) {
    // The reply to the question for tickets names them otherwise than other replies.
    takeCount(
        reply, reply.has("quantity") ? "quantity" : "current_treasure_ticket", missing,
        [](int64_t count) { ItemExchangeManager::getInstance().currentTreasureTicket = count; });
}

// Each colour is looked up by itself, so a reply with red coins only leaves the silver ones at
// "missing".
void takeCoins(const ServerObject& reply, int64_t missing) {
    const auto take = [&reply, missing](const char* name, int type) {
        takeCount(reply, name, missing, [type](int64_t count) {
            UserGashaCoinManager::getInstance().setGashaCoin(type, count);
        });
    };
    take("current_gacha_coin_red", Prize::GASHA_COIN_TYPE_RED);
    take("current_gacha_coin_silver", Prize::GASHA_COIN_TYPE_SILVER);
}

void takeArenaTickets(const ServerObject& reply, int64_t missing) {
    takeCount(reply, "current_pirates_ticket", missing,
              [](int64_t count) { HeldTickets::arenaTickets().set(count); });
}

void takeRaidProofs(const ServerObject& reply, int64_t missing) {
    takeCount(reply, "current_vincla_proof", missing,
              [](int64_t count) { HeldTickets::raidProofs().set(count); });
}

// Adds up the quantities of the entries, so 3 and 2 are stored as 5. An empty list stores 0, which
// clears an older count.
void takeRaidLevelUps(const ServerObject& reply) {
    int64_t count = 0;
    for (const yajl_val item : reply.items("user_items")) {
        count += ServerObject(item).integer("quantity");
    }
    HeldTickets::raidLevelUps().set(count);
}

void takeTrailTickets(const ServerObject& reply, int64_t missing) {
    takeCount(reply, "current_trail_ticket", missing,
              [](int64_t count) { HeldTickets::trailTickets().set(count); });
}

// ---- lists of events ----------------------------------------------------------------------------

// The events that have something on sale just now, whether or not they run.
template <class Event>
std::vector<List> findSellingEvents(int64_t now, const char* storeType, auto getCharacter) {
    // Several offers can belong to one event; the set keeps its id once, so the event gets one
    // list.
    std::set<int64_t> selling;
    for (const Prize::Offer& offer : Prize::getCurrentExchanges(now, {storeType})) {
        // Without a period all events of old would come back.
        if (offer.constraint) {
            selling.insert(offer.exchange.specificEventId);
        }
    }
    std::vector<List> lists;
    // Goes through the events and not the offers, because the character is in the event's row. An
    // id on sale without such a row gets no list.
    for (const Event& event : findRows<Event>().all()) {
        if (selling.contains(event.serverId)) {
            lists.push_back({event.serverId, static_cast<int>(getCharacter(event))});
        }
    }
    return lists;
}

std::vector<List> findBoardGames(int64_t now) {
    std::vector<List> lists;
    for (const auto& event :
         findRows<MstMapGameEventModel>().orderBy(MstMapGameEventModel::ServerId).all()) {
        // Goes by the event's own exchange period and doesn't look at offers, so an open event is
        // listed even if nothing is on sale.
        if (isOpen(now, event.exchangeStartAt, event.exchangeEndAt)) {
            lists.push_back({event.serverId, static_cast<int>(event.rewardCharacterId)});
        }
    }
    return lists;
}

std::vector<List> findSeasons(int64_t now) {
    return findSellingEvents<masterdb10::MstZurovezEraro>(
        now, Prize::STORE_TYPE_ZUROVEZ_ERARO,
        [](const auto& season) { return season.topScreenDisplayCharacterId.value(); });
}

std::vector<List> findRaids(int64_t now) {
    return findSellingEvents<MstVinclaBattleEventModel>(
        now, Prize::STORE_TYPE_VINCLA_PROOF,
        [](const auto& raid) { return raid.featuredCharacterId.value(); });
}

// Each character has a list of its own, under his id.
std::vector<List> findTrailCharacters(int64_t now) {
    std::vector<List> lists;
    for (const Prize::Offer& offer : Prize::getCurrentExchanges(now, {Prize::STORE_TYPE_TRAIL})) {
        const int64_t id = offer.exchange.specificEventId;
        // Id 0 belongs to no character. A character with several offers is listed once, at the
        // place of his first offer.
        if (id != 0 && std::ranges::find(lists, id, &List::id) == lists.end()) {
            lists.push_back({id, static_cast<int>(id)});
        }
    }
    return lists;
}

// ---- what is new --------------------------------------------------------------------------------

bool isNewInArena(int64_t start) {
    // An unset start means there is no sale and so no news. Otherwise any start that differs from
    // the remembered one is news, even an earlier one.
    return start != UtilityForDateTime::getUnsetTime() && start != seenArenaStock();
}

// What the device remembers is called like a function, but is none.
template <const auto& remembered>
auto call(int64_t start) {
    return remembered(start);
}

}  // namespace

const ExchangeStore ExchangeStore::ITEMS{.types = {Prize::STORE_TYPE_NORMAL},
                                         .getBalance = countPoints};

// Has no balancePath, as the balance is read from the user data; fetchBalance then reports success
// at once.
const ExchangeStore ExchangeStore::JEWELS{
    .types = {Prize::STORE_TYPE_JEWEL}, .getBalance = countJewels, .isConfirmed = true};

const ExchangeStore ExchangeStore::TREASURE{.types = {Prize::STORE_TYPE_MAP_GAME_EVENT},
                                            .getBalance = countTreasureTickets,
                                            .takeBalance = takeTreasureTickets,
                                            .balancePath = "/user_points/5",
                                            .getLists = findBoardGames,
                                            .isNews = MapGameSettings::isExchangeListUpdate,
                                            .noteSeen = MapGameSettings::updateExchangeList};

// Two store types share one table, so their offers come together and their balances are fetched by
// a single request.
const ExchangeStore ExchangeStore::COINS{
    .types = {Prize::STORE_TYPE_GASHA_COIN_RED, Prize::STORE_TYPE_GASHA_COIN_SILVER},
    .getBalance = countCoins,
    .takeBalance = takeCoins,
    .balancePath = "/prize_exchange/current_gacha_coin"};

// The login tells how many tickets of the arena the player has.
const ExchangeStore ExchangeStore::ARENA{
    .types = {Prize::STORE_TYPE_ZUROVEZ_ERARO},
    .getBalance = countArenaTickets,
    .takeBalance = takeArenaTickets,
    .getLists = findSeasons,
    .isNews = isNewInArena,
    .noteSeen = [](int64_t start) { seenArenaStock.set(start); }};

// The one store with an itemsPath: fetchBalance sends a second request here, for the level-up
// items that are counted apart from the proofs.
const ExchangeStore ExchangeStore::RAID{
    .types = {Prize::STORE_TYPE_VINCLA_PROOF},
    .getBalance = countRaidProofs,
    .takeBalance = takeRaidProofs,
    .balancePath = "/prize_exchange/current_vincla_proof",
    .itemsPath = "/user_items?item_type=vincla_boss_level_up",
    .takeItems = takeRaidLevelUps,
    .getLists = findRaids,
    .isNews = call<SeenTimes::wasChangedVinclaProofItem>,
    .noteSeen = call<SeenTimes::updateLastShowedVinclaProofItemTime>};

const ExchangeStore ExchangeStore::TRAIL{
    .types = {Prize::STORE_TYPE_TRAIL},
    .getBalance = countTrailTickets,
    .takeBalance = takeTrailTickets,
    .balancePath = "/prize_exchange/current_trail_ticket",
    .getLists = findTrailCharacters,
    .isNews = call<SeenTimes::wasChangedTrailItem>,
    .noteSeen = call<SeenTimes::updateLastShowedTrailItemTime>};

ExchangeStore::Offers ExchangeStore::getOffers(int64_t now, int64_t list) const {
    // In a store without lists the id is left out altogether. Passing the default 0 there would
    // ask for the offers of list 0 instead of those of the whole store.
    return Prize::getCurrentExchanges(now, types, getLists ? std::optional(list) : std::nullopt);
}

bool ExchangeStore::hasChanged(int64_t since, int64_t now) const {
    // An unset time means that no start or end follows, and must not be taken for a moment that
    // has passed.
    const auto isPast = [now](int64_t moment) {
        return moment != UtilityForDateTime::getUnsetTime() && moment <= now;
    };
    // Looks for the first start and the first end after "since" and checks whether "now" has
    // reached one of them. If "since" is 100 and the next end is 150, this is false at 149 and
    // true at 150.
    return isPast(Prize::getNextStart(since, types)) || isPast(Prize::getNextEnd(since, types));
}

int64_t ExchangeStore::getLastStart() const {
    return Prize::getLastStart(Login::getServerTime(), types);
}

void ExchangeStore::fetchBalance(RZHttpAgent& agent, AsyncCallback done) const {
    // Also skips the items, so a store with an itemsPath needs a balancePath, and one with a
    // balancePath needs takeBalance.
    if (!balancePath) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // Holding "this" until the reply comes relies on the stores being static constants, which
    // outlive the request.
    const auto read = [this](const JsonTree& reply) {
        // Here a reply without the count means that the player has none, so the balance becomes 0
        // instead of staying as it was.
        takeBalance(ServerObject(reply), 0);
        return ASYNC_RESULT_SUCCESS;
    };
    const auto fetchItems = [this, end = inOneBracket(agent, std::move(done))](
                                RZHttpAgent& same, ASYNC_RESULT result) {
        // The items are asked for only after the balance has arrived. A failure ends the whole
        // fetch, and done is called once either way.
        if (result != ASYNC_RESULT_SUCCESS || !itemsPath) {
            end(same, result);
            return;
        }
        callServer(
            same, {.path = itemsPath, .judge = judgeNews},
            [this](const JsonTree& reply) { takeItems(ServerObject(reply)); }, end);
    };
    callServer(agent, {.path = balancePath, .judge = judgeNews}, ReplyReader(read), fetchItems);
}

int getRemaining(const Prize::Offer& offer) {
    const int known =
        ItemExchangeManager::getInstance().getExchangedItemRemainCount(offer.exchange.serverId);
    const int limit = offer.constraint ? offer.constraint->limitCount.value() : 0;
    // A count from the server wins, even 0 for sold out. If it is unknown, a limit of 5 gives 5,
    // and without a limit the -1 stays and means any number.
    return known < 0 && limit > 0 ? limit : known;
}
