#include "data/boardgame/BoardGame.h"

#include <algorithm>
#include <array>

#include "data/SessionCheck.h"
#include "data/boardgame/BoardReplies.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/errand/Gifts.h"
#include "data/start/StartSync.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstMapGameBoss.h"
#include "db/models/Rows.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthGroupModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "db/models/user/UserShipModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "net/http/HttpStatus.h"
#include "net/http/MarkedCall.h"

using masterdb5::MstMapGameBoss;
using rizud::alt_json::jsonObject;

namespace {

const std::vector<int> kGone{HTTP_STATUS_WRONG, HTTP_STATUS_GONE};

std::string query(const BoardPlay& play) {
    return "?user_map_game_id=" + std::to_string(play.userMapGameId);
}

std::string queryOfRoll(const BoardPlay& play) {
    return query(play) + "&transaction_id=" + std::to_string(play.transactionId);
}

std::string body(const BoardPlay& play) {
    return jsonObject({{"user_map_game_id", play.userMapGameId}});
}

ReplyReader ignore() {
    return [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; };
}

}  // namespace

void BoardGame::show(BoardStep step, Next next) {
    step.id = ++m_lastId;
    m_step = std::move(step);
    m_next = std::move(next);
}

void BoardGame::shown(int stepId) {
    if (stepId == m_step.id && m_next) {
        const Next next = std::exchange(m_next, nullptr);
        next();
    }
}

void BoardGame::ask(const Request& request, std::function<void(ASYNC_RESULT)> done) {
    show({.kind = Kind::Asks});
    m_ask(request, std::move(done));
}

void BoardGame::askUnsure(const ServerCall& call, ReplyReader read, Next next) {
    m_record.saveUnsure();
    const auto readAndKeep = [this, read = std::move(read)](const JsonTree& reply) {
        const ASYNC_RESULT result = read(reply);
        if (result == ASYNC_RESULT_SUCCESS) {
            now().needsSync = false;
            m_record.save();
        }
        return result;
    };
    ServerCall judged = call;
    judged.judge = judgeNews;
    ask(
        [judged, readAndKeep](RZHttpAgent& agent, AsyncCallback done) {
            callServerMarking<UserCharacterModel, UserShipModel>(agent, judged, readAndKeep,
                                                                 std::move(done));
        },
        [this, next = std::move(next)](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                m_hasFailed = false;
                next();
            } else if (result != ASYNC_RESULT_IMPORTANT_NEWS && std::exchange(m_hasFailed, true)) {
                leave(BoardStep::Exit::Home);
            } else {
                fail(result);
            }
        });
}

void BoardGame::fail(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
        leave(BoardStep::Exit::Home, true);
    } else {
        renew();
    }
}

void BoardGame::leave(BoardStep::Exit exit, bool isForNews) {
    if (exit != BoardStep::Exit::Crew) {
        m_record.leaveBoard();
    }
    show({.kind = Kind::Leaves, .exit = exit, .isForNews = isForNews});
}

// ---- onto the board ----

void BoardGame::open() {
    BoardPlay& play = now();
    if (play.mapGameId == 0 && play.userMapGameId == 0) {
        leave(BoardStep::Exit::Areas);
        return;
    }
    play.isOnBoard = true;
    m_record.holdBack();
    const std::string path = "/map_game_boosts/boss_boosts?map_game_event_id=" +
                             std::to_string(MapGameEventDataManager::getInstance().getEventId());
    const auto read = [this](const JsonTree& reply) {
        m_boosts.clear();
        for (const yajl_val entry : ServerObject(reply).items("boss_boosts")) {
            const ServerObject boost(entry);
            const int64_t id = boost.integer("map_game_boss_id");
            if (const auto boss =
                    findRows<MstMapGameBoss>(MstMapGameBoss::ServerId == id).first()) {
                m_boosts[boss->characterId] = {
                    static_cast<float>(
                        rizud::alt_json::ValueMediator::asDouble(boost.member("coefficient"), 1)),
                    rizud::alt_json::readIds(boost.member("character_ids"))};
            }
        }
    };
    ask(
        [path, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(agent, {.path = path, .errorHandling = HTTPERROR_HANDLING_CALLBACK}, read,
                       std::move(done));
        },
        [this](ASYNC_RESULT) {
            if (now().needsSync) {
                renew();
            } else if (now().isStarted) {
                enter();
            } else {
                start();
            }
        });
}

