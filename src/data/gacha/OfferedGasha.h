#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/models/master/shop/MstFreeGashaScheduleModel.h"
#include "db/models/master/shop/MstGashaDiscountScheduleModel.h"
#include "db/models/master/shop/MstGashaModel.h"

// How a gacha is drawn from; what that means stands in GashaKind.cpp.
enum class GashaType { Rare, SuperJewel, Friends, Free, Beginner, Ticket, Festival };

// A step of a gacha that changes from draw to draw.
struct GashaStep {
    int number = 0;  // counted from 1
    // Whose price and coins hold for just this draw; some steps only give something besides.
    std::optional<MstGashaModel> gasha;
    std::string picture;      // what it promises
    std::string giftPicture;  // what it gives besides
};

// A character that a gacha advertises.
struct RecommendedCharacter {
    int characterId = 0;
    int illustCharacterId = -1;
    int finalCharacterId = -1;  // what he can become; -1 without it
    std::string ribbon;
    int levelLimitBreaks = 0;
    int effectPencilStep = 0;
};

// A gacha as the player meets it just now. All that shows or draws it reads this.
struct OfferedGasha {
    GashaType type = GashaType::Rare;
    // The festival's is filled in from tables of its own.
    MstGashaModel gasha;
    // Only schedules with draws left.
    std::optional<MstFreeGashaScheduleModel> freeSchedule;
    std::optional<MstGashaDiscountScheduleModel> discount;
    std::vector<RecommendedCharacter> recommended;
    int64_t personalEnd = 0;  // of an offer to this player alone

    std::vector<GashaStep> steps;  // in their order; most gachas have none
    int nextStep = 1;
    int drawsDone = 0;  // as he is told before he draws

    int stones = 0;         // of the festival, which the player has
    std::string stoneType;  // that of the season
    uint64_t ticketId = 0;  // a gift in his inbox

    int64_t id() const { return gasha.uniqueId; }
    // Without those whom the master data don't know: nothing can be told of them.
    void recommend(std::vector<RecommendedCharacter> characters);
    // What it is without its free draws.
    GashaType getPaidType() const;
    bool isFestival() const { return type == GashaType::Festival; }
    bool isForJewels() const { return type == GashaType::Rare || type == GashaType::SuperJewel; }
    // The very next draw; null when it is like any other.
    const GashaStep* currentStep() const;
    // The first one from there on that is worth telling of.
    const GashaStep* comingStep() const;
    // The row whose price and coins hold for the next draw.
    const MstGashaModel& currentGasha() const;
};

namespace GashaOffers {

// What the bar lists: first those for jewels, then those for friend points.
std::vector<OfferedGasha> getAll(int64_t now);
std::vector<OfferedGasha> getForBeginners(int64_t now);
// A new player's first one.
std::optional<OfferedGasha> findForLesson(int64_t now);
// One of them, whatever it is offered for.
std::optional<OfferedGasha> find(int64_t gashaId, int64_t now);
// The same gacha as it is now; none when it has ended.
std::optional<OfferedGasha> renew(const OfferedGasha& gasha, int64_t now);
// By a ticket from the inbox.
std::optional<OfferedGasha> findForTicket(int64_t gashaId, uint64_t ticketId);

// Also while free draws are offered, which cost nothing.
bool hasDiscount(int64_t gashaId, int64_t now);
// A gacha whose free ten draws are used up isn't shown until there are others.
bool isUsedUp(int64_t gashaId, int64_t now);

// The one that the player saw last, which the bar opens on.
int64_t getLastSeen();
void setLastSeen(int64_t gashaId);

}  // namespace GashaOffers
