/*
 * Holds a table of deals with the server, each with a description, the path of a request it makes
 * and the function that makes it. Such a function sends its requests through the current scene and
 * calls ended when the answer is there, whether it was good or bad, or at once when it finds
 * nothing to ask for. equipForDeals gives a player what the deals use up. figuresOnPhone and
 * figuresAtServer write the same figures in the same form, so comparing the two texts shows
 * whether phone and server agree.
 */
#include "tests/road/Deals.h"

#include <algorithm>

#include "battle/data/QuestData.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/FightOutcome.h"
#include "data/arena/OpenFight.h"
#include "data/arena/RumbleEvent.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/HomeCharacters.h"
#include "data/coop/CoopAbilities.h"
#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"
#include "data/errand/PanelGifts.h"
#include "data/festival/FestivalStocks.h"
#include "data/gacha/GashaKind.h"
#include "data/growth/ReinforceManager.h"
#include "data/quest/QuestRequests.h"
#include "data/rungame/RunPlay.h"
#include "data/ship/ShipData.h"
#include "data/ship/ShipModification.h"
#include "data/ship/ShipRaise.h"
#include "data/shop/PrizePurchase.h"
#include "data/social/FriendRequests.h"
#include "data/social/GiftReceipt.h"
#include "data/social/ImportantNews.h"
#include "data/trail/TrailRequests.h"
#include "data/trail/TrailTop.h"
#include "data/user/Login.h"
#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserModel.h"
#include "framework/json/JsonText.h"
#include "net/payment/PaymentProcessManager.h"
#include "sample/server/Player.h"
#include "scenes/quest/StartRequests.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/raid/BoxRequests.h"
#include "scenes/raid/RaidRequests.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZScene.h"

namespace {

using Ended = std::function<void()>;

// The errand that ends the panel whose gift waits for whoever plays.
constexpr int64_t kFinishedPanel = 500;
// At the festival: his stones, and what he has drawn there.
constexpr int kStones = 100;
// Both numbers also stand in the paths of the table below and go into the stocks that
// equipForDeals makes. Taking one and giving up the other are separate deals, so neither uses up
// what the other needs.
constexpr int64_t kStockToTake = 901;
constexpr int64_t kStockToGiveUp = 902;

template <class Request>
void ask(const Request& request, const Ended& ended) {
    // Needs a current scene. The result is dropped on purpose of the signature: ended only says
    // that the deal is over, not that it worked. It is copied into the callback, because the
    // caller's reference may be gone by the time the answer comes.
    askServer(RZScene<RZSceneBase>::current(), request, [ended](ASYNC_RESULT) { ended(); });
}

void recoverStamina(Ended ended) {
    ask(StaminaRecovery::staminaRecoveryWhenUseMagicStone, ended);
}

void changeHome(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            saveHomePlaces(agent, {1, 2, 0, 0, 0}, std::move(done));
        },
        ended);
}

void changeCrew(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            DeckManager& decks = DeckManager::getInstance();
            // The second crew becomes a copy of the first on the phone, and then the crews are
            // sent. This can change the number of captains that both texts of figures end with.
            decks.setDeck(1, decks.getDeck(0));
            decks.saveDecks(agent, std::move(done));
        },
        ended);
}

// The server takes the stamina once the battle begins.
void beginQuest(const std::function<void(const Quest::QuestData& quest)>& begun) {
    // Shared, because the requests and their callbacks go on using the quest after this function
    // has returned.
    const auto quest = std::make_shared<Quest::QuestData>();
    quest->areaId = quest->questId = quest->deckPosition = 1;
    ask(
        [quest](RZHttpAgent& agent, AsyncCallback done) {
            // The reply is read into the quest before the second request, which needs what it
            // says. The deal is done only after that second answer, so begun gets a quest that has
            // been through both steps.
            Quest::startQuest(
                agent, *quest, [quest](const JsonTree& reply) { quest->read(reply); },
                [quest, done](RZHttpAgent& same, std::optional<Quest::BattleEnd>) {
                    Quest::executeQuest(same, *quest, done);
                });
        },
        [quest, begun] { begun(*quest); });
}

