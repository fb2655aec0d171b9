/*
 * Finds the campaign's creature on a map, reports a catch to the server and fetches the gift for
 * it. The steps are find() or findInArea(), then report(), then take(). Between the last two a
 * stored record, kOpenGift, names the place whose gift is still to come, so that a later start can
 * go on from there. letGo(), a successful or refused take(), or a hasCome() that finds the gift
 * arrived clears it.
 */
#include "data/world/CampaignCatch.h"

#include <algorithm>

#include "data/FieldLists.h"
#include "data/InterruptedWork.h"
#include "data/errand/GiftCall.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Goods.h"
#include "data/user/UserDataManager.h"
#include "db/models/MissingText.h"
#include "db/models/master/home/MstBonusScheduleModel.h"
#include "db/models/user/UserModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using Place = MstSnsCampaignPostPositionModel;
using rizud::alt_json::jsonObject;

namespace {

std::vector<int64_t> finishedPlaces(const UserModel& user) {
    const auto ids = user.getsnsCampaignDailyFinishedPositionIds();
    return {ids.begin(), ids.end()};
}

// Beginners may catch it in the same place again: the list of places names it once, but each gift
// takes one of the day's catches.
struct OpenGift {
    int place = 0;
    // The catches left today when this one was reported. hasCome() compares it with the player's
    // present number to see whether the gift has used one up.
    int catchesLeft = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.place, self.catchesLeft);
    }
};

constexpr InterruptedWork<OpenGift> kOpenGift(RecoverModel::SNS_CAMPAIGN);

std::string bodyOf(int placeId) {
    return jsonObject({{"sns_campaign_post_position_id", placeId}});
}

int64_t countJewels(const ServerObject& entry) {
    constexpr const char* kInOne = "dpoint/present";  // as other replies name it
    // Jewels come either under the single key with a slash in it or nested as "present" within
    // "dpoint". Their value may be an object with a quantity or a bare number; anything else
    // counts as 0.
    const yajl_val jewels =
        entry.has(kInOne) ? entry.member(kInOne) : entry.object("dpoint").member("present");
    return YAJL_IS_OBJECT(jewels)    ? ServerObject(jewels).integer("quantity")
           : YAJL_IS_INTEGER(jewels) ? YAJL_GET_INTEGER(jewels)
                                     : 0;
}

// One entry may give several things.
void readGifts(const ServerObject& entry, std::vector<CampaignCatch::Gift>& gifts) {
    using namespace QuestResult;
    if (const yajl_val character = entry.member("user_character"); YAJL_IS_OBJECT(character)) {
        BonusParser::creditCharacter(character);
        gifts.push_back({REWARD_CHARACTER, ServerObject(character).integer("character_id")});
    }
    const ServerObject item = entry.object("sns_campaign_reward");
    const std::string type = item.text("content_type");
    const int64_t id = item.integer("content_id");
    // A reward that doesn't tell its quantity counts as one.
    const int64_t quantity = item.integer("quantity", 1);
    Goods::add(type, id, quantity);
    // Goods::add() gets every type, but only money, ship parts and stamina items are put on the
    // list that the caller shows.
    if (type == "gift_item_money") {
        gifts.push_back({REWARD_MONEY, 0, quantity});
    } else if (type == "item_ship_enhance") {
        gifts.push_back({REWARD_SHIP_PARTS, id, quantity});
    } else if (type.starts_with("item_stamina_recover")) {
        // All stamina at once is no item.
        const bool isMeat = type.ends_with("_meat");
        // An id of 0 marks the full recovery, so "item_stamina_recover" with any other ending than
        // "_meat" loses its content id here.
        gifts.push_back({REWARD_STAMINA_MEAT, isMeat ? id : 0, quantity});
    }
    // Jewels are listed for the caller but not credited here.
    if (const int64_t jewels = countJewels(entry); jewels > 0) {
        gifts.push_back({REWARD_JEWEL, 0, jewels});
    }
}

}  // namespace

static std::optional<Place> findAmong(const std::vector<Place>& places, int areaId, int64_t now) {
    const UserModel user = UserModel::getSelf();
    if (user.snsCampaignDailyRemainPostCount <= 0 || TutorialProgress::isInTutorial()) {
        return std::nullopt;
    }
    const std::vector<int64_t> finished = finishedPlaces(user);
    // Depends on the player's finished places alone, so it is worked out once for all candidates.
    const float bonus = Place::getBonusSampleRate(finished);
    for (const Place& place : places) {
        // A place without a picture is passed over, and the next one in the same area gets its
        // chance.
        if (place.areaId == areaId && place.isActive(user.exp, finished, bonus, now) &&
            !CampaignCatch::pictureOf(place, now).empty()) {
            return place;
        }
    }
    return std::nullopt;
}

