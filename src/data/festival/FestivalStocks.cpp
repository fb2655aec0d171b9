/*
 * Keeps a local list of the player's festival draws in step with the server: fetches it, gives a
 * draw up, or takes its characters. The local list changes only once a reply is there, apart from
 * the emptying at the start. sync() and discard() then pass the number of waiting draws to
 * FestivalGacha, which judges by it whether there are too many. mustChoose() and mustReceive()
 * read the same list together with the festival's phase.
 */
#include "data/festival/FestivalStocks.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/errand/GiftCall.h"
#include "data/festival/FestivalGacha.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

namespace {

constexpr const char* kPath = "/user_great_feast_gacha_stocks";

}  // namespace

FestivalStocks& FestivalStocks::getInstance() {
    static FestivalStocks stocks;
    return stocks;
}

// The two flags go as well, so that after a new start he can be told again.
void FestivalStocks::empty() {
    m_stocks.clear();
    m_wasToldToChoose = m_wasToldToReceive = false;
}

// Any batchTag but 0 means the start. The list is emptied before the call then, so nothing of an
// earlier session stays if the fetch fails.
void FestivalStocks::sync(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const bool isAtStart = batchTag != 0;
    if (isAtStart) {
        empty();
    }
    const auto read = [this](yajl_val reply) {
        // Needed in a later sync() too, which hasn't emptied the list: the reply replaces the
        // stocks and would otherwise double them.
        m_stocks.clear();
        for (const yajl_val entry : ServerObject(reply).items("user_great_feast_gacha_stocks")) {
            const ServerObject stock(entry);
            Stock& added = m_stocks.emplace_back();
            added = {stock.id("id"), static_cast<int>(stock.integer("great_feast_point")),
                     stock.flag("is_received")};
            for (const int64_t id : rizud::alt_json::readIds(stock.member("character_ids"))) {
                added.characterIds.push_back(static_cast<int>(id));
            }
        }
        // Without the received ones: they would keep him from drawing, with none to give up.
        FestivalGacha::getInstance().noteStocks(countWaiting());
    };
    ServerCall call{.path = kPath, .batchTag = batchTag};
    if (isAtStart) {
        // Nothing here may keep the player out of the game.
        call.errorHandling = HTTPERROR_HANDLING_CALLBACK;
        call.statusHandling = {{HTTP_STATUS_NO_SESSION, HTTPERROR_HANDLING_CALLBACK},
                               {HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_CALLBACK}};
        call.communicationHandling = HTTPERROR_HANDLING_CALLBACK;
        call.needsReply = false;
        // Turns each error it is asked about into a success, so that the start goes on.
        call.judge = [](const RZHttpError&) { return ASYNC_RESULT_SUCCESS; };
    }
    callServer(agent, call, read, std::move(done));
}

// Six stocks of which two are received count as four.
int FestivalStocks::countWaiting() const {
    return static_cast<int>(std::ranges::count(m_stocks, false, &Stock::isReceived));
}

void FestivalStocks::discard(uint64_t id, RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this, id](yajl_val) {
        std::erase_if(m_stocks, [id](const Stock& stock) { return stock.id == id; });
        FestivalGacha::getInstance().noteStocks(countWaiting());
    };
    // The inner parentheses make a std::string first, since kPath and "/" alone can't be added.
    // Stock 7 gives "/user_great_feast_gacha_stocks/7".
    callServer(
        agent,
        {.path = kPath + ("/" + std::to_string(id)), .isDeletion = true, .needsReply = false}, read,
        std::move(done));
}

void FestivalStocks::receive(uint64_t id, RZHttpAgent& agent, std::shared_ptr<Drawn> received,
                             AsyncCallback done) {
    const auto read = [this, id, received](const JsonTree& reply) {
        const auto characters = ServerObject(reply).items("user_characters");
        // Checked before anything is stored or marked, so a reply without characters leaves the
        // stock waiting.
        if (characters.empty()) {
            return ASYNC_RESULT_FAILURE;
        }
        for (const yajl_val character : characters) {
            const uint64_t userCharacterId = CharacterDataManager::addNewHoldCharacter(character);
            // A character without a record is left out of what is shown, but the stock still
            // counts as received.
            if (auto record = CharacterDataFactory::createHoldCharacter(userCharacterId)) {
                received->characters.push_back(
                    {.character = std::move(record),
                     .isNew = ServerObject(character).flag("new_character")});
            }
        }
        for (Stock& stock : m_stocks) {
            stock.isReceived |= stock.id == id;
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(
        agent,
        {.path = kPath + ("/" + std::to_string(id) + "/receive"), .body = "", .isOnce = true}, read,
        std::move(done));
}

// Five waiting draws are still fine, six are not. This only asks: it stays true until
// noteToldToChoose() is called.
bool FestivalStocks::mustChoose(int64_t now) const {
    return !m_wasToldToChoose && countWaiting() > FestivalGacha::MOST_STOCKS &&
           MstGreatFeastModel::findIn(MstGreatFeastModel::Phase::Open, now);
}

// Here a single waiting draw is enough, but only in the phase after the draws.
bool FestivalStocks::mustReceive(int64_t now) const {
    return !m_wasToldToReceive && countWaiting() > 0 &&
           MstGreatFeastModel::findIn(MstGreatFeastModel::Phase::Giving, now);
}
