#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <vector>

#include "db/master/MstPrizeExchange.h"
#include "db/models/master/shop/MstPrizeExchangeConstraintModel.h"

// What all exchange stores sell.
class MstPrizeExchangeModel : public masterdb8::MstPrizeExchange {
public:
    using MstPrizeExchange::MstPrizeExchange;

    static constexpr const char* STORE_TYPE_NORMAL = "PrizeExchange::Normal";
    static constexpr const char* STORE_TYPE_BATTLE_ROYALE = "PrizeExchange::BattleRoyale";
    static constexpr const char* STORE_TYPE_MAP_GAME_EVENT = "PrizeExchange::MapGame";
    static constexpr const char* STORE_TYPE_ZUROVEZ_ERARO = "PrizeExchange::ZurovezEraro";
    static constexpr const char* STORE_TYPE_GASHA_COIN_RED = "PrizeExchange::GachaCoinRed";
    static constexpr const char* STORE_TYPE_GASHA_COIN_SILVER = "PrizeExchange::GachaCoinSilver";
    static constexpr const char* STORE_TYPE_VINCLA_PROOF = "PrizeExchange::VinclaProof";
    static constexpr const char* STORE_TYPE_JEWEL = "PrizeExchange::Jewel";
    static constexpr const char* STORE_TYPE_TRAIL = "PrizeExchange::TrailEvent";

    using StoreTypes = std::initializer_list<const char*>;

    struct Offer;

    enum GASHA_COIN_TYPE { GASHA_COIN_TYPE_NONE, GASHA_COIN_TYPE_RED, GASHA_COIN_TYPE_SILVER };

    // What is on sale in one or several stores, in order of display. Some stores sell for one
    // event.
    static std::vector<Offer> getCurrentExchanges(int64_t now, StoreTypes storeTypes,
                                                  std::optional<int64_t> eventId = std::nullopt);

    // When the next sale begins and ends, and when the newest running one began; the unset time for
    // none.
    static int64_t getNextStart(int64_t now, StoreTypes storeTypes);
    static int64_t getNextEnd(int64_t now, StoreTypes storeTypes);
    static int64_t getLastStart(int64_t now, StoreTypes storeTypes);

    static std::optional<MstPrizeExchangeModel> createPrizeExchangeModel(int exchangeId);
    // Whether the stores have anything at all, on sale or not.
    static bool hasMapGameExchanges();
    static bool hasZurovezEraroExchanges();

    GASHA_COIN_TYPE getGashaCoinType() const;
};

struct MstPrizeExchangeModel::Offer {
    MstPrizeExchangeModel exchange;
    // Nothing for what is always on sale.
    std::optional<MstPrizeExchangeConstraintModel> constraint;
};
