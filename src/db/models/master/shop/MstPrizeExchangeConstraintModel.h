#pragma once

#include "db/master/MstPrizeExchangeConstraint.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// When something is on sale in an exchange store, and how often a player may have it.
class MstPrizeExchangeConstraintModel : public masterdb8::MstPrizeExchangeConstraint {
public:
    using MstPrizeExchangeConstraint::MstPrizeExchangeConstraint;

    // By the store's type (MstPrizeExchangeModel::STORE_TYPE_NORMAL).
    static std::vector<MstPrizeExchangeConstraintModel> getCurrentExchangeConstraints(
        int64_t now, const std::string& storeType) {
        return findRows<MstPrizeExchangeConstraintModel>(StoreType == storeType &&
                                                         isOpen<MstPrizeExchangeConstraint>(now))
            .all();
    }
    // Whether it is on sale now or not.
    static std::optional<MstPrizeExchangeConstraintModel> createPrizeExchangeConstraint(
        int exchangeId) {
        return findRows<MstPrizeExchangeConstraintModel>(PrizeExchangeId == exchangeId).first();
    }
};