void BoardGame::start() {
    const auto read = [this](const JsonTree& reply) {
        BoardPlay& play = now();
        std::string text = rizud::alt_json::jsonText(reply);
        const auto map = BoardMap::read(text);
        if (!map || map->userMapGameId == 0) {
            return ASYNC_RESULT_FAILURE;
        }
        UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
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
    ask(
        [id = now().mapGameId, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(
                agent,
                {.path = "/map_games/start", .body = jsonObject({{"id", id}}), .judge = judgeNews},
                ReplyReader(read), std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                execute();
            } else {
                const bool isForNews = result == ASYNC_RESULT_IMPORTANT_NEWS;
                leave(isForNews ? BoardStep::Exit::Areas : BoardStep::Exit::WorldMap, isForNews);
            }
        });
}

void BoardGame::execute() {
    const auto read = [this](const JsonTree&) {
        begun(true);
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure({.path = "/map_games/execute", .body = body(now()), .needsReply = false}, read,
              [this] { enter(); });
}

void BoardGame::begun(bool isFresh) {
    now().isStarted = true;
    BoardAreas::countTry(now().mapGameId);
    if (isFresh) {
        UserMapGameModel fighters = UserMapGameModel::getSelf();
        fighters.setUsedCharacterIds({});
        fighters.setKnockoutBossIds({});
        fighters.setKnockoutBossOnTheWayIds({});
        fighters.update();
    }
}

// The server says where the play stands.
void BoardGame::renew() {
    m_record.saveUnsure();
    const auto state = std::make_shared<SessionState>(SessionState::Unknown);
    ask(
        [state, path = "/map_games/exist" + query(now())](RZHttpAgent& agent, AsyncCallback done) {
            checkSession(agent, {.path = path, .needsReply = false}, kGone, ignore(),
                         [state, done](RZHttpAgent& same, SessionState answer) {
                             *state = answer;
                             done(same, ASYNC_RESULT_SUCCESS);
                         });
        },
        [this, state](ASYNC_RESULT) {
            if (*state == SessionState::Gone) {
                gone();
            } else if (*state == SessionState::Unknown) {
                leave(BoardStep::Exit::Home);
            } else if (now().isStarted) {
                renewRoll();
            } else {
                // The first one may never have come there; that it is refused means that it has.
                ask(
                    [text = body(now())](RZHttpAgent& agent, AsyncCallback done) {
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

void BoardGame::renewRoll() {
    if (now().transactionId == 0) {
        synchronise();
        return;
    }
    const auto state = std::make_shared<SessionState>(SessionState::Unknown);
    const std::string path = "/map_game_roulettes/exist" + queryOfRoll(now());
    ask(
        [state, path](RZHttpAgent& agent, AsyncCallback done) {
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
                // An open branch would be forgotten.
                leave(BoardStep::Exit::Home);
                return;
            }
            if (*state == SessionState::Gone) {
                now().transactionId = 0;
            }
            synchronise();
        });
}

void BoardGame::synchronise() {
    const auto takePlay = [this](const JsonTree& reply) {
        const bool wasStarted = now().isStarted;
        if (!BoardReplies::takeSync(reply, now())) {
            return ASYNC_RESULT_FAILURE;
        }
        if (!wasStarted) {
            begun(false);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    const std::string path =
        "/map_games/sync" + (now().transactionId ? queryOfRoll(now()) : query(now()));
    ask(
        [=](RZHttpAgent& agent, AsyncCallback done) {
            // A sync tells neither points nor stamina.
            const auto fetchEvent = [done = inOneBracket(agent, std::move(done))](
                                        RZHttpAgent& same, ASYNC_RESULT result) {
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
                leave(BoardStep::Exit::Home);
                return;
            }
            now().needsSync = false;
            m_record.save();
            enter();
        });
}

void BoardGame::enter() {
    BoardPlay& play = now();
    auto map = BoardMap::read(play.map);
    if (!map) {
        renew();
        return;
    }
    m_map = std::move(*map);
    m_area = BoardAreas::find(play.mapGameId);
    if (!spot()) {
        play.spot = m_map.find(m_map.startId) ? m_map.startId : m_map.spots.front().id;
    }
    for (int64_t* const place : {&play.intruder.at, &play.intruder.to}) {
        *place = m_map.find(*place) ? *place : 0;
    }
    show({.kind = Kind::SetsSail, .isFresh = play.phase == BoardPhase::SetsSail},
         [this] { resume(); });
}

void BoardGame::resume() {
    BoardPlay& play = now();
    const bool hasBoss = spot()->kind == SpotKind::LastBoss ||
                         (spot()->kind == SpotKind::BossOnTheWay && !isBeaten(*spot()));
    switch (play.phase) {
    case BoardPhase::SetsSail:
    case BoardPhase::Turn: hasBoss ? doSpot() : rest(); break;
    case BoardPhase::Rolled:
        show({.kind = Kind::Rolls, .number = play.steps, .isByCard = play.isCardRoll != 0},
             [this] { count(); });
        break;
    case BoardPhase::SailsOn: sail(); break;
    case BoardPhase::Branch: chooseWay(); break;
    case BoardPhase::Arrived: doSpot(); break;
    case BoardPhase::Intruder:
        switch (play.intruder.step) {
        case IntruderStep::SetsOut: beginTurn(); break;
        case IntruderStep::MeetsShip: meetIntruder(); break;
        case IntruderStep::Fled:
        case IntruderStep::Beaten: endIntruder(); break;
        default: renew(); break;
        }
        break;
    case BoardPhase::Card: rest(); break;
    default: renew(); break;
    }
}

// ---- a turn ----

// The one place where the next turn begins, when nothing is left to show.
void BoardGame::beginTurn() {
    BoardPlay& play = now();
    play.clearMove();
    play.phase = BoardPhase::Turn;
    m_record.unseenStamina = 0;
    m_record.save();
    play.intruder.to >= 1 ? intruderSetsOut() : freeWheel();
}

void BoardGame::freeWheel() {
    show({.kind = Kind::WheelFree});
}

bool BoardGame::canRoll() const {
    return play().isCardRollDue ||
           UserDataManager::getInstance().createUserData().getCurrentMapStamina() >=
               (m_area ? m_area->getRollStamina() : 0);
}

void BoardGame::spin() {
    const auto isRefused = std::make_shared<bool>(false);
    const ServerCall call{.path = "/map_game_roulettes/confirm",
                          .body = body(now()),
                          .statusHandling = {{HTTP_STATUS_NOT_NOW, HTTPERROR_HANDLING_CALLBACK}},
                          .judge = [isRefused](const RZHttpError& error) {
                              *isRefused = error.getStatusCode() == HTTP_STATUS_NOT_NOW;
                              return judgeNews(error);
                          }};
    const auto read = [this](const JsonTree& reply) {
        const ServerObject root(reply);
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
        now().transactionId = root.id("transaction_id");
        return now().transactionId ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    ask(
        [call, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(agent, call, ReplyReader(read), std::move(done));
        },
        [this, isRefused](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                roll();
            } else if (*isRefused) {
                freeWheel();
            } else {
                fail(result);
            }
        });
}

void BoardGame::roll() {
    const bool isByCard = now().isCardRollDue;
    const auto read = [this, isByCard](const JsonTree& reply) {
        BoardPlay& play = now();
        BoardReplies::Move move{.isRoll = true,
                                .rollStamina = isByCard || !m_area ? 0 : m_area->getRollStamina()};
        if (!BoardReplies::takeMove(reply, m_map, play, move)) {
            return ASYNC_RESULT_FAILURE;
        }
        play.isCardRollDue = false;
        play.phase = BoardPhase::Rolled;
        m_record.unseenStamina = move.gainedStamina;
        return ASYNC_RESULT_SUCCESS;
    };
    const BoardPlay& play = now();
    askUnsure({.path = "/map_game_roulettes/execute",
               .body = jsonObject({{"user_map_game_id", play.userMapGameId},
                                   {"transaction_id", play.transactionId},
                                   {"current_node_id", play.spot}})},
              read, [this] { resume(); });
}

void BoardGame::count() {
    const int roll = now().steps;
    const auto goOn = [this] {
        for (BoardEffect* const effect : {&now().effects.buff, &now().effects.debuff}) {
            if (effect->status == BoardEffect::SHIP && effect->duration <= 0 && !now().isCardRoll) {
                *effect = {};
            }
        }
        chooseWay();
    };
    show({.kind = Kind::Counts, .number = roll}, [this, roll, goOn] {
        BoardPlay& play = now();
        if (!play.isCardRoll) {
            play.steps =
                BoardNumbers::getSteps(roll, play.effects.buff.steps, play.effects.debuff.steps);
        }
        if (play.steps == roll) {
            goOn();
        } else {
            show({.kind = Kind::Counts, .number = play.steps, .change = play.steps > roll ? 1 : -1},
                 goOn);
        }
    });
}

std::vector<int> BoardGame::getOpenRoutes() const {
    std::vector<int> routes;
    const BoardSpot& here = *spot();
    for (size_t route = 0; route < here.ways.size(); ++route) {
        if (m_map.find(here.ways[route])->kind != SpotKind::RouteBlock ||
            play().intruder.isBlockBroken) {
            routes.push_back(static_cast<int>(route));
        }
    }
    return routes;
}

void BoardGame::chooseWay() {
    const std::vector<int> routes = getOpenRoutes();
    if (routes.empty() || now().steps <= 0) {
        arrive();
    } else if (routes.size() == 1) {
        now().route = routes.front();
        sail();
    } else {
        now().phase = BoardPhase::Branch;
        m_record.save();
        show({.kind = Kind::Branch, .number = now().steps, .routes = routes});
    }
}

void BoardGame::selectWay(int route) {
    BoardPlay& play = now();
    play.route = route;
    const auto read = [this](const JsonTree& reply) {
        BoardReplies::Move move;
        if (!BoardReplies::takeMove(reply, m_map, now(), move)) {
            return ASYNC_RESULT_FAILURE;
        }
        now().phase = BoardPhase::SailsOn;
        m_record.unseenStamina = move.gainedStamina;
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure({.path = "/map_game_roulettes/select_node",
               .body = jsonObject({{"user_map_game_id", play.userMapGameId},
                                   {"transaction_id", play.transactionId},
                                   {"select_node_id", spot()->ways[static_cast<size_t>(route)]}}),
               .isOnce = true},
              read, [this] { sail(); });
}

void BoardGame::sail() {
    const auto route = static_cast<size_t>(now().route);
    if (route >= spot()->ways.size()) {
        renew();
        return;
    }
    const int64_t to = spot()->ways[route];
    show({.kind = Kind::Sails, .from = now().spot, .to = to, .isLastOfCat = now().catSteps == 1},
         [this, to] {
             BoardPlay& play = now();
             play.spot = to;
             play.steps = std::max(play.steps - 1, 0);
             play.catSteps = std::max(play.catSteps - 1, 0);
             const BoardSpot& here = *spot();
             const bool isStopped = m_record.isAtIntruder() || here.kind == SpotKind::LastBoss ||
                                    (here.kind == SpotKind::BossOnTheWay && !isBeaten(here));
             if (play.steps == 0 || isStopped) {
                 arrive();
             } else if (here.kind == SpotKind::Growing) {
                 grow(true, [this] { chooseWay(); });
             } else {
                 chooseWay();
             }
         });
}

void BoardGame::arrive() {
    BoardPlay& play = now();
    play.steps = 0;
    play.isCardRoll = play.isCardRollDue ? play.isCardRoll : 0;
    play.phase = BoardPhase::Arrived;
    m_record.save();
    m_record.isAtIntruder() ? meetIntruder() : doSpot();
}

// ---- spots ----

void BoardGame::doSpot() {
    const BoardSpot& here = *spot();
    switch (here.kind) {
    case SpotKind::Plain:
    case SpotKind::Plain2:
    case SpotKind::RouteBlock:
    case SpotKind::LastBoss: rest(); break;
    case SpotKind::BossOnTheWay: isBeaten(here) ? rest() : fightOnTheWay(here); break;
    case SpotKind::Growing:
        grow(false, [this] { show({.kind = Kind::Spot, .to = now().spot}, [this] { rest(); }); });
        break;
    default: show({.kind = Kind::Spot, .to = here.id}, [this] { endSpot(*spot()); }); break;
    }
}

void BoardGame::endSpot(const BoardSpot& here) {
    BoardPlay& play = now();
    if (here.kind == SpotKind::Stamina) {
        m_record.unseenStamina = 0;
        play.pointCoefficient = 0;
        m_record.holdBack();
    } else if (here.kind == SpotKind::Buff || here.kind == SpotKind::Debuff) {
        if (play.pendingStatus != BoardEffect::NONE) {
            (here.kind == SpotKind::Buff ? play.effects.buff : play.effects.debuff) = {
                .duration = play.pendingDuration,
                .turns = here.value,
                .coefficient = here.coefficient,
                .steps = play.pendingValue,
                .status = play.pendingStatus,
                .characterTypes = here.characterTypes};
        }
    } else if (here.kind == SpotKind::IntruderCalled) {
        BoardIntruder& intruder = play.intruder;
        intruder.trigger = intruder.pendingTrigger > 0 ? intruder.pendingTrigger : intruder.trigger;
        if (!intruder.hasCome && intruder.to > 0 && m_area && m_area->intruder) {
            show({.kind = Kind::Intruder,
                  .to = intruder.to,
                  .boss = *m_area->intruder,
                  .intrusion = BoardStep::Intrusion::Comes},
                 [this] {
                     BoardIntruder& comer = now().intruder;
                     comer.at = std::exchange(comer.to, 0);
                     comer.hasCome = true;
                     rest();
                 });
            return;
        }
    }
    rest();
}

void BoardGame::grow(bool isPassing, Next next) {
    BoardPlay& play = now();
    const int before = play.shownGrowth;
    const auto group = MstMapGameSquareGrowthGroupModel::createModel(m_map.growthGroup);
    if (group) {
        const int more = isPassing ? group->throughGrowthLevel : group->stopGrowthLevel;
        play.shownGrowth = std::min(before + more, std::max(before, group->maxLevel.value()));
    }
    if (before == play.shownGrowth) {
        next();
        return;
    }
    show({.kind = Kind::Grows,
          .number = play.shownGrowth,
          .change = before,
          .to = play.spot,
          .isPassing = isPassing},
         std::move(next));
}

bool BoardGame::isBeaten(const BoardSpot& here) const {
    const BoardBoss boss = BoardAreas::findBoss(here.questId, here.enemyCharacterId);
    const auto beaten = UserMapGameModel::getSelf().getKnockoutBossOnTheWayIds();
    return std::ranges::count(beaten, boss.characterId) > 0;
}

BoardGame::Boost BoardGame::getBoost(int64_t bossCharacterId) const {
    const auto boost = m_boosts.find(bossCharacterId);
    return boost == m_boosts.end() ? Boost() : boost->second;
}

int64_t BoardGame::getPoints(const BoardBoss& boss) const {
    return BoardNumbers::getPoints(boss.points, play().lapLevel, play().pointFactor);
}

void BoardGame::fightOnTheWay(const BoardSpot& here) {
    const BoardBoss boss = BoardAreas::findBoss(here.questId, here.enemyCharacterId);
    show({.kind = Kind::CutScene,
          .to = here.id,
          .boss = boss,
          .points = getPoints(boss),
          .factor = BoardNumbers::getSign(play().intruder.trigger,
                                          getBoost(boss.characterId).coefficient)},
         [this, id = boss.characterId] {
             UserMapGameModel fighters = UserMapGameModel::getSelf();
             fighters.addKnockoutBossOnTheWayId(id);
             fighters.update();
             rest();
         });
}

// ---- what is left of a move ----

void BoardGame::rest() {
    BoardPlay& play = now();
    if (!play.spotRewards.empty()) {
        show({.kind = Kind::Reward}, [this] {
            now().spotRewards.clear();
            m_record.holdBack();
            rest();
        });
    } else if (play.isHandTooFull()) {
        show({.kind = Kind::Discard});
    } else if (play.countPoints() > 0) {
        countPoints();
    } else if (!play.pointRewards.empty()) {
        show({.kind = Kind::PointRewards}, [this] {
            now().pointRewards.clear();
            m_record.holdBack();
            rest();
        });
    } else if (m_gifts) {
        const auto gifts = *std::exchange(m_gifts, std::nullopt);
        show({.kind = Kind::Errands, .gifts = gifts}, [this] { rest(); });
    } else if (spot()->kind == SpotKind::LastBoss) {
        askBoss();
    } else if (play.isCardRollDue && play.phase == BoardPhase::Card) {
        spin();
    } else {
        beginTurn();
    }
}

void BoardGame::countPoints() {
    const BoardPlay& play = now();
    BoardStep step{.kind = Kind::Points, .sum = play.countPoints()};
    if (play.cardCoefficient > 1) {
        step.points = int64_t{play.points} + play.cardPoints;
        step.factor = play.cardCoefficient;
    } else if (play.pointCoefficient > 1) {
        step.points = play.basePoints;
        step.factor = play.pointCoefficient;
    } else {
        step.points = step.sum;
    }
    show(step, [this] {
        BoardPlay& counted = now();
        counted.points = counted.basePoints = counted.cardPoints = counted.bossCardPoints = 0;
        counted.pointCoefficient = counted.cardCoefficient = 0;
        m_record.holdBack();
        rest();
    });
}

// ---- cards ----

void BoardGame::useCard(int index) {
    const auto hand = BoardCards::ofHand(now());
    const auto place = static_cast<size_t>(index);
    if (place >= hand.size() || !BoardCards::isUsable(hand[place], now())) {
        return;
    }
    now().phase = BoardPhase::Card;
    const auto result = std::make_shared<BoardReplies::CardResult>();
    const auto read = [this, card = hand[place], result](const JsonTree& reply) {
        if (!YAJL_IS_OBJECT(ServerObject(reply).member("activation_result"))) {
            return ASYNC_RESULT_FAILURE;
        }
        *result = BoardReplies::takeCard(reply, card, now());
        m_gifts = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure(
        {.path = "/map_game_cards/activate",
         .body = jsonObject({{"user_map_game_id", now().userMapGameId}, {"card_index", index}}),
         .isOnce = true},
        read, [this, card = hand[place], result, index] {
            show({.kind = Kind::CardEffect,
                  .number = index,
                  .card = card,
                  .hasWorked = result->hasWorked,
                  .beaten = result->beaten},
                 [this] { rest(); });
        });
}

void BoardGame::discard(int index) {
    if (index < 0 || index >= std::ssize(now().hand)) {
        return;
    }
    const auto read = [this](const JsonTree& reply) {
        const yajl_val hand = ServerObject(reply).member("treasure_card_deck");
        if (!YAJL_IS_OBJECT(hand)) {
            return ASYNC_RESULT_FAILURE;
        }
        BoardReplies::takeHand(hand, now());
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure(
        {.path = "/map_game_cards/discard",
         .body = jsonObject({{"user_map_game_id", now().userMapGameId}, {"card_index", index}}),
         .isOnce = true},
        read, [this] { rest(); });
}

// ---- the intruder ----

void BoardGame::intruderSetsOut() {
    BoardIntruder& intruder = now().intruder;
    const BoardSpot& goal = *m_map.find(intruder.to);
    const bool breaksBlock = goal.kind == SpotKind::RouteBlock && !intruder.isBlockBroken;
    const auto arrived = [this, breaksBlock] {
        BoardIntruder& mover = now().intruder;
        if (breaksBlock) {
            mover.isBlockBroken = mover.pendingBlockBroken;
        }
        mover.at = std::exchange(mover.to, 0);
        mover.step = IntruderStep::SetsOut;
        m_record.isAtIntruder() ? meetIntruder() : beginTurn();
    };
    if (!m_area || !m_area->intruder) {
        arrived();
        return;
    }
    show({.kind = Kind::Intruder,
          .from = intruder.at,
          .to = intruder.to,
          .boss = *m_area->intruder,
          .intrusion = BoardStep::Intrusion::Moves,
          .breaksBlock = breaksBlock},
         arrived);
}

void BoardGame::meetIntruder() {
    BoardPlay& play = now();
    play.intruder.at = play.spot;
    play.intruder.to = 0;
    play.phase = BoardPhase::Intruder;
    play.intruder.step = IntruderStep::MeetsShip;
    m_record.save();
    if (!m_area || !m_area->intruder) {
        play.intruder.at = 0;
        doSpotOfIntruder();
        return;
    }
    const BoardBoss boss = *m_area->intruder;
    show({.kind = Kind::Intruder,
          .to = play.spot,
          .boss = boss,
          .intrusion = BoardStep::Intrusion::Meets},
         [this, boss] {
             show({.kind = Kind::IntruderAsks, .boss = boss, .points = getPoints(boss)});
         });
}

void BoardGame::flee() {
    const auto read = [this](const JsonTree&) {
        BoardIntruder& intruder = now().intruder;
        intruder.trigger = intruder.pendingTrigger = 0;
        intruder.at = intruder.to = 0;
        intruder.step = IntruderStep::Fled;
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure({.path = "/map_games/trade", .body = body(now()), .needsReply = false}, read,
              [this] { endIntruder(); });
}

void BoardGame::endIntruder() {
    BoardIntruder& intruder = now().intruder;
    const bool isBeaten = intruder.step == IntruderStep::Beaten;
    const auto end = [this, isBeaten] {
        BoardIntruder& gone = now().intruder;
        if (isBeaten) {
            gone.clear = std::exchange(gone.pendingClear, 0.f);
            gone.at = 0;
        }
        doSpotOfIntruder();
    };
    if (!m_area || !m_area->intruder) {
        end();
        return;
    }
    show({.kind = Kind::Intruder,
          .to = now().spot,
          .boss = *m_area->intruder,
          .factor = intruder.pendingClear,
          .intrusion = isBeaten ? BoardStep::Intrusion::Beaten : BoardStep::Intrusion::Fled},
         end);
}

// He stood between the ship and what the spot has for it.
void BoardGame::doSpotOfIntruder() {
    BoardPlay& play = now();
    play.intruder.step = IntruderStep::SetsOut;
    play.phase = BoardPhase::Arrived;
    m_record.save();
    const SpotKind kind = spot()->kind;
    if (kind == SpotKind::LastBoss || static_cast<int>(kind) == play.lastKind) {
        doSpot();
    } else {
        rest();
    }
}

// ---- the last boss ----

void BoardGame::askBoss() {
    now().phase = BoardPhase::Arrived;
    m_record.save();
    const BoardBoss* const boss = m_area ? m_area->lastBoss() : nullptr;
    const auto beaten = UserMapGameModel::getSelf().getKnockoutBossIds();
    if (boss && std::ranges::count(beaten, boss->characterId) > 0) {
        show({.kind = Kind::Clear, .boss = *boss, .isLastBossBeaten = true},
             [this] { finish("/map_games/finish"); });
        return;
    }
    show({.kind = Kind::BossAsks,
          .boss = boss ? *boss : BoardBoss(),
          .points = boss ? getPoints(*boss) : 0});
}

void BoardGame::fight() {
    now().steps = 0;
    const BoardBoss boss = m_step.boss;
    leave(BoardStep::Exit::Crew);
    m_step.boss = boss;
}

// ---- the end ----

void BoardGame::quit() {
    const auto giveUp = [this] {
        const auto read = [this](const JsonTree& reply) {
            UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
            return ASYNC_RESULT_SUCCESS;
        };
        askUnsure({.path = "/map_games/give_up", .body = body(now())}, read, [this] {
            QuestRecoverModel().save(true);
            m_record.end();
            leave(BoardStep::Exit::AreasAfterGivingUp);
        });
    };
    if (const int64_t points = now().cardPoints; points > 0) {
        show({.kind = Kind::Points, .points = points, .sum = points}, [this, giveUp] {
            now().cardPoints = 0;
            m_record.holdBack();
            giveUp();
        });
    } else {
        giveUp();
    }
}

void BoardGame::finish(const char* path) {
    const auto gifts = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto read = [gifts](const JsonTree& reply) {
        *gifts = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    askUnsure({.path = path, .body = body(now())}, read, [this, gifts] {
        BoardAreas::countClear(now().mapGameId);
        QuestRecoverModel().save(true);
        m_record.end();
        show({.kind = Kind::Errands, .gifts = *gifts},
             [this] { leave(BoardStep::Exit::AreasAfterClear); });
    });
}

// The server has no such play any more.
void BoardGame::gone() {
    QuestRecoverModel().save(true);
    m_record.end();
    // It may have been sailed to its end, and the reply was lost.
    UserMapGameLibraryModel::beginUpdate();
    ask([](RZHttpAgent& agent, AsyncCallback done) { StartSync::fetchMarked(agent, done); },
        [this](ASYNC_RESULT) { leave(BoardStep::Exit::WorldMap); });
}

// ---- the player ----

void BoardGame::answer(const BoardAnswer& answer) {
    using Answer = BoardAnswer::Kind;
    const Kind asked = m_step.kind;
    const bool isAtBoss = asked == Kind::BossAsks || asked == Kind::IntruderAsks;
    switch (answer.kind) {
    case Answer::Spin:
        if (asked == Kind::WheelFree && canRoll()) {
            spin();
        }
        break;
    case Answer::Way:
        if (asked == Kind::Branch && std::ranges::count(m_step.routes, answer.index) > 0) {
            selectWay(answer.index);
        }
        break;
    case Answer::UseCard:
        if (asked == Kind::WheelFree) {
            useCard(answer.index);
        }
        break;
    case Answer::Discard:
        if (asked == Kind::Discard) {
            discard(answer.index);
        }
        break;
    case Answer::Fight:
        if (isAtBoss) {
            fight();
        }
        break;
    case Answer::Flee:
        if (asked == Kind::IntruderAsks) {
            flee();
        }
        break;
    case Answer::LeaveArea:
        if (asked == Kind::BossAsks) {
            show({.kind = Kind::Clear}, [this] { finish("/map_games/exit"); });
        }
        break;
    case Answer::Suspend:
    case Answer::Quit:
        if (isAtBoss || asked == Kind::WheelFree || asked == Kind::CutScene) {
            answer.kind == Answer::Quit ? quit() : leave(BoardStep::Exit::WorldMap);
        }
        break;
    }
}
