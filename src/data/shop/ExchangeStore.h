#pragma once

#include <vector>

#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"

// A store that sells prizes for one currency. There is one of each, which nobody copies.
struct ExchangeStore {
    // What one event or character has of its own, beside what is sold always.
    struct List {
        int64_t id;
        int characterId;  // stands for it
    };

    static const ExchangeStore ITEMS;
    static const ExchangeStore JEWELS;
    static const ExchangeStore TREASURE;  // of the board game
    static const ExchangeStore COINS;     // of gachas
    static const ExchangeStore ARENA;
    static const ExchangeStore RAID;
    static const ExchangeStore TRAIL;

    using Offers = std::vector<MstPrizeExchangeModel::Offer>;
    // What the player may still buy; "list" counts only where there are lists.
    Offers getOffers(int64_t now, int64_t list = 0) const;
    // Whether a sale has begun or ended in between.
    bool hasChanged(int64_t since, int64_t now) const;
    // The start of its newest sale, and whether that is news to the player.
    int64_t getLastStart() const;
    bool hasNews() const { return isNews && isNews(getLastStart()); }
    // What the player has to pay with. Where his figures tell it nothing is asked.
    void fetchBalance(RZHttpAgent& agent, AsyncCallback done) const;

    MstPrizeExchangeModel::StoreTypes types;
    int64_t (*getBalance)(const MstPrizeExchangeModel& prize);
    // "missing" is the balance if the reply doesn't tell it. Null where "current_user" tells it.
    static constexpr int64_t UNCHANGED = -1;
    void (*takeBalance)(const ServerObject& reply, int64_t missing) = nullptr;
    const char* balancePath = nullptr;
    // What else the store has to know of the player.
    const char* itemsPath = nullptr;
    void (*takeItems)(const ServerObject& reply) = nullptr;
    std::vector<List> (*getLists)(int64_t now) = nullptr;
    // By the start of a sale: whether he has yet to see it, and that he has. Null where the
    // screen before the store tells of new goods.
    bool (*isNews)(int64_t start) = nullptr;
    void (*noteSeen)(int64_t start) = nullptr;
    bool isConfirmed = false;  // paid by a transaction
};

// How often a prize may still be bought; -1 for any number.
int getRemaining(const MstPrizeExchangeModel::Offer& offer);
