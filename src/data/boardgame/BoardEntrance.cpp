/*
 * Brings the player onto the board, with a new voyage or one that was under way. open() fetches
 * the boss boosts and then chooses: a play that needs a sync goes to renew(), a started one to
 * enter(), another to start(), which gets a map and has execute() begin the voyage. renew() asks
 * whether the play still exists, repeats the beginning if need be, checks the last roll in
 * renewRoll() and takes over the server's state in synchronise(). These paths meet in enter(),
 * unless the player has to leave. The steps share the table's play and run one after another, each
 * from the callback of the one before.
 */
#include "data/boardgame/BoardEntrance.h"

#include <random>

#include "data/boardgame/BoardReplies.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGroups.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstMapGameBoss.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "net/http/HttpStatus.h"

using masterdb5::MstMapGameBoss;
using rizud::alt_json::jsonObject;

namespace {

// The statuses by which check() recognises a play that is gone; renewRoll() passes a list of its
// own.
const std::vector<int> kGone{HTTP_STATUS_WRONG, HTTP_STATUS_GONE};

std::string query(const BoardPlay& play) {
    return "?user_map_game_id=" + std::to_string(play.userMapGameId);
}

// Extends the play's query, which already has the question mark:
// "?user_map_game_id=12&transaction_id=34".
std::string queryOfRoll(const BoardPlay& play) {
    return query(play) + "&transaction_id=" + std::to_string(play.transactionId);
}

ReplyReader ignore() {
    return [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; };
}

// The list must not be empty, since the remainder is taken by its size. The result refers into the
// list, so the callers copy what they need from it.
template <class Item>
const Item& pickOne(const std::vector<Item>& items) {
    static std::minstd_rand random(std::random_device{}());
    return items[random() % items.size()];
}

// Nobody fights himself, unless there is nobody else. Of a character of several forms one goes.
int64_t pickAlly(int64_t bossId, const std::vector<int64_t>& ids) {
    using Factory = CharacterDataFactory;
    if (ids.empty()) {
        return 0;
    }
    const auto boss = Factory::createLiteCharacterDataFromMasterData(static_cast<int>(bossId));
    std::vector<int64_t> others = ids;
    // Compares by identity, not by id, so another version of the boss's character drops out too.
    // Somebody whose data can't be made can't be compared and stays in.
    std::erase_if(others, [&boss](int64_t id) {
        const auto one = Factory::createLiteCharacterDataFromMasterData(static_cast<int>(id));
        return boss && one && CharacterGroups::isIdentical(*one, *boss);
    });
    // If the boss was the only one listed, the full list is used and he meets himself.
    const int64_t chosen = pickOne(others.empty() ? ids : others);
    // The chosen one is made once more with full data, as his forms are needed now. Checking that
    // he has any keeps pickOne() from an empty list.
    const auto whole = Factory::createCharacterDataFromMasterData(static_cast<int>(chosen));
    return whole && whole->hasVersusChildCharacters && !whole->childCharacters.empty()
               ? pickOne(whole->childCharacters).characterId
               : chosen;
}

}  // namespace

void BoardEntrance::open() {
    BoardPlay& play = m_table.play();
    // Both numbers are tested because a recorded play may lack its area and still be known by its
    // own number.
    if (play.mapGameId == 0 && play.userMapGameId == 0) {
        m_table.leave(BoardStep::Exit::Areas);
        return;
    }
    play.isOnBoard = true;
    m_table.record.holdBack();
    const std::string path = "/map_game_boosts/boss_boosts?map_game_event_id=" +
                             std::to_string(MapGameEventDataManager::getInstance().getEventId());
    const auto read = [this](const JsonTree& reply) {
        // Boosts are replaced as a reply is read. They are kept by the boss's character, so a
        // later entry for the same one overrides an earlier one.
        m_table.boosts.clear();
        for (const yajl_val entry : ServerObject(reply).items("boss_boosts")) {
            const ServerObject boost(entry);
            const int64_t id = boost.integer("map_game_boss_id");
            const auto boss = findRows<MstMapGameBoss>(MstMapGameBoss::ServerId == id).first();
            // Somebody may be a boss in several areas of the event. A record of an earlier version
            // doesn't know its own before the server has said so.
            if (const int area = m_table.play().mapGameId;
                boss && (area == 0 || boss->mapGameId == area)) {
                m_table.boosts[boss->characterId] = {
                    static_cast<float>(
                        rizud::alt_json::ValueMediator::asDouble(boost.member("coefficient"), 1)),
                    pickAlly(boss->characterId,
                             rizud::alt_json::readIds(boost.member("character_ids")))};
            }
        }
    };
    m_table.ask(
        [path, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(agent, {.path = path, .errorHandling = HTTPERROR_HANDLING_CALLBACK}, read,
                       std::move(done));
        },
        [this](ASYNC_RESULT) {
            // The result of the boost request is ignored: without boosts the voyage goes on all
            // the same. The sync is tested first because it takes precedence even when the play
            // has started.
            if (m_table.play().needsSync) {
                renew();
            } else if (m_table.play().isStarted) {
                enter();
            } else {
                start();
            }
        });
}

