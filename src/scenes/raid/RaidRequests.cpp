/*
 * Sends the raid's requests and turns their replies into shared state, mostly in RaidMemory.
 * Larger jobs are chains: fetch syncs the alliance, then gets the standing, then the raid, while
 * skip starts quests and then finishes them by the ids it was given. A failed step ends its chain
 * and passes its result to the caller's callback. Data that a reply reader must hand to a later
 * callback travels in a shared_ptr, since both run after the function has returned. Error judges
 * decide which refusals still count as success.
 */
#include "scenes/raid/RaidRequests.h"

#include "data/errand/GiftCall.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/HeldTickets.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"
#include "scenes/raid/RaidMemory.h"

using rizud::alt_json::jsonObject;

namespace {

using Handling = std::map<int, HTTPERROR_HANDLING_TYPE>;

// For finishing skips: these two statuses lead to a notice for the player, unlike the quiet set
// below.
const Handling kRefusals{{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_NOTICE},
                         {HTTP_STATUS_GONE, HTTPERROR_HANDLING_NOTICE}};
// By these the server says that it has dealt with the matter already.
const Handling kQuietRefusals{{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_CALLBACK},
                              {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}};

// Turns a quiet refusal into success, so a report the server has no more use for doesn't fail its
// caller. Other errors are left to judgeNews.
std::optional<ASYNC_RESULT> judgeDone(const RZHttpError& error) {
    return kQuietRefusals.contains(error.getStatusCode()) ? ASYNC_RESULT_SUCCESS : judgeNews(error);
}

// Stops at the first entry with the turbo's item id. If the reply has none, the held count stays
// as it was.
void takeTurbos(const ServerObject& reply) {
    for (const yajl_val entry : reply.items("user_items")) {
        const ServerObject item(entry);
        if (item.integer("item_id") == MstLimitBreakItemModel::getLevelTurboItemId()) {
            HeldTickets::raidLevelUps().set(item.integer("quantity"));
            return;
        }
    }
}

// The state is parsed before anything is stored, so an unreadable reply leaves the calls, the
// turbos and RaidMemory untouched.
ASYNC_RESULT takeRaid(int eventId, const EventStanding& standing, const JsonTree& tree) {
    const ServerObject reply(tree);
    auto state = readRaidState(eventId, reply);
    if (!state) {
        return ASYNC_RESULT_FAILURE;
    }
    VinclaBattleEventDataManager::getInstance().setUnseenCalls(
        reply.member("received_request_vincla_battle_event_ids"));
    takeTurbos(reply);
    RaidMemory::getInstance().take(std::move(*state), standing);
    return ASYNC_RESULT_SUCCESS;
}

// The standing comes first because RaidMemory takes it together with the raid's state. If it can't
// be had, the raid isn't asked for at all.
void fetchRaid(int eventId, RZHttpAgent& agent, AsyncCallback done) {
    EventStanding::fetch(AllianceRank::Event::Raid, eventId, agent,
                         [eventId, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result,
                                                           const EventStanding& standing) {
                             if (result != ASYNC_RESULT_SUCCESS) {
                                 done(same, result);
                                 return;
                             }
                             // The standing is copied into the reader, as the reference ends with
                             // this callback while the raid's reply is still to come.
                             callServer(same,
                                        {.path = "/vincla_battle_events/" + std::to_string(eventId),
                                         .judge = judgeNews},
                                        ReplyReader([eventId, standing](const JsonTree& reply) {
                                            return takeRaid(eventId, standing, reply);
                                        }),
                                        done);
                         });
}

// ---- skips ----

ASYNC_RESULT takeLoot(const JsonTree& tree, RaidRequests::Loot& loot) {
    // Both the event and the results are checked before loot counts as taken. The event's counts
    // are needed at the end to bring RaidMemory up to date.
    const ServerObject reply(tree);
    if (!YAJL_IS_OBJECT(reply.member("user_vincla_battle_event"))) {
        return ASYNC_RESULT_FAILURE;
    }
    // Only characters whom these quests bring count as new.
    UserCharacterNewModel::deleteAll();
    const auto results = reply.items("results");
    // An empty array means that no quest was finished, which is a failure. A reply without such an
    // array passes this check and ends as success without drops.
    if (results.empty() && YAJL_IS_ARRAY(reply.member("results"))) {
        return ASYNC_RESULT_FAILURE;
    }
    // Drops of all quests go into one list in the order of the results: three quests with two
    // drops each give six entries.
    for (const yajl_val result : results) {
        auto drops = QuestResult::takeDrops(ServerObject(result).member("quest_drops"));
        loot.drops.insert(loot.drops.end(), drops.begin(), drops.end());
    }
    if (!results.empty()) {
        // Of several results the last one's last user entry is saved, as each quest changes the
        // player again and earlier states are overtaken.
        const auto states = ServerObject(results.back()).items("user");
        if (states.empty()) {
            return ASYNC_RESULT_FAILURE;
        }
        UserDataManager::getInstance().saveUserJSON(states.back());
    }
    RaidMemory::getInstance().takeCounts(reply.object("user_vincla_battle_event"));
    // Kept in the shared Loot so that the tree is still there when the caller's callback looks at
    // the drops.
    loot.reply = tree;
    return ASYNC_RESULT_SUCCESS;
}

// Second half of a skip. The path has to end with a slash, since the action's name is simply
// appended. The loot is filled by the reply reader before the callback that skip has prepared
// reads it.
void finishSkip(const std::string& path, const std::vector<int64_t>& ids, RZHttpAgent& agent,
                const std::shared_ptr<RaidRequests::Loot>& loot, AsyncCallback done) {
    const ServerCall call{.path = path + "auto_finish",
                          .body = jsonObject({rizud::alt_json::JsonMember::json(
                              "user_quest_ids", rizud::alt_json::writeIds(ids))}),
                          .errorHandling = HTTPERROR_HANDLING_SELECT,
                          .statusHandling = kRefusals};
    callServerForGifts<UserModel>(
        agent, call, [loot](const JsonTree& reply) { return takeLoot(reply, *loot); },
        std::move(done));
}

}  // namespace

