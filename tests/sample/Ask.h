#pragma once

#include <gtest/gtest.h>

#include <string>

#include "sample/server/World.h"

namespace sample {

// What the server answers a player; the test fails if it isn't with that status.
inline Json ask(Player& player, const std::string& method, const std::string& path,
                const Json& body = Json::object(), int status = 200) {
    const World::Reply reply = player.world.answer(player, {method, path, "", body, "", {}});
    EXPECT_EQ(reply.status, status) << method << " " << path << ": " << reply.body;
    return Json::parse(reply.body, nullptr, false);
}

// From its start, which may say more than the quest, to its result.
inline Json playQuest(Player& player, int64_t quest, Json start = Json::object()) {
    start["id"] = quest;
    const Json battle = ask(player, "POST", "/quests/start.json", start);
    const Json id{{"user_quest_id", battle.at("user_quest_id")}};
    ask(player, "POST", "/quests/execute.json", id);
    return ask(player, "POST", "/quests/finish", id);
}

}  // namespace sample
