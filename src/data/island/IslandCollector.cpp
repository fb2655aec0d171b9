/*
 * Decides which facilities can be emptied, fetches their contents from the server and credits
 * them, and raises a facility's level. plan() picks the ids, warnings() judges that plan, and
 * collect() turns it into requests that ask() sends one by one, each reply going through
 * readReply() into a single Collection. The facilities belong to MiningIslandDataManager and are
 * updated in place there. A failed request stops the chain, yet the callback still gets what the
 * earlier ones brought, with the reason in end.
 */
#include "data/island/IslandCollector.h"

#include <algorithm>

#include "data/arena/ArenaPlayer.h"
#include "data/errand/GiftCall.h"
#include "data/island/MiningIslandDataManager.h"
#include "data/notification/UtilityForLocalPush.h"
#include "data/user/BoxRules.h"
#include "data/user/Goods.h"
#include "data/user/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "db/models/master/home/MstFacilityRewardModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::writeIds;

namespace {

MiningIslandDataManager& island() {
    return MiningIslandDataManager::getInstance();
}

CollectedItem itemOf(int64_t facilityId, int64_t rewardId, int quantity) {
    CollectedItem item{.facilityId = facilityId, .quantity = quantity};
    if (const auto reward = MstFacilityRewardModel::getFacilityRewardModel(rewardId)) {
        item.type = reward->contentType;
        item.contentId = reward->contentId;
    }
    return item;
}

// What a facility gives that fills with time.
CollectedItem readStock(const FacilityData& facility, int productions) {
    // Multiplied in 64 bits, then cut to what fits: quantity 3 and 4 productions with a maxStock
    // of 10 give 10, not 12.
    const int64_t quantity = int64_t{facility.quantity} * productions;
    const int taken = static_cast<int>(std::clamp<int64_t>(quantity, 0, facility.maxStock));
    const auto level =
        MstFacilityLevelModel::getFacilityLevelModel(facility.facilityId, facility.level);
    const JsonTree effects(level ? level->effectsJson.value() : "{}");
    const ServerObject json(effects);
    const std::vector<int64_t> rewards =
        rizud::alt_json::readIds(json.member("facility_reward_ids"));
    // A single reward can be named by its type and id. With none or several, the level's own
    // picture and message stand for the whole.
    if (rewards.size() == 1) {
        return itemOf(facility.facilityId, rewards.front(), taken);
    }
    return {.facilityId = facility.facilityId,
            .quantity = taken,
            .image = json.text("image_file_name"),
            .message = json.text("message")};
}

void readDaily(const FacilityData& facility, const ServerObject& info,
               std::vector<CollectedItem>& items) {
    // The list may already hold items of other facilities, so the grade goes to the first one
    // added here. Without rewards the grade is dropped.
    const size_t first = items.size();
    for (const yajl_val entry : info.items("facility_rewards")) {
        const ServerObject reward(entry);
        items.push_back(itemOf(facility.facilityId, reward.integer("facility_reward_id"),
                               static_cast<int>(reward.integer("quantity"))));
    }
    if (first < items.size()) {
        items[first].grade = static_cast<int>(info.integer("result_category"));
    }
}

// Figures and characters first: what is counted in memory would outlive a failure.
void readReply(const std::vector<int64_t>& asked, const JsonTree& reply, Collection& collection) {
    const ServerObject root(reply);
    if (const yajl_val user = root.member("current_user")) {
        UserDataManager::getInstance().saveUserJSON(user);
    }
    const auto facilities = root.items("user_facilities");
    // Facilities are matched by position: the first in the reply is taken for the first id asked
    // for, so asked must keep the order that was sent. The shorter list sets the end.
    for (size_t i = 0; i < std::min(facilities.size(), asked.size()); ++i) {
        const ServerObject json(facilities[i]);
        FacilityData* const facility = island().getFacilityData(asked[i]);
        if (!facility) {
            continue;
        }
        if (json.has("max_stock_at")) {
            facility->maxStockTime = json.time("max_stock_at");
        }
        // A facility with stock adds one item even when it gave 0; isPartial() recognises it by
        // that.
        facility->type == MstFacilityModel::FACILITY_TYPE_DAILY
            ? readDaily(*facility, json.object("daily_facility_info"), collection.items)
            : collection.items.push_back(
                  readStock(*facility, static_cast<int>(json.integer("receive_stock_count"))));
    }
    // This second pass covers the whole reply, so the gifts of a facility unknown here are
    // credited too.
    for (const yajl_val entry : facilities) {
        for (const yajl_val bonus : ServerObject(entry).items("bonuses")) {
            const ServerObject gift(bonus);
            gift.has("character_id") ? BonusParser::creditCharacter(bonus)
                                     : BonusParser::creditItem(bonus);
        }
    }
}

// One request after the other; the first that fails ends it.
void ask(RZHttpAgent& agent, std::vector<std::vector<int64_t>> requests, Collection collection,
         std::function<void(RZHttpAgent&, Collection)> done) {
    // A failure ends up here as well: the last callback below calls ask() again with end already
    // set, and the remaining requests are left unsent.
    if (requests.empty() || collection.end != Collection::End::Done) {
        done(agent, std::move(collection));
        return;
    }
    const std::vector<int64_t> asked = requests.front();
    requests.erase(requests.begin());
    // Shared by the three callbacks below: judge writes the reason, the reader adds items, and the
    // last one passes the result on.
    const auto kept = std::make_shared<Collection>(std::move(collection));
    const auto judge = [kept](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        kept->end = error.getStatusCode() == HTTP_STATUS_NEWS_FIRST ? Collection::End::News
                    : error.isRefusal()                             ? Collection::End::Refused
                                                                    : Collection::End::Lost;
        return ASYNC_RESULT_FAILURE;
    };
    callServerForGifts(
        agent,
        {.path = "/facilities/receive",
         .body = jsonObject({JsonMember::json("facility_ids", writeIds(asked))}),
         .isOnce = true,
         .judge = judge},
        [asked, kept](const JsonTree& reply) {
            // Without this member only the island's list can tell whether anything was collected.
            if (!ServerObject(reply).member("user_facilities")) {
                return ASYNC_RESULT_FAILURE;
            }
            readReply(asked, reply, *kept);
            return ASYNC_RESULT_SUCCESS;
        },
        [requests, kept, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // A failure for which judge has set nothing, such as one reported by the reader, would
            // leave end at Done, and ask() would go on with the next request.
            if (result != ASYNC_RESULT_SUCCESS && kept->end == Collection::End::Done) {
                kept->end = Collection::End::Lost;
            }
            ask(same, requests, std::move(*kept), done);
        });
}

void remindOfJewels(int64_t facilityId) {
    if (const FacilityData* const facility = island().getFacilityData(facilityId)) {
        UtilityForLocalPush::setIslandJewels(facility->getRemainSecondToRecieve());
    }
}

}  // namespace

