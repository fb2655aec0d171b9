#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "db/master/MstErrand.h"

// Missions that the player clears for bonuses.
class MstErrandModel : public masterdb7::MstErrand {
public:
    using MstErrand::MstErrand;

    static constexpr const char* ERRAND_TYPE_QUESTDECK_INVITATION = "Errand::QuestDeck::Invitation";

    static std::optional<MstErrandModel> getErrand(int64_t errandId);
    // -1 for an unknown errand.
    static int64_t getErrandParentId(int64_t errandId);
    static bool hasErrandGroup(int64_t groupId);
    static std::vector<MstErrandModel> getAllImageErrands();

    // With the friend in it who invited the player, as "code:nickname".
    std::string getTitleWithReplace(const std::string& inviter) const;
    std::string getDescriptionWithReplace(const std::string& inviter) const;
};
