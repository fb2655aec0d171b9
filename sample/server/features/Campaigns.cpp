/*
 * Gives two dpoint for each catch that the game reports as finished, three times a day. The posts
 * left and the places used today are both kept among the player's figures, so they reach the game
 * with them. The handler on the mydata reply refills them once the game day has changed, and
 * finish draws on them. The request for catching a position changes nothing and gets an empty
 * object.
 */
#include "sample/server/features/Campaigns.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/World.h"

namespace sample {

namespace {

constexpr const char* kPosts = "sns_campaign_daily_remain_post_count";
constexpr const char* kPlaces = "sns_campaign_daily_finished_position_ids_json";

Json report(Player&, const Request&) {
    return Json::object();
}

Json finish(Player& player, const Request& request) {
    const int64_t place = request.number("sns_campaign_post_position_id");
    // The places are kept as JSON text within one figure, hence the parsing here and the dump
    // below.
    Json places = Json::parse(player.figures.value(kPlaces, "[]"));
    player.pay(kPosts, 1);
    // Beginners meet it again where they have caught it today.
    if (std::ranges::find(places, Json(place)) == places.end()) {
        places.push_back(place);
    }
    player.figures[kPlaces] = places.dump();
    player.gain("dpoint", 2);
    return {{"current_user", player.figures}, {"rewards", {{{"dpoint", {{"present", 2}}}}}}};
}

// Each day he may catch some more.
void beginDay(Player& player, Json& reply) {
    constexpr int kADay = 3;
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    Json& day = player.notes["campaign_day"];
    // A player without a noted day has null here, which differs from every number, so he gets his
    // first three too.
    if (day != today) {
        day = today;
        player.figures[kPosts] = kADay;
        player.figures[kPlaces] = "[]";
    }
    for (const char* const name : {kPosts, kPlaces}) {
        reply["current_user"][name] = player.figures[name];
    }
}

}  // namespace

Campaigns::Campaigns(World& world) {
    world.requests.addToReply("POST /users/mydata.json", beginDay);
    world.requests.addForEachTime("POST /sns_campaign_posts/catch_position", report);
    world.requests.addForEachTime("POST /sns_campaign_posts/finish", finish);
}

}  // namespace sample
