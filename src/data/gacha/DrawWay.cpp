/*
 * Works out in which ways an offer can be drawn from, what each costs and whether the player can
 * pay it. findWays() chooses by the gacha's type, with helpers for jewels and friend points, and
 * getDrawWays() then marks the ways whose coins would go over the most he can hold. getDrawsLeft()
 * answers a separate question, from the counters of the player.
 */
#include "data/gacha/DrawWay.h"

#include <algorithm>

#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/user/UserDataManager.h"

namespace {

using Currency = DrawWay::Currency;

constexpr int kFewForPoints = 10;
constexpr int kManyForPoints = 100;

// Only a step can be free; otherwise a price of 0 is that of so many single draws.
int64_t priceOfMany(const OfferedGasha& gasha, int many) {
    // With a requiredPoint of 5 and no price for many, ten draws cost 50; with a price of 45 for
    // many they cost 45. A step's own price is taken as it is, so 0 stays 0.
    const GashaStep* const step = gasha.currentStep();
    if (step && step->gasha) {
        return step->gasha->continuousTryRequiredPoint;
    }
    const MstGashaModel& row = gasha.gasha;
    return row.continuousTryRequiredPoint > 0 ? row.continuousTryRequiredPoint.value()
                                              : row.requiredPoint * many;
}

DrawWay forJewels(int count, int64_t price, const UserDataObject& user) {
    DrawWay way{.count = count, .price = price};
    way.medals = LimitedGashaMedalDataManager::calcToBeConsumedJewelAndMedalNum(price).medals;
    // Medals pay first and jewels only the rest: at a price of 50 with 20 medals, 30 jewels are
    // enough. The price itself stays the full 50.
    way.isAffordable = price - way.medals <= user.getMagicStone();
    return way;
}

std::vector<DrawWay> forFriendPoints(const OfferedGasha& gasha, const UserDataObject& user) {
    const int64_t price = gasha.gasha.requiredPoint;
    const int64_t most = user.countFriendDraws(price);
    // The single draw is listed even if he can't pay it, and is then marked so. If he can pay 7
    // draws the counts are 1 and 7; for 37 they are 1, 10 and 37, or just 1 and 10 when
    // tryCountExceedable isn't set.
    std::vector<int64_t> counts{1};
    if (most > 1) {
        counts.push_back(std::min<int64_t>(most, kFewForPoints));
    }
    if (most > kFewForPoints && gasha.gasha.tryCountExceedable) {
        counts.push_back(std::min<int64_t>(most, kManyForPoints));
    }
    std::vector<DrawWay> ways;
    for (const int64_t count : counts) {
        ways.push_back({.count = static_cast<int>(count),
                        .currency = Currency::FriendPoints,
                        .price = price * count,
                        .isAffordable = count <= most});
    }
    return ways;
}

std::vector<DrawWay> findWays(const OfferedGasha& gasha, const UserDataObject& user) {
    const MstGashaModel& row = gasha.gasha;
    // At least 1, so that a row without a count doesn't make a way of no draws.
    const int many = std::max(row.continuousTryCount.value(), 1);
    switch (gasha.type) {
    case GashaType::Rare: {
        // A discount lowers the single draw only; many are priced without it.
        std::vector<DrawWay> ways{
            forJewels(1, gasha.discount ? gasha.discount->requiredPoint : row.requiredPoint, user)};
        if (many > 1) {
            ways.push_back(forJewels(many, priceOfMany(gasha, many), user));
        }
        return ways;
    }
    case GashaType::SuperJewel: {
        const int64_t price = priceOfMany(gasha, many);
        return {{.count = many,
                 .currency = Currency::SuperJewels,
                 .price = price,
                 .isAffordable = price <= user.getSuperJewel()}};
    }
    case GashaType::Friends: return forFriendPoints(gasha, user);
    case GashaType::Festival: {
        // This price is for the whole way and isn't multiplied by the count. The stones come with
        // the offer, not from the user.
        const int64_t price = gasha.currentGasha().requiredPoint;
        return {{.count = many,
                 .currency = Currency::FestivalStones,
                 .price = price,
                 .isAffordable = price <= gasha.stones}};
    }
    case GashaType::Ticket: return {{.currency = Currency::Ticket}};
    case GashaType::Free:
    case GashaType::Beginner: break;
    }
    // Only the free types get here. Their price keeps its default of 0, and they count as
    // affordable.
    const bool isMany = gasha.freeSchedule && gasha.freeSchedule->isFree10Gasha();
    return {{.count = isMany ? gasha.freeSchedule->tryCount : 1}};
}

}  // namespace

std::vector<DrawWay> getDrawWays(const OfferedGasha& gasha, const UserDataObject& user) {
    std::vector<DrawWay> ways = findWays(gasha, user);
    const MstGashaModel& giver = gasha.currentGasha();
    if (giver.coinType > 0) {
        const int64_t held =
            UserGashaCoinManager::getInstance().getGashaCoinQuantity(giver.coinType);
        // Holding 99,990, ten draws of one coin each would make 100,000 and are marked; from
        // 99,989 they reach just 99,999 and are not. The way stays in the list either way.
        for (DrawWay& way : ways) {
            way.overflowsCoins =
                held + int64_t{way.count} * giver.coinQuantity > DrawWay::MOST_COINS;
        }
    }
    return ways;
}

std::optional<int> getDrawsLeft(const OfferedGasha& gasha, const UserDataObject& user) {
    // A counter below zero is told as 0, since an empty result would mean no limit.
    const auto atLeastNone = [](int64_t count) {
        return static_cast<int>(std::max<int64_t>(count, 0));
    };
    const int64_t schedule = gasha.freeSchedule ? gasha.freeSchedule->uniqueId.value() : 0;
    switch (gasha.type) {
    case GashaType::Free: return atLeastNone(user.getFreeGachaRemainCount(schedule));
    case GashaType::Beginner:
        return atLeastNone(user.getBeginnerFreeGachaRemainCount("current_term", schedule));
    case GashaType::SuperJewel:
        // With a limit of 5 and 3 draws made, 2 are left. A drawLimit of 0 means none is set.
        if (gasha.gasha.drawLimit > 0) {
            return atLeastNone(
                gasha.gasha.drawLimit -
                UserDataManager::getInstance().getUserLimitedCountGachaCount(gasha.id()));
        }
        return std::nullopt;
    case GashaType::Rare:
        if (gasha.discount) {
            return atLeastNone(user.getDiscountGashaRemainCount(gasha.discount->uniqueId));
        }
        return std::nullopt;
    default: return std::nullopt;
    }
}
