/*
 * Plays battles for two on the test phone, with the partner's game running in the same process.
 * The fixture prepares the server's answers and the room; open() shows the scene, which looks for
 * a partner or takes the one that withMate() names, and join() then starts his game. Waiting goes
 * through playUntil() whenever the partner has to act, since the phone alone moves just the
 * player's game. Tests follow the states of the battle logic and steer by server answers, by
 * delays and by values written straight into the database.
 */
#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerPanel.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/SkillWindow.h"
#include "data/social/LiveRoom.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "scenes/quest/QuestScene.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/CoopPartner.h"
#include "tests/kit/Json.h"
#include "tests/kit/Screens.h"
#include "tests/kit/TestLink.h"
#include "text/common.h"
#include "text/quest.h"
#include "text/quest_global.h"

namespace Quest {
namespace {

// The ids count up from the first one: crew(1) has the fighters 1, 2 and 3, crew(4) has 4, 5 and
// 6, so the two crews of a battle share no id.
std::string crew(int first) {
    return fighter(first, 2, 1, 30) + "," + fighter(first + 1, 1, 1, 90) + "," +
           fighter(first + 2, 1, 2, 70);
}

std::string answer(int first) {
    return coopAnswer(crew(first));
}

// A battle on the phone with a partner who plays within the same process.
class CoopSceneTest : public NewPlayer {
protected:
    CoopSceneTest() : m_room(server.world(), "127_0_0_1/posts/5", 5) {
        server.answer("/quests/start.json", {.body = answer(1)});
        server.answer("/coops/request_matching", {.body = ticket()});
        server.answer("/coops/coop_user_deck",
                      {.body = "{\"coop_allies\":[" + crew(4) + "],\"ship\":{\"id\":1}}"});
        UserDataManager::getInstance().saveUserJSON(Json("{'id':5,'nickname':'Self'}"));
        server.setUserValue("id", 5);
    }
    // This body runs before the members are destroyed, so the director is reset while the room,
    // the resources and the partner's game still exist.
    ~CoopSceneTest() override { engine::Director::instance().reset(); }

    std::string ticket() const {
        return R"({"ticket_id":"t1","realtime_database_url":")" + server.address() + "/realtime\"}";
    }
    // The flag is seen from the player's side: match(true) gives him the first turn, and the
    // partner must then come with join(false).
    std::string match(bool isFirst) const {
        return R"({"status":"matched","coop_user":{"id":77,"nickname":"Mate"},)"
               R"("user_coop_room_id":5,"is_host_user":true,"is_turn_first":)" +
               std::string(isFirst ? "true" : "false") + ",\"realtime_database_url\":\"" +
               server.address() + "/realtime\"}";
    }

    // A room in which the partner is.
    CoopBattle withMate() const {
        CoopBattle coop;
        coop.userCoopRoomId = 5;
        coop.realtimeDatabaseUrl = server.address() + "/realtime";
        coop.partnerUserId = kOther;
        coop.partnerNickname = "Mate";
        return coop;
    }
    // Since the server was last looked at.
    bool wasAsked(const std::string& request) {
        return std::ranges::any_of(server.takePaths(), [&request](const std::string& path) {
            return path.find(request) != std::string::npos;
        });
    }

    void open(CoopBattle coop = {}, int area = 1, int quest = 101) {
        coop.isMultiBattle = true;
        // The room data is moved into the scene's parameters, which is possible because show()
        // calls this function once.
        show([&] {
            return new QuestScene({.questId = quest,
                                   .areaId = area,
                                   .deckPosition = 1,
                                   .multiBattleData = std::move(coop)});
        });
    }
    // Takes a function instead of a finished scene, so that the new scene is created after the
    // director has been reset and the old one is out of the way.
    void show(const std::function<QuestScene*()>& create) {
        engine::Director::instance().reset();
        m_scene = create();
        runScreen(m_scene);
    }

    // The partner's game.
    void join(bool isFirst) {
        // The crews are handed over from the partner's side: his own fighters 4 to 6 come first,
        // the player's 1 to 3 second. The flag is his as well, so it is the opposite of the
        // player's.
        m_mate = joinAsPartner(m_room, crew(4), crew(1), isFirst);
    }

    bool playUntil(const std::function<bool()>& condition, double seconds) {
        return phone.runUntil(
            [&] {
                // The partner moves one step each time the condition is looked at, and before it
                // is, so the condition sees his newest state. Without a partner, before join() or
                // after a reset, just the phone runs.
                if (m_mate) {
                    m_mate->partner->update();
                    m_mate->tick();
                    tapFor(*m_mate);
                }
                return condition();
            },
            seconds);
    }