void RaidRequests::fetch(int eventId, RZHttpAgent& agent, AsyncCallback done) {
    // From here on each way out has to go through end, which wraps the caller's done. Calling done
    // past it would leave the bracket that spans the whole chain.
    const AsyncCallback end = inOneBracket(agent, std::move(done));
    UserAllianceDataManager::getInstance().syncAllianceId(
        agent, [eventId, end](RZHttpAgent& same, ASYNC_RESULT result) {
            // The raid is asked for after the alliance is synced; a failed sync ends the fetch
            // with its own result.
            result == ASYNC_RESULT_SUCCESS ? fetchRaid(eventId, same, end) : end(same, result);
        });
}

void RaidRequests::tellDamage(int eventQuestId, uint64_t userQuestId, int64_t damage,
                              RZHttpAgent& agent, AsyncCallback done) {
    const std::string path =
        "/vincla_battle_event_quests/" + std::to_string(eventQuestId) + "/boss_damage";
    // The user quest id tells the server which battle the damage belongs to. With judgeDone and
    // the quiet refusals, a battle the server has already closed counts as told.
    tellServer(agent,
               {.path = path,
                .body = jsonObject({{"user_quest_id", userQuestId}, {"boss_damage", damage}}),
                .errorHandling = HTTPERROR_HANDLING_SELECT,
                .statusHandling = kQuietRefusals,
                .communicationHandling = HTTPERROR_HANDLING_SELECT,
                .judge = judgeDone},
               std::move(done));
}

void RaidRequests::skip(int eventQuestId, int count, RZHttpAgent& agent, LootCallback done) {
    // Shared by the finishing reply and the callback. The callback gets this Loot after a failure
    // too, so the result has to be looked at before the drops.
    const auto loot = std::make_shared<Loot>();
    const AsyncCallback end = inOneBracket(
        agent,
        AsyncCallback([loot, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *loot);
        }));
    const std::string path = "/vincla_battle_event_quests/" + std::to_string(eventQuestId) + "/";
    // Filled by the reply reader and read by the callback after it, hence shared and not a local
    // vector.
    const auto ids = std::make_shared<std::vector<int64_t>>();
    // Starting is sent once: a repeat after a lost answer could start, and charge for, a second
    // batch.
    callServer(agent,
               {.path = path + "auto_start",
                .body = jsonObject({{"try_count", count}}),
                .isOnce = true,
                .judge = judgeNews},
               ReplyReader([ids](const JsonTree& reply) {
                   *ids = rizud::alt_json::readIds(ServerObject(reply).member("user_quest_ids"));
                   // Without ids there is nothing to finish, so an empty list fails here and
                   // finishSkip isn't called.
                   return ids->empty() ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS;
               }),
               [path, ids, loot, end](RZHttpAgent& same, ASYNC_RESULT result) {
                   result == ASYNC_RESULT_SUCCESS ? finishSkip(path, *ids, same, loot, end)
                                                  : end(same, result);
               });
}

void RaidRequests::raiseBoss(int64_t bossId, RZHttpAgent& agent, AsyncCallback done) {
    const std::string path =
        "/vincla_battle_event_bosses/" + std::to_string(bossId) + "/use_level_up_item";
    // The reply's content isn't needed, so the held count is lowered here by the one item spent,
    // from 3 to 2 for example. On failure it isn't touched by this reader.
    callServer(
        agent, {.path = path, .body = "", .isOnce = true, .needsReply = false},
        [](const JsonTree&) { HeldTickets::raidLevelUps().add(-1); }, std::move(done));
}

