/*
 * Sends the requests that spend items on one character and stores what comes back. The public
 * functions build a path and a body and hand them to execute, which makes the call, writes the
 * reply into the character, gift, item and coin stores and then calls back with the gifts. Callers
 * without use for the gifts have their callback wrapped by withoutGifts. A refusal goes through
 * judgeNews unless the function brings Refusals of its own.
 */
#include "data/growth/ItemGrowth.h"

#include "data/character/CharacterDataManager.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using namespace rizud::alt_json;

namespace {

// What a refusal means.
struct Refusals {
    // Refusals passed by a caller replace this map too: openArenaLimitBreak gives an empty one, so
    // HTTP_STATUS_GONE has no special handling there.
    std::map<int, HTTPERROR_HANDLING_TYPE> statusHandling = {
        {HTTP_STATUS_GONE, HTTPERROR_HANDLING_TERMINATE}};
    std::function<std::optional<ASYNC_RESULT>(const RZHttpError&)> judge = judgeNews;
};

void execute(const char* path, const std::string& body, RZHttpAgent& agent,
             const GiftsCallback& done, const Refusals& refusals = {}) {
    const ServerCall call{.path = path,
                          .body = body,
                          .isOnce = true,
                          .statusHandling = refusals.statusHandling,
                          .judge = refusals.judge};
    // Shared by the two lambdas below, which run after execute has returned: read fills it, the
    // last callback hands it on. If read never runs, done gets an empty list.
    const auto gifts = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto read = [gifts](const JsonTree& reply) {
        const ServerObject json(reply);
        CharacterDataManager::apply({.characters = {json.member("user_character")}});
        *gifts = takeGifts(reply);
        // These numbers count the gifts already, so they are taken over after them.
        UserLimitBreakItemManager::getInstance().updateLimitBreakItems(json.member("user_items"));
        UserEffectPencilItemManager::getInstance().updateEffectPencilItems(
            json.member("user_effect_pencil_items"));
        // A reply that doesn't name the money leaves the stored coins as they are.
        if (json.has("user_money")) {
            UserCurrencies::saveCoin(json.integer("user_money"));
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(agent, call, read, [done, gifts](RZHttpAgent& same, ASYNC_RESULT result) {
        done(same, result, *gifts);
    });
}

// The character is no longer as the player sees him: only the title leads on.
std::optional<ASYNC_RESULT> judgeArenaLimitBreak(const RZHttpError& error) {
    constexpr int kOutdated = 210;
    // Just this one code gives no result of its own; the others are judged as in the other calls.
    return RZHttpAgent::getErrorCode(error) == kOutdated ? std::nullopt
                                                         : std::optional(judgeNews(error));
}

GiftsCallback withoutGifts(AsyncCallback done) {
    return [done = std::move(done)](RZHttpAgent& agent, ASYNC_RESULT result, const auto&) {
        done(agent, result);
    };
}

}  // namespace

void openLimitBreakCells(uint64_t id, int sequence, RZHttpAgent& agent, GiftsCallback done) {
    execute("/limit_breaks/execute.json",
            jsonObject({{"user_character_id", id}, {"sequence", sequence}}), agent, done);
}

void raiseProficiency(uint64_t id, const std::map<int64_t, int>& items, RZHttpAgent& agent,
                      AsyncCallback done) {
    std::vector<std::string> drinks;
    // One object goes out for each item: {{7, 2}, {9, 1}} becomes a list of two, the first with
    // item_id 7 and quantity 2. An empty map still sends the call, with an empty list.
    for (const auto& [item, count] : items) {
        drinks.push_back(jsonObject({{"item_id", item}, {"quantity", count}}));
    }
    execute(
        "/proficiencies/execute.json",
        jsonObject({{"user_character_id", id}, JsonMember::json("user_items", jsonArray(drinks))}),
        agent, withoutGifts(std::move(done)));
}

void openArenaLimitBreak(uint64_t id, RZHttpAgent& agent, AsyncCallback done) {
    execute("/pirates_limit_breaks/execute", jsonObject({{"user_character_id", id}}), agent,
            withoutGifts(std::move(done)), {.statusHandling = {}, .judge = judgeArenaLimitBreak});
}

void addPencilEffect(uint64_t id, int step, RZHttpAgent& agent, GiftsCallback done) {
    execute("/effect_pencils/add_effect", jsonObject({{"user_character_id", id}, {"step", step}}),
            agent, done);
}
