/*
 * Sends the report of a decided fight and moves the match on by the answer. The outcome is shared
 * by the reader, the judge and the final callback, so it lives until the call is over. A read
 * result either forgets the match or keeps it with the next fight due, before the caller hears of
 * it.
 */
#include "data/arena/GrandPartyOutcome.h"

#include <memory>
#include <utility>

#include "data/arena/ArenaOpponents.h"
#include "data/arena/FightKind.h"
#include "framework/json/ServerObject.h"

void GrandPartyOutcome::report(const GrandPartyMatch& match, RZHttpAgent& agent, Callback done) {
    const auto outcome = std::make_shared<GrandPartyOutcome>();
    outcome->match = match;
    const auto read = [outcome](const JsonTree& reply) {
        const ServerObject root(reply);
        const auto result = static_cast<int>(root.integer("result_type"));
        // Leaves before anything is changed, so the kept match still holds its report and can send
        // it again.
        if (result != GrandPartyMatch::WON && result != GrandPartyMatch::LOST) {
            return ASYNC_RESULT_FAILURE;
        }
        const int64_t end = root.integer("gp_match_result_type");
        outcome->own = ArenaOpponents::readParty(root.member("ally"));
        outcome->other = ArenaOpponents::readParty(root.member("enemy"));
        outcome->isWon = result == GrandPartyMatch::WON;
        GrandPartyMatch& going = outcome->match;
        going.results[going.fight] = result;
        going.openFight = {};
        // The third fight ends the match whatever the server says: 2 + 1 = 3. So the index below
        // is raised to 2 at most, which isValid() demands.
        outcome->hasMatchEnded = end == 1 || end == 2 || going.fight + 1 == GrandPartyMatch::FIGHTS;
        if (outcome->hasMatchEnded) {
            GrandPartyMatch::forget();
        } else {
            ++going.fight;
            going.keep();
        }
        return ASYNC_RESULT_SUCCESS;
    };
    // Assumed until the judge sees an HTTP error. A result that was read leaves it true as well,
    // so it tells something only after a failure.
    outcome->isUnreadable = true;
    const auto judge = [outcome](const RZHttpError& error) {
        outcome->isUnreadable = false;
        outcome->isMatchGone = isFightRefused(FightType::GrandParty, error);
        if (outcome->isMatchGone) {
            GrandPartyMatch::clear();
        }
        return judgeNews(error);
    };
    ServerCall call = repeatedForFight(FightType::GrandParty, "finish", match.openFight.report);
    call.judge = judge;
    callServer(agent, call, ReplyReader(read),
               [outcome, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *outcome);
               });
}