// Changes nothing in RaidMemory; the caller learns the outcome from done alone.
void RaidRequests::thank(uint64_t userBossId, RZHttpAgent& agent, AsyncCallback done) {
    tellServer(agent,
               {.path = "/user_vincla_ranks/thanks",
                .body = jsonObject({{"user_vincla_battle_event_boss_id", userBossId}}),
                .isOnce = true},
               std::move(done));
}

void RaidRequests::callForHelp(uint64_t userBossId, RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent,
        {.path = "/user_vincla_battle_event_requests/send_requests",
         .body = jsonObject({{"user_vincla_battle_event_boss_id", userBossId}})},
        [userBossId](const JsonTree& reply) {
            // The server sets when the call ends; the time is noted under the user's boss id, not
            // under the event quest.
            RaidMemory::getInstance().called(userBossId, ServerObject(reply).integer("expired_at"));
        },
        std::move(done));
}

void RaidRequests::fetchCalls(int eventId, RZHttpAgent& agent, AsyncCallback done) {
    const std::string path = "/user_vincla_battle_event_requests?vincla_battle_event_id=";
    callServer(
        agent, {.path = path + std::to_string(eventId)},
        [](const JsonTree& reply) {
            std::vector<RaidCall> calls;
            for (const yajl_val entry :
                 ServerObject(reply).items("user_vincla_battle_event_requests")) {
                // An entry that can't be read is left out, and the others still count. RaidMemory
                // then gets the whole list at once, even when it is empty.
                if (auto call = readRaidCall(ServerObject(entry))) {
                    calls.push_back(std::move(*call));
                }
            }
            RaidMemory::getInstance().takeCalls(std::move(calls));
        },
        std::move(done));
}

void RaidRequests::fetchBonds(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/user_vincla_ranks", .judge = judgeNews},
        [](const JsonTree& reply) {
            // Unlike calls, bonds are read without a way to reject an entry, so the list is as
            // long as the reply's.
            std::vector<RaidBond> bonds;
            for (const yajl_val entry : ServerObject(reply).items("user_vincla_ranks")) {
                bonds.push_back(readRaidBond(ServerObject(entry)));
            }
            RaidMemory::getInstance().takeBonds(std::move(bonds));
        },
        std::move(done));
}

void RaidRequests::tellSeen(const RaidNotice& notice, RZHttpAgent& agent, AsyncCallback done) {
    std::vector<rizud::alt_json::JsonMember> body{{"popup_kind", notice.getPopupKind()}};
    // A notice of thanks is identified by its kind alone; the other kinds also name the boss they
    // are about.
    if (notice.kind != RaidNotice::Kind::Thanked) {
        body.emplace_back("user_vincla_battle_event_boss_id", notice.userBossId);
    }
    // Written by the judge and read by the callback. It starts as false, so a failure the judge
    // never saw counts as not told.
    const auto mayHaveCounted = std::make_shared<bool>(false);
    tellServer(
        agent,
        {.path = "/vincla_battle_events/popup_noticed",
         .body = jsonObject(body),
         .statusHandling = kQuietRefusals,
         .judge =
             [mayHaveCounted](const RZHttpError& error) {
                 *mayHaveCounted = !error.isRefusal();
                 return judgeDone(error);
             }},
        [notice, mayHaveCounted, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            using Told = RaidNotice::Told;
            // Success gives Yes. A failure that is no refusal, such as a lost answer, gives
            // Perhaps, because the server may have heard it. A clear refusal that judgeDone didn't
            // accept gives No.
            const Told told = result == ASYNC_RESULT_SUCCESS ? Told::Yes
                              : *mayHaveCounted              ? Told::Perhaps
                                                             : Told::No;
            // Noted before done runs, so a caller that looks at the notices there finds the new
            // state.
            RaidMemory::getInstance().setTold(notice, told);
            done(same, result);
        });
}

void RaidRequests::fetchMissions(int eventId, RZHttpAgent& agent, MissionsCallback done) {
    // Starts with zeros, which is what the callback gets beside the result if the request fails.
    const auto missions = std::make_shared<Missions>();
    const std::string path =
        "/vincla_battle_events/" + std::to_string(eventId) + "/alliance_mission";
    callServer(
        agent, {.path = path},
        [missions](const JsonTree& tree) {
            const ServerObject reply(tree);
            *missions = {static_cast<int>(reply.integer("battle_count")),
                         static_cast<int>(reply.integer("rescue_count"))};
        },
        [missions, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *missions);
        });
}
