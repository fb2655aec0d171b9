/*
 * Takes a host, a guest and a third player through rooms for two: making, joining, getting ready,
 * departing and leaving. Requests go straight to World::answer, and the whole reply comes back
 * because many of them are meant to be refused. What the players would watch of a room is read
 * from the world's database.
 */
#include "sample/server/features/CoopLobbies.h"

#include <gtest/gtest.h>

#include "sample/server/World.h"

namespace sample {
namespace {

struct CoopLobbiesTest : testing::Test {
    CoopLobbiesTest()
        : host(world.addPlayer()), guest(world.addPlayer()), third(world.addPlayer()) {}

    // Without a body it is a GET. "/coops/rooms?quest_id=12001" is split into the path
    // "/coops/rooms" and the query "quest_id=12001".
    World::Reply ask(Player& player, const std::string& path, const Json& body = {}) {
        Request request{.method = body.is_null() ? "GET" : "POST", .server = "http://127.0.0.1:80"};
        const size_t end = path.find('?');
        request.path = path.substr(0, end);
        request.query = end == std::string::npos ? "" : path.substr(end + 1);
        request.body = body.is_null() ? Json::object() : body;
        return world.answer(player, request);
    }
    Json make() {
        return Json::parse(ask(host, "/coops/rooms",
                               {{"quest_id", 12001}, {"publish_scope", 1}, {"purposes", {1}}})
                               .body)["user_coop_room"];
    }
    // The key begins with the host from the request's server address, its dots turned into
    // underscores and its port left off.
    Json state(int64_t room) {
        return Json::parse(
            world.database.read("127_0_0_1/room_status/" + std::to_string(room)).json);
    }

    // Must stay before the players, who are references into it and are set up in the order of
    // declaration.
    World world{"", "veteran"};
    Player& host;
    Player& guest;
    Player& third;
};

TEST_F(CoopLobbiesTest, TwoMeetAndDepart) {
    const Json room = make();
    const Json own = {{"user_coop_room_id", room["id"]}, {"deck_index", 61}};
    EXPECT_EQ(Json::parse(ask(guest, "/coops/rooms?quest_id=12001").body)["user_coop_rooms"].size(),
              1u);
    EXPECT_EQ(ask(guest, "/coops/rooms/join_with_passcode", {{"passcode", "no"}}).status, 400);
    EXPECT_EQ(
        ask(guest, "/coops/rooms/join_with_passcode", {{"passcode", room["passcode"]}}).status,
        200);
    EXPECT_EQ(ask(third, "/coops/rooms/join", own).status, 400) << "one place";
    EXPECT_EQ(ask(host, "/coops/rooms/ready", own).status, 400) << "the guest isn't ready";
    EXPECT_EQ(ask(guest, "/coops/rooms/ready", own).status, 200);
    EXPECT_EQ(state(room["id"])["guest_user_is_ready"], true);
    // The host's readiness is what departs, so it is accepted only after the guest's.
    EXPECT_EQ(ask(host, "/coops/rooms/ready", own).status, 200);
    EXPECT_EQ(ask(host, "/coops/rooms/ready", own).status, 200) << "its first reply may be lost";
    for (Player* const player : {&host, &guest}) {
        const World::Reply reply = ask(*player, "/coops/coop_user_deck", own);
        EXPECT_FALSE(Json::parse(reply.body)["coop_allies"].empty());
    }
    EXPECT_EQ(ask(guest, "/coops/rooms/leave", own).status, 200);
    // Once the guest has left, the host no longer finds the room either.
    EXPECT_EQ(ask(host, "/coops/coop_user_deck", own).status, 404);
}

TEST_F(CoopLobbiesTest, NoRoomStaysWithNobodyInIt) {
    // Making the second room takes the host out of the first.
    const Json first = make();
    const Json second = make();
    EXPECT_FALSE(state(first["id"]).contains("host_user")) << "he may not know of it";
    const Json own = {{"user_coop_room_id", second["id"]}};
    EXPECT_EQ(ask(guest, "/coops/rooms/join", own).status, 200);
    EXPECT_EQ(ask(guest, "/coops/rooms/leave", own).status, 200);
    EXPECT_FALSE(state(second["id"]).contains("guest_user"));
    // The guest's leaving frees his place for another, while the host's leaving below ends the
    // room for whoever is still in it.
    EXPECT_EQ(ask(third, "/coops/rooms/join", own).status, 200);
    EXPECT_EQ(ask(host, "/coops/rooms/leave", own).status, 200);
    EXPECT_EQ(ask(third, "/coops/rooms/status?user_coop_room_id=" + second["id"].dump()).status,
              404);
}

}  // namespace
}  // namespace sample