    static void tapFor(BattleRun& run) {
        // A negative tapOrder marks an ally who still waits for his attack. One call orders one
        // attack at most, so a crew of three needs three calls, and outside the player's turn a
        // call does nothing.
        const auto waits = [](const Actor& ally) { return ally.status.tapOrder < 0; };
        Actor* const ally = run.battle->field.allies.find(waits);
        if (run.logic->state() == DirectorState::PlayerTurn && ally) {
            run.taps->attack(*ally);
        }
    }

    // In the enemies' turn behind the player's own one.
    void fall() {
        ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::PlayerTurn); }, 60));
        ASSERT_TRUE(playUntil(
            [&] {
                tapFor(m_scene->run());
                return isIn(DirectorState::EnemyTurn);
            },
            60));
        m_scene->run().battle->field.status.teamHp = 0;
        ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::QuestEnd); }, 20));
    }

    bool isIn(DirectorState state) const { return m_scene->run().logic->state() == state; }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("coop-" + name)));
    }

    TestRoom m_room;
    std::optional<DeliveredResources> m_resources{std::in_place};
    QuestScene* m_scene = nullptr;
    // Empty until join(), and again when a test wants the partner to fall silent. As the last
    // member it is destroyed first, before the room that it has joined.
    std::unique_ptr<BattleRun> m_mate;
};

TEST_F(CoopSceneTest, FindsAPartnerAndPlaysWithHim) {
    open();
    ASSERT_TRUE(playUntil([] { return LiveRoom::getInstance().isOpen(); }, 20));
    phone.run(0.5);
    look("matching");
    // An answer that nobody can read is none.
    server.answer("/coops/matching_result", {.body = "<html>"});
    EXPECT_TRUE(playUntil([this] { return wasAsked("matching_result"); }, 30));
    phone.run(0.5);
    // The match reaches the scene through the database, under the ticket t1 that the matching
    // request was answered with.
    server.world().database.write("127_0_0_1/coop_matching/t1", match(true));
    ASSERT_TRUE(playUntil([&] { return m_scene->run().partner != nullptr; }, 30));
    join(false);
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::PlayerTurn); }, 10))
        << "in state " << static_cast<int>(m_scene->run().logic->state()) << ", the other one in "
        << static_cast<int>(m_mate->logic->state());
    phone.run(1.5);
    look("own-turn");
    ASSERT_TRUE(playUntil(
        [&] {
            tapFor(m_scene->run());
            return isIn(DirectorState::CoopPartnerTurn);
        },
        60));
    phone.run(1);
    look("partners-turn");
    int pictures = 0;
    ASSERT_TRUE(playUntil(
        [&] {
            // The count goes up only in steps in which the partner has his turn, because && stops
            // before it otherwise. The 150th such step is pictured, well within the replay of his
            // attacks on the player's screen.
            if (m_mate->logic->state() == DirectorState::PlayerTurn && ++pictures == 150) {
                look("replay");
            }
            return isIn(DirectorState::PlayerTurn);
        },
        90));
    const Battle& own = *m_scene->run().battle;
    const Battle& mates = *m_mate->battle;
    // Each game works out the battle for itself, so after both turns the two enemies must have the
    // same health on both sides.
    for (int place = 0; place < 2; ++place) {
        EXPECT_EQ(own.field.enemies.at(place)->parameter.health,
                  mates.field.enemies.at(place)->parameter.health);
    }

    // The partner's crew can be read.
    Actor& partnersCaptain = *m_scene->run().battle->partner.allies.at(0);
    // The captain gets his skill by hand, so that there is something to read whatever the server's
    // crew text says.
    partnersCaptain.hasSkill = true;
    partnersCaptain.skill.description = "敵全体に大ダメージを与える";
    tap(35, 435, 0.5);
    const ScreenElementManager& elements = *m_scene->run().elements;
    ASSERT_TRUE(elements.find<PartnerPanel>());
    const auto chips = elements.all<StatusChip>();
    // The chip is searched by the address of its actor, as the screen may hold chips of other
    // fighters too.
    const auto chip = std::ranges::find_if(
        chips, [&](const StatusChip* each) { return each->actor() == &partnersCaptain; });
    ASSERT_NE(chip, chips.end());
    const engine::Point place = (*chip)->touchPoint();
    phone.touchBegan(0, place.x, place.y);
    phone.run(0.8);
    look("partners-skill");
    EXPECT_TRUE(elements.find<SkillWindow>());
    phone.touchEnded(0, place.x, place.y);
    phone.run(0.1);
    EXPECT_FALSE(elements.find<SkillWindow>());
}

TEST_F(CoopSceneTest, WhoLooksForAPartnerMayGiveUp) {
    open();
    ASSERT_TRUE(playUntil([] { return LiveRoom::getInstance().isOpen(); }, 20));
    phone.run(1);
    EXPECT_TRUE(tapText(phone, rzresource::common::CANCEL_STR));
    EXPECT_TRUE(playUntil([this] { return wasAsked("cancel_matching"); }, 10));
}

