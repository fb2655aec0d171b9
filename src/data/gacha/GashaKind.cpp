/*
 * Asks the server for a draw and stores what it brings. One constant for each type of gacha holds
 * the paths, flags and functions that fill the request, and drawGasha() picks it through
 * GashaKind::of(). Most draws are confirmed, executed, read by takeCharacters() and followed by a
 * fetch of counters and medals; a festival's draw is a single call that FestivalGacha reads. The
 * judges turn errors into results, and by these drawGasha() decides how to end.
 */
#include "data/gacha/GashaKind.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/errand/Gifts.h"
#include "data/festival/FestivalGacha.h"
#include "data/gacha/GashaProbabilityUpdateManager.h"
#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/gacha/StepUpGashaManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/user/ConfirmAndExecute.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataSync.h"
#include "db/models/Rows.h"
#include "db/models/user/MessageModel.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

namespace {

using Members = GashaKind::Members;

// ---- what a request says ----

int medalsHeld() {
    return UserDataManager::getInstance().createUserData().getLimitedGashaMedal();
}

Members idAndTotal(const OfferedGasha& gasha, const DrawWay& way) {
    return {{"id", gasha.id()}, {"total", way.count}};
}

// Tells all the medals he holds, not the part of the price in way.medals.
Members totalAndMedals(const OfferedGasha&, const DrawWay& way) {
    return {{"total", way.count}, {"limited_gacha_medal_quantity", medalsHeld()}};
}

// Needs an offer with a freeSchedule, which isn't checked here; the two functions below need it
// too. The id is the one the schedule names.
Members idAndSchedule(const OfferedGasha& gasha, const DrawWay&) {
    return {{"id", gasha.freeSchedule->gashaId.value()},
            {"gacha_free_schedule_id", gasha.freeSchedule->uniqueId.value()}};
}

Members schedule(const OfferedGasha& gasha, const DrawWay&) {
    return {{"gacha_free_schedule_id", gasha.freeSchedule->uniqueId.value()}};
}

Members gachaAndSchedule(const OfferedGasha& gasha, const DrawWay&) {
    return {{"gacha_id", gasha.freeSchedule->gashaId.value()},
            {"gacha_free_schedule_id", gasha.freeSchedule->uniqueId.value()}};
}

Members giftAndTotal(const OfferedGasha& gasha, const DrawWay& way) {
    return {{"gift_id", gasha.ticketId}, {"total", way.count}};
}

Members stones(const OfferedGasha& gasha, const DrawWay&) {
    return {{"current_quantity", gasha.stones}};
}

std::string fillPath(const char* path, const OfferedGasha& gasha) {
    std::string filled = path;
    if (const size_t id = filled.find('*'); id != std::string::npos) {
        filled.replace(id, 1, std::to_string(gasha.id()));
    }
    if (GashaKind::of(gasha).tellsRates) {
        // The later of the start and the last change counts: a gacha begun at 1000 whose chances
        // changed at 1500 sends 1500. Kinds that tell rates need a row with a startAt.
        const int64_t changed =
            GashaProbabilityUpdateManager::getInstance().getStartTimeOfGashaProbability(gasha.id());
        filled += "?probability_start_at=" +
                  std::to_string(std::max(gasha.gasha.startAt->timeStamp(), changed));
    }
    return filled;
}

// ---- what comes ----

void takeCounters(const OfferedGasha& gasha, const ServerObject& reply) {
    // Counters that the reply tells are taken over at once. If it leaves them out where the gacha
    // depends on them, the player is marked to be fetched instead.
    if (reply.has("draw_times_as_continuous")) {
        auto& steps = StepUpGashaManager::getInstance();
        // Without a loop in the reply, the one already known is kept.
        steps.updateStepUpGashaData(
            gasha.id(), static_cast<int>(reply.integer("draw_times_as_continuous")),
            static_cast<int>(reply.integer("draw_loop", steps.getLoopOfStepUpGasha(gasha.id()))));
    } else if (!gasha.steps.empty()) {
        UserModel::beginUpdate();  // has the player fetched anew, and the steps with him
    }
    if (reply.has("user_limited_count_gacha")) {
        const ServerObject limited = reply.object("user_limited_count_gacha");
        // getDrawsLeft() takes this count off the drawLimit, so an old one would promise too many
        // draws.
        UserDataManager::getInstance().setUserLimitedCountGachaData(
            limited.integer("gacha_id"), static_cast<int>(limited.integer("count")));
    } else if (gasha.type == GashaType::SuperJewel && gasha.gasha.drawLimit > 0) {
        UserModel::beginUpdate();
    }
}

// A ticket is used up when the server has drawn for it, or knows nothing of it.
void noteUsed(const OfferedGasha& gasha) {
    // Called after other draws as well, where the ticketId is 0 and nothing is to be done. The
    // message may also be gone, and then nothing is marked.
    if (gasha.ticketId != 0) {
        if (const auto gift =
                findRows<MessageModel>(MessageModel::GiftId == gasha.ticketId).first()) {
            MessageModel::setReadState(gift->messageId, true);
        }
    }
}

// Does more than read: it stores characters, coins and counters and marks the ticket. So it must
// run just once for a reply.
Drawn takeCharacters(const OfferedGasha& gasha, const DrawWay& way, const JsonTree& json) {
    const ServerObject reply(json);
    const MstGashaModel& giver = gasha.currentGasha();
    Drawn drawn{.omens = Drawn::readOmens(json),
                .count = way.count,
                .coinType = giver.coinType,
                .coinsForEach = giver.coinType > 0 ? giver.coinQuantity.value() : 0,
                .step = gasha.nextStep};
    const auto appearances = reply.items("appear_effects");
    const auto characters = reply.items("user_characters");
    for (size_t i = 0; i < characters.size(); ++i) {
        const ServerObject character(characters[i]);
        const uint64_t id = CharacterDataManager::takeCharacter(characters[i]);
        // Effects belong to characters by their position. With three effects and four characters,
        // the fourth is shown without any.
        Drawn::One one =
            i < appearances.size() ? Drawn::readAppearance(appearances[i]) : Drawn::One();
        one.character = CharacterDataFactory::createHoldCharacter(id);
        one.isNew = character.flag("new_character");
        // One without a record can't be shown and is left out, though takeCharacter() has already
        // had it.
        if (one.character) {
            drawn.characters.push_back(std::move(one));
        }
    }
    for (const yajl_val entry : reply.items("gacha_result")) {
        const ServerObject counted(entry);
        drawn.list.push_back({static_cast<int>(counted.integer("character_id")),
                              static_cast<int>(counted.integer("quantity")),
                              counted.flag("new_character")});
    }
    noteUsed(gasha);
    takeCounters(gasha, reply);
    BonusParser::parseGashaStepBonuses(json, drawn.stepGifts);
    drawn.gifts = takeGifts(json);
    // Counts the characters of the reply, not the draws asked for: ten characters at 2 coins each
    // add 20. Where the gacha gives no coins, coinsForEach is 0 and this is passed over.
    if (drawn.coinsForEach > 0) {
        UserGashaCoinManager::getInstance().addGashaCoin(
            drawn.coinType, drawn.coinsForEach * static_cast<int>(characters.size()));
    }
    if (gasha.gasha.pointName == MstGashaModel::RARE_POINT_NAME) {
        RZAdTrackingCountManager::addCountAndCheckAchievement(AD_TRACKING_RARE_GACHA,
                                                              static_cast<int>(characters.size()));
    }
    return drawn;
}

// Whatever the error, a ticket's draw ends as EVENT_ENDED, so it never sets off the fetch of the
// chances in drawGasha(). Only the two statuses here use the ticket up; after others he can still
// try it.
std::optional<ASYNC_RESULT> judgeTicket(const OfferedGasha& gasha, const RZHttpError& error) {
    if (error.getStatusCode() == HTTP_STATUS_WRONG || error.getStatusCode() == HTTP_STATUS_GONE) {
        noteUsed(gasha);
    }
    return ASYNC_RESULT_EVENT_ENDED;
}

std::optional<ASYNC_RESULT> judgeDraw(const RZHttpError& error) {
    switch (error.getStatusCode()) {
    case HTTP_STATUS_CLOSED: return ASYNC_RESULT_EVENT_ENDED;
    // The chances sent in the path are not the server's. drawGasha() takes this result as the sign
    // to fetch them.
    case HTTP_STATUS_OTHER_RATES: return ASYNC_RESULT_UNEXPECTED;
    default: return judgeNews(error);
    }
}

// What can't be had now is fetched with all that the player has, or the next price may be wrong.
AsyncCallback orMarked(AsyncCallback done) {
    // Always goes on with success. The draw itself is already made, so a failed fetch after it
    // must not look like a failed draw; the mark makes up for it.
    return [done = std::move(done)](RZHttpAgent& agent, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            UserModel::beginUpdate();
        }
        done(agent, ASYNC_RESULT_SUCCESS);
    };
}

