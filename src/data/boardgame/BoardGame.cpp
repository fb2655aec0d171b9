/*
 * Runs a play on the board as a chain of steps, each handed to the table together with what
 * follows it. A turn goes from the free wheel through confirming, rolling and counting to sailing
 * spot by spot, then to the spot's effect, and finishMove() shows what is left before the next
 * turn. Steps without a follower wait for the player, whose reply comes in through answer(). The
 * phase in the play tells resume() where to go on, so it has to be set before the record is saved.
 */
#include "data/boardgame/BoardGame.h"

#include <algorithm>

#include "data/boardgame/BoardReplies.h"
#include "data/errand/Gifts.h"
#include "data/user/UserDataManager.h"
#include "db/models/PhoneNote.h"
#include "db/models/master/boardgame/MstMapGameSquareGrowthGroupModel.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::jsonObject;

// The entrance and the intruder both work on this object's table and come back through callbacks
// that hold "this", so the game must stay at its address as long as they can run.
BoardGame::BoardGame(BoardTable::Ask ask)
    : m_table(std::move(ask)),
      m_entrance(m_table, [this] { resume(); }),
      m_intruder(m_table, {.beginTurn = [this] { beginTurn(); },
                           .doSpot = [this] { doSpot(); },
                           .finishMove = [this] { finishMove(); }}) {
    // Set afterwards, as the entrance itself needs the table to be built.
    m_table.renew = [this] { m_entrance.renew(); };
}

// Picks up the play by its phase, both after the entrance and after a fresh roll. A phase or
// intruder step without a case of its own goes to the entrance to be renewed.
void BoardGame::resume() {
    BoardPlay& play = m_table.play();
    switch (play.phase) {
    case BoardPhase::SetsSail:
    // A boss still standing on the spot comes before the wheel. Otherwise finishMove() first shows
    // what is still owed and then begins the turn.
    case BoardPhase::Turn: m_table.hasBoss(*m_table.spot()) ? doSpot() : finishMove(); break;
    case BoardPhase::Rolled:
        m_table.show({.kind = Kind::Rolls, .number = play.steps, .isByCard = play.isCardRoll != 0},
                     [this] { count(); });
        break;
    // The way has already been chosen here, so the player is not asked again.
    case BoardPhase::SailsOn: sail(); break;
    case BoardPhase::Branch: chooseWay(); break;
    case BoardPhase::Arrived: doSpot(); break;
    case BoardPhase::Intruder:
        switch (play.intruder.step) {
        case IntruderStep::SetsOut: beginTurn(); break;
        case IntruderStep::MeetsShip: m_intruder.meet(); break;
        case IntruderStep::Fled:
        case IntruderStep::Beaten: m_intruder.end(); break;
        default: m_entrance.renew(); break;
        }
        break;
    // finishMove() also spins at once if the card has left a roll due.
    case BoardPhase::Card: finishMove(); break;
    default: m_entrance.renew(); break;
    }
}

// ---- a turn ----

// The one place where the next turn begins, when nothing is left to show.
void BoardGame::beginTurn() {
    BoardPlay& play = m_table.play();
    // The old move is cleared before the save, so the record holds the start of a clean turn.
    play.clearMove();
    play.phase = BoardPhase::Turn;
    m_table.record.unseenStamina = 0;
    m_table.record.save();
    // With a target of 1 or more the intruder gets the turn first, and the wheel is not freed
    // here.
    play.intruder.to >= 1 ? m_intruder.setOut() : freeWheel();
}

// Has no follower: the chain rests until answer() gets a spin, a card, a suspension or a quit.
void BoardGame::freeWheel() {
    m_table.show({.kind = Kind::WheelFree});
}

// A due card roll or a roll that may be owed needs no stamina. Otherwise a cost of 5 asks for at
// least 5, and without an area the cost is 0.
bool BoardGame::canRoll() const {
    return m_table.play().isCardRollDue || m_table.play().mayOweRoll ||
           UserDataManager::getInstance().createUserData().getCurrentMapStamina() >=
               (m_table.area ? m_table.area->getRollStamina() : 0);
}

