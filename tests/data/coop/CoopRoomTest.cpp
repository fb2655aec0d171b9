/*
 * Feeds server texts to a room as its host sees it and as its guest sees it, and checks what each
 * then says of the partner. Both start from one answer stamped 10, so later texts are old or new
 * against that time. Whole states go through follow and reports about the partner through
 * followStatus, and each counts the times the other has seen, so the order of calls in a test
 * matters.
 */
#include "data/coop/CoopRoom.h"

#include <gtest/gtest.h>

#include "db/master/MstCharacter.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterTest.h"

namespace {

constexpr const char* kHostedRoom =
    "{'updated_at':10,'user_coop_room':{'id':5,'quest_id':7,'purposes':[3,1],"
    "'created_at':'2026/01/02 03:04:05','host_user':{'id':1,'nickname':'Host','level':9},"
    "'realtime_database_url':'https://rooms','publish_scope':2,'passcode':'1234',"
    "'host_user_deck_position':61}}";

// The extra text has to bring its own leading comma, since it is put right behind the time.
std::string state(int time, const std::string& more) {
    return "{'user_coop_room_id':5,'updated_at':" + std::to_string(time) + more + "}";
}

class CoopRoomTest : public MasterTest {
protected:
    // The flag says whose eyes the room is seen with: the same host_user is own() with true and
    // partner() with false.
    CoopRoom host{Json(kHostedRoom), true};
    CoopRoom guest{Json(kHostedRoom), false};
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

TEST_F(CoopRoomTest, TellsOldFromNew) {
    const std::string both =
        ",'host_user':{'id':1},'guest_user':{'id':2,'nickname':'Guest'},"
        "'host_user_deck_position':0,'guest_user_deck_position':62";
    host.follow(Json(state(10, both)), 1);
    EXPECT_FALSE(host.partner().player) << "it is as old as the room itself";
    host.follow(Json(state(11, both)), 1);
    EXPECT_EQ(host.partner().player->nickname, "Guest");
    EXPECT_EQ(host.partner().deckPosition, 62);
    // The state just followed says 0 for the host, but his own choice isn't overwritten from
    // outside.
    EXPECT_EQ(host.own().deckPosition, 61);
    host.follow(Json(state(11,
                           ",'host_user':{'id':1},'guest_user':{'id':2},"
                           "'guest_user_deck_position':64")),
                1);
    EXPECT_EQ(host.partner().deckPosition, 64) << "a choice of a crew has no time";
    host.followStatus(Json("{'updated_at':11,'coop_user':{'id':2},'is_ready':true}"));
    EXPECT_FALSE(host.partner().isReady) << "nothing new";
    host.followStatus(
        Json("{'updated_at':12,'coop_user':{'id':2},'is_ready':true,"
             "'active_deck_index':63}"));
    EXPECT_TRUE(host.partner().isReady);
    // This brings 62 again with time 11, after the report of time 12 said 63, so 63 has to stay.
    host.follow(Json(state(11, both)), 1);
    EXPECT_EQ(host.partner().deckPosition, 63) << "what plays is what the server was told";
    // The time 99 must not be remembered, or the state of time 13 below would pass for an old one.
    EXPECT_FALSE(host.follow(Json("{'user_coop_room_id':6,'updated_at':99}"), 1));
    EXPECT_TRUE(host.partner().player) << "another room's";
    // A newer state without a guest_user empties the partner's place, and his position goes back
    // to 0 with him.
    host.follow(Json(state(13, ",'host_user':{'id':1}")), 1);
    EXPECT_FALSE(host.partner().player);
    EXPECT_EQ(host.partner().deckPosition, 0);
    EXPECT_FALSE(host.isOut());
}

TEST_F(CoopRoomTest, AnEmptyAnswerPutsNobodyOut) {
    host.follow(Json(state(11, ",'host_user':{'id':1},'guest_user':{'id':2}")), 1);
    for (CoopRoom* const room : {&host, &guest}) {
        room->followStatus(Json("{}"));
        EXPECT_TRUE(room->partner().player);
    }
}

TEST_F(CoopRoomTest, KnowsWhoseCrewsItHas) {
    addRows<masterdb::MstCharacter>("serverId, groupId", "(11, 11)");
    host.follow(Json(state(11, ",'host_user':{'id':1},'guest_user':{'id':2}")), 1);
    host.followStatus(
        Json("{'updated_at':12,'coop_user':{'id':2,'nickname':'Guest','level':30,"
             "'user_character':{'id':8,'character_id':11}},'is_ready':true,"
             "'active_deck_index':63}"));
    EXPECT_TRUE(host.partner().player->leader) << "the same, of whom more is known now";
    std::vector<PartnerDeck> decks(2);
    decks[0].position = 62;
    decks[1].position = 63;
    host.setPartnerDecks(std::move(decks));
    EXPECT_EQ(host.partnerDeck()->position, 63);
    // The deck index is still 63 here, so the decks can't be dropped by comparing positions; the
    // change of the user from 2 to 3 has to do it.
    host.followStatus(
        Json("{'updated_at':13,'coop_user':{'id':3},'is_ready':false,'active_deck_index':63}"));
    EXPECT_FALSE(host.partnerDeck()) << "they were his who sat there before";
}

}  // namespace
