#include "data/coop/CoopRoom.h"

#include <gtest/gtest.h>

#include "db/master/MstCharacter.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

namespace {

constexpr const char* kRoom =
    "{'updated_at':10,'user_coop_room':{'id':5,'quest_id':7,'purposes':[3,1],"
    "'created_at':'2026/01/02 03:04:05','host_user':{'id':1,'nickname':'Host','level':9},"
    "'realtime_database_url':'https://rooms','publish_scope':2,'passcode':'1234',"
    "'host_user_deck_position':61}}";

std::string state(int time, const std::string& more) {
    return "{'user_coop_room_id':5,'updated_at':" + std::to_string(time) + more + "}";
}

class CoopRoomTest : public MasterTest {
protected:
    CoopRoom host{Json(kRoom), true};
    CoopRoom guest{Json(kRoom), false};
};

TEST_F(CoopRoomTest, ReadsWhatTheServerAnswers) {
    EXPECT_EQ(host.entry().id, 5u);
    EXPECT_EQ(host.entry().purposes, (std::vector{3, 1}));
    EXPECT_EQ(host.passcode(), "1234");
    EXPECT_EQ(host.own().player->nickname, "Host");
    EXPECT_EQ(host.own().deckPosition, 61);
    EXPECT_FALSE(host.partner().player);
    EXPECT_EQ(guest.partner().player->level, 9);
}

TEST_F(CoopRoomTest, TakesFromItsDatabaseOnlyWhatIsNewAboutThePartner) {
    const std::string both =
        ",'host_user':{'id':1},'guest_user':{'id':2,'nickname':'Guest'},"
        "'guest_user_is_ready':true,'host_user_is_ready':true,"
        "'host_user_deck_position':0,'guest_user_deck_position':62";
    host.follow(Json(state(10, both)));
    EXPECT_FALSE(host.partner().player) << "it is as old as the room itself";
    EXPECT_EQ(host.partner().deckPosition, 62) << "a choice of a crew has no time";
    host.follow(Json(state(11, both)));
    EXPECT_TRUE(host.isGuestNew());
    EXPECT_EQ(host.partner().player->nickname, "Guest");
    EXPECT_TRUE(host.partner().isReady);
    EXPECT_FALSE(host.own().isReady);
    EXPECT_EQ(host.own().deckPosition, 61);
    host.follow(Json(state(12, both)));
    EXPECT_FALSE(host.isGuestNew());
    host.follow(Json("{'user_coop_room_id':6,'updated_at':99}"));
    EXPECT_TRUE(host.partner().player) << "another room's";
    host.follow(Json(state(13, ",'host_user':{'id':1}")));
    EXPECT_FALSE(host.partner().player);
    EXPECT_EQ(host.partner().deckPosition, 0);

    guest.follow(Json(state(11, ",'guest_user':{'id':2}")));
    EXPECT_FALSE(guest.partner().player) << "the host has dissolved it";
}

TEST_F(CoopRoomTest, AsksTheServerForTheRest) {
    addRows<masterdb::MstCharacter>("serverId, groupId", "(11, 11)");
    host.follow(Json(state(11, ",'host_user':{'id':1},'guest_user':{'id':2}")));
    const std::string partner =
        "'coop_user':{'id':2,'nickname':'Guest','level':30,"
        "'user_character':{'id':8,'character_id':11}},";
    host.followStatus(Json("{'updated_at':11," + partner + "'is_ready':true}"));
    EXPECT_FALSE(host.partner().isReady) << "nothing new";
    host.followStatus(Json("{'updated_at':12," + partner +
                           "'is_ready':true,"
                           "'active_deck_index':63}"));
    EXPECT_TRUE(host.partner().isReady);
    EXPECT_TRUE(host.partner().player->leader);
    EXPECT_FALSE(host.isGuestNew()) << "the same as before, of whom more is known now";

    std::vector<PartnerDeck> decks(2);
    decks[0].position = 62;
    decks[1].position = 63;
    host.setPartnerDecks(std::move(decks));
    EXPECT_EQ(host.partnerDeck()->position, 63);
    host.followStatus(Json("{'updated_at':13,'coop_user':null}"));
    EXPECT_FALSE(host.partner().player);
    EXPECT_FALSE(host.partnerDeck());
}

}  // namespace
