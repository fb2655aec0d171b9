#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/errand/BonusParser.h"
#include "db/models/master/home/MstSnsCampaignPostPositionModel.h"
#include "net/http/ServerCall.h"

// The creature of a campaign, which sits on a few islands each day. Whoever catches it gets a gift.
namespace CampaignCatch {

// The one at an island of a sea, and the one on an area's own map; nothing when he has caught all
// of today's.
std::optional<MstSnsCampaignPostPositionModel> find(int mapId, int areaId, int64_t now);
std::optional<MstSnsCampaignPostPositionModel> findInArea(int areaId, int64_t now);
std::string pictureOf(const MstSnsCampaignPostPositionModel& place, int64_t now);

// Tells the server, unless its gift is open already. From then on the gift waits, also for the next
// start.
void report(RZHttpAgent& agent, int placeId, AsyncCallback done);
void letGo();
// Where a gift still waits for the player's answer.
std::optional<int> getOpenPlace();

struct Gift {
    QuestResult::REWARD_KIND kind;
    int64_t id = 0;
    int64_t quantity = 1;
};
// Nothing without an answer; the gift may have come then all the same, which hasCome() tells once
// the player was fetched.
void take(RZHttpAgent& agent, int placeId,
          std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<Gift>)> done);
bool hasCome(int placeId);

}  // namespace CampaignCatch
