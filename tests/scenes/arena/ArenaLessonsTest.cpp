/*
 * Plays a newcomer who follows the arena's lessons from scene to scene. The server's "lesson" note
 * holds the step: begin writes it and opens the home page, followsUntil obeys the lessons until a
 * condition holds, and step reads what the server has been told since. Several tests let the
 * server refuse or lose a report, or empty the phone's cache in the middle, and check that the
 * player still gets on.
 */
#include <gmock/gmock.h>

#include "data/arena/ArenaLessons.h"
#include "data/island/MiningIslandDataManager.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/FightResultScene.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/FirstArenaCrewsScene.h"
#include "scenes/arena/LentCrewScene.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arenafight/FightScene.h"
#include "scenes/island/MiningIslandScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/scenes/arena/ArenaMatchTest.h"

namespace {

using arenafight::FightScene;
using sample::Json;

// Somebody who comes to the arena for the first time, and does what he is shown.
class ArenaLessonsTest : public ArenaMatchTest {
protected:
    // The notes are written before the page is pushed, so that it starts from them. Erasing the
    // defences keeps their popup from coming before the lesson.
    void begin(const std::string& step) {
        arena()["lesson"] = step;
        arena()["is_locked"] = false;
        arena().erase("defences");
        show(new Screen)->pushScene(new ArenaHomeScene);
    }
    // The note is null once no step is left, which becomes an empty string here.
    std::string step() { return arena().at("lesson").is_null() ? "" : arena().at("lesson"); }

