/*
 * Asks the server to settle the unfinished fights of the arena or its event, and keeps for each of
 * the two the last result that held anything. settle() names the fight whose number setBrokenOff()
 * stored, reads the reply into the kept settlement, clears that number, and fetches the rewarded
 * items before the caller hears the result. What get() returns is therefore shared: a reply that
 * settles nothing leaves an earlier result in place.
 */
#include "data/arena/Settlement.h"

#include <iterator>
#include <utility>

#include "data/arena/ChallengeRewards.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "db/models/AccountCache.h"
#include "db/models/user/RecoverModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

// The rows stand in the order of ArenaHome, whose value is the index here and in the kept
// settlements. A new home needs its row at the same position, or rowOf() reads past the end.
constexpr struct {
    const char* path;
    RecoverModel::RECOVER_RECODE_IDX brokenOff;
} kHomes[]{
    {"/zurovez_eraro/lose_unfinished", RecoverModel::ZUROVEZ_ERARO_BATTLE_MAINTENANCE},
    {"/assault_rumble_event/battles/lose_unfinished", RecoverModel::ASSAULT_RUMBLE_MAINTENANCE},
};

const auto& rowOf(ArenaHome home) {
    return kHomes[static_cast<size_t>(home)];
}

class KeptSettlement final : public AccountCache {
public:
    Settlement of[std::size(kHomes)];

private:
    void empty() override {
        for (Settlement& settlement : of) {
            settlement = {};
        }
    }
};

Settlement readSettlement(const JsonTree& reply) {
    constexpr int kInvalid = 3;
    const ServerObject root(reply);
    const auto number = [&root](const char* name) { return static_cast<int>(root.integer(name)); };
    // One null among the three is enough to say that there was no fight; the stage must also be
    // present.
    const bool isNothing = root.isNull("zurovez_eraro_stage_id") ||
                           root.isNull("pirates_add_ranking_point") ||
                           root.isNull("pirates_add_ticket");
    Settlement settlement{
        .stageId = number("zurovez_eraro_stage_id"),
        .points = number("pirates_add_ranking_point"),
        .tickets = number("pirates_add_ticket"),
        .gifts = takeGifts(reply),
        .isInvalid = root.integer("result_type") == kInvalid,
        .hasFight = root.has("zurovez_eraro_stage_id") && !isNothing,
    };
    if (settlement.hasFight) {
        settlement.rewardIds = rizud::alt_json::readIds(
            root.object("rewards").member("zurovez_eraro_challenge_reward_ids"));
    }
    return settlement;
}

}  // namespace

Settlement& Settlement::get(ArenaHome home) {
    static KeptSettlement kept;
    return kept.of[static_cast<size_t>(home)];
}

void Settlement::settle(ArenaHome home, RZHttpAgent& agent, AsyncCallback done) {
    const int64_t brokenOff = getBrokenOff(home);
    const auto read = [home](const JsonTree& reply) {
        Settlement settlement = readSettlement(reply);
        // Only an object as the reply clears the number. After anything else it stays stored, and
        // the next settlement names the same fight again.
        if (YAJL_IS_OBJECT(static_cast<yajl_val>(reply))) {
            setBrokenOff(home, 0);
        }
        // An empty settlement doesn't replace one that the player wasn't told of yet.
        if (settlement.hasFight || settlement.isInvalid || !settlement.gifts.empty()) {
            get(home) = std::move(settlement);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const auto end = [home, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, result);
            return;
        }
        // The ids come from the kept settlement, which may be an earlier one if this reply was
        // empty. Whether the items arrive makes no difference to the caller, since the settlement
        // itself is already kept.
        fetchRewardedItems(get(home).rewardIds, {}, same, [done](RZHttpAgent& agent, ASYNC_RESULT) {
            done(agent, ASYNC_RESULT_SUCCESS);
        });
    };
    const std::string body =
        brokenOff ? rizud::alt_json::jsonObject({{"maintenance_battle_id", brokenOff}}) : "";
    callServerForGifts(agent, {.path = rowOf(home).path, .body = body}, read, end);
}

int64_t Settlement::getBrokenOff(ArenaHome home) {
    const JsonTree record(RecoverModel::load(rowOf(home).brokenOff).data);
    return ServerObject(record).integer("battle_id");
}

// Clearing writes a record with 0 instead of removing it. Each home has its own record index, so
// the two don't overwrite each other.
void Settlement::setBrokenOff(ArenaHome home, int64_t number) {
    RecoverModel record{rowOf(home).brokenOff};
    record.data = rizud::alt_json::jsonObject({{"battle_id", number}});
    record.version = KorvelCommon::m_application_version;
    record.save(true);
}