// The other one has paid for the battle, and would wait for him.
TEST_F(CoopSceneTest, WhoGivesUpInTheMomentOfTheMatchPlaysAllTheSame) {
    using std::chrono::milliseconds;
    // The refusal takes half a second, which leaves time for the match to be written after the
    // button was pressed and before the answer is there.
    server.answer("/coops/cancel_matching",
                  {.status = 400, .body = "{}", .delay = milliseconds(500)});
    // The order matters: && waits for the partner only after his deck has been asked for, and
    // gives up at once if that never happens.
    const auto plays = [this] {
        // Only then his screen stays.
        return playUntil([this] { return wasAsked("coop_user_deck"); }, 20) &&
               playUntil([this] { return m_scene->run().partner != nullptr; }, 20);
    };
    const auto giveUp = [this] {
        EXPECT_TRUE(press(rzresource::common::CANCEL_STR, 0));
        // Written directly after the press, so giving up and the match overlap.
        server.world().database.write("127_0_0_1/coop_matching/t1", match(true));
    };
    open();
    ASSERT_TRUE(playUntil([] { return LiveRoom::getInstance().isOpen(); }, 20));
    phone.run(1);
    giveUp();
    EXPECT_TRUE(plays());

    // Or before he has heard that the search has begun.
    server.world().database.write("127_0_0_1/coop_matching/t1", "null");
    // The ticket now comes two seconds late, so the player gives up while the game doesn't know
    // yet under which ticket it is searching.
    server.answer("/coops/request_matching", {.body = ticket(), .delay = milliseconds(2000)});
    // Forgets the requests of the round before; otherwise its request_matching would end the wait
    // below too early.
    server.takePaths();
    open();
    ASSERT_TRUE(playUntil([this] { return wasAsked("request_matching"); }, 20));
    giveUp();
    EXPECT_TRUE(plays());

    // Or the server answers before the room has the news.
    server.world().database.write("127_0_0_1/coop_matching/t1", "null");
    server.answer("/coops/cancel_matching", {.body = "{}"});
    // Nothing is written into the database this time. Giving up succeeds, and the match is known
    // solely from this answer.
    server.answer("/coops/matching_result", {.body = match(true)});
    open();
    EXPECT_TRUE(press(rzresource::common::CANCEL_STR));
    EXPECT_TRUE(plays());
}

TEST_F(CoopSceneTest, WhoFindsNobodyLeaves) {
    open();
    ASSERT_TRUE(playUntil([] { return LiveRoom::getInstance().isOpen(); }, 20));
    server.world().database.write("127_0_0_1/coop_matching/t1", R"({"status":"timeout"})");
    const std::string told = rzresource::quest::MATCHING_FAILED;
    ASSERT_TRUE(playUntil([&] { return isShown(told); }, 20));
    phone.run(1);
    EXPECT_TRUE(tapText(phone, rzresource::common::OK_STR));
    EXPECT_TRUE(playUntil([&] { return !isShown(told); }, 5));
}

TEST_F(CoopSceneTest, ASilentPartnerCanBeLeft) {
    constexpr int64_t kSecond = 1'000'000;
    open(withMate());
    ASSERT_TRUE(playUntil([&] { return m_scene->run().partner != nullptr; }, 30));
    join(true);
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::CoopPartnerTurn); }, 20));
    phone.run(1);
    // Ends the partner's game. From here on playUntil() skips him, so nothing more comes from his
    // side.
    m_mate.reset();
    // The clock counts in millionths of a second. After 101 silent seconds the battle still waits;
    // another 50, which make 151, bring the question whether to leave.
    Clock::advance(101 * kSecond);
    phone.run(2);
    look("silent");
    EXPECT_TRUE(isIn(DirectorState::CoopPartnerTurn));
    Clock::advance(50 * kSecond);
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::CoopPartnerRetire); }, 5));
    phone.run(1);
    look("silent-for-long");
    // He waits once more, and then has enough of it.
    EXPECT_TRUE(tapText(phone, rzresource::common::NO_STR));
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::CoopPartnerTurn); }, 5));
    // Saying no starts the waiting over: the same 101 and 50 seconds are needed before the
    // question comes back.
    Clock::advance(101 * kSecond);
    phone.run(1);
    Clock::advance(50 * kSecond);
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::CoopPartnerRetire); }, 5));
    phone.run(1);
    EXPECT_TRUE(tapText(phone, rzresource::common::YES_STR));
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::QuestExit); }, 5));
}

// Whether the reply has come before the game is killed.
class PaidCoopTest : public CoopSceneTest, public testing::WithParamInterface<bool> {};