    bool followsUntil(const std::function<bool()>& mark) {
        return followLessonsUntil(phone, mark, [this] {
            // The texts are tried in this order and the first one found is tapped; the tap near
            // the top is made when none of them is there.
            if (!tapText(phone, rzresource::common::OK_STR) && !tapText(phone, "閉じる") &&
                !tapText(phone, "リトライ")) {
                phone.tap(160, 20);
            }
        });
    }
    // Once it stands.
    bool seesLesson(const std::string& picture) {
        // The picture is taken even if no lesson came, so a failure can be looked at; the result
        // tells the caller.
        const bool isThere = phone.runUntil([] { return findLesson() != nullptr; }, 20);
        phone.run(1);
        look(picture);
        return isThere;
    }
    // On the way that he is led.
    bool hears(const char* words, const std::string& picture) {
        const bool areSaid = followsUntil([words] { return lessonSays(words); });
        phone.run(1);
        look(picture);
        return areSaid;
    }
    template <class Scene>
    static bool isAt() {
        return RZScene<Scene>::current() != nullptr;
    }
};

TEST_F(ArenaLessonsTest, leadThroughTheFirstFightWithALentCrewToTheIsland) {
    // As every start of the game does it.
    bool areFetched = false;
    MiningIslandDataManager::getInstance().syncUserFacilities(
        agent, true, [&](RZHttpAgent&, ASYNC_RESULT) { areFetched = true; });
    // The callback writes to a local variable, so the test waits for it before going on. It tells
    // that the call is over, not that it succeeded.
    ASSERT_TRUE(phone.runUntil([&] { return areFetched; }, 20));
    begin("1");
    ASSERT_TRUE(seesLesson("arena-lesson-home"));
    ASSERT_TRUE(followsUntil(isAt<OpponentsScene>));
    ASSERT_TRUE(seesLesson("arena-lesson-opponents"));
    ASSERT_TRUE(followsUntil(isAt<LentCrewScene>));
    ASSERT_TRUE(seesLesson("arena-lesson-confirm"));
    // The server refuses a crew of his own, which isn't to fight yet.
    ArenaDecks& decks = ArenaDecks::getInstance();
    // Gives the phone a changed crew of the player's own, whose saving the server then refuses.
    // The fight with the lent crew has to start all the same.
    decks.set(ArenaKind::Attack, 0, decks.get(ArenaKind::Attack, 1));
    server.answer("/user_pirates_decks/bulk_update", {.status = 400});
    ASSERT_TRUE(followsUntil(isAt<FightScene>));
    ASSERT_TRUE(phone.runUntil([] { return lessonSays("自分のキャラが全て"); }, 60));
    const auto fight = [] { return RZScene<FightScene>::current()->fight(); };
    // The fight must stand still while the words are read: a further run of the phone may not add
    // a tick.
    const int ticks = fight()->state().ticks;
    phone.run(1);
    look("arena-lesson-rules");
    EXPECT_EQ(fight()->state().ticks, ticks);
    // No tap is made between the two lessons; time alone takes the fight from the first to the
    // second.
    ASSERT_TRUE(phone.runUntil([] { return lessonSays("次にオスカリンが"); }, 120));
    phone.run(1);
    look("arena-lesson-skill");
    RZScene<FightScene>::current()->skip();
    ASSERT_TRUE(phone.runUntil(isAt<FightResultScene>, 60));
    ASSERT_TRUE(hears("施設のことは", "arena-lesson-facility"));
    ASSERT_TRUE(followsUntil(isAt<MiningIslandScene>));
    EXPECT_EQ(step(), "2");
}

TEST_F(ArenaLessonsTest, giveAPlayerWithoutCrewsHisFirstOnes) {
    arena()["crews"] = Json::object();
    bool isFetched = false;
    // The phone still has the crews it knew, so it must fetch the emptied ones before the lesson
    // starts.
    ArenaDecks::getInstance().fetch(agent, [&](RZHttpAgent&, ASYNC_RESULT) { isFetched = true; });
    ASSERT_TRUE(phone.runUntil([&] { return isFetched; }, 20));
    begin("4");
    ASSERT_TRUE(followsUntil(isAt<FirstArenaCrewsScene>));
    ASSERT_TRUE(seesLesson("arena-lesson-crew"));
    ASSERT_TRUE(hears("さっそく「おまかせ編成」", "arena-lesson-automatic"));
    ASSERT_TRUE(hears("まずは力属性で", "arena-lesson-wish"));
    ASSERT_TRUE(hears("これで編成はおしまいよ", "arena-lesson-back"));
    // The crews are saved, but the step isn't reported: it stands there again.
    server.answer("/pirates_tutorial/update", {.status = 400, .times = 1});
    ASSERT_TRUE(followsUntil(isAt<ArenaHomeScene>));
    EXPECT_NE(step(), "4");
    // Crew number 7 is looked at, so the lesson has to fill more than the first one.
    EXPECT_TRUE(ArenaDecks::getInstance().get(ArenaKind::Attack, 7).hasMainMember());
}

TEST_F(ArenaLessonsTest, openTheRivalsMatches) {
    arena()["unlocks_rivals"] = true;
    begin("5");
    ASSERT_TRUE(phone.runUntil([] { return findLesson() != nullptr; }, 20));
    ASSERT_TRUE(followsUntil([] { return lessonSays("1日に3回の挑戦権"); }));
    // The lessons alone have brought the player a defence, for the test has set none.
    EXPECT_TRUE(ArenaDecks::getInstance().get(ArenaKind::Defence, 0).hasMainMember());
    ASSERT_TRUE(followsUntil(isAt<OpponentsScene>));
    ASSERT_TRUE(hears("今回はこの海賊団に", "arena-lesson-rivals"));
    ASSERT_TRUE(followsUntil(isAt<ArenaConfirmScene>));
    // The confirming page has to settle before the taps at a fixed place begin.
    ASSERT_TRUE(settlesAt<ArenaConfirmScene>());
    ASSERT_TRUE(tapUntil(160, 44, isAt<FightScene>));
    // The step is over when the fight starts, not when it is won.
    EXPECT_EQ(step(), "7");
    // The scene is current before it has a fight, and the skip has to wait for one.
    ASSERT_TRUE(
        phone.runUntil([] { return RZScene<FightScene>::current()->fight() != nullptr; }, 20));
    RZScene<FightScene>::current()->skip();
    ASSERT_TRUE(phone.runUntil(isAt<FightResultScene>, 60));
    EXPECT_TRUE(followsUntil([] { return findLesson() != nullptr; }));
    phone.run(1);
    look("arena-lesson-points");
    ASSERT_TRUE(followsUntil(isAt<ArenaHomeScene>));
    ASSERT_TRUE(hears("素敵なアイテムを", "arena-lesson-shop"));
    ASSERT_TRUE(hears("グレードを上げるためにも", "arena-lesson-grades"));
    // The phone and the server must agree that nothing is left to teach.
    ASSERT_TRUE(followsUntil([] { return ArenaLessons::areAllDone(); }));
    EXPECT_EQ(step(), "");
}

// The next start of the game goes on with the fight, and hasn't asked for lessons yet.
TEST_F(ArenaLessonsTest, goOnBehindTheFirstRivalsFightAfterARestart) {
    begin("6");
    ASSERT_TRUE(followsUntil(isAt<ArenaConfirmScene>));
    ASSERT_TRUE(settlesAt<ArenaConfirmScene>());
    ASSERT_TRUE(tapUntil(160, 44, isAt<FightScene>));
    // Stands for the restart: what the phone knew of the account is gone, lessons included, while
    // the server keeps its notes.
    AccountCache::emptyAll();
    // Its start wasn't reported either.
    arena()["lesson"] = "6";
    show(new ResumedFightScene);
    ASSERT_TRUE(phone.runUntil(
        [] {
            const auto* const scene = RZScene<FightScene>::current();
            return scene && scene->fight();
        },
        30));
    // The resumed fight has to report its start by itself, which takes the server from "6" to "7"
    // again.
    EXPECT_EQ(step(), "7");
    RZScene<FightScene>::current()->skip();
    ASSERT_TRUE(phone.runUntil(isAt<FightResultScene>, 60));
    EXPECT_TRUE(followsUntil([] { return findLesson() != nullptr; }));
}

// The server has heard that the step is over, and refuses to hear it again.
TEST_F(ArenaLessonsTest, holdNobodyUpWhoseStepIsOver) {
    begin("6");
    ASSERT_TRUE(followsUntil(isAt<ArenaConfirmScene>));
    ASSERT_TRUE(settlesAt<ArenaConfirmScene>());
    // The report arrives but its reply doesn't, so the server is at "7" while the phone offers a
    // retry.
    server.answer("/pirates_tutorial/update",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway});
    ASSERT_TRUE(tapUntil(160, 44, [] { return isShown("リトライ"); }));
    ASSERT_EQ(step(), "7");
    // From here the retry is refused instead of cut off, and the fight must begin nevertheless.
    server.answer("/pirates_tutorial/update", {.status = 400});
    EXPECT_TRUE(followsUntil([] {
        const auto* const scene = RZScene<FightScene>::current();
        return scene && scene->fight();
    }));
}

// Nobody is led to a closed door again and again.
TEST_F(ArenaLessonsTest, waitWhileNoBattleIsLeft) {
    // All three battles of the current game day are used, so the rivals' step can't be taken
    // today.
    arena()["used"] = 3;
    arena()["day"] = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    begin("6");
    ASSERT_TRUE(settlesAt<ArenaHomeScene>());
    EXPECT_TRUE(phone.runUntil([] { return isScreenFree(); }, 20));
    // The step is still open, yet the page stays free and shows no lesson.
    EXPECT_EQ(findLesson(), nullptr);
}

}  // namespace