void playQuest(Ended ended) {
    // Stops once the battle has begun: the stamina is taken and the quest stays open.
    beginQuest([ended](const Quest::QuestData&) { ended(); });
}

void winQuest(Ended ended) {
    // A win needs a battle that the server knows of. Therefore the quest is begun first, and the
    // userQuestId from its reply goes into the result.
    beginQuest([ended](const Quest::QuestData& quest) {
        FinishedQuest won;
        won.areaId = quest.areaId;
        won.questId = quest.questId;
        won.userQuestId = quest.userQuestId;
        // Has to come before loadParameter(), which is given no quest and works with the one that
        // is set here.
        QuestResultParameter::getInstance().setParameter(won);
        ask(
            [](RZHttpAgent& agent, AsyncCallback done) {
                QuestResultParameter::getInstance().loadParameter(agent, std::move(done));
            },
            ended);
    });
}

void payToGoOn(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            // Paying takes two requests: the first gives the number of a transaction, the second
            // carries it out. When the first fails, done is called right away, or whoever waits
            // for this deal would wait forever.
            QuestRequests::confirmContinueQuest(
                agent, [done](RZHttpAgent& same, ASYNC_RESULT result, int64_t transaction) {
                    if (result == ASYNC_RESULT_SUCCESS) {
                        QuestRequests::executeContinueQuest(transaction, 1, same, done);
                    } else {
                        done(same, result);
                    }
                });
        },
        ended);
}

void buyPrizeForJewel(Ended ended) {
    constexpr int kMeat = 12;
    const auto prize = MstPrizeExchangeModel::createPrizeExchangeModel(kMeat);
    // Without this prize in the data there is nothing to ask for. The deal is then over at once,
    // so that whoever goes through the table isn't held up.
    if (!prize) {
        ended();
        return;
    }
    askServer(
        RZScene<RZSceneBase>::current(),
        [prize](RZHttpAgent& agent, auto done) {
            buyPrize(agent, ExchangeStore::JEWELS, *prize, 1, done);
        },
        [ended](ASYNC_RESULT, uint64_t) { ended(); });
}

void buyJewels(Ended ended) {
    using namespace dal::payment;
    // The manager is given a bare pointer, so the purchase has to live on after this function
    // returns. It is kept until the next one takes its place.
    static std::unique_ptr<PaymentProcess> purchase;
    PaymentProcessManager& manager = PaymentProcessManager::getInstance();
    purchase = std::make_unique<PaymentProcess>("gems", 5, 1,
                                                [&manager, ended](PaymentResult, PaymentFailure) {
                                                    // Detached before anybody is told, so the manager no
                                                    // longer has the pointer when whoever waits goes on.
                                                    manager.detachPaymentProcess(purchase.get());
                                                    ended();
                                                });
    // A purchase that isn't accepted is ended here, since it can't be counted on to report an end
    // itself.
    if (!manager.attachPaymentProcess(purchase.get())) {
        ended();
    }
}

void powerUp(Ended ended) {
    // Both requests share this context: what is chosen here is used by the start and again by the
    // execution.
    const auto context = std::make_shared<ReinforceContext>();
    context->selection.addBaseCharacter(CharacterDataFactory::createHoldCharacter(1));
    // On a full disk he may not have arrived.
    if (!context->selection.getBaseCharacter()) {
        ended();
        return;
    }
    // One of character 6 is given up for character 1, so the number of characters is among the
    // figures that this deal can change.
    context->selection.addCharacter(CharacterDataFactory::createHoldCharacter(6), 1);
    ask(
        [context](RZHttpAgent& agent, AsyncCallback done) {
            ReinforceManager::reinforceStart(
                context, agent, [context, done](RZHttpAgent& same, ASYNC_RESULT result) {
                    // Only a start that has worked is carried out. A failed one hands its result
                    // on, so done is called on either way.
                    result == ASYNC_RESULT_SUCCESS
                        ? ReinforceManager::reinforceExecute(context, same, done)
                        : done(same, result);
                });
        },
        ended);
}

