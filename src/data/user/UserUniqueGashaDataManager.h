#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>
#include <vector>

#include "db/models/AccountCache.h"
#include "db/models/master/shop/MstGashaModel.h"

// Gachas that the server offers to this player alone for a while.
class UserUniqueGashaDataManager final : private AccountCache {
public:
    static constexpr const char* GASHA_TYPE_TUTEE = "GachaAppearanceCondition::FinishTutee";
    static constexpr const char* GASHA_TYPE_COMEBACK = "GachaAppearanceCondition::Comeback";

    static UserUniqueGashaDataManager& getInstance();

    // Replaces all offers by those of a reply.
    void setData(yajl_val reply);

    bool isExistDataWithinUserUniquePeriod(int64_t gachaId, int64_t now) const;
    // Empty without an open offer.
    std::string getUserUniqueGashaTypeWithinPeriod(int64_t gachaId, int64_t now) const;
    // The following are 0 when there is none.
    int64_t getCurrentComebackGashaId(int64_t now) const;
    // Also when that time has passed.
    int64_t getEndTimeSeconds(int64_t gachaId) const;
    // When the first of the open offers ends.
    int64_t getMostRecentEndTimeSeconds() const;

    // What the player may draw for jewels and super jewels.
    std::vector<MstGashaModel> getAvailableRareGashaModels(int64_t now) const;

private:
    struct Offer {
        int64_t gachaId;
        int64_t end;
        std::string type;
    };

    void empty() override { m_offers.clear(); }
    const Offer* findOpen(int64_t gachaId, int64_t now) const;

    std::vector<Offer> m_offers;
};
