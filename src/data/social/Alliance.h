#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/social/AllianceData.h"
#include "data/social/FriendData.h"
#include "framework/json/JsonTree.h"

enum class AllianceRole : int { None, Captain, SubCaptain, Member };
constexpr bool isOfficer(AllianceRole role) {
    return role == AllianceRole::Captain || role == AllianceRole::SubCaptain;
}

// A member of an alliance, or who asks to become one.
struct AllianceMember {
    // For an applicant the id of his request, not his own.
    int64_t id = 0;
    FriendData player;
    AllianceRole role = AllianceRole::None;
    std::string profile;

    // ---- in a raid ----
    int64_t raidPoints = 0;
    int rescues = 0;
    int battles = 0;
    // ---- in the alliances' arena event; -1 for who hasn't taken part ----
    int64_t score = -1;
    int eventLevel = -1;
    int wins = -1;
    // In the event's order; 0 for none.
    int place = 0;

    bool isSelf() const;

    static AllianceMember read(yajl_val member);
    // From the list of the arena event, which tells it otherwise.
    static AllianceMember readOfEvent(yajl_val member);
};

// Places by points: equal ones share a place, and the next one follows at once.
void placeByRaidPoints(std::vector<AllianceMember>& members);
// Sorts them by their scores; after two who share a place the next one is left out.
void placeByScore(std::vector<AllianceMember>& members);

// An alliance as a line in a list.
struct AllianceLine {
    static constexpr int MOST_MEMBERS = 10;

    AllianceData data;
    std::string description;
    bool isOpenToAll = false;  // takes in whoever asks
    int memberCount = 0;
    int64_t createdAt = 0;
    int64_t bountyUpdatedAt = 0;
    int64_t textsUpdatedAt = 0;

    static AllianceLine read(yajl_val alliance);
};

// All about one alliance.
struct Alliance {
    AllianceLine line;
    std::string message;
    int64_t messageUpdatedAt = 0;
    std::vector<AllianceMember> members;
    // Of the player who asks.
    AllianceRole role = AllianceRole::None;
    bool isChatReadOnly = false;
    int64_t latestRequestAt = 0;  // 0 for none
    // The one that he has asked to take him in.
    std::optional<AllianceLine> requested;

    // Nothing when the reply tells of none.
    static std::optional<Alliance> read(yajl_val reply);
};