void takeGift(Ended ended) {
    const auto mails = MessageModel::getList(MessageModel::List::Mails);
    // Takes the first mail that is unread and holds jewels; read mails and other gifts are passed
    // over.
    const auto gift = std::ranges::find_if(mails, [](const MessageModel& mail) {
        return !mail.isRead && mail.hasGift(MessageModel::GIFT_TYPE_MAGIC_STONE);
    });
    if (gift == mails.end()) {
        ended();
        return;
    }
    ask(
        [id = gift->messageId.value()](RZHttpAgent& agent, AsyncCallback done) {
            GiftReceipt::receive(agent, id, [done](RZHttpAgent& same, const GiftReceipt::Outcome&) {
                // The outcome is of a type that ask() can't pass on, so a plain success stands in
                // for the end of the request, whatever the outcome was.
                done(same, ASYNC_RESULT_SUCCESS);
            });
        },
        ended);
}

void takeAllGifts(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            // Here, too, the success only says that an answer has come; what was received shows in
            // the figures.
            GiftReceipt::receiveAll(agent, GiftReceipt::chooseAll(),
                                    [done](RZHttpAgent& same, const GiftReceipt::Outcome&) {
                                        done(same, ASYNC_RESULT_SUCCESS);
                                    });
        },
        ended);
}

// What the server wants to be read before it does anything else, as its screen goes through it.
void readNews(const std::shared_ptr<ImportantNews>& news, const Ended& ended) {
    // Each round answers OK, and only then does step() tell whether to leave or to ask the server.
    // After an answer the result is given to the news before the next round begins, since that
    // round builds on it. The shared pointer keeps the same news alive through all rounds.
    news->answer(ImportantNews::Answer::Ok);
    if (news->step() == ImportantNews::Step::Leave) {
        ended();
        return;
    }
    askServer(
        RZScene<RZSceneBase>::current(),
        [news](RZHttpAgent& agent, AsyncCallback done) { news->ask(agent, std::move(done)); },
        [news, ended](ASYNC_RESULT result) {
            news->end(result);
            readNews(news, ended);
        });
}

void readAllNews(Ended ended) {
    readNews(std::make_shared<ImportantNews>(), ended);
}

void takePanelGift(Ended ended) {
    askServer(
        RZScene<RZSceneBase>::current(),
        [](RZHttpAgent& agent, PanelGiftsCallback done) {
            // This works for the errand that equipForDeals adds under the same number, finished
            // and with its gift not yet taken.
            receivePanelGifts(kFinishedPanel, agent, std::move(done));
        },
        [ended](ASYNC_RESULT, const std::vector<QuestResult::Bonus>&) { ended(); });
}

void buyArenaBattles(Ended ended) {
    ask(ArenaPlayer::buyBattles, ended);
}

void buyEventChallenges(Ended ended) {
    ask(RumbleEvent::buyChallenges, ended);
}

// The reward for the first win against a computer is given once.
void winArenaFight(Ended ended) {
    // Makes a copy of the fight and puts a report into it, since the kept one can't be changed.
    // The number in the report is the one of the opened fight, so this can be called only after
    // the opening has worked.
    const auto fight = [](const FightUnderWay& kept) {
        ArenaFightRecord decided = kept.fight;
        decided.report = rizud::alt_json::jsonObject(
            {{"user_zurovez_eraro_battle_id", decided.number}, {"result_type", 1}});
        return decided;
    };
    ask(
        [fight](RZHttpAgent& agent, AsyncCallback done) {
            // Three steps: the fight is opened, its report is written without any battle being
            // played, and that report is sent. If the fight doesn't open, there is no number to
            // report on, and the deal ends as a failure.
            openFight(
                {.fight = {.type = 1, .userCode = "cpu1", .deck = 0}},
                [](const std::string&) { return true; }, agent,
                [fight, done](RZHttpAgent& same, FightOpening result, const FightUnderWay& kept) {
                    if (result != FightOpening::Open) {
                        done(same, ASYNC_RESULT_FAILURE);
                        return;
                    }
                    FightOutcome::report(fight(kept), same,
                                         [done](RZHttpAgent& last, ASYNC_RESULT end,
                                                const FightOutcome&) { done(last, end); });
                });
        },
        ended);
}

