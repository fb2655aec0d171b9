/*
 * Plays friendships and alliances by sending requests to a World of each test's own, then checks
 * the replies together with the notes that the requests left behind. The fixture founds an
 * alliance with a captain; members are added directly or, where the way in matters, ask to join
 * and are accepted. The last test makes thousands of random requests and then checks that what one
 * player's notes say agrees with the others' and with the alliances'.
 */
#include "sample/server/features/Alliances.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "sample/server/World.h"
#include "sample/server/features/People.h"
#include "tests/sample/Ask.h"

using sample::Alliances;
using sample::Json;
using sample::Player;
using sample::World;

namespace {

std::string idOf(const Player& player) {
    return std::to_string(player.id());
}

// Relies on new mails being appended. There has to be at least one, since back() of an empty array
// is undefined.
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
    // The first acceptance settles both requests, so the one that the second player still knows of
    // is gone.
    ask(second, "POST", path + std::to_string(newestMail(second)) + "/accept", Json::object(), 404);
    EXPECT_TRUE(isFriend(first, second));
    EXPECT_EQ(second.notes["friends"].size(), 3u);  // with those whom everybody begins with
}

TEST(PeopleTest, CanBeAskedAgainAfterARefusal) {
    World world;
    Player& first = world.addPlayer();
    Player& second = world.addPlayer();
    for (int i = 0; i < 2; ++i) {
        // A request that repeats the player's last one is answered without being carried out
        // again. This one in between makes the second round's request count as new.
        ask(first, "GET", "/fellows.json");
        ask(first, "POST", "/users/" + idOf(second) + "/fellow_request");
        ask(second, "POST", "/fellow_requests/" + std::to_string(newestMail(second)) + "/refuse");
    }
    EXPECT_FALSE(isFriend(first, second));
}

struct AlliancesTest : testing::Test {
    // Skips request and acceptance, for tests that only need the alliance to have more people.
    Player& addMember() {
        Player& player = world.addPlayer();
        Alliances::addMember(world, alliance, player);
        return player;
    }
    void askToJoin(Player& player) {
        // Keeps a second request by the same player from being taken for a repetition of his
        // first.
        ask(player, "GET", "/alliances");
        EXPECT_EQ(ask(player, "POST", "/user_alliance_requests", {{"alliance_id", alliance}})
                      .at("status"),
                  "requested");
    }
    // The captain reads the list whoever accepts, so a member without the right to accept still
    // gets a real request's id. A place beyond the waiting requests throws.
    Json accept(Player& officer, size_t place = 0) {
        const std::string list = "/alliances/" + std::to_string(alliance) + "/members";
        const int64_t id = ask(captain, "GET", list).at("requests").at(place).at("id");
        return ask(officer, "POST", "/user_alliance_requests/" + std::to_string(id) + "/accept")
            .at("status");
    }

    // The order of these three matters: the captain is made from the world and the alliance from
    // the captain.
    World world;
    Player& captain = world.addPlayer();
    const int64_t alliance = Alliances::found(captain, "かもめ", "");
};

// The captain and eight members make nine, so the first who asks becomes the tenth and the second
// finds no place.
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
    // The accepted request has left the list, so place 0 is now the second player's.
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
    // He joins after a plain member, so the order of joining alone would not make him the one who
    // leads on.
    Player& officer = addMember();
    ask(captain, "POST", "/alliance/members/" + idOf(officer) + "/update_role", {{"role", 2}});
    ask(captain, "POST", "/alliance/member/leave");
    EXPECT_EQ(ask(officer, "POST", "/alliance/break_up").at("status"), "ok");
    EXPECT_EQ(Alliances::of(officer), 0);
}