// First of the two calls for a roll. It fetches the transaction id that roll() and later
// selectWay() send along. The refusal flag is shared because the judge sets it and the result
// callback reads it.
void BoardGame::spin() {
    m_table.play().mayOweRoll = false;  // one try tells
    const auto isRefused = std::make_shared<bool>(false);
    const ServerCall call{.path = "/map_game_roulettes/confirm",
                          .body = m_table.body(),
                          .statusHandling = {{HTTP_STATUS_NOT_NOW, HTTPERROR_HANDLING_CALLBACK}},
                          .judge = [isRefused](const RZHttpError& error) {
                              *isRefused = error.getStatusCode() == HTTP_STATUS_NOT_NOW;
                              // The flag is only a note on the side; the verdict is still that of
                              // judgeNews.
                              return judgeNews(error);
                          }};
    const auto read = [this](const JsonTree& reply) {
        const ServerObject root(reply);
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
        m_table.play().transactionId = root.id("transaction_id");
        // An id of 0 counts as a failure, since roll() could not name its transaction.
        return m_table.play().transactionId ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    m_table.ask(
        [call, read](RZHttpAgent& agent, AsyncCallback done) {
            callServer(agent, call, ReplyReader(read), std::move(done));
        },
        [this, isRefused](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                roll();
            } else if (*isRefused) {
                // A refusal for now is no error: the wheel is offered again, and canRoll() decides
                // anew without the owed roll.
                freeWheel();
            } else {
                m_table.fail(result);
            }
        });
}

void BoardGame::roll() {
    // Read before the request, because the reply handler clears the flag. A roll by card is
    // entered with a stamina cost of 0.
    const bool isByCard = m_table.play().isCardRollDue;
    const auto read = [this, isByCard](const JsonTree& reply) {
        BoardPlay& play = m_table.play();
        BoardReplies::Move move{
            .isRoll = true,
            .rollStamina = isByCard || !m_table.area ? 0 : m_table.area->getRollStamina()};
        if (!BoardReplies::takeMove(reply, m_table.map, play, move)) {
            return ASYNC_RESULT_FAILURE;
        }
        // Used up only once the move has been taken over. After a reply that takeMove() rejects,
        // the card roll is still due.
        play.isCardRollDue = false;
        play.phase = BoardPhase::Rolled;
        m_table.record.unseenStamina = move.gainedStamina;
        return ASYNC_RESULT_SUCCESS;
    };
    const BoardPlay& play = m_table.play();
    // Goes on through resume(), which finds the phase Rolled and shows the wheel, so a fresh roll
    // and a resumed one take the same path.
    m_table.askUnsure({.path = "/map_game_roulettes/execute",
                       .body = jsonObject({{"user_map_game_id", play.userMapGameId},
                                           {"transaction_id", play.transactionId},
                                           {"current_node_id", play.spot}})},
                      read, [this] { resume(); });
}

// Shows the number rolled and, if effects change it, the new number as well. The roll is kept in a
// local because play.steps is overwritten in between.
void BoardGame::count() {
    const int roll = m_table.play().steps;
    const auto goOn = [this] {
        for (BoardEffect* const effect :
             {&m_table.play().effects.buff, &m_table.play().effects.debuff}) {
            // Spent ship effects go only after the steps have been worked out, so one with a
            // duration of 0 still changes this roll. A roll by card neither uses nor removes them.
            if (effect->status == BoardEffect::SHIP && effect->duration <= 0 &&
                !m_table.play().isCardRoll) {
                *effect = {};
            }
        }
        chooseWay();
    };
    m_table.show({.kind = Kind::Counts, .number = roll}, [this, roll, goOn] {
        BoardPlay& play = m_table.play();
        if (!play.isCardRoll) {
            play.steps =
                BoardNumbers::getSteps(roll, play.effects.buff.steps, play.effects.debuff.steps);
        }
        if (play.steps == roll) {
            goOn();
        } else {
            // A roll of 4 that becomes 6 is counted again with a change of 1; if it becomes 2, the
            // change is -1.
            m_table.show(
                {.kind = Kind::Counts, .number = play.steps, .change = play.steps > roll ? 1 : -1},
                goOn);
        }
    });
}

