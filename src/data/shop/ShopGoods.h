#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "framework/json/ServerObject.h"
#include "framework/platform/LTPaymentProduct.h"

// What goods of the shop bring besides jewels.
struct ShopGift {
    explicit ShopGift(const ServerObject& reply);
    ShopGift(const char* type, int quantity) : type(type), quantity(quantity) {}

    bool isCharacter() const { return type == "GiftItem::Character"; }

    std::string type;
    int64_t id = 0;
    int quantity = 0;
    std::string title;
    // Of characters.
    int healthPlus = 0;
    int attackPlus = 0;
    int restorationPlus = 0;
};

// Something that the shop sells for money.
struct ShopGoods {
    using Gifts = std::vector<ShopGift>;

    ShopGoods() = default;
    // The store's product is missing where nothing is sold, only recommended. "further" are gifts
    // that the server tells of in another reply.
    ShopGoods(const ServerObject& reply, const lussetBase::payment::LTPaymentProduct* product,
              const Gifts& further);

    bool isComplete() const;
    // Some gifts come day by day, with the logins after the purchase.
    bool isContinuous() const { return !dailyGifts.empty(); }
    bool isBought() const { return lastReceived >= 0; }
    // Without one they are sold, or received, for ever.
    static bool isEnd(int64_t time);
    bool isOnSale(int64_t now) const;
    // What was bought is still shown until its last day.
    bool isShown(int64_t now) const;
    bool hasCharacter() const;

    int id = 0;
    std::string productId;
    std::string name;
    std::string description;
    std::string caution;  // told before the purchase
    std::string banner;
    int jewels = 0;
    float price = 0;           // in the store's currency
    std::string displayPrice;  // in others than yen, as the store writes it
    int level = 0;             // from which on they are sold
    int64_t end = 0;           // the unset time for ever
    int remaining = -1;        // how often the player may buy them; -1 for any number
    int plateColor = 0;
    int plateSize = 0;
    bool isNew = false;
    Gifts gifts;
    bool hasDays = false;  // gifts come by days, even if none says which
    std::map<int, Gifts> dailyGifts;
    int lastReceived = -1;  // the day; -1 before the purchase
    int days = -1;
    int64_t receivableEnd = 0;
};
