#include "sample/server/features/Stories.h"

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"

namespace sample {

namespace {

// Under this name they are kept, by their ids with the time.
constexpr const char* kRead = "stories";
// Those that wait for his next login, as a text.
constexpr const char* kDue = "due_stories";

Json read(Player& player, const Request& request) {
    Json due = Json::array();
    for (const Json& id : request.body.at("scenario_ids")) {
        player.notes[kRead].emplace(id.dump(), dateText(Clock::wallSeconds()));
    }
    for (const Json& id : Json::parse(player.figures.at(kDue).get<std::string>())) {
        if (!player.notes[kRead].contains(id.dump())) {
            due.push_back(id);
        }
    }
    player.figures[kDue] = due.dump();
    return Json::object();
}

Json list(Player& player, const Request&) {
    Json stories = Json::array();
    const Json readOnes = player.notes.value(kRead, Json::object());
    for (const auto& [id, time] : readOnes.items()) {
        stories.push_back({{"scenario_id", std::stoll(id)}, {"created_at", time}});
    }
    return {{"user_scenarios", stories}, {"page_total", 1}};
}

}  // namespace

Stories::Stories(World& world) {
    world.requests.add("POST /scenarios/read", read);
    world.requests.add("GET /user_scenarios.json", list);
}

}  // namespace sample