// He comes back to the beginning of his turn, and falls once more.
TEST_P(PaidCoopTest, APartyIsPaidForOnceAlsoWhenTheGameIsKilled) {
    const bool isAnswered = GetParam();
    // Counts the jewels on the server, since the game's own figure could be behind while a reply
    // is under way.
    const auto jewels = [this] { return server.player()->figures.at("dpoint").get<int>(); };
    TutorialProgress::set(TutorialProgress::kAllDone);
    // His last one.
    server.setUserValue("dpoint", 1);
    UserDataManager::getInstance().saveUserJSON(Json("{'id':5,'nickname':'Self','dpoint':1}"));
    CoopBattle coop = withMate();
    // The player begins, which fits the join(false) below and lets fall() reach his turn.
    coop.isTurnFirst = true;
    open(coop);
    ASSERT_TRUE(playUntil([&] { return m_scene->run().partner != nullptr; }, 30));
    join(false);
    ASSERT_NO_FATAL_FAILURE(fall());
    if (!isAnswered) {
        server.answer("/quest_continues/execute", {.delay = std::chrono::seconds(3)});
    }
    // Tries to say yes at each look, because the question appears some time after the defeat, and
    // tells whether the battle goes on.
    const auto isRaised = [this] {
        tapText(phone, rzresource::common::YES_STR);
        return isIn(DirectorState::Continue);
    };
    // With a delayed reply the wait ends as soon as the server has taken the jewel, while the game
    // hasn't heard of it yet. That is the moment at which the game is killed.
    ASSERT_TRUE(playUntil([&] { return isRaised() || (!isAnswered && jewels() == 0); }, 30));
    EXPECT_EQ(isIn(DirectorState::Continue), isAnswered);

    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    server.answer("/quest_continues/execute", {});
    show([&] { return new QuestScene(*save); });
    ASSERT_NO_FATAL_FAILURE(fall());
    // The player has no second jewel, so he can be raised here only if the first payment still
    // counts.
    EXPECT_TRUE(playUntil(isRaised, 30));
    EXPECT_EQ(jewels(), 0);
}
INSTANTIATE_TEST_SUITE_P(, PaidCoopTest, testing::Bool());

TEST_F(CoopSceneTest, StampsAreChosenInAWindowThatStays) {
    open(withMate());
    ASSERT_TRUE(playUntil([&] { return m_scene->run().partner != nullptr; }, 30));
    join(true);
    ASSERT_TRUE(playUntil([&] { return isIn(DirectorState::CoopPartnerTurn); }, 20));
    phone.run(1);
    const auto isOpen = [] { return isShown(rzresource::quest_global::MULTI_PARTNER_STAMP); };
    // The second tap goes to the same place while the window is open, and must not close it.
    for (int times = 0; times < 2; ++times) {
        // The button lies there still, but rests.
        tap(292, 274, 1.2);
        EXPECT_TRUE(isOpen());
    }
    look("stamps");
    const ScreenElementManager& elements = *m_scene->run().elements;
    // Tells whether a long touch opened a skill window, looking before the finger is lifted,
    // because lifting it closes the window again.
    const auto hold = [&](engine::Point place) {
        phone.touchBegan(0, place.x, place.y);
        phone.run(0.8);
        const bool hasOpened = elements.find<SkillWindow>();
        phone.touchEnded(0, place.x, place.y);
        phone.run(0.1);
        return hasOpened;
    };
    const engine::Point chip = StatusChip::at(m_scene->run(), 0)->touchPoint();
    EXPECT_FALSE(hold(chip)) << "nothing below is reached";
}

// His partner may have begun already.
TEST_F(CoopSceneTest, WhoCannotBeginLeavesTheRoom) {
    server.answer("/quests/start.json", {.status = 400, .body = "{}"});
    const CoopBattle coop = withMate();
    // The test enters the room itself before the scene opens, so that there is an open room to be
    // left when the start is refused.
    LiveRoom& room = LiveRoom::getInstance();
    room.enter(RoomKind::CoopRoom, coop.realtimeDatabaseUrl, "5");
    room.signIn({});
    ASSERT_TRUE(phone.runUntil([&] { return room.isOpen(); }, 20));
    open(coop, MstAreaModel::MULTI_QUEST_EVENT_AREA_ID, 12001);
    bool isTold = false;
    EXPECT_TRUE(phone.runUntil(
        [&] {
            tapText(phone, rzresource::common::OK_STR);
            // Taking the bodies uses them up, so the flag remembers that the server was told while
            // the room may still be closing.
            isTold |= !server.takeBodies("/coops/rooms/leave").empty();
            return isTold && !room.isOpen();
        },
        20));
}

}  // namespace
}  // namespace Quest
