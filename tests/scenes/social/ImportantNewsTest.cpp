/*
 * Checks what happens when the server answers a screen's opening request with status 450, which
 * sends the player to important news first. The screens in kScreens each pair the request's path
 * with a function that creates the screen, and both tests run through them. If the news cannot be
 * read, the player must end up at home; once he has read it, the screen asks again and stays. The
 * counts of requests tell the two ways apart.
 */
#include <gmock/gmock.h>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/growth/AutoReinforceManager.h"
#include "db/models/user/MapGameSettings.h"
#include "db/models/user/ShownFlags.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "sample/server/features/Mails.h"
#include "scenes/boardgame/BoardAreasScene.h"
#include "scenes/growth/AutoReinforceResultScene.h"
#include "scenes/ship/DockyardScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/character/BoxTest.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

namespace {

constexpr const char* kNews = "/messagings.json?page=1";
constexpr int kEvent = 903;

// The result screen works from the plan in the shared manager, so the recipes are made and updated
// before it is created. They need the two related characters that the fixture adds.
RZSceneBase* createAutomaticRun() {
    AutoReinforceManager& plan = AutoReinforceManager::getInstance();
    plan.category = CATEGORY_ALL;
    plan.createAutoReinforceRecipes();
    plan.updateWithinCrell();
    return new AutoReinforceResultScene;
}

// Screens that ask the server as they open.
const struct {
    const char* path;
    RZSceneBase* (*create)();
} kScreens[] = {
    {"/user_info/free_ship_mod", []() -> RZSceneBase* { return new DockyardScene; }},
    {"/map_game_events/903", []() -> RZSceneBase* { return new BoardAreasScene; }},
    {"/compositions/start.json", createAutomaticRun},
};

struct ImportantNewsTest : BoxTest {
    ImportantNewsTest() : BoxTest(Kinds::OfTheTryOut) {
        // One of two relatives can feed the other.
        addCharacter(2);
        addCharacter(2);
        server.player()->gain("current_money", 1'000'000);
        // The characters and the money were given on the server, so the phone has to fetch them
        // before a screen relies on them.
        synchronise();
        ShownFlags::updateIsShowDockyardHelp();
        // The event must be both the current one and among those on display for the board screen;
        // its number is also part of the path in kScreens.
        MapGameSettings::setCurrentEvent(kEvent, 8);
        MapGameEventDataManager::getInstance().displayableEvents.setIds({kEvent});
        server.player()->notes.erase("first_mails");
    }

    static bool isHome() {
        const auto* const screen = RZScene<RZSceneBase>::current();
        return screen && ScreenEntries::home.isAt(*screen);
    }
    // Taking the paths empties the server's record, so a second call starts again from nothing.
    // Only the end is compared, because a method such as "POST " stands before the path.
    int64_t countRequests(const std::string& path) {
        int64_t count = 0;
        for (const std::string& sent : server.takePaths()) {
            count += sent.ends_with(path);
        }
        return count;
    }
};

TEST_F(ImportantNewsTest, leadHomeWhereTheyCannotBeRead) {
    for (const bool areThere : {true, false}) {
        for (const auto& [path, create] : kScreens) {
            SCOPED_TRACE(std::string(path) + (areThere ? ", not to be had" : ", none"));
            server.answer(path, {.status = 450});
            // The news fails with an error in the first round and is an empty list in the second;
            // neither gives him anything to read.
            server.answer(kNews, areThere ? GameServer::Answer{.status = 500}
                                          : GameServer::Answer{.body = R"({"messagings": []})"});
            server.takePaths();
            show(create());
            EXPECT_TRUE(phone.runUntil(
                [this] {
                    // Presses whichever button a dialog offers, at each check, until home is
                    // reached. OK is tried only if there was no button to abort.
                    tapText(phone, rzresource::common::ABORT) ||
                        tapText(phone, rzresource::common::OK_STR);
                    return isHome();
                },
                20));
            // Without news read, the screen must not repeat its request.
            EXPECT_EQ(countRequests(path), 1);
        }
    }
}

TEST_F(ImportantNewsTest, leadBackToTheScreenThatAskedOnceTheyAreRead) {
    for (const auto& [path, create] : kScreens) {
        SCOPED_TRACE(path);
        sample::Mails::send(*server.player(), {{"title", "規約"},
                                               {"message", "規約です。"},
                                               {"gives", sample::Json::array()},
                                               {"type", 4}});
        // The refusal holds for one request, so the repeated one gets the real answer.
        server.answer(path, {.status = 450, .times = 1});
        server.takePaths();
        show(create());
        ASSERT_TRUE(phone.runUntil(
            [this] {
                // The tap on OK is wanted only for its effect: "&& false" keeps it from ending the
                // wait, which stops when the text of the news is shown.
                return isShown("規約です。") ||
                       (tapText(phone, rzresource::common::OK_STR) && false);
            },
            20));
        phone.run(1);
        tap(rzresource::common::OK_STR, 4);
        EXPECT_FALSE(isHome());
        EXPECT_FALSE(isShown("規約です。"));
        // One request was refused, and one followed after the reading.
        EXPECT_EQ(countRequests(path), 2);
    }
}

}  // namespace