void draw(const OfferedGasha& gasha, Ended ended) {
    // Takes the first way there is to draw, which may depend on what the user owns at the moment.
    // The list must not be empty, as front() has no answer then.
    const DrawWay way = getDrawWays(gasha, UserDataManager::getInstance().createUserData()).front();
    askServer(
        RZScene<RZSceneBase>::current(),
        [gasha, way](RZHttpAgent& agent, DrawDone done) {
            drawGasha(gasha, way, agent, std::move(done));
        },
        [ended](ASYNC_RESULT, const std::shared_ptr<const Drawn>&) { ended(); });
}

template <int64_t ID>
void drawOnce(Ended ended) {
    // The number is a template argument so that the table can hold a plain function for each draw,
    // such as drawOnce<3>. An offer that can't be found for the server's time ends the deal
    // without a request.
    const auto gasha = GashaOffers::find(ID, Login::getServerTime());
    gasha ? draw(*gasha, std::move(ended)) : ended();
}

void drawAtFestival(Ended ended) {
    // Put together by hand instead of being looked up among the offers: only the kind, the stones
    // and the number 1 are set, and that number is the one in the path of the table.
    OfferedGasha gasha{
        .type = GashaType::Festival, .gasha = MstGashaModel(nullptr), .stones = kStones};
    gasha.gasha.uniqueId = 1;
    draw(gasha, std::move(ended));
}

void takeStock(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            // The empty Drawn is there to be handed to the request; nothing here looks at it
            // afterwards.
            FestivalStocks::getInstance().receive(kStockToTake, agent, std::make_shared<Drawn>(),
                                                  std::move(done));
        },
        ended);
}

void giveUpStock(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            FestivalStocks::getInstance().discard(kStockToGiveUp, agent, std::move(done));
        },
        ended);
}

// With the first of its results.
void modifyShip(Ended ended) {
    constexpr uint64_t kShip = 2;
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            // The start makes the results and choose(0) takes the first of them, so the choice can
            // only follow a start that worked. The table lists this function twice, once for the
            // path of each request.
            ShipModification::start(
                kShip, false, agent,
                [done](RZHttpAgent& same, ASYNC_RESULT result, const ShipModification&) {
                    result == ASYNC_RESULT_SUCCESS ? ShipModification::choose(0, same, done)
                                                   : done(same, result);
                });
        },
        ended);
}

// On a full disk he may not have arrived.
void askForFirstCharacter(
    Ended ended,
    const std::function<void(const ShownCharacter&, RZHttpAgent&, AsyncCallback)>& request) {
    // Character 1 is looked up when the deal begins, and the record is kept by the callback until
    // the request is made.
    const ShownCharacter::Record first = CharacterDataFactory::createHoldCharacter(1);
    if (!first) {
        ended();
        return;
    }
    ask(
        [first, request](RZHttpAgent& agent, AsyncCallback done) {
            request({first, 0}, agent, std::move(done));
        },
        ended);
}

void releaseCaptain(Ended ended) {
    askForFirstCharacter(std::move(ended), CoopAbilities::release);
}

void raiseCaptain(Ended ended) {
    askForFirstCharacter(std::move(ended),
                         [](const ShownCharacter& first, RZHttpAgent& agent, AsyncCallback done) {
                             // The braces set every increase to zero, so that luck alone goes up,
                             // by one.
                             CoopAbilities::Increase increase{};
                             increase[CoopAbilities::LUCK] = 1;
                             CoopAbilities::raise(first, increase, agent, std::move(done));
                         });
}

