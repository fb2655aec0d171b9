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

}  // namespace sample
