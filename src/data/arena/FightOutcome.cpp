/*
 * Sends the report of a decided fight, reads the server's result and credits what it gives. One
 * shared outcome goes through all the steps: an error is judged or a reply is read, and the end of
 * the call then passes the outcome on, after fetching the rewarded items if all went well. The
 * kept record of the fight is cleared when the result has been read, when the server refuses the
 * fight, or when maintenance hands it over to a settlement. Otherwise it stays, so that the report
 * can be sent again.
 */
#include "data/arena/FightOutcome.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/ChallengeRewards.h"
#include "data/arena/FightKind.h"
#include "data/character/CharacterDataManager.h"
#include "data/deck/ArenaDeck.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

namespace {

int number(const ServerObject& object, const char* name, int fallback = 0) {
    return static_cast<int>(object.integer(name, fallback));
}

// Their positions only tell the order; gaps close up.
std::vector<FightOutcome::Member> arrange(std::vector<FightOutcome::Member> members) {
    // Stable, so that members with the same position keep the order of the reply.
    std::ranges::stable_sort(members, {}, &FightOutcome::Member::position);
    std::vector<FightOutcome::Member> places(ArenaDeck::PLACES);
    int main = 0;
    int reserve = ArenaDeck::MAIN_PLACES;
    for (const FightOutcome::Member& member : members) {
        // Positions 1 to MAIN_PLACES fought; all others, 0 included, are reserves. With five main
        // places, positions 2, 4 and 7 end up at places 0, 1 and 5. Members beyond the room of
        // their group are dropped, and places left over keep the character id 0.
        const bool isMain = member.position >= 1 && member.position <= ArenaDeck::MAIN_PLACES;
        int& place = isMain ? main : reserve;
        if (place < (isMain ? ArenaDeck::MAIN_PLACES : ArenaDeck::PLACES)) {
            places[place++] = member;
        }
    }
    return places;
}

// The power isn't in what is read here; it comes from the record of the fight.
FightOutcome::Side readSide(const ServerObject& side, int power) {
    std::vector<FightOutcome::Member> members;
    for (const yajl_val value : side.items("deck_characters_status")) {
        const ServerObject member(value);
        members.push_back(
            {.position = number(member, "position"),
             .characterId = number(member, "character_id"),
             .level = number(member, "level", 1),
             .levelLimitBreaks = number(member, "level_limit_break_composition_count"),
             .hasFallen = member.flag("dead")});
    }
    return {.name = side.text("nickname"),
            .power = power,
            .rankingBefore = number(side, "before_ranking"),
            .rankingAfter = number(side, "after_ranking"),
            .members = arrange(std::move(members))};
}

// A missing factor becomes 1, the neutral value, and not 0.
float factor(const ServerObject& score, const char* name) {
    const yajl_val value = score.member(name);
    return YAJL_IS_NUMBER(value) ? static_cast<float>(YAJL_GET_DOUBLE(value)) : 1.0f;
}

FightOutcome::Score readScore(const ServerObject& score) {
    return {.damage = score.integer("damage_score"),
            .health = score.integer("stamina_score"),
            .total = score.integer("total_score"),
            .levelFactor = factor(score, "level_bonus_coefficient"),
            .characterFactor = factor(score, "character_coefficient"),
            .winFactor = factor(score, "defeat_bonus_coefficient"),
            .isRecord = score.flag("new_record"),
            .level = number(score, "level"),
            .eventId = score.integer("assault_rumble_event_id")};
}

FightOutcome readOutcome(const JsonTree& reply, const ArenaFightRecord& fight) {
    constexpr int kWon = 1;
    const ServerObject root(reply);
    const ServerObject rewards = root.object("rewards");
    return {.own = readSide(root.object("ally"), fight.ownPower),
            .other = readSide(root.object("enemy"), fight.otherPower),
            .isWon = number(root, "result_type") == kWon,
            .kind = root.has("battle_type") ? readFightType(root.integer("battle_type"))
                                            : fight.getType(),
            .pointsAdded = number(root, "pirates_add_ranking_point"),
            .points = number(root, "pirates_ranking_point"),
            .ticketsAdded = number(root, "pirates_add_ticket"),
            .tickets = number(root, "pirates_ticket"),
            .bonusForWinsInARow = number(root, "consecutive_win_bonus"),
            .winsInARow = number(root, "consecutive_win_count"),
            .grade = number(root, "pirates_grade_id"),
            .isInPeriod = root.flag("in_battle_period"),
            .isRivalMatchUnlocked = root.flag("rival_match_unlocked"),
            .challengeRewardIds =
                rizud::alt_json::readIds(rewards.member("zurovez_eraro_challenge_reward_ids")),
            .computerRewardIds = rizud::alt_json::readIds(rewards.member("pirates_cpu_reward_ids")),
            .score = readScore(root.object("assault_rumble_score"))};
}

// Not for fights on a trail, which has figures of its own.
void credit(const JsonTree& reply, const FightOutcome& outcome) {
    const ServerObject root(reply);
    // Without this check a reply that leaves the tickets out would set the player's count to 0,
    // the fallback in the outcome.
    if (root.has("pirates_ticket")) {
        HeldTickets::arenaTickets().set(outcome.tickets);
    }
    ArenaPlayer::Standing& standing = ArenaPlayer::getInstance().change();
    standing.points = outcome.points;
    standing.ranking = outcome.own.rankingAfter;
    standing.winsInARow = outcome.winsInARow;
    for (const yajl_val character : root.items("user_characters")) {
        CharacterDataManager::addNewHoldCharacter(character);
    }
    if (const yajl_val most = root.member("max_plus_value"); YAJL_IS_OBJECT(most)) {
        UserCurrencies::saveMaxPlusValue(most);
    }
}

// The next settlement names what maintenance has broken off. A lesson's fight is reported again.
bool endAfterError(const ArenaFightRecord& fight, const RZHttpError& error) {
    // Tells only whether the fight was refused, but also clears the record when maintenance has
    // broken it off.
    const int status = error.getStatusCode();
    const auto home = FightKind::of(fight.getType()).home;
    const bool isRefused = isFightRefused(fight.getType(), error);
    // Kinds without a home, such as a grand party, can't be noted for a settlement, so their
    // record outlasts maintenance. An event's fight is noted at once, one of the arena only when
    // all lessons are done.
    const bool isBrokenOff = (status == HTTP_STATUS_MAINTENANCE || status == HTTP_STATUS_CLOSED) &&
                             home && (home == ArenaHome::Event || ArenaLessons::areAllDone());
    if (isBrokenOff) {
        // This must come before the record is cleared, since from then on the settlement alone
        // knows the fight's number.
        Settlement::setBrokenOff(*home, fight.number);
    }
    if (isBrokenOff || isRefused) {
        ArenaFightRecord::clear();
    }
    return isRefused;
}

}  // namespace