// Returns positions in the spot's list of ways, not spot ids. If the second of three ways leads to
// an unbroken block, the result is 0 and 2. Each way has to lead to a spot that the map holds.
std::vector<int> BoardGame::getOpenRoutes() const {
    std::vector<int> routes;
    const BoardSpot& here = *m_table.spot();
    for (size_t route = 0; route < here.ways.size(); ++route) {
        if (m_table.map.find(here.ways[route])->kind != SpotKind::RouteBlock ||
            m_table.play().intruder.isBlockBroken) {
            routes.push_back(static_cast<int>(route));
        }
    }
    return routes;
}

void BoardGame::chooseWay() {
    const std::vector<int> routes = getOpenRoutes();
    // Without an open way the move ends here, even with steps left.
    if (routes.empty() || m_table.play().steps <= 0) {
        arrive();
    } else if (routes.size() == 1) {
        // A single way needs no question and no call to the server.
        m_table.play().route = routes.front();
        sail();
    } else {
        m_table.play().phase = BoardPhase::Branch;
        // Saved before the question is shown, so that a resumed play comes back to this choice.
        m_table.record.save();
        m_table.show({.kind = Kind::Branch, .number = m_table.play().steps, .routes = routes});
    }
}

// Expects a position that getOpenRoutes() offered, which answer() has checked. The server is sent
// the id of the spot behind it, not the position.
void BoardGame::selectWay(int route) {
    BoardPlay& play = m_table.play();
    play.route = route;
    const auto read = [this](const JsonTree& reply) {
        BoardReplies::Move move;
        if (!BoardReplies::takeMove(reply, m_table.map, m_table.play(), move)) {
            return ASYNC_RESULT_FAILURE;
        }
        // From here on, resume() sails on instead of asking for the way again.
        m_table.play().phase = BoardPhase::SailsOn;
        m_table.record.unseenStamina = move.gainedStamina;
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure(
        {.path = "/map_game_roulettes/select_node",
         .body = jsonObject({{"user_map_game_id", play.userMapGameId},
                             {"transaction_id", play.transactionId},
                             {"select_node_id", m_table.spot()->ways[static_cast<size_t>(route)]}}),
         .isOnce = true},
        read, [this] { sail(); });
}

// Moves one spot and then decides whether to go on; chooseWay() and this method call each other
// until the steps run out or something stops the ship.
void BoardGame::sail() {
    const auto route = static_cast<size_t>(m_table.play().route);
    // The stored way may not fit this spot. A negative one becomes a huge number in the cast and
    // is caught here too.
    if (route >= m_table.spot()->ways.size()) {
        m_entrance.renew();
        return;
    }
    const int64_t to = m_table.spot()->ways[route];
    m_table.show({.kind = Kind::Sails,
                  .from = m_table.play().spot,
                  .to = to,
                  .isLastOfCat = m_table.play().catSteps == 1},
                 [this, to] {
                     BoardPlay& play = m_table.play();
                     // The ship changes its spot only in the follower of the sailing step, so
                     // "from" and "to" above still name both ends.
                     play.spot = to;
                     play.steps = std::max(play.steps - 1, 0);
                     play.catSteps = std::max(play.catSteps - 1, 0);
                     const BoardSpot& here = *m_table.spot();
                     // An intruder or boss stops the ship early. With 3 steps at the start of this
                     // leg, the 2 left over are dropped in arrive().
                     const bool isStopped = m_table.record.isAtIntruder() || m_table.hasBoss(here);
                     if (play.steps == 0 || isStopped) {
                         arrive();
                     } else if (here.kind == SpotKind::Growing) {
                         // Growth in passing applies only while steps are left. A move that ends
                         // on such a spot gets the growth for stopping from doSpot().
                         grow(true, [this] { chooseWay(); });
                     } else {
                         chooseWay();
                     }
                 });
}

void BoardGame::arrive() {
    BoardPlay& play = m_table.play();
    play.steps = 0;
    // The mark of a card roll stays only if another card roll is still due.
    play.isCardRoll = play.isCardRollDue ? play.isCardRoll : 0;
    play.phase = BoardPhase::Arrived;
    m_table.record.save();
    // A meeting with the intruder takes the place of the spot's own effect.
    m_table.record.isAtIntruder() ? m_intruder.meet() : doSpot();
}

// ---- spots ----

void BoardGame::doSpot() {
    // The last boss has no scene here: finishMove() comes to it once rewards and points have been
    // shown.
    const BoardSpot& here = *m_table.spot();
    switch (here.kind) {
    case SpotKind::Plain:
    case SpotKind::Plain2:
    case SpotKind::RouteBlock:
    case SpotKind::LastBoss: finishMove(); break;
    case SpotKind::BossOnTheWay: m_table.hasBoss(here) ? fightOnTheWay(here) : finishMove(); break;
    case SpotKind::Growing:
        // First the growth, then the spot itself. Such a spot does not pass through endSpot().
        grow(false, [this] {
            m_table.show({.kind = Kind::Spot, .to = m_table.play().spot}, [this] { finishMove(); });
        });
        break;
    default:
        // The effect is applied after the spot has been shown, and the spot is looked up again by
        // then.
        m_table.show({.kind = Kind::Spot, .to = here.id}, [this] { endSpot(*m_table.spot()); });
        break;
    }
}

// Applies what the spot does to the play, then lets finishMove() show what came of it.
void BoardGame::endSpot(const BoardSpot& here) {
    BoardPlay& play = m_table.play();
    if (here.kind == SpotKind::Stamina) {
        m_table.record.unseenStamina = 0;
        play.pointCoefficient = 0;
        m_table.record.holdBack();
    } else if (here.kind == SpotKind::Buff || here.kind == SpotKind::Debuff) {
        // The new effect replaces the old one of its kind as a whole. Duration, steps and status
        // come from the play, the other values from the spot. Without a pending status the old
        // effect stays.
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
        // A pending trigger of 0 or less leaves the present one in force.
        intruder.trigger = intruder.pendingTrigger > 0 ? intruder.pendingTrigger : intruder.trigger;
        if (!intruder.hasCome && intruder.to > 0 && m_table.area && m_table.area->intruder) {
            m_intruder.come();
            // The intruder takes over the chain here; finishMove() as well would start a second
            // one.
            return;
        }
    }
    finishMove();
}

// Raises the growth level that is shown, by one amount for passing and another for stopping.
void BoardGame::grow(bool isPassing, Next next) {
    BoardPlay& play = m_table.play();
    const int before = play.shownGrowth;
    const auto group = MstMapGameSquareGrowthGroupModel::createModel(m_table.map.growthGroup);
    if (group) {
        const int more = isPassing ? group->throughGrowthLevel : group->stopGrowthLevel;
        // From 5, a rise of 2 with a maximum of 6 gives 6. A level of 7 already above that maximum
        // stays at 7, because the inner max keeps the limit from pulling it down.
        play.shownGrowth = std::min(before + more, std::max(before, group->maxLevel.value()));
    }
    // With no growth group, or at the limit, nothing is shown and the chain goes straight on.
    if (before == play.shownGrowth) {
        next();
        return;
    }
    m_table.show({.kind = Kind::Grows,
                  .number = play.shownGrowth,
                  .change = before,
                  .to = play.spot,
                  .isPassing = isPassing},
                 std::move(next));
}

void BoardGame::fightOnTheWay(const BoardSpot& here) {
    const BoardBoss boss = BoardAreas::findBoss(here.questId, here.enemyCharacterId);
    m_table.show({.kind = Kind::CutScene,
                  .to = here.id,
                  .boss = boss,
                  .points = m_table.getPoints(boss),
                  .factor = BoardNumbers::getSign(m_table.play().intruder.trigger,
                                                  m_table.getBoost(boss.characterId).coefficient)},
                 [this, id = boss.characterId] {
                     // The knockout is noted once the scene is over, and before finishMove() can
                     // begin another turn.
                     UserMapGameModel fighters = UserMapGameModel::getSelf();
                     fighters.addKnockoutBossOnTheWayId(id);
                     keepNote([&fighters] { fighters.update(); });
                     finishMove();
                 });
}

// ---- what is left of a move ----

void BoardGame::finishMove() {
    // Shows one leftover at a time and is called again after it, until none remains. Each follower
    // has to clear what it has shown, or the same step would come back without end. The order of
    // the branches is the order the player sees.
    BoardPlay& play = m_table.play();
    if (!play.spotRewards.empty()) {
        m_table.show({.kind = Kind::Reward}, [this] {
            m_table.play().spotRewards.clear();
            m_table.record.holdBack();
            finishMove();
        });
    } else if (play.isHandTooFull()) {
        // No follower here: discard() calls finishMove() again after the server's reply.
        m_table.show({.kind = Kind::Discard});
    } else if (play.countPoints() > 0) {
        showPoints();
    } else if (!play.pointRewards.empty()) {
        m_table.show({.kind = Kind::PointRewards}, [this] {
            m_table.play().pointRewards.clear();
            m_table.record.holdBack();
            finishMove();
        });
    } else if (m_gifts) {
        // Emptied before the step is shown, so the next pass finds no gifts and moves on.
        const auto gifts = *std::exchange(m_gifts, std::nullopt);
        m_table.show({.kind = Kind::Errands, .gifts = gifts}, [this] { finishMove(); });
    } else if (m_table.spot()->kind == SpotKind::LastBoss) {
        askBoss();
    } else if (play.isCardRollDue && play.phase == BoardPhase::Card) {
        spin();
    } else {
        beginTurn();
    }
}

void BoardGame::showPoints() {
    // The total is the same count in each case; points and factor only show how it came about. A
    // card's factor goes before that of the spot: 100 points and 50 from cards with a card factor
    // of 2 show as 150 times 2.
    const BoardPlay& play = m_table.play();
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
    m_table.show(step, [this] {
        BoardPlay& counted = m_table.play();
        // finishMove() counts the points again right after this, and would show them a second time
        // if they were not set to 0.
        counted.points = counted.basePoints = counted.cardPoints = counted.bossCardPoints = 0;
        counted.pointCoefficient = counted.cardCoefficient = 0;
        m_table.record.holdBack();
        finishMove();
    });
}

// ---- cards ----

void BoardGame::useCard(int index) {
    const auto hand = BoardCards::ofHand(m_table.play());
    const auto place = static_cast<size_t>(index);
    // A negative index turns into a huge one in the cast, so this one comparison covers both ends
    // of the hand.
    if (place >= hand.size() || !BoardCards::isUsable(hand[place], m_table.play())) {
        return;
    }
    // finishMove() needs this phase to spin at once for a roll that the card brings.
    m_table.play().phase = BoardPhase::Card;
    const auto result = std::make_shared<BoardReplies::CardResult>();
    const auto read = [this, card = hand[place], result](const JsonTree& reply) {
        // Without a result object the call fails before the hand or the gifts are touched.
        if (!YAJL_IS_OBJECT(ServerObject(reply).member("activation_result"))) {
            return ASYNC_RESULT_FAILURE;
        }
        *result = BoardReplies::takeCard(reply, card, m_table.play());
        // Kept aside until finishMove() comes to them, after rewards and points.
        m_gifts = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure({.path = "/map_game_cards/activate",
                       .body = jsonObject({{"user_map_game_id", m_table.play().userMapGameId},
                                           {"card_index", index}}),
                       .isOnce = true},
                      read, [this, card = hand[place], result, index] {
                          m_table.show({.kind = Kind::CardEffect,
                                        .number = index,
                                        .card = card,
                                        .hasWorked = result->hasWorked,
                                        .beaten = result->beaten},
                                       [this] { finishMove(); });
                      });
}

void BoardGame::discard(int index) {
    // std::ssize is signed, so the index is compared without a conversion.
    if (index < 0 || index >= std::ssize(m_table.play().hand)) {
        return;
    }
    const auto read = [this](const JsonTree& reply) {
        const yajl_val hand = ServerObject(reply).member("treasure_card_deck");
        if (!YAJL_IS_OBJECT(hand)) {
            return ASYNC_RESULT_FAILURE;
        }
        // The server sends the hand that is left. If it is still too full, finishMove() asks for
        // another card.
        BoardReplies::takeHand(hand, m_table.play());
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure({.path = "/map_game_cards/discard",
                       .body = jsonObject({{"user_map_game_id", m_table.play().userMapGameId},
                                           {"card_index", index}}),
                       .isOnce = true},
                      read, [this] { finishMove(); });
}

// ---- the last boss ----

void BoardGame::askBoss() {
    // A play resumed from here passes through doSpot() and finishMove() back to this question.
    m_table.play().phase = BoardPhase::Arrived;
    m_table.record.save();
    const BoardBoss* const boss = m_table.area ? m_table.area->lastBoss() : nullptr;
    const auto beaten = UserMapGameModel::getSelf().getKnockoutBossIds();
    // A last boss already among the beaten ones is not asked about again; the area is cleared and
    // the play finished.
    if (boss && std::ranges::count(beaten, boss->characterId) > 0) {
        m_table.show({.kind = Kind::Clear, .boss = *boss, .isLastBossBeaten = true},
                     [this] { finish("/map_games/finish"); });
        return;
    }
    // Waits for the player to fight, leave the area, suspend or quit. Without a known boss it
    // shows an empty one worth 0 points.
    m_table.show({.kind = Kind::BossAsks,
                  .boss = boss ? *boss : BoardBoss(),
                  .points = boss ? m_table.getPoints(*boss) : 0});
}

void BoardGame::fight() {
    // Steps left over from the move are given up. The boss comes from the step on show, so this
    // serves both the last boss and the intruder.
    m_table.play().steps = 0;
    m_table.fight(m_table.step().boss);
}

// ---- the end ----

void BoardGame::quit() {
    const auto giveUp = [this] {
        const auto read = [this](const JsonTree& reply) {
            UserDataManager::getInstance().saveUserJSON(ServerObject(reply).member("current_user"));
            return ASYNC_RESULT_SUCCESS;
        };
        m_table.askUnsure({.path = "/map_games/give_up", .body = m_table.body()}, read, [this] {
            m_table.record.end();
            m_table.leave(BoardStep::Exit::AreasAfterGivingUp);
        });
    };
    // Points from cards not yet shown are shown before the play is given up. The giving up waits
    // in the follower, so it is sent after that step.
    if (const int64_t points = m_table.play().cardPoints; points > 0) {
        m_table.show({.kind = Kind::Points, .points = points, .sum = points}, [this, giveUp] {
            m_table.play().cardPoints = 0;
            m_table.record.holdBack();
            giveUp();
        });
    } else {
        giveUp();
    }
}

// Serves a beaten last boss and leaving the area, which differ only in the path. Both count as a
// clear.
void BoardGame::finish(const char* path) {
    const auto gifts = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto read = [gifts](const JsonTree& reply) {
        *gifts = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    m_table.askUnsure({.path = path, .body = m_table.body()}, read, [this, gifts] {
        BoardAreas::countClear(m_table.play().mapGameId);
        m_table.record.end();
        m_table.show({.kind = Kind::Errands, .gifts = *gifts},
                     [this] { m_table.leave(BoardStep::Exit::AreasAfterClear); });
    });
}

// ---- the player ----

void BoardGame::answer(const BoardAnswer& answer) {
    using Answer = BoardAnswer::Kind;
    // Each answer is held against the step on show, and one that does not fit is dropped. A second
    // tap on the wheel thus does nothing once another step has replaced it.
    const Kind asked = m_table.step().kind;
    const bool isAtBoss = asked == Kind::BossAsks || asked == Kind::IntruderAsks;
    switch (answer.kind) {
    case Answer::Spin:
        if (asked == Kind::WheelFree && canRoll()) {
            spin();
        }
        break;
    case Answer::Way:
        // Only a way that the step offered is accepted, so selectWay() can use it as a position
        // without checking.
        if (asked == Kind::Branch && std::ranges::count(m_table.step().routes, answer.index) > 0) {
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
            m_intruder.flee();
        }
        break;
    case Answer::LeaveArea:
        if (asked == Kind::BossAsks) {
            // The closing scene comes first; the server hears of the exit after it.
            m_table.show({.kind = Kind::Clear}, [this] { finish("/map_games/exit"); });
        }
        break;
    case Answer::Suspend:
    case Answer::Quit:
        // Allowed only where the play waits for the player or during a boss's scene. Suspending
        // leaves the play in place, while quitting gives it up on the server.
        if (isAtBoss || asked == Kind::WheelFree || asked == Kind::CutScene) {
            answer.kind == Answer::Quit ? quit() : m_table.leave(BoardStep::Exit::WorldMap);
        }
        break;
    }
}
