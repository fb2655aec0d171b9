/*
 * Keeps two maps of item counts, meat and others, which one request fills together, and sends the
 * requests that eat meat. eat() holds the course common to such requests; its Table supplies the
 * path, the reader and the question for a lost reply. If no reply tells what happened, the counts
 * are fetched again and compared with those noted before sending. As eat() is static, it reads and
 * refreshes the counts through UserDataManager.
 */
#include "data/user/UserItems.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::ValueMediator;

namespace {

int countOf(const std::map<int64_t, int>& items, int64_t itemId) {
    const auto found = items.find(itemId);
    return found == items.end() ? 0 : found->second;
}

// Whether so much is gone since the counts were taken.
bool isEaten(const UserItems::Meal& meal, const UserItems::Meal& before) {
    // Every dish has to pass: with 10 before and 3 to eat, 7 or fewer left mean eaten, 8 mean not.
    // A meal without dishes passes.
    return std::ranges::all_of(meal, [&before](const auto& dish) {
        const auto& [itemId, count] = dish;
        return UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(itemId) <=
               countOf(before, itemId) - count;
    });
}

}  // namespace

void UserItems::eat(RZHttpAgent& agent, const Table& table, const Meal& meal, AsyncCallback done) {
    std::vector<std::string> items;
    Meal before;
    for (const auto& [itemId, count] : meal) {
        items.push_back(jsonObject({{"item_id", itemId}, {"quantity", count}}));
        // Noted before the request goes out, since the synchronisation in settle overwrites the
        // counts that it has to be compared with.
        before[itemId] = UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(itemId);
    }
    // Nothing keeps the server from taking the meat for a request that is repeated. Without a reply
    // to read, the counts have to tell whether it was eaten.
    const auto isRefused = std::make_shared<bool>(false);
    // Both kinds of error end as a failure, so the flag carries what the result can't: whether the
    // server refused. It is shared because settle reads it later.
    const auto judge = [isRefused](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        *isRefused = error.isRefusal();
        return ASYNC_RESULT_FAILURE;
    };
    // Copies the table, the meal and the old counts, since the references given to eat() may be
    // gone by the time this runs.
    const auto settle = [=, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        // After a success or a refusal the outcome is known and goes straight to the caller. Only
        // the unclear case goes on to count the meat.
        if (result == ASYNC_RESULT_SUCCESS || *isRefused) {
            done(same, result);
            return;
        }
        const auto counted = [=](RZHttpAgent& asked, ASYNC_RESULT answer) {
            // If the counts can't be fetched either, or the meat is still there, the meal counts
            // as failed.
            if (answer != ASYNC_RESULT_SUCCESS || !isEaten(meal, before)) {
                done(asked, ASYNC_RESULT_FAILURE);
                return;
            }
            // The meat is gone, but what it brought was in the lost reply. The table's question
            // fetches that, and its result becomes the result of the meal.
            table.ask(asked, done);
        };
        UserDataManager::getInstance().syncUserStaminaRecoveryMeatItems(same, counted);
    };
    callServer(
        agent,
        {.path = table.path,
         .body = jsonObject({JsonMember::json("items", jsonArray(items))}),
         .communicationHandling = HTTPERROR_HANDLING_CALLBACK,
         .judge = judge},
        [read = table.read](yajl_val reply) { read(ServerObject(reply)); }, settle);
}

void UserItems::syncUserStaminaRecoveryMeatItems(RZHttpAgent& agent, AsyncCallback done,
                                                 int batchTag) {
    const auto read = [this](yajl_val reply) {
        // The reply mixes several item types in one list. The master data tells which ids are
        // meat; the rest go to m_others.
        std::set<int64_t> meat;
        for (const auto& item : MstLimitBreakItemModel::getAllStaminaRecoverItemModels()) {
            meat.insert(item.uniqueId);
        }
        // Both maps are cleared, as this one reply fills both; items that it leaves out then count
        // as 0.
        forget();
        for (const yajl_val entry : ServerObject(reply).items("user_items")) {
            const ServerObject item(entry);
            const int64_t itemId = item.integer("item_id");
            (meat.contains(itemId) ? m_meat : m_others)[itemId] =
                static_cast<int>(item.integer("quantity"));
        }
    };
    callServer(agent,
               {.path = "/user_items?item_type=stamina_recover_meat,coop_book,luck_drop",
                .batchTag = batchTag},
               read, std::move(done));
}

int UserItems::getUserStaminaRecoveryMeatItem(int64_t itemId) const {
    return countOf(m_meat, itemId);
}

void UserItems::setUserStaminaRecoveryMeatItem(int64_t itemId, int count) {
    m_meat[itemId] = count;
}

void UserItems::addUserStaminaRecoveryMeatItem(int64_t itemId, int count) {
    // An id without an entry starts at 0 and gets one here.
    m_meat[itemId] += count;
}

// The rate stands as "coefficient" in the options of the master item. The first item that matches
// decides, even if the player has none of it; items whose options can't be parsed are passed over.
int UserItems::getUserStaminaRecoveryMeatItemByRate(float rate) const {
    for (const auto& item : MstLimitBreakItemModel::getAllStaminaRecoverItemModels()) {
        const JsonTree options(item.optionsJson);
        if (options) {
            const auto coefficient = static_cast<float>(
                ValueMediator::asDouble(ServerObject(options).member("coefficient"), 0));
            // Compared with a tolerance of about 0.0000001, because a calculated rate may differ
            // in its last digits. Rates such as 0.3 and 0.5 stay apart.
            if (std::abs(rate - coefficient) < std::numeric_limits<float>::epsilon()) {
                return getUserStaminaRecoveryMeatItem(item.uniqueId);
            }
        }
    }
    return 0;
}

int UserItems::getUserItemQuantity(int64_t itemId) const {
    return countOf(m_others, itemId);
}

void UserItems::setUserItemQuantity(int64_t itemId, int count) {
    m_others[itemId] = count;
}

void UserItems::executeUseUserStaminaRecoveryMeatItem(RZHttpAgent& agent, const Meal& meal,
                                                      AsyncCallback done) {
    // The reply holds the user's new data, which is saved at once. If it gets lost, renewUserData
    // in the table below takes its place.
    const auto read = [](const ServerObject& reply) {
        UserDataManager::getInstance().saveUserJSON(reply.member("current_user"));
    };
    eat(agent, {"/stamina_recoveries/execute_by_meat", read, UserDataManager::renewUserData}, meal,
        std::move(done));
}

void UserItems::forget() {
    m_meat.clear();
    m_others.clear();
}