bool Collection::hasAnything() const {
    return std::ranges::any_of(items, [](const CollectedItem& item) { return item.quantity > 0; });
}

bool Collection::isPartial() const {
    return hasAnything() &&
           std::ranges::any_of(items, [](const CollectedItem& item) { return item.quantity <= 0; });
}

int Collection::grade() const {
    const auto first =
        std::ranges::find_if(items, [](const auto& item) { return item.grade >= 0; });
    return first == items.end() ? -1 : first->grade;
}

int64_t Collection::findWorker() const {
    // For an empty list all_of is true, but grade() is -1 then, which keeps front() from being
    // called.
    const bool isOfOne = std::ranges::all_of(items, [this](const CollectedItem& item) {
        return item.facilityId == items.front().facilityId;
    });
    return grade() >= 0 && isOfOne ? items.front().facilityId : 0;
}

IslandCollector::Plan IslandCollector::plan(Aim aim, int64_t facilityId) {
    Plan plan;
    for (const FacilityData& facility : island().getFacilities()) {
        if (!facility.isBuilt() || (aim != Aim::All && facility.facilityId != facilityId)) {
            continue;
        }
        if (facility.isAcceptanceDailyType()) {
            // Put in front, so the daily ones end up in reverse order of the island's list: 5
            // before 6 there becomes 6, 5.
            plan.daily.insert(plan.daily.begin(), facility.facilityId);
        } else if (facility.type == MstFacilityModel::FACILITY_TYPE_ITEM &&
                   facility.getNowStockCount() > 0) {
            // Any stock is enough here, even for the facility that isAcceptable() reports just
            // when full.
            plan.together.push_back(facility.facilityId);
        }
    }
    return plan;
}

