#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

// What the server still wants the player to be told of the arena's season: that a part of it has
// ended or begun.
struct ArenaChange {
    enum class Status { None, SeasonEnd, PhaseEnd, SeasonStart, PhaseStart };

    Status status = Status::None;
    int currentStageId = 0;
    int lastStageId = 0;
    // In the last stage; -1 for none.
    int ranking = -1;
    std::vector<int64_t> rewardIds;
    bool isInFinal = false;
    int gradeId = 0;
    int highestGradeBefore = 0;
    bool isNewHighestGrade = false;

    // Tells this change from others.
    std::string getKey() const;
    // Whether the player was told on this device, also by a run whose receipt was lost.
    bool wasTold() const;
    void noteTold() const;

    bool isEnd() const { return status == Status::SeasonEnd || status == Status::PhaseEnd; }

    static const ArenaChange& get();
    static void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    // Tells the server that it was shown. The reply brings the next change, if there is one.
    static void confirm(RZHttpAgent& agent, AsyncCallback done);
};