// Whatever a few players do, in whatever order.
TEST(PeopleTest, StayInAgreementWithEachOther) {
    World world;
    std::vector<Player*> players;
    // Fourteen players are more than the ten that one alliance takes, and a limit of four friends
    // is soon reached, so refusals for want of room come up too. The friends from the beginning
    // are erased so that the lists hold only what the deeds below bring.
    for (int i = 0; i < 14; ++i) {
        players.push_back(&world.addPlayer());
        players.back()->figures["max_fellow"] = 4;
        players.back()->notes.erase("friends");
    }
    // The fixed seed gives the same numbers in each run, so that a failure can be repeated.
    std::mt19937 random(7);
    // The count must not be 0, as count - 1 would wrap round to the largest size_t.
    const auto pick = [&random](size_t count) {
        return std::uniform_int_distribution<size_t>(0, count - 1)(random);
    };
    // An empty list gives "0", so that the deed is sent all the same and the server has to cope
    // with it.
    const auto idIn = [&pick](const Json& list) {
        return list.empty() ? std::string("0")
                            : std::to_string(list.at(pick(list.size())).at("id").get<int64_t>());
    };
    for (int step = 0; step < 20'000; ++step) {
        Player& player = *players[pick(players.size())];
        // This may be the same player, so people also try to befriend or remove themselves.
        const Player& other = *players[pick(players.size())];
        const Json mails = player.notes.value("mails", Json::array());
        // Someone without an alliance has 0 here, which finds no entry and leaves him an empty
        // list of requests.
        const Json own =
            world.notes["alliances"].value(std::to_string(Alliances::of(player)), Json::object());
        const Json requests = own.value("requests", Json::array());
        // Accepting into an alliance stands here twice and so is drawn in two of twelve cases,
        // which helps alliances to grow.
        const std::pair<std::string, Json> deeds[] = {
            {"POST /users/" + idOf(other) + "/fellow_request", {}},
            {"POST /fellow_requests/" + idIn(mails) + "/accept", {}},
            {"POST /fellow_requests/" + idIn(mails) + "/refuse", {}},
            {"DELETE /fellows/" + idOf(other), {}},
            {"POST /alliance/create", {{"name", "団"}, {"description", ""}}},
            {"POST /alliance/member/leave", {}},
            {"POST /alliance/members/" + idOf(other) + "/update_role", {{"role", 2}}},
            {"POST /alliance/members/" + idOf(other) + "/remove_name", {}},
            {"POST /user_alliance_requests", {{"alliance_id", Alliances::of(other)}}},
            {"POST /user_alliance_requests/" + idIn(requests) + "/accept", {}},
            {"POST /user_alliance_requests/" + idIn(requests) + "/accept", {}},
            {"POST /user_alliance_requests/cancel", {}},
        };
        const auto& [deed, body] = deeds[pick(std::size(deeds))];
        const size_t space = deed.find(' ');
        // Goes past ask(), which would fail the test for each deed that the server rightly
        // refuses.
        world.answer(player, {deed.substr(0, space),
                              deed.substr(space + 1),
                              "",
                              body.is_null() ? Json::object() : body,
                              "",
                              {}});
    }
    for (const Player* const player : players) {
        EXPECT_LE(player->notes.value("friends", Json::array()).size(), 4u);
        for (const Player* const other : players) {
            EXPECT_EQ(isFriend(*player, *other), isFriend(*other, *player));
        }
    }
    size_t members = 0;
    for (const Json& alliance : world.notes["alliances"]) {
        const Json& list = alliance.at("members");
        EXPECT_LE(list.size(), 10u);
        // Role 1 is the captain's: one for each alliance, however often captains left.
        EXPECT_EQ(std::ranges::count(list, Json(1), [](const Json& one) { return one.at("role"); }),
                  1);
        for (const Json& member : list) {
            EXPECT_EQ(Alliances::of(world.player(member.at("id"))), alliance.at("id"));
        }
        // Who has joined somewhere must have no request left waiting anywhere.
        for (const Json& request : alliance.at("requests")) {
            EXPECT_EQ(Alliances::of(world.player(request.at("player"))), 0);
        }
        members += list.size();
    }
    size_t joined = 0;
    for (const auto& [id, player] : world.players()) {
        joined += Alliances::of(*player) != 0;
    }
    // Without this the checks above could pass on alliances that hardly anybody joined.
    EXPECT_GT(members, 5u);
    // Members are counted from the alliances' side and from the players'. A player who is listed
    // twice, or who believes himself in an alliance that doesn't list him, makes the two differ.
    EXPECT_EQ(joined, members);
}

}  // namespace