std::optional<Place> CampaignCatch::find(int mapId, int areaId, int64_t now) {
    return findAmong(Place::getPositionsAtWorldMap(mapId), areaId, now);
}

std::optional<Place> CampaignCatch::findInArea(int areaId, int64_t now) {
    return findAmong(Place::getPositionsAtAreaMap(areaId), areaId, now);
}

std::string CampaignCatch::pictureOf(const Place& place, int64_t now) {
    const auto post = place.createSnsCampaignPost();
    if (!post) {
        return "";
    }
    // The bonus picture needs both a name in the data and a running bonus; if either is lacking,
    // the usual one is shown.
    const std::string atBonus = textOrNothing(post->iconImageFileNameOnBonus);
    return !atBonus.empty() &&
                   MstBonusScheduleModel::inBonus(
                       MstBonusScheduleModel::BONUS_SCHEDULE_TYPE_SNS_CAMPAIGN_REWARD, now)
               ? atBonus
               : textOrNothing(post->iconImageFileName);
}

void CampaignCatch::report(RZHttpAgent& agent, int placeId, AsyncCallback done) {
    // A second report of the same place would be a second catch for the server. The record shows
    // that the first went through, so the callback gets its success at once.
    if (const auto open = kOpenGift.load(); open && open->place == placeId) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    callServer(
        agent,
        {.path = "/sns_campaign_posts/catch_position", .body = bodyOf(placeId), .judge = judgeNews},
        [placeId](const JsonTree&) {
            // Kept only once the server has answered; a failed report leaves no open gift behind.
            kOpenGift.keep({placeId, UserModel::getSelf().snsCampaignDailyRemainPostCount});
        },
        std::move(done));
}

void CampaignCatch::letGo() {
    kOpenGift.clear();
}

std::optional<int> CampaignCatch::getOpenPlace() {
    const auto open = kOpenGift.load();
    // Not a mere look: hasCome() clears the record when the gift turns out to have arrived, and
    // then there is no open place.
    return open && !hasCome(open->place) ? std::optional(open->place) : std::nullopt;
}

void CampaignCatch::take(RZHttpAgent& agent, int placeId,
                         std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<Gift>)> done) {
    // Shared, because the reader fills it and the final callback reads it after this function has
    // returned.
    const auto gifts = std::make_shared<std::vector<Gift>>();
    const auto read = [gifts](const JsonTree& reply) {
        const ServerObject root(reply);
        if (const yajl_val user = root.member("current_user")) {
            UserDataManager::getInstance().saveUserJSON(user);
        }
        for (const yajl_val entry : root.items("rewards")) {
            readGifts(ServerObject(entry), *gifts);
        }
        return ASYNC_RESULT_SUCCESS;
    };
    // A refused gift is forgotten, or each start would ask for it.
    const auto judge = [](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
        const auto result = judgeNews(error);
        // Other errors leave the record in place, as the gift may still be waiting or have come
        // without the answer reaching the player.
        if (error.isRefusal() && result == ASYNC_RESULT_FAILURE) {
            kOpenGift.clear();
        }
        return result;
    };
    callServerForGifts(agent,
                       {.path = "/sns_campaign_posts/finish",
                        .body = bodyOf(placeId),
                        .isOnce = true,
                        .judge = judge},
                       read,
                       [gifts, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                           if (result == ASYNC_RESULT_SUCCESS) {
                               // Cleared before the caller hears of it, so that a getOpenPlace()
                               // within the callback no longer finds this gift.
                               kOpenGift.clear();
                           }
                           done(same, result, *gifts);
                       });
}

// The list of finished places can't tell a second catch in the same place, so the number of
// catches left decides as well. If the record says 3 and the player still has 3, the gift is
// waiting even though the place is on the list; with 2 left it has come. It goes by the stored
// player, who must be up to date.
bool CampaignCatch::hasCome(int placeId) {
    const UserModel user = UserModel::getSelf();
    const auto finished = finishedPlaces(user);
    const auto open = kOpenGift.load();
    const bool isWaiting =
        open && open->place == placeId && user.snsCampaignDailyRemainPostCount >= open->catchesLeft;
    const bool isDone = !isWaiting && std::ranges::find(finished, placeId) != finished.end();
    if (isDone) {
        kOpenGift.clear();
    }
    return isDone;
}
