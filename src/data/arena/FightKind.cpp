/*
 * Gathers what differs between the kinds of fight and builds the requests for them: the bodies
 * that open a fight, the calls that carry it on and the question whether it still exists.
 * Addresses and statuses come from one table, looked up by type. The same test of refusal sets up
 * a call and later judges its error, so both agree on which statuses end a fight.
 */
#include "data/arena/FightKind.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "data/deck/ArenaDecks.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

constexpr int kFirstRefusal = 400;
constexpr int kLastRefusal = 499;

// A match outlives all but the one status that says that it's over.
bool isRefused(FightType type, int status) {
    // These don't count as a refusal even where they lie in the range, so what is kept of the
    // fight survives them.
    constexpr int kForNow[]{HTTP_STATUS_NO_SESSION, HTTP_STATUS_TOO_SLOW, HTTP_STATUS_TOO_MANY,
                            HTTP_STATUS_NEWS_FIRST, HTTP_STATUS_NOT_NOW};
    return type == FightType::GrandParty ? status == HTTP_STATUS_WRONG
                                         : status >= kFirstRefusal && status <= kLastRefusal &&
                                               std::ranges::count(kForNow, status) == 0;
}

}  // namespace

const FightKind& FightKind::of(FightType type) {
    static const std::vector<int> kGone{HTTP_STATUS_WRONG, HTTP_STATUS_GONE};
    // The order is that of FightType, which counts from 1: type 1 is read from index 0, type 5
    // from index 4. A new type needs its entry at the matching spot. The last entry shares its
    // address with the first two and differs in its question for existence and its home.
    static const FightKind kinds[]{
        {"/zurovez_eraro_battles/",
         "/zurovez_eraro_battles/exist?user_zurovez_eraro_battle_id=", kGone, ArenaHome::Arena},
        {"/zurovez_eraro_battles/",
         "/zurovez_eraro_battles/exist?user_zurovez_eraro_battle_id=", kGone, ArenaHome::Arena},
        {"/zurovez_eraro_gp_matches/battle_",
         "/zurovez_eraro_gp_matches/exist?user_zurovez_eraro_gp_match_id=",
         {HTTP_STATUS_WRONG},
         std::nullopt},
        {"/trail_event_zurovez_eraro_battles/",
         "/trail_event_zurovez_eraro_battles/exist?user_zurovez_eraro_battle_id=", kGone,
         std::nullopt},
        {"/zurovez_eraro_battles/",
         "/assault_rumble_event/battles/exist?user_zurovez_eraro_battle_id=", kGone,
         ArenaHome::Event},
    };
    return kinds[static_cast<size_t>(type) - 1];
}

std::string getStartBody(const ArenaFightRecord& fight) {
    const bool isEvent = fight.getType() == FightType::Event;
    std::vector<JsonMember> members;
    // An event's opponent is named by a number of his own, any other by his user code.
    if (isEvent) {
        members.emplace_back("pirates_npc_user_id", fight.npcId);
    } else {
        members.emplace_back("user_code", fight.userCode);
    }
    if (fight.getType() == FightType::Rival) {
        members.emplace_back("zurovez_eraro_stage_id", fight.stageId);
    }
    // A negative deck means that none was chosen, and the key is left out.
    if (fight.deck >= 0) {
        const ArenaKind kind = isEvent ? ArenaKind::AssaultRumble : ArenaKind::Attack;
        members.emplace_back("activate_deck_position", ArenaDecks::getPosition(kind, fight.deck));
    }
    return jsonObject(members);
}

// Positions are sent counted from 1. A firstDeck of 0 gives party 1, and one equal to FIGHTS gives
// party 2. The deck is the one that the order sets for the current fight, so a 0 there is sent as
// 1.
std::string getStartBody(const GrandPartyMatch& match) {
    std::vector<JsonMember> members{
        {"user_code", match.rival.userCode},
        {"user_pirates_gp_party_position", match.firstDeck / GrandPartyMatch::FIGHTS + 1},
        {"deck_position", match.order[match.fight] + 1},
    };
    // 0 stands for a match without a number; it isn't sent.
    if (match.matchId != 0) {
        members.emplace_back("user_zurovez_eraro_gp_match_id", match.matchId);
    }
    return jsonObject(members);
}

ServerCall repeatedForFight(FightType type, const std::string& step, const std::string& body) {
    constexpr int kSilentTries = 2;
    ServerCall call{.path = FightKind::of(type).address + step,
                    .body = body,
                    .errorHandling = HTTPERROR_HANDLING_SELECT,
                    .statusHandling = {{HTTP_STATUS_NEWS_FIRST, HTTPERROR_HANDLING_CALLBACK},
                                       {HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_NOTICE},
                                       {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_NOTICE}},
                    .communicationHandling = HTTPERROR_HANDLING_SELECT,
                    .retries = kSilentTries,
                    .offersRetry = true};
    // Refusals go back to the caller instead of being offered for another try.
    // HTTP_STATUS_NEWS_FIRST is called back too without ending the fight, so callers must still
    // ask isFightRefused().
    for (int status = kFirstRefusal; status <= kLastRefusal; ++status) {
        if (isRefused(type, status)) {
            call.statusHandling[status] = HTTPERROR_HANDLING_CALLBACK;
        }
    }
    return call;
}

bool isFightRefused(FightType type, const RZHttpError& error) {
    return isRefused(type, error.getStatusCode());
}

// The status alone decides here: a good answer counts as success without being read, and
// goneStatuses name those that mean the fight is gone.
void fightStillExists(FightType type, int64_t number, RZHttpAgent& agent, SessionCallback done) {
    const FightKind& kind = FightKind::of(type);
    checkSession(
        agent, {.path = kind.existence + std::to_string(number), .needsReply = false},
        kind.goneStatuses, [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; }, std::move(done));
}
