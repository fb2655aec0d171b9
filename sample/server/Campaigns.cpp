/*
 * Lets a player finish each place of a campaign once. The finished places are kept as JSON text
 * among the player's figures, beside the count of posts that remain, so both go back to the game
 * with "current_user".
 */
#include "sample/server/Campaigns.h"

#include <algorithm>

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
    Json places = Json::parse(player.figures.value(kPlaces, "[]"));
    if (std::ranges::find(places, Json(place)) != places.end()) {
        // Refused before anything is paid, so a repeated request costs no post.
        throw Refusal{400, "caught already"};
    }
    player.pay(kPosts, 1);
    places.push_back(place);
    player.figures[kPlaces] = places.dump();
    player.gain("dpoint", 2);
    // Repeats the 2 gained above; both have to change together.
    return {{"current_user", player.figures}, {"rewards", {{{"dpoint", {{"present", 2}}}}}}};
}

}  // namespace

Campaigns::Campaigns(World& world) {
    world.requests.addForEachTime("POST /sns_campaign_posts/catch_position", report);
    world.requests.addForEachTime("POST /sns_campaign_posts/finish", finish);
}

}  // namespace sample
