/*
 * Gives access to gachas by means of payment, by type or by id. The lookups for rare, friend and
 * super jewel gachas pass their point name on to createCurrentGasha() or createCurrentGashas(), so
 * they share one filter and one order. Callers pass the moment in, and the same moment should go
 * to related calls so that their results agree. The is...() methods classify a record already
 * loaded, from its own fields.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstGasha.h"

// The gachas. Lists come in their order of display; some are only for players who have an offer.
class MstGashaModel : public masterdb6::MstGasha {
public:
    using MstGasha::MstGasha;

    // What they are paid with.
    static constexpr const char* RARE_POINT_NAME = "DPOINT";
    static constexpr const char* FRIEND_POINT_NAME = "FELLOWSHIP";
    static constexpr const char* TICKET_POINT_NAME = "TICKET";
    static constexpr const char* STEP_UP_POINT_NAME = "STEP";
    static constexpr const char* SUPER_JEWEL_POINT_NAME = "SUPERJEWEL";

    // The row that createDefaultFriendGasha() loads, and so the fallback of both friend lookups.
    static constexpr int DEFAULT_FRIEND_GASHA_ID = 1;
    static constexpr int DEFAULT_RARE_GASHA_ID = 2;

    // The first of what createCurrentGashas() would list for the same arguments, or nothing if
    // that list is empty.
    static std::optional<MstGashaModel> createCurrentGasha(const std::string& pointName,
                                                           bool excludesConditional, int64_t now);
    static std::vector<MstGashaModel> createCurrentGashas(const std::string& pointName,
                                                          bool excludesConditional, int64_t now);

    // There is always one to be paid with friend points.
    static std::optional<MstGashaModel> createCurrentFriendGasha(bool excludesConditional,
                                                                 int64_t now);
    // Holds just the default gacha when no other friend gacha is current, and is empty only if
    // that row is missing too.
    static std::vector<MstGashaModel> createCurrentFriendGashas(bool excludesConditional,
                                                                int64_t now);
    // Doesn't check whether the gacha is enabled or open.
    static std::optional<MstGashaModel> createDefaultFriendGasha() {
        return createGashaFromId(DEFAULT_FRIEND_GASHA_ID);
    }
    static std::optional<MstGashaModel> createCurrentRareGasha(bool excludesConditional,
                                                               int64_t now) {
        return createCurrentGasha(RARE_POINT_NAME, excludesConditional, now);
    }
    static std::vector<MstGashaModel> createCurrentRareGashas(bool excludesConditional,
                                                              int64_t now) {
        return createCurrentGashas(RARE_POINT_NAME, excludesConditional, now);
    }
    static std::vector<MstGashaModel> createCurrentSuperJewelGashas(bool excludesConditional,
                                                                    int64_t now) {
        return createCurrentGashas(SUPER_JEWEL_POINT_NAME, excludesConditional, now);
    }

    // The record has prices, draw count and banner replaced, so it differs from what
    // createGashaFromId() loads for the same id.
    static std::optional<MstGashaModel> createTutorialGasha(int64_t now);
    static std::vector<MstGashaModel> createBeginnerFreeGasha(int64_t now);
    static std::optional<MstGashaModel> createGashaFromId(int64_t gashaId);

    // Looks at the period alone, not at Enable or the type.
    bool inCurrent(int64_t now) const;
    bool isZandor() const { return zandor; }
    // Needs both the rare point name and more than one draw in a row: a count of 10 qualifies, a
    // count of 1 doesn't.
    bool isMultipleRareGasha() const {
        return pointName == RARE_POINT_NAME && continuousTryCount > 1;
    }
    bool isMultipleSuperJewelGasha() const {
        return pointName == SUPER_JEWEL_POINT_NAME && continuousTryCount > 1;
    }
    // For the first time through the steps of a gacha.
    bool isOnlyFirstGasha() const { return gashaType == "Gacha::Step::OnlyFirst"; }
    bool isTutorialGasha() const { return gashaType == TUTORIAL_TYPE; }
    bool isBeginnerFreeGasha() const { return gashaType == BEGINNER_FREE_TYPE; }

private:
    // Used both in the queries and in the checks on a record, so the two can't drift apart. They
    // must match the table's type strings exactly.
    static constexpr const char* TUTORIAL_TYPE = "Gacha::Tutorial";
    static constexpr const char* BEGINNER_FREE_TYPE = "Gacha::Emulation::BeginnerFree";
};