void drawFromBox(Ended ended) {
    constexpr int kGacha = 7;
    const auto gacha = MstVinclaGashaModel::getModelFromGashaId(kGacha, Login::getServerTime());
    // A box that isn't there at the server's time ends the deal without a request.
    if (!gacha) {
        ended();
        return;
    }
    askServer(
        RZScene<RZSceneBase>::current(),
        [gacha](RZHttpAgent& agent, BoxRequests::DrawCallback done) {
            // The draw is made from the state of the box, so that is fetched first. If this fails,
            // an empty draw is passed on with the result, and ended is still reached.
            BoxRequests::fetch(*gacha, agent,
                               [done](RZHttpAgent& same, ASYNC_RESULT result, const BoxState& box) {
                                   if (result == ASYNC_RESULT_SUCCESS) {
                                       BoxRequests::draw(box, 2, same, done);
                                   } else {
                                       done(same, result, {});
                                   }
                               });
        },
        [ended](ASYNC_RESULT, const BoxRequests::Draw&) { ended(); });
}

void beginTrail(Ended ended) {
    askServer(
        RZScene<RZSceneBase>::current(),
        [](RZHttpAgent& agent, TrailRequests::Begun done) {
            // The top of the trail is fetched before the trail begins. The result of that isn't
            // looked at: the beginning is asked for in either case, and its answer ends the deal.
            TrailTop::getInstance().fetch(agent, [done](RZHttpAgent& same, ASYNC_RESULT) {
                TrailRequests::begin(same, done);
            });
        },
        [ended](TrailRequests::Fault) { ended(); });
}

void beginRun(Ended ended) {
    askServer(
        RZScene<RZSceneBase>::current(),
        [](RZHttpAgent& agent, RunPlay::Decided done) {
            // As with the trail, the fetch comes first and the beginning follows whatever it has
            // brought.
            RunPlay::getInstance().fetch(agent, [done](RZHttpAgent& same, ASYNC_RESULT) {
                RunPlay::getInstance().begin(same, done);
            });
        },
        [ended](RunPlay::Way) { ended(); });
}

void finishRun(Ended ended) {
    // A run can be finished only after it has begun, so this goes through the whole deal above and
    // sends its own request from the end of it.
    beginRun([ended] {
        askServer(
            RZScene<RZSceneBase>::current(),
            [](RZHttpAgent& agent,
               std::function<void(RZHttpAgent&, const RunPlay::Verdict&)> done) {
                RunPlay::getInstance().finish(agent, {.score = 700, .combo = 1}, done);
            },
            [ended](const RunPlay::Verdict&) { ended(); });
    });
}

void skipRaidQuest(Ended ended) {
    // The same number stands in the path of this deal in the table; the two have to be changed
    // together.
    constexpr int kQuest = 91102;
    askServer(
        RZScene<RZSceneBase>::current(),
        [](RZHttpAgent& agent, RaidRequests::LootCallback done) {
            RaidRequests::skip(kQuest, 1, agent, std::move(done));
        },
        [ended](ASYNC_RESULT, const RaidRequests::Loot&) { ended(); });
}

void changeName(Ended ended) {
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            UserDataManager::getInstance().sendChangeNameRequest("ルカ", agent, std::move(done));
        },
        [ended] {
            // The request doesn't write the name on the phone by itself here, so this is done
            // before whoever waits is told.
            UserDataManager::getInstance().saveUserName("ルカ");
            ended();
        });
}

// The other has ended it already.
void endFriendship(Ended ended) {
    // Also the last part of the path in the table.
    constexpr int64_t kStranger = 77;
    ask(
        [](RZHttpAgent& agent, AsyncCallback done) {
            FriendRequests::endFriendship(kStranger, agent, std::move(done));
        },
        ended);
}

void changeArenaCrew(Ended ended) {
    ArenaDecks& crews = ArenaDecks::getInstance();
    // A copy, so the first crew of the arena stays as it is. With character 1 in its first place
    // it is stored as the second crew.
    ArenaDeck crew = crews.get(ArenaKind::Attack, 0);
    crew.put(0, CharacterDataFactory::createHoldCharacter(1));
    crews.set(ArenaKind::Attack, 1, crew);
    // Capturing by reference is fine for the single instance, which outlives this function, while
    // the local crew has been copied by then.
    ask([&crews](RZHttpAgent& agent,
                 AsyncCallback done) { crews.save(ArenaKind::Attack, agent, std::move(done)); },
        ended);
}

