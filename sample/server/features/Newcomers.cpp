/*
 * Lets a new player draw a trial crew again and again, keep one of the draws, end the lessons and
 * collect a daily stamp. The ids drawn last lie in the player's note "first_draw", where draw()
 * replaces them and keep() turns them into real characters. Once keep() has set "is_finished"
 * there, both refuse him. finish() clears the "tutee" figure, without which stamp() gives nothing.
 */
#include "sample/server/features/Newcomers.h"

#include "framework/core/Clock.h"
#include "framework/core/UtilityForDateTime.h"
#include "sample/server/Rows.h"
#include "sample/server/World.h"
#include "sample/server/features/Gachas.h"

namespace sample {

namespace {

constexpr const char* kDraw = "first_draw";
constexpr int64_t kMost = 10;

Json show(Player& player, const Request&) {
    // For a player who has never drawn this lookup leaves a null note. Asking is_object() first
    // matters, because value() throws on null.
    const Json& drawn = player.notes[kDraw];
    return {{"is_finished", drawn.is_object() && drawn.value("is_finished", false)}};
}

void refuseWhoHasFinished(Player& player) {
    if (show(player, {}).at("is_finished")) {
        throw Refusal{404, "he has his crew"};
    }
}

Json draw(Player& player, const Request& request) {
    refuseWhoHasFinished(player);
    // One more than asked for, as the price promises.
    const int64_t total = std::min(request.number("total"), kMost) + 1;
    const std::vector<int64_t> ids = Gachas::pick(player, total);
    // Replaces the draw before it. Just the ids are kept, so nobody joins the player until keep()
    // runs.
    player.notes[kDraw] = {{"characters", ids}};
    Json characters = Json::array();
    for (const int64_t id : ids) {
        Json& character = characters.emplace_back(startValues(id));
        // The size after the insertion, so the shown characters count 1, 2, 3; keep() gives them
        // their lasting ids.
        character["id"] = characters.size();
        character["new_character"] = true;
    }
    return {{"user_characters", characters},
            {"appear_effects", Gachas::appearances(ids)},
            {"reliability_effects", {{"cutin", Json::array()}}}};
}

Json keep(Player& player, const Request&) {
    refuseWhoHasFinished(player);
    Json& drawn = player.notes[kDraw];
    if (!drawn.is_object()) {
        throw Refusal{400, "nobody is drawn"};
    }
    Json characters = Json::array();
    for (const int64_t id : drawn.at("characters")) {
        characters.push_back(player.character(player.addCharacter(id)));
    }
    // Set once all are added; from here on draw() and keep() refuse, so the crew can't be
    // collected twice.
    drawn["is_finished"] = true;
    return {{"user_characters", characters}};
}

Json finish(Player& player, const Request&) {
    player.figures["tutee"] = false;
    return Json::object();
}

// A card for the first days after the lessons. Others have none.
Json stamp(Player& player, const Request&) {
    constexpr int64_t kCard = 1;
    const int64_t today = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    Json& card = player.notes["stamps"];
    // Nothing is created here for a player without a card. is_object() has to stand before at(),
    // which would throw on a null card.
    if (player.figures.value("tutee", false) || !card.is_object() || card.at("stamped") == today) {
        return Json::object();
    }
    // A card with day 2 asks for square 3. Behind the last square the row is empty, and the card
    // stays as it was.
    const int64_t day = card.at("day").get<int64_t>() + 1;
    const Json& gift = masterRow("MstLoginStampBonus", "loginStampSquareId", day);
    if (gift.empty()) {
        return Json::object();
    }
    card = {{"day", day}, {"stamped", today}};
    player.gain(gift.at("contentType") == "Jewel" ? "dpoint" : "current_money",
                gift.at("quantity"));
    return {{"current_user", player.figures},
            {"user_login_stamp_campaigns", {{{"id", kCard}, {"step", 1}, {"day", day}}}},
            {"login_stamp_bonuses", Json::object()}};
}

constexpr const char* kCombinations = "hears_of_combinations";

Json tellLessons(Player& player, const Request&) {
    // Without the note the answer is false.
    return {{"is_cooperation_tutee", player.notes.value(kCombinations, false)}};
}

Json finishCombinations(Player& player, const Request&) {
    player.notes[kCombinations] = false;
    return Json::object();
}

}  // namespace

Newcomers::Newcomers(World& world) {
    world.requests.add("POST /tutorial_redraw_gachas/result", show);
    world.requests.addForEachTime("POST /tutorial_redraw_gachas/execute.json", draw);
    world.requests.add("POST /tutorial_redraw_gachas/finish", keep);
    world.requests.add("POST /tutorials/finish", finish);
    world.requests.add("POST /user_login_stamp_campaigns/execute", stamp);
    world.requests.add("GET /users/tutorial_progress.json", tellLessons);
    world.requests.add("POST /cooperation_tutorials/finish", finishCombinations);
}

}  // namespace sample