// Spares the call when the number of medals is the same as at the last sync, and goes straight on.
void syncMedals(RZHttpAgent& agent, AsyncCallback done) {
    auto& medals = LimitedGashaMedalDataManager::getInstance();
    if (medals.hasUserMedalNumChangedFromLastSync()) {
        medals.syncUserLimitedGashaMedalAvailable(agent, std::move(done));
    } else {
        done(agent, ASYNC_RESULT_SUCCESS);
    }
}

void syncAfterDraw(const OfferedGasha& gasha, RZHttpAgent& agent, AsyncCallback done) {
    // For a discounted draw the discount's counter is fetched in place of the kind's own. Kinds
    // without syncCounters give null here, which is tested before the call below.
    const auto sync =
        gasha.discount ? UserDataSync::syncDiscountGashaRemain : GashaKind::of(gasha).syncCounters;
    // Medals come after the counters, never beside them. The result can be ignored, as orMarked()
    // has dealt with a failure by then.
    const auto goOn = [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
        syncMedals(same, orMarked(done));
    };
    sync ? sync(agent, orMarked(goOn)) : goOn(agent, ASYNC_RESULT_SUCCESS);
}

// These constants go by position: after the paths come tellsRates and checksWebStoreSession, then
// the members for confirming and for executing. The two flags would swap without an error. A kind
// that ends there has no counter to fetch after a draw.
const GashaKind kRare{"/payment_gachas/*/confirm.json",
                      "/payment_gachas/*/execute.json",
                      true,
                      true,
                      idAndTotal,
                      totalAndMedals};
