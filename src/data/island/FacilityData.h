#pragma once

#include <cstdint>
#include <string>

#include "db/models/master/home/MstFacilityModel.h"

// One of the facilities on the player's island. Those for items fill their stock with time; daily
// ones can be used once a day.
struct FacilityData {
    static constexpr int MAX_LEVEL = 35;

    explicit FacilityData(const MstFacilityModel& facility);

    bool isBuilt() const { return level > 0; }
    bool isMaxLevel() const { return level >= MAX_LEVEL; }
    void setLevelUpData(int newLevel);

    // An animation; it grows with the level.
    std::string getPicture(int ofLevel) const;
    int getNowStockCount() const;
    // Until there is more; -1 for a facility without stock.
    int64_t getRemainSecondToRecieve() const;
    bool isAcceptanceDailyType() const;
    // Whether there is something that is worth the way.
    bool isAcceptable() const;

    int64_t facilityId;
    uint64_t userFacilityId = 0;
    int level = 0;
    // When the stock is full, or when the daily one can be used again.
    int64_t maxStockTime = 0;
    MstFacilityModel::FACILITY_TYPE type;
    int maxStock;
    int x;  // from the island's middle
    int y;
    std::string name;
    std::string gift;             // the picture of what it gives
    std::string lockCpuNickname;  // whom to beat in the arena for it
    // Of its level, or of the first one.
    std::string description;
    int64_t interval = 0;
    int quantity = 0;
    // What the next level takes; -1 while unknown.
    int requiredPiratesGradeId = -1;
    int requiredZurovezEraroTicket = -1;
};