void raiseShip(Ended ended) {
    const std::vector<ShipData> ships = ShipData::createAllHold();
    // front() below needs at least one ship; without any the deal is over at once.
    if (ships.empty()) {
        ended();
        return;
    }
    ask(
        [id = ships.front().uniqueId, level = ships.front().level](RZHttpAgent& agent,
                                                                   AsyncCallback done) {
            // The wanted level is one above the present one: a ship of level 4 is asked to reach
            // 5. Number and level were copied before, since the list of ships ends with this
            // function.
            ShipRaise::start(id, level + 1, 1, agent,
                             [done](RZHttpAgent& same, ASYNC_RESULT result, const ShipRaise&) {
                                 if (result == ASYNC_RESULT_SUCCESS) {
                                     ShipRaise::forget();
                                 }
                                 done(same, result);
                             });
        },
        ended);
}

// The server is asked for its values by these names, and figuresOnPhone pairs them by position
// with its own. A new name therefore needs a value at the same place there.
constexpr const char* kFigures[] = {
    "dpoint", "current_money",      "exp",
    "level",  "current_coop_medal", "current_item_ship_enhance_quantity"};
// Both texts count captains over this many crews; with different numbers they would differ even
// when phone and server agree.
constexpr int kCrews = 8;

}  // namespace

std::span<const Deal> deals() {
    // Static, because the span that is returned only points at the table. The path names one
    // request of the deal, which needn't be its only one: winning a quest, for example, sends
    // those for beginning it first.
    static constexpr Deal kDeals[] = {
        {"stamina for a jewel", "/stamina_recoveries/execute", recoverStamina},
        {"a battle goes on for a jewel", "/quest_continues/execute", payToGoOn},
        {"a quest takes stamina", "/quests/execute.json", playQuest},
        {"a quest is won", "/quests/finish", winQuest},
        {"jewels for a changed home", "/user_mypage_characters/update", changeHome},
        {"a changed crew", "/decks/bulk_update", changeCrew},
        {"a changed crew of the arena", "/user_pirates_decks/bulk_update", changeArenaCrew},
        {"another name", "/users", changeName},
        {"a friendship that is over", "/fellows/77", endFriendship},
        {"a character grows", "/compositions/execute_with_transaction.json", powerUp},
        {"a captain for two is released", "/coops/abilities/unlock", releaseCaptain},
        {"a captain for two has more luck", "/compositions/coop_ability_execute", raiseCaptain},
        {"a gift of the inbox", "/gifts/1001/receive.json", takeGift},
        {"all gifts of the inbox", "/gifts/bulk_receive", takeAllGifts},
        {"news that come first", "/admin_gifts/reset_read_important_notice.json", readAllNews},
        {"a whole panel of errands", "/errands/receive_panel_complete_bonuses", takePanelGift},
        {"battles of the arena for a jewel", "/pirates_daily_battle_count_recoveries/execute",
         buyArenaBattles},
        {"challenges of the arena event for a jewel",
         "/assault_rumble_event/recover_challenge_count/execute", buyEventChallenges},
        {"a fight of the arena is won", "/zurovez_eraro_battles/finish", winArenaFight},
        {"a free draw", "/limited_free_gachas/3/execute.json", drawOnce<3>},
        {"a draw for jewels", "/payment_gachas/2/execute.json", drawOnce<2>},
        {"a draw at the festival", "/great_feast_gachas/1/execute", drawAtFestival},
        {"a draw of the festival is taken", "/user_great_feast_gacha_stocks/901/receive",
         takeStock},
        {"a draw of the festival is given up", "/user_great_feast_gacha_stocks/902", giveUpStock},
        {"a ship is raised", "/ships/enhance", raiseShip},
        {"a ship is modified", "/ships/modify", modifyShip},
        {"a result for a ship is chosen", "/ships/select_mod_buff", modifyShip},
        {"a draw out of the raids box", "/vincla_gachas/7/execute", drawFromBox},
        {"a skipped quest of a raid", "/vincla_battle_event_quests/91102/auto_finish",
         skipRaidQuest},
        {"a prize for a jewel", "/jewel_prize_exchange/execute.json", buyPrizeForJewel},
        {"a trail begins", "/trail_event/map", beginTrail},
        {"a run begins", "/run_games/execute", beginRun},
        {"a run is over", "/run_games/finish", finishRun},
        {"jewels are bought", "/dpoint/points/5/android/purchase_transactions", buyJewels},
    };
    return kDeals;
}