const GashaKind kSuperJewel{"/super_jewel_gachas/*/confirm.json",
                            "/super_jewel_gachas/*/execute.json",
                            true,
                            true,
                            idAndTotal,
                            totalAndMedals};
const GashaKind kFriends{
    "/gachas/*/confirm.json", "/gachas/*/execute.json", false, true, idAndTotal, totalAndMedals};
const GashaKind kFree{"/limited_free_gachas/*/confirm.json",
                      "/limited_free_gachas/*/execute.json",
                      true,
                      true,
                      idAndSchedule,
                      schedule,
                      UserDataSync::syncFreeGachaRemain};
// No "*" in these paths: the gacha's id goes into the body, as gacha_id.
const GashaKind kBeginner{"/emulation_beginner_free_gachas/confirm.json",
                          "/emulation_beginner_free_gachas/execute.json",
                          true,
                          false,
                          gachaAndSchedule,
                          gachaAndSchedule,
                          UserDataSync::syncBeginnerFreeGachaRemain};
const GashaKind kTicket{"/ticket_gachas/*/confirm.json",
                        "/ticket_gachas/*/execute.json",
                        false,
                        true,
                        giftAndTotal,
                        giftAndTotal};
// Without a confirmPath, drawGasha() returns before it would call getConfirmation, which is null
// here. A path added for confirming needs that function too.
const GashaKind kFestival{nullptr, "/great_feast_gachas/*/execute", false, false, nullptr, stones};

}  // namespace

const GashaKind& GashaKind::of(const OfferedGasha& gasha) {
    // Has no default, so a compiler that warns of missing cases can point to a new type. Until it
    // gets a case, such a type would be drawn as a festival's.
    switch (gasha.type) {
    case GashaType::Rare: return kRare;
    case GashaType::SuperJewel: return kSuperJewel;
    case GashaType::Friends: return kFriends;
    case GashaType::Free: return kFree;
    case GashaType::Beginner: return kBeginner;
    case GashaType::Ticket: return kTicket;
    case GashaType::Festival: break;
    }
    return kFestival;
}