std::vector<IslandCollector::Warning> IslandCollector::warnings(const Plan& plan, Aim aim) {
    if (plan.isEmpty()) {
        return {Warning::NothingThere};
    }
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // With Aim::All the check for characters looks at the daily ones alone. For the other aims the
    // plan holds at most the one facility asked for, in either list.
    const auto& asked = aim == Aim::All      ? plan.daily
                        : plan.daily.empty() ? plan.together
                                             : plan.daily;
    const bool givesCharacters = std::ranges::any_of(asked, MstFacilityModel::containsCharacter);
    // Failing this rule is the whole answer, while failing the other box rule further down just
    // adds to the list.
    if (givesCharacters && !BoxRules::island.allows(user)) {
        return {Warning::FullBox};
    }
    std::vector<Warning> warnings;
    constexpr int64_t kMeat = MstFacilityModel::FACILITY_ID_STAMINA_RECOVER_MEAT;
    const FacilityData* const kitchen = island().getFacilityData(kMeat);
    // kitchen may be null, but its id gets into a plan from the island's list, so the search has
    // to come first. readStock() with 0 productions serves to learn the content id.
    if (std::ranges::find(plan.together, kMeat) != plan.together.end() &&
        kitchen->getNowStockCount() >
            Goods::getRoom("Item::StaminaRecoverMeat", readStock(*kitchen, 0).contentId)) {
        if (aim == Aim::One) {
            return {Warning::TooMuchMeat};
        }
        warnings.push_back(Warning::Meat);
    }
    if (givesCharacters && !BoxRules::anything.allows(user)) {
        warnings.push_back(Warning::Box);
    }
    // Asked just when no other question is due: a list that already has Meat or Box goes without
    // it.
    if (aim == Aim::BeforeLevelUp && warnings.empty()) {
        warnings.push_back(Warning::CollectsAll);
    }
    return warnings;
}

void IslandCollector::collect(RZHttpAgent& agent, Plan plan,
                              std::function<void(RZHttpAgent&, Collection)> done) {
    // A plan with 1, 4 together and 6, 5 daily becomes three requests: 1 and 4, then 6, then 5. An
    // empty plan sends nothing and reaches done at once.
    std::vector<std::vector<int64_t>> requests;
    if (!plan.together.empty()) {
        requests.push_back(plan.together);
    }
    for (const int64_t id : plan.daily) {
        requests.push_back({id});
    }
    ask(agent, std::move(requests), {},
        [done = std::move(done)](RZHttpAgent& same, const Collection& collection) {
            // Done after a failure too, for what did arrive. By now readReply() has stored any new
            // maxStockTime, from which the reminder is reckoned.
            for (const CollectedItem& item : collection.items) {
                const int type = MstFacilityRewardModel::getContentType(item.type);
                if (type == REWARD_CONTENT_JEWEL && item.quantity > 0) {
                    remindOfJewels(item.facilityId);
                }
            }
            done(same, collection);
        });
}

bool IslandCollector::canLevelUp(const FacilityData& facility) {
    // -1 stands for an unknown price; without the test for it, any number of tickets would do.
    return !facility.isMaxLevel() && facility.requiredZurovezEraroTicket >= 0 &&
           HeldTickets::arenaTickets().count() >= facility.requiredZurovezEraroTicket &&
           ArenaPlayer::getInstance().get().highestGrade >= facility.requiredPiratesGradeId;
}

void IslandCollector::levelUp(RZHttpAgent& agent, int64_t facilityId, AsyncCallback done) {
    // Used just to build the request. The reply's reader searches again, as a sync may rebuild the
    // list meanwhile and leave this pointer dangling.
    const FacilityData* const facility = island().getFacilityData(facilityId);
    if (!facility) {
        done(agent, ASYNC_RESULT_FAILURE);
        return;
    }
    const auto read = [facilityId](const JsonTree& reply) {
        constexpr int kGivesJewels = 1;
        const ServerObject root(reply);
        const ServerObject risen = root.object("user_facility");
        if (FacilityData* const raised = island().getFacilityData(facilityId)) {
            // A reply without a level counts as one level up. The level and maxStockTime come
            // before the reminder, which reckons with the new interval.
            raised->setLevelUpData(static_cast<int>(risen.integer("level", raised->level + 1)));
            if (risen.has("max_stock_at")) {
                raised->maxStockTime = risen.time("max_stock_at");
            }
        }
        if (const auto row = MstFacilityModel::getFacilityModel(facilityId);
            row && row->pushCategory == kGivesJewels) {
            remindOfJewels(facilityId);
        }
        // Before the total, which counts these gifts already.
        island().keepGifts(reply);
        if (root.has("pirates_ticket_count")) {
            HeldTickets::arenaTickets().set(root.integer("pirates_ticket_count"));
        }
        if (const yajl_val most = root.member("max_plus_value"); YAJL_IS_OBJECT(most)) {
            UserCurrencies::saveMaxPlusValue(most);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(agent,
                       {.path = "/facilities/level_up",
                        .body = jsonObject({{"user_facility_id", facility->userFacilityId}}),
                        .isOnce = true,
                        .judge = judgeNews},
                       read, std::move(done));
}