void BoardEntrance::start() {
    const auto read = [this](const JsonTree& reply) {
        BoardPlay& play = m_table.play();
        std::string text = rizud::alt_json::jsonText(reply);
        const auto map = BoardMap::read(text);
        // Tested before anything in the play or the user's data changes, so a reply without a
        // usable map leaves both as they were.
        if (!map || map->userMapGameId == 0) {
            return ASYNC_RESULT_FAILURE;
        }
        UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
        // The text is stored, not the parsed map; enter() reads it again, for new and resumed
        // plays alike.
        play.map = std::move(text);
        play.userMapGameId = map->userMapGameId;
        play.spot = map->startId;
        play.phase = BoardPhase::SetsSail;
        play.hand = map->hand.cards;
        play.handLimit = map->hand.limit;
        play.boosts = map->hand.boosts;
        play.growth = play.shownGrowth = map->readGrowth(map->growthLevels);
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.ask(
        [id = m_table.play().mapGameId, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(
                agent,
                {.path = "/map_games/start", .body = jsonObject({{"id", id}}), .judge = judgeNews},
                ReplyReader(read), std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                execute();
            } else {
                // Important news sends the player back to the areas, any other failure to the
                // world map.
                const bool isForNews = result == ASYNC_RESULT_IMPORTANT_NEWS;
                m_table.leave(isForNews ? BoardStep::Exit::Areas : BoardStep::Exit::WorldMap,
                              isForNews);
            }
        });
}

// start() has only given the play its number and map. The voyage counts as begun once this reply
// is read, and until then isStarted stays false, by which renew() sees that the request may have
// to be repeated.
void BoardEntrance::execute() {
    const auto read = [this](const JsonTree&) {
        begun(true);
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure({.path = "/map_games/execute", .body = m_table.body(), .needsReply = false},
                      read, [this] { enter(); });
}

// Called from execute() with true and from synchronise() with false. The try is counted in both
// cases, so it must run once for each voyage.
void BoardEntrance::begun(bool isFresh) {
    m_table.play().isStarted = true;
    BoardAreas::countTry(m_table.play().mapGameId);
    // A new voyage starts with nobody used or beaten. If the earlier lists stayed,
    // BoardCards::isUsable() would count the last voyage's bosses and refuse cards against them.
    if (isFresh) {
        UserMapGameModel fighters = UserMapGameModel::getSelf();
        fighters.setUsedCharacterIds({});
        fighters.setKnockoutBossIds({});
        fighters.setKnockoutBossOnTheWayIds({});
        keepNote([&fighters] { fighters.update(); });
    }
}

// The query is built from the play at once, so the play needn't outlive the call.
void BoardEntrance::check(const BoardPlay& play, RZHttpAgent& agent, SessionCallback done,
                          const std::string& path) {
    checkSession(agent, {.path = path + query(play), .needsReply = false}, kGone, ignore(),
                 std::move(done));
}

// The server says where the play stands.
void BoardEntrance::renew() {
    m_table.record.saveUnsure();
    // Both callbacks share this, because the second is told only a result, not the answer. It
    // begins as Unknown, so an answer that never comes is treated like an unclear one.
    const auto state = std::make_shared<SessionState>(SessionState::Unknown);
    m_table.ask(
        [this, state](RZHttpAgent& agent, AsyncCallback done) {
            check(m_table.play(), agent, [state, done](RZHttpAgent& same, SessionState answer) {
                *state = answer;
                // Success here means only that the question is over; what it brought is in the
                // state.
                done(same, ASYNC_RESULT_SUCCESS);
            });
        },
        [this, state](ASYNC_RESULT) {
            if (*state == SessionState::Gone) {
                gone();
            } else if (*state == SessionState::Unknown) {
                // With no clear answer the player goes home and the record isn't ended, so the
                // play can be taken up later.
                m_table.leave(BoardStep::Exit::Home);
            } else if (m_table.play().isStarted) {
                renewRoll();
            } else {
                // The first request may never have arrived. If this one is refused, it has.
                m_table.ask(
                    [text = m_table.body()](RZHttpAgent& agent, AsyncCallback done) {
                        callServer(agent,
                                   {.path = "/map_games/execute",
                                    .body = text,
                                    .errorHandling = HTTPERROR_HANDLING_CALLBACK,
                                    .needsReply = false},
                                   ignore(), std::move(done));
                    },
                    [this](ASYNC_RESULT) { renewRoll(); });
            }
        });
}

// A transaction number of 0 means that there is no roll to ask about, and the sync follows at
// once.
void BoardEntrance::renewRoll() {
    if (m_table.play().transactionId == 0) {
        synchronise();
        return;
    }
    const auto state = std::make_shared<SessionState>(SessionState::Unknown);
    const std::string path = "/map_game_roulettes/exist" + queryOfRoll(m_table.play());
    m_table.ask(
        [state, path](RZHttpAgent& agent, AsyncCallback done) {
            // For a roll, 500 joins the statuses that mean gone. Unlike in check(), this costs
            // only the roll and not the play.
            constexpr int kFault = 500;
            checkSession(agent, {.path = path, .needsReply = false},
                         {HTTP_STATUS_WRONG, HTTP_STATUS_GONE, kFault}, ignore(),
                         [state, done](RZHttpAgent& same, SessionState answer) {
                             *state = answer;
                             done(same, ASYNC_RESULT_SUCCESS);
                         });
        },
        [this, state](ASYNC_RESULT) {
            if (*state == SessionState::Unknown) {
                // To go on without the roll could lose a branch that is still open.
                m_table.leave(BoardStep::Exit::Home);
                return;
            }
            if (*state == SessionState::Gone) {
                // The number is dropped before the sync, whose path would otherwise still name the
                // roll.
                m_table.play().transactionId = 0;
            }
            synchronise();
        });
}

void BoardEntrance::synchronise() {
    const auto takePlay = [this](const JsonTree& reply) {
        // Remembered before takeSync(), which is handed the play to write to. A play that was
        // already started isn't counted as a try again.
        const bool wasStarted = m_table.play().isStarted;
        if (!BoardReplies::takeSync(reply, m_table.play())) {
            return ASYNC_RESULT_FAILURE;
        }
        if (!wasStarted) {
            begun(false);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const std::string path =
        "/map_games/sync" +
        (m_table.play().transactionId ? queryOfRoll(m_table.play()) : query(m_table.play()));
    m_table.ask(
        [=](RZHttpAgent& agent, AsyncCallback done) {
            // A sync tells neither points nor stamina.
            const auto fetchEvent = [done = inOneBracket(agent, std::move(done))](
                                        RZHttpAgent& same, ASYNC_RESULT result) {
                // The event's data are fetched only after a successful sync; a failure is passed
                // on without the second request.
                if (result == ASYNC_RESULT_SUCCESS) {
                    MapGameEventDataManager::getInstance().fetch(same, done);
                } else {
                    done(same, result);
                }
            };
            callServer(agent, {.path = path}, ReplyReader(takePlay), fetchEvent);
        },
        [this](ASYNC_RESULT result) {
            if (result != ASYNC_RESULT_SUCCESS) {
                m_table.leave(BoardStep::Exit::Home);
                return;
            }
            // Reached when both requests have succeeded. After a failure the flag isn't touched,
            // so a play marked for a sync comes back to renew() at the next open().
            m_table.play().needsSync = false;
            m_table.record.save();
            enter();
        });
}

void BoardEntrance::enter() {
    BoardPlay& play = m_table.play();
    auto map = BoardMap::read(play.map);
    // A stored map that can't be read is treated like a play in doubt: the server is asked, and
    // enter() runs again after the sync.
    if (!map) {
        renew();
        return;
    }
    m_table.map = std::move(*map);
    m_table.area = BoardAreas::find(play.mapGameId);
    // Has to follow the assignment of the map, since the map's own island is preferred to the
    // area's.
    m_table.map.islandId = BoardAreas::getIsland(m_table.map, play.mapGameId);
    // A spot that this map doesn't have gives way to its start, and if that is missing too, to the
    // first spot in the list, which therefore needs at least one.
    if (!m_table.spot()) {
        play.spot = m_table.map.find(m_table.map.startId) ? m_table.map.startId
                                                          : m_table.map.spots.front().id;
    }
    // The loop goes over pointers so that it can change both places of the intruder. One that the
    // map doesn't know becomes 0.
    for (int64_t* const place : {&play.intruder.at, &play.intruder.to}) {
        *place = m_table.map.find(*place) ? *place : 0;
    }
    // The phase is still SetsSail right after start(), which tells a fresh departure from a return
    // to the board.
    m_table.show({.kind = BoardStep::Kind::SetsSail, .isFresh = play.phase == BoardPhase::SetsSail},
                 m_entered);
}

// The server has no such play any more.
void BoardEntrance::gone() {
    // renew() comes here when the play itself is gone. A roll that is gone doesn't lead here, as
    // renewRoll() merely forgets its number and goes on.
    m_table.record.end();
    // It may have been sailed to its end, and the reply was lost.
    UserMapGameLibraryModel::beginUpdate();
    // What is marked is fetched behind any question.
    m_table.ask([](RZHttpAgent& agent, AsyncCallback done) { done(agent, ASYNC_RESULT_SUCCESS); },
                [this](ASYNC_RESULT) { m_table.leave(BoardStep::Exit::WorldMap); });
}
