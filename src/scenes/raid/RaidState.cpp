/*
 * Turns the server's reply into a RaidState, joining it with the master data. Numbers are forced
 * into usable ranges while being read, and moments that mean nothing become 0. readRaidState()
 * calls readRaidBoss() for each listed boss, while takeCounts() can also renew the counts alone.
 */
#include "scenes/raid/RaidState.h"

#include <algorithm>
#include <cmath>

#include "db/models/master/raid/MstVinclaBattleEventQuestModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::ValueMediator;

namespace {

double readRate(const ServerObject& json, const char* name) {
    const double rate = ValueMediator::asDouble(json.member(name), 0);
    // Checked for being finite before clamping, since clamp() would let NaN through. A rate of 1.7
    // becomes 1, and NaN or a missing value becomes 0.
    return std::isfinite(rate) ? std::clamp(rate, 0.0, 1.0) : 0;
}

// A moment in seconds; what is no call has the unset time.
int64_t readMoment(const ServerObject& json, const char* name) {
    const int64_t moment = json.integer(name);
    // Zero, negative values and the unset time all end as 0, so a later test for more than 0 is
    // enough to find a real moment.
    return moment <= 0 || moment == UtilityForDateTime::getUnsetTime() ? 0 : moment;
}

}  // namespace

// Measured against the clock at each call, so the answer can change without a new reply.
bool RaidState::isRunning() const {
    return isOpen(Clock::wallSeconds(), event);
}

void RaidState::takeCounts(const ServerObject& counts) {
    const auto number = [&counts](const char* name) {
        // Clamped as a 64-bit number before the cast, so a huge count can't wrap: 5,000,000,000
        // becomes 999,999,999, which fits an int.
        return static_cast<int>(std::clamp<int64_t>(counts.integer(name), 0, 999'999'999));
    };
    coins = number("vincla_boss_ticket_count");
    superCoins = number("vincla_super_boss_ticket_count");
    tickets = number("vincla_event_gacha_ticket_count");
}

int64_t RaidState::getEarliestCall() const {
    int64_t earliest = 0;
    for (const Quest::RaidBoss& boss : bosses) {
        // Zero stands for "none yet" in the result and for "no call" in a boss, so it must be kept
        // out of the comparison. Bosses with 0, 500 and 300 give 300.
        if (boss.requestExpiredAt > 0 && (earliest == 0 || boss.requestExpiredAt < earliest)) {
            earliest = boss.requestExpiredAt;
        }
    }
    return earliest;
}

// The reply names the quest, but the event and boss ids come from its master row. Without a row
// there is no boss, and readRaidState() leaves him out of the list.
std::optional<Quest::RaidBoss> readRaidBoss(const ServerObject& json) {
    const int eventQuestId = static_cast<int>(json.integer("vincla_battle_event_quest_id", -1));
    const auto* const row = masterRow<MstVinclaBattleEventQuestModel>(eventQuestId);
    if (!row) {
        return std::nullopt;
    }
    const auto number = [&json](const char* name, int fallback = 0) {
        return static_cast<int>(json.integer(name, fallback));
    };
    Quest::RaidBoss boss;
    boss.userBossId = json.id("id");
    boss.eventId = row->vinclaBattleEventId;
    boss.eventQuestId = eventQuestId;
    boss.bossId = row->vinclaBattleEventBossId;
    boss.level = std::max(number("level", 1), 1);
    // Read before the health, which it limits, and at least 1 so that the clamp's upper bound
    // can't fall below its lower one. With a maximum of 100, a health of 120 becomes 100 and -5
    // becomes 0; a missing health counts as 1, not as defeated.
    boss.maxHealth = std::max<int64_t>(json.integer("max_hp", 1), 1);
    boss.health = std::clamp<int64_t>(json.integer("current_hp", 1), 0, boss.maxHealth);
    boss.requestExpiredAt = readMoment(json, "send_request_expired_at");
    boss.requestedAt = readMoment(json, "vincla_requested_at");
    boss.allRequestsExpired = json.flag("all_vincla_request_expired");
    boss.allRequestsLost = json.flag("all_vincla_request_lose");
    boss.rewardSuperBossTicketCount = number("reward_super_boss_ticket_count", 1);
    boss.additionalLevel = number("additional_level");
    boss.trademarkAfterLevelUp = number("after_level_up_boss_trademark");
    for (const yajl_val entry : json.items("stamina_trademarks")) {
        const ServerObject range(entry);
        boss.staminaTrademarks.push_back({static_cast<int>(range.integer("trademark_id")),
                                          readRate(range, "rate_bottom"),
                                          readRate(range, "rate_top")});
    }
    return boss;
}

std::optional<RaidState> readRaidState(int eventId, const ServerObject& reply) {
    const auto event = MstVinclaBattleEventModel::FindById(eventId);
    // Both the event's master data and the player's own part of the reply are required; the fields
    // read further down may be missing.
    if (!event || !YAJL_IS_OBJECT(reply.member("user_vincla_battle_event"))) {
        return std::nullopt;
    }
    RaidState state;
    state.event = *event;
    state.takeCounts(reply.object("user_vincla_battle_event"));
    // The order of the two names gives the order in bosses: the player's own come first, then his
    // alliance's.
    for (const char* const list :
         {"user_vincla_battle_event_bosses", "alliance_vincla_battle_event_bosses"}) {
        for (const yajl_val entry : reply.items(list)) {
            if (auto boss = readRaidBoss(ServerObject(entry))) {
                state.bosses.push_back(std::move(*boss));
            }
        }
    }
    const auto skippable = rizud::alt_json::readIds(reply.member("skippable_quest_ids"));
    // The set drops repeated ids.
    state.skippable = {skippable.begin(), skippable.end()};
    // A negative interval becomes 0, that is, no wait.
    state.interval = std::max<int64_t>(reply.integer("sync_vincla_request_interval_time"), 0);
    state.helpsFrom = readMoment(reply, "next_request_battle_enable_at");
    state.allianceName = reply.text("alliance_name");
    state.hasJustJoined = reply.flag("joined_alliance");
    state.notices = readRaidNotices(eventId, reply);
    return state;
}
