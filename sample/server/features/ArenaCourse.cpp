/*
 * Leads a player through two lessons kept in his arena record, one of the arena and one of its
 * island. A step ends either when the client reports it or when other code calls one of the public
 * functions. Each move in the arena's lesson goes through moveOn, which checks the present step
 * first, so an event that comes at the wrong time changes nothing.
 */
#include "sample/server/features/ArenaCourse.h"

#include <map>

#include "sample/server/World.h"
#include "sample/server/features/Arena.h"

namespace sample {

namespace {

constexpr const char* kStep = "lesson";
constexpr const char* kIslandStep = "island_lesson";

Json stepOf(Player& player, const char* course) {
    // A player without lessons has null here, which equals no step, so moveOn passes him by.
    return Arena::standing(player).value(course, Json());
}

bool moveOn(Player& player, const std::string& from, const Json& to) {
    if (stepOf(player, kStep) != from) {
        return false;
    }
    Arena::standing(player)[kStep] = to;
    return true;
}

Json show(Player& player, const Request&) {
    return {{"progress", stepOf(player, kStep)},
            {"facility_progress", stepOf(player, kIslandStep)}};
}

// Both courses report here.
Json finish(Player& player, const Request& request) {
    // "1", "0" and "7" are missing because no report ends them; firstFightWon, rivalsUnlocked and
    // rivalFightEnded do. A full run is 1, 2, 4, 0, 5, 6, 7, 8 and then null.
    static const std::map<std::string, Json> kNext{
        {"2", "4"}, {"3-1", "4"}, {"3-2", "4"}, {"4", "0"}, {"5", "6"}, {"6", "7"}, {"8", Json()}};
    const std::string step = request.body.value("progress", "");
    const auto next = kNext.find(step);
    const bool isOfArena = next != kNext.end() && moveOn(player, step, next->second);
    Json& island = Arena::standing(player)[kIslandStep];
    if (isOfArena && step == "2" && island == "2") {
        // Whoever hasn't raised his facility yet is reminded of it.
        const Json facilities = player.notes.value("facilities", Json::object());
        const Json first = facilities.value("1", Json::object());
        island = first.value("level", 1) > 1 ? "3-2" : "3-1";
    } else if (!isOfArena && island == step) {
        island = nullptr;
    }
    // Step 4 has just led to 0. If rivals are open already, he goes straight on to 5 instead of
    // waiting there.
    if (isOfArena && step == "4" && !Arena::standing(player).value("is_locked", false)) {
        ArenaCourse::rivalsUnlocked(player);
    }
    return show(player, request);
}

}  // namespace

bool ArenaCourse::isAtFirstFight(Player& player) {
    return stepOf(player, kStep) == "1";
}

FightTeam ArenaCourse::lendCrew(const Player& player) {
    constexpr int64_t kLevel = 50;
    constexpr int64_t kStrength = 160;
    return FightTeam::madeUp(
        player.figures.value("nickname", ""),
        {1011339, 1011340, 1011341, 1011342, 1011344, 1011345, 1011346, 1011347}, kLevel,
        kStrength);
}

FightTeam ArenaCourse::findOpponent(const std::string& name, const std::vector<int64_t>& members) {
    constexpr int64_t kLevel = 50;
    constexpr int64_t kStrength = 80;
    return FightTeam::madeUp(name, members, kLevel, kStrength);
}

void ArenaCourse::firstFightWon(Player& player) {
    // The island's lesson starts only with the move from 1 to 2, so later wins don't start it
    // anew.
    if (moveOn(player, "1", "2")) {
        Arena::standing(player)[kIslandStep] = "2";
    }
}

void ArenaCourse::facilityRaised(Player& player) {
    if (stepOf(player, kIslandStep) == "3-1") {
        Arena::standing(player)[kIslandStep] = "3-2";
    }
}

void ArenaCourse::rivalsUnlocked(Player& player) {
    moveOn(player, "0", "5");
}

void ArenaCourse::rivalFightEnded(Player& player) {
    moveOn(player, "7", "8");
}

ArenaCourse::ArenaCourse(World& world) {
    world.requests.add("GET /pirates_tutorial", show);
    world.requests.addForEachTime("POST /pirates_tutorial/update", finish);
}

}  // namespace sample