void drawGasha(const OfferedGasha& gasha, const DrawWay& way, RZHttpAgent& agent, DrawDone done) {
    const GashaKind& kind = GashaKind::of(gasha);
    const auto drawn = std::make_shared<Drawn>();
    // The caller's done is moved in here, so from now on each way out has to go through end, and
    // just once.
    const auto end = inOneBracket(agent, std::move(done));
    const bool isForTicket = gasha.type == GashaType::Ticket;
    // Holds its own copy of the gacha, as the reply comes after drawGasha() has returned.
    const auto judge = [gasha, isForTicket](const RZHttpError& error) {
        return isForTicket ? judgeTicket(gasha, error) : judgeDraw(error);
    };
    ServerCall execute{.path = fillPath(kind.executePath, gasha),
                       .body = rizud::alt_json::jsonObject(kind.getExecution(gasha, way)),
                       .isOnce = true,
                       .checksWebStoreSession = kind.checksWebStoreSession,
                       .judge = judge};
    if (!kind.confirmPath) {
        // What was drawn waits in a stock, which the server keeps.
        const auto read = [drawn](const JsonTree& reply) {
            return FestivalGacha::getInstance().takeDraw(reply, *drawn) ? ASYNC_RESULT_SUCCESS
                                                                        : ASYNC_RESULT_FAILURE;
        };
        callServer(agent, execute, ReplyReader(read),
                   [drawn, end](RZHttpAgent& same, ASYNC_RESULT result) {
                       // The Drawn exists from the beginning, even if nothing came, so it is
                       // handed on only after a success.
                       end(same, result, result == ASYNC_RESULT_SUCCESS ? drawn : nullptr);
                   });
        return;
    }
    ServerCall confirm{.path = fillPath(kind.confirmPath, gasha),
                       .body = rizud::alt_json::jsonObject(kind.getConfirmation(gasha, way)),
                       .checksWebStoreSession = kind.checksWebStoreSession,
                       .judge = judge};
    // Tickets are left out, because judgeTicket() answers these same statuses by marking the
    // ticket as used.
    if (!isForTicket) {
        // The gacha isn't what the game takes it for.
        confirm.statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE}};
        execute.statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_GO_TITLE},
                                  {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}};
    }
    // Copies gasha and way, which are only references here and may be gone when the reply comes.
    // The Drawn is shared, so what is written here is what goOn hands on.
    const auto read = [=](const JsonTree& reply) { *drawn = takeCharacters(gasha, way, reply); };
    const auto goOn = [gasha, drawn, end](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            // The draw counts as a success whatever becomes of these fetches, and the caller hears
            // of it only after them. So the next price can be worked out from new counters.
            syncAfterDraw(gasha, same, [drawn, end](RZHttpAgent& last, ASYNC_RESULT) {
                end(last, ASYNC_RESULT_SUCCESS, drawn);
            });
        } else if (result == ASYNC_RESULT_UNEXPECTED) {
            // Fetches the chances anew, so that the next try can send the right time. This draw
            // brought nothing and ends as EVENT_ENDED, even if the fetch fails.
            GashaProbabilityUpdateManager::getInstance().syncGashaProbability(
                same, [end](RZHttpAgent& last, ASYNC_RESULT) {
                    end(last, ASYNC_RESULT_EVENT_ENDED, nullptr);
                });
        } else {
            end(same, result, nullptr);
        }
    };
    // The reader has to be done before goOn runs, since goOn passes on the Drawn that it fills.
    // The key named as needed is the one takeCharacters() gets the characters from.
    confirmAndExecute(agent,
                      {.confirm = confirm,
                       .execute = execute,
                       .members = kind.getExecution(gasha, way),
                       .needed = "user_characters",
                       .read = read,
                       .bringsCharacters = true,
                       .tellsType = gasha.isForJewels()},
                      goOn);
}