void FightOutcome::report(const ArenaFightRecord& fight, RZHttpAgent& agent, Callback done) {
    // Shared, because the callbacks below may run after this method has returned.
    const auto outcome = std::make_shared<FightOutcome>();
    const auto read = [outcome, fight](const JsonTree& reply) {
        // 1 is a win and 2 a defeat, as in the report. Anything else is no result: nothing is
        // credited and the record stays.
        const int64_t result = ServerObject(reply).integer("result_type");
        if (result != 1 && result != 2) {
            return ASYNC_RESULT_FAILURE;
        }
        *outcome = readOutcome(reply, fight);
        // Before credit(): its totals count the gifts already.
        outcome->gifts = takeGifts(reply);
        if (fight.getType() != FightType::Trail) {
            credit(reply, *outcome);
        }
        // Only now that everything is credited may the record go; a fight that is still kept would
        // be reported again.
        ArenaFightRecord::clear();
        return ASYNC_RESULT_SUCCESS;
    };
    // Assumed until it is disproved. A result that can be read replaces the whole outcome and this
    // flag with it, and judge takes it back for an error. It stays set when read turns a reply
    // down.
    outcome->isUnreadable = true;
    const auto judge = [outcome, fight](const RZHttpError& error) {
        outcome->isUnreadable = false;
        outcome->isRefused = endAfterError(fight, error);
        return judgeNews(error);
    };
    const auto end = [outcome, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, result, *outcome);
            return;
        }
        // The fight is settled by now, so the result of this fetch is ignored and the caller hears
        // of success either way. He is called only afterwards, so that the items have been asked
        // for before a screen shows them.
        fetchRewardedItems(outcome->challengeRewardIds, outcome->computerRewardIds, same,
                           [outcome, done](RZHttpAgent& agent, ASYNC_RESULT) {
                               done(agent, ASYNC_RESULT_SUCCESS, *outcome);
                           });
    };
    // The body was written beforehand and is kept in the record, so another try sends the same
    // report.
    ServerCall call = repeatedForFight(fight.getType(), "finish", fight.report);
    call.judge = judge;
    callServerForGifts(agent, call, read, end);
}
