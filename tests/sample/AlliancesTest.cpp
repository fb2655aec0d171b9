#include "sample/server/Alliances.h"

#include <gtest/gtest.h>

#include "sample/server/People.h"
#include "sample/server/World.h"

using sample::Alliances;
using sample::Json;
using sample::Player;
using sample::World;

namespace {

Json ask(Player& player, const std::string& method, const std::string& path,
         const Json& body = Json::object(), int status = 200) {
    const World::Reply reply = player.world.answer(player, {method, path, "", body, "", {}});
    EXPECT_EQ(reply.status, status) << method << " " << path << ": " << reply.body;
    return Json::parse(reply.body, nullptr, false);
}

std::string idOf(const Player& player) {
    return std::to_string(player.id());
}

int64_t newestMail(Player& player) {
    return player.notes["mails"].back().at("id");
}

TEST(PeopleTest, BecomeFriendsOnceWhenBothAsk) {
    World world;
    Player& first = world.addPlayer();
    Player& second = world.addPlayer();
    ask(first, "POST", "/users/" + idOf(second) + "/fellow_request");
    ask(second, "POST", "/users/" + idOf(first) + "/fellow_request");
    const std::string path = "/fellow_requests/";
    ask(first, "POST", path + std::to_string(newestMail(first)) + "/accept");
    ask(second, "POST", path + std::to_string(newestMail(second)) + "/accept", Json::object(), 404);
    EXPECT_TRUE(isFriend(first, second));
    EXPECT_EQ(second.notes["friends"].size(), 3u);  // with those whom everybody begins with
}

TEST(PeopleTest, CanBeAskedAgainAfterARefusal) {
    World world;
    Player& first = world.addPlayer();
    Player& second = world.addPlayer();
    for (int i = 0; i < 2; ++i) {
        ask(first, "GET", "/fellows.json");
        ask(first, "POST", "/users/" + idOf(second) + "/fellow_request");
        ask(second, "POST", "/fellow_requests/" + std::to_string(newestMail(second)) + "/refuse");
    }
    EXPECT_FALSE(isFriend(first, second));
}

struct AlliancesTest : testing::Test {
    Player& addMember() {
        Player& player = world.addPlayer();
        Alliances::addMember(world, alliance, player);
        return player;
    }
    void askToJoin(Player& player) {
        ask(player, "GET", "/alliances");
        EXPECT_EQ(ask(player, "POST", "/user_alliance_requests", {{"alliance_id", alliance}})
                      .at("status"),
                  "requested");
    }
    Json accept(Player& officer, size_t place = 0) {
        const std::string list = "/alliances/" + std::to_string(alliance) + "/members";
        const int64_t id = ask(captain, "GET", list).at("requests").at(place).at("id");
        return ask(officer, "POST", "/user_alliance_requests/" + std::to_string(id) + "/accept")
            .at("status");
    }

    World world;
    Player& captain = world.addPlayer();
    const int64_t alliance = Alliances::found(captain, "かもめ", "");
};

TEST_F(AlliancesTest, TakeNobodyInBeyondTheirLimit) {
    Player* members[8];
    for (Player*& member : members) {
        member = &addMember();
    }
    Player& first = world.addPlayer();
    Player& second = world.addPlayer();
    askToJoin(first);
    askToJoin(second);
    EXPECT_EQ(accept(*members[0]), "ng");  // no officer
    EXPECT_EQ(accept(captain), "ok");
    EXPECT_EQ(accept(captain), "ng");
    EXPECT_EQ(Alliances::of(first), alliance);
    EXPECT_EQ(Alliances::of(second), 0);
}

TEST_F(AlliancesTest, CanBeAskedAgainByWhomTheyRemoved) {
    Player& player = world.addPlayer();
    for (int i = 0; i < 2; ++i) {
        askToJoin(player);
        EXPECT_EQ(accept(captain), "ok");
        EXPECT_EQ(Alliances::of(player), alliance);
        ask(captain, "POST", "/alliance/members/" + idOf(player) + "/remove_name");
        EXPECT_EQ(Alliances::of(player), 0);
    }
}

TEST_F(AlliancesTest, AreLedOnWhenTheCaptainLeaves) {
    addMember();
    Player& officer = addMember();
    ask(captain, "POST", "/alliance/members/" + idOf(officer) + "/update_role", {{"role", 2}});
    ask(captain, "POST", "/alliance/member/leave");
    EXPECT_EQ(ask(officer, "POST", "/alliance/break_up").at("status"), "ok");
    EXPECT_EQ(Alliances::of(officer), 0);
}

}  // namespace
