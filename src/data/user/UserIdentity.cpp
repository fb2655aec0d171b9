/*
 * Sends the player's name, birthday and profile text to the server and turns replies into what the
 * caller needs. The questions about age and profile work alike: the reader fills a shared object
 * from the reply, and the final callback hands its content on together with the result. Only the
 * name change leaves something in the object itself, the bonuses, which stay until they are
 * cleared or the next name change replaces them.
 */
#include "data/user/UserIdentity.h"

#include "data/character/CharacterDataFactory.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "framework/core/UrlEncode.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/TellServer.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// The range is checked before the cast: a category of 0 or 4 gives UNDER_15. A reply without a
// category reads as 1.
BirthdateStatus readStatus(const ServerObject& reply) {
    const int64_t category = reply.integer("age_category", 1);
    const bool isKnown = category >= 1 && category <= 3;
    return isKnown ? static_cast<BirthdateStatus>(category) : BirthdateStatus::UNDER_15;
}

void askAge(RZHttpAgent& agent, const ServerCall& call,
            BirthdateStatus (*read)(const ServerObject& reply), UserIdentity::AgeCallback done) {
    // Shared, because both callbacks run after this function has returned. If no reply is read,
    // the status is still UNKNOWN when "done" gets it.
    const auto status = std::make_shared<BirthdateStatus>(BirthdateStatus::UNKNOWN);
    callServer(
        agent, call, [=](yajl_val reply) { *status = read(ServerObject(reply)); },
        [status, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *status);
        });
}

}  // namespace

void UserIdentity::sendChangeNameRequest(const std::string& name, RZHttpAgent& agent,
                                         AsyncCallback done) {
    // Holds "this", so the object has to outlive the request.
    const auto read = [this](const JsonTree& reply) {
        m_bonuses = takeGifts(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    callServerForGifts(agent, {.path = "/users", .body = jsonObject({{"nickname", name}})}, read,
                       std::move(done));
}

void UserIdentity::sendBirthdateStatusRequest(RZHttpAgent& agent, AgeCallback done) {
    const auto read = [](const ServerObject& reply) {
        // Without the birthday flag the category isn't looked at, so UNKNOWN can also come with a
        // successful result.
        return reply.flag("birthday") ? readStatus(reply) : BirthdateStatus::UNKNOWN;
    };
    askAge(agent, {.path = "/users/check_adult"}, read, std::move(done));
}

void UserIdentity::sendBirthdateRegistrationRequest(const Birthdate& birthdate, RZHttpAgent& agent,
                                                    AgeCallback done) {
    // The date is an object of its own inside the body, so it is built first and then put in as
    // ready JSON instead of as text.
    const std::string day =
        jsonObject({{"year", birthdate.year}, {"month", birthdate.month}, {"day", birthdate.day}});
    askAge(
        agent,
        {.path = "/users/update_birthday", .body = jsonObject({JsonMember::json("birthday", day)})},
        readStatus, std::move(done));
}

void UserIdentity::syncProfile(const std::string& userId, RZHttpAgent& agent,
                               ProfileCallback done) {
    const auto profile = std::make_shared<UserProfileData>();
    const auto read = [profile](yajl_val reply) {
        const ServerObject json(reply);
        profile->profile = json.text("profile");
        profile->nickname = json.text("nickname");
        profile->achievement = json.text("achievement");
        profile->bounty = json.text("bounty", "0");
        profile->allianceName = json.text("alliance_name");
        profile->level = static_cast<int>(json.integer("level", 1));
        profile->characterId = static_cast<int>(json.integer("character_id", -1));
        // For -1 the character stays null; whoever shows the profile has to check for that.
        if (profile->characterId != -1) {
            profile->character =
                CharacterDataFactory::createCharacterDataFromMasterData(profile->characterId);
        }
    };
    // The id becomes a part of the path, so it is encoded: a slash in it would otherwise lead to
    // another path.
    callServer(agent, {.path = "/user_infos/" + urlEncode(userId) + "/profile"}, read,
               [profile, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result,
                        result == ASYNC_RESULT_SUCCESS ? std::optional(*profile) : std::nullopt);
               });
}

void UserIdentity::updateProfile(const std::string& text, RZHttpAgent& agent, AsyncCallback done) {
    tellServer(agent,
               {.path = "/user_info/update_profile", .body = jsonObject({{"profile", text}})},
               std::move(done));
}