void equipForDeals(sample::Player& player) {
    // A finished errand with a counter of 1 out of 1 and no date for its bonus, which is what
    // takePanelGift needs.
    player.errands.push_back({{"id", kFinishedPanel},
                              {"errand_id", kFinishedPanel},
                              {"counter", 1},
                              {"total", 1},
                              {"finished", true},
                              {"bonus_received_at", nullptr}});
    // Enough for several deals that cost jewels, so that one of them doesn't depend on another
    // having been left out.
    player.gain("dpoint", 20);
    player.gain("current_money", 50'000'000);
    player.gain("current_item_ship_enhance_quantity", 100);
    // As many stones as drawAtFestival puts into its offer.
    player.gain("great_feast_stones", kStones);
    auto stocks = sample::Json::array();
    for (const int64_t id : {kStockToTake, kStockToGiveUp}) {
        stocks.push_back({{"id", id},
                          {"great_feast_point", 100},
                          {"is_received", false},
                          {"character_ids", {5, 6}}});
    }
    // The sums fit the stocks above: two draws of 100 points each make 200, and 903 is the number
    // after the two that are taken.
    player.notes["festival"] = {{"draws", 2}, {"next", 903}, {"points", 200}, {"stocks", stocks}};
}

std::string figuresOnPhone() {
    const UserModel user = UserModel::getSelf();
    // In the order of kFigures, as the loop below joins the two by index: the fourth value, the
    // level, is written after the fourth name.
    const int64_t values[] = {user.dpoint, user.currentMoney,      user.exp,
                              user.level,  user.coopMedalQuantity, user.shipParts};
    std::string figures;
    for (size_t i = 0; i < std::size(kFigures); ++i) {
        figures += std::string(kFigures[i]) + " " + std::to_string(values[i]) + "\n";
    }
    int captains = 0;
    for (size_t crew = 0; crew < kCrews; ++crew) {
        // A crew with a captain adds one, one without adds nothing. The phone counts its crews
        // from 0 to 7, the server below from 1 to 8.
        captains += DeckManager::getInstance().getDeck(crew).isCaptainExist();
    }
    // The endings of both texts have to stay alike to the letter, or the comparison would fail on
    // equal figures.
    return figures + "characters " + std::to_string(findRows<UserCharacterModel>().count()) +
           "\ncaptains " + std::to_string(captains) + "\n";
}

std::string figuresAtServer(const GameServer& server) {
    std::string figures;
    for (const char* const name : kFigures) {
        // Turned into a whole number first, so that it is written just as the phone writes its
        // own.
        figures += std::string(name) + " " +
                   std::to_string(static_cast<int64_t>(server.userValue(name))) + "\n";
    }
    // A crew that it hasn't heard of has the one that each has at first.
    int captains = kCrews;
    for (int crew = 1; crew <= kCrews; ++crew) {
        const auto told = server.player()->crews.find(std::to_string(crew));
        // The check against end() has to come first, since a crew that was not found has no entry
        // to read.
        captains -= told != server.player()->crews.end() &&
                    told->at("user_deck_characters").at("1").at("user_character_id").is_null();
    }
    return figures + "characters " + std::to_string(server.player()->characters().size()) +
           "\ncaptains " + std::to_string(captains) + "\n";
}
