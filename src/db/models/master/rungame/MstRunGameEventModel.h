#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstRunGameEvent.h"

// The events of the run mini-game. A new stage opens every week, for some hours.
class MstRunGameEventModel : public masterdb9::MstRunGameEvent {
public:
    using MstRunGameEvent::MstRunGameEvent;

    static std::optional<MstRunGameEventModel> findRunGameEventModelByEventId(int64_t eventId);

    // Both belong to the stage.
    int64_t getStageStart(int64_t stage) const;
    int64_t getStageEnd(int64_t stage) const;
    // 0, or false, for an unknown event.
    static int64_t getStartDate(int64_t eventId, int64_t stage);
    static int64_t getEndDate(int64_t eventId, int64_t stage);
    static bool isPeriodHolding(int64_t eventId, int64_t stage, int64_t now);

    // What the game must have loaded before it starts: one for each enemy that can appear.
    static std::vector<int64_t> getNeedCharacterIds(int64_t eventId);
    static std::vector<std::string> getBackgroundPrefixes(int64_t eventId);

    // -1 for an unknown event.
    static int64_t getShareMessageGroup(int64_t eventId);
    static int getRankConditionGroup(int64_t eventId);

    std::vector<int64_t> parsePlacementPatternIds() const;
    std::vector<int64_t> parseComboRateIds() const;
};
