/*
 * Plays the start of the game against a scripted server: registration or login, then the
 * synchronisation of the player's tables. The fixture turns both into calls that return the result
 * of the callback, so that a test reads as a sequence of starts. Most tests script the answers,
 * empty the server's record of requests, start something, and then look at the paths asked, the
 * stored rows and the marks of the tables. These marks connect many of the tests: a table that may
 * be out of date is marked and has to be fetched by a later call. Databases and singletons keep
 * their state from call to call within a test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <atomic>
#include <filesystem>
#include <thread>
#include <utility>

#include "data/social/FellowNews.h"
#include "data/start/LoginStamps.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/PageImport.h"
#include "db/models/SpareMark.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "db/models/user/UserMapGameLibraryModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "db/models/user/UserShipModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Directory.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "litesql/DataSource.h"
#include "litesql/Transaction.h"
#include "net/session/DeviceUniqueKey.h"
#include "net/session/Session.h"
#include "sample/server/Player.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

struct StartTest : NewPlayer {
    int login() {
        return run([this](const AsyncCallback& done) {
            Login::login(agent, [=, this](RZHttpAgent& same, ASYNC_RESULT result,
                                          const UserDataObject* user) {
                // The user comes as a pointer that can be null. The copy outlives the callback,
                // and after a failed login it is empty, even if an earlier one had filled it.
                player = user ? std::optional(*user) : std::nullopt;
                done(same, result);
            });
        });
    }
    int synchronise(bool isFull = false) {
        return run(
            [=, this](const AsyncCallback& done) { StartSync::syncUserData(agent, done, isFull); });
    }

    std::optional<UserDataObject> player;
};

TEST_F(StartTest, registersOnceAndThenOpensSessions) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    ASSERT_TRUE(player);
    EXPECT_EQ(player->getUserName(), "tester");
    EXPECT_LT(Login::getLoginTimeGap(), 60);  // its frames go on while it waits
    EXPECT_FALSE(overlay.isCommunicating);
    auto requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests[0].path, "/users/register");
    EXPECT_EQ(requests[1].path, "/store_infos");
    EXPECT_EQ(requests[2].path, "/users/mydata.json");
    // No session exists before the registration. Its answer brings "s1", which the request for the
    // player's data then carries.
    EXPECT_EQ(requests[0].session, "");
    EXPECT_EQ(requests[2].session, "s1");
    const std::string key = *DeviceUniqueKey::get();
    // The length of a UUID written as text: 32 digits and 4 hyphens.
    EXPECT_EQ(key.size(), 36u);
    EXPECT_THAT(requests[0].body, testing::StartsWith("{\"uuid\":\"" + key + "\",\"udid\":"));
    EXPECT_THAT(requests[0].body, testing::EndsWith("\"locale\":\"ja\"}"));
    EXPECT_EQ(TutorialProgress::get(), TutorialProgress::kAllDone);

    // The next start finds only what lies on the device.
    Login::logout();
    // The open database has to go first, so that the key in the next login can come only from the
    // file.
    devicedb::DeviceDatabase::current.reset();
    EXPECT_EQ(LocalDatabases::openDeviceDatabase(), LocalDatabases::Opening::Open);
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].path, "/users/sessions");
    EXPECT_THAT(requests[0].body, testing::HasSubstr(key));
    EXPECT_THAT(requests[0].body, Not(testing::HasSubstr("locale")));
}

// Whether the start has asked the player to, or the phone does it by itself.
TEST_F(StartTest, knowsTheServersTimeWhenThePhonesClockIsSet) {
    constexpr int64_t kHour = 3600;
    // The server's clock is an hour ahead of the phone's. So its time can't be mistaken for the
    // phone's own.
    server.answer("/users/register", {200, formatText(R"({"session_id":"s1","current":%lld})",
                                                      Clock::wallSeconds() + kHour)});
    login();
    // Five seconds pass on the running clock, while the phone's clock is set to the server's time
    // plus an offset. With an offset of 3600 the phone shows before + 3605, yet the server's time
    // has to be before + 5 and the gap 3600. The server's time thus has to follow the running
    // clock, not the one that a player can set.
    for (const int64_t ahead : {int64_t{0}, kHour, -kHour}) {
        SCOPED_TRACE(ahead);
        const int64_t before = Login::getServerTime();
        Clock::advance(5'000'000);
        Clock::hold((before + 5 + ahead) * 1'000'000);
        EXPECT_EQ(Login::getServerTime(), before + 5);
        EXPECT_EQ(Login::getLoginTimeGap(), ahead);
    }
    Login::logout();
    // Without a login there is nothing to reckon from, and the phone's own clock counts.
    EXPECT_EQ(Login::getServerTime(), Clock::wallSeconds());
}

TEST_F(StartTest, keepsNoKeyThatTheServerRefused) {
    struct Case {
        const char* name;
        GameServer::Answer answer;
    };
    const Case cases[] = {
        {"refused", {403}},
        {"no session", {200, "{}"}},
        {"no JSON", {200, "<html>"}},
    };
    // Each round gets as far as the registration again only because the one before has left no key
    // behind.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        server.answer("/users/register", c.answer);
        EXPECT_EQ(login(), ASYNC_RESULT_FAILURE);
        EXPECT_FALSE(player);
        EXPECT_EQ(DeviceUniqueKey::get(), "");
        EXPECT_EQ(Session::instance().id(), "");
        EXPECT_FALSE(overlay.isCommunicating);
    }
}

TEST_F(StartTest, registersNobodyWhileTheKeyCanNotBeRead) {
    const ExpectedErrors errors("DeviceUniqueKey");
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    server.takePaths();
    // First the table is missing in an open database, then the database itself. Neither may be
    // taken for a device without a key, or the player would be registered a second time and lose
    // sight of his account. Hence no request at all may go out.
    devicedb::DeviceDatabase::current->execute("ALTER TABLE DeviceUniqueKey_ RENAME TO gone");
    EXPECT_EQ(login(), ASYNC_RESULT_FAILURE);
    devicedb::DeviceDatabase::current.reset();
    EXPECT_EQ(login(), ASYNC_RESULT_FAILURE);
    EXPECT_THAT(server.takePaths(), testing::IsEmpty());
}

TEST_F(StartTest, fetchesEverythingAtFirstAndOnlyNewsLater) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    server.takePaths();
    // The answer is given for the path whatever its page, so page 2 brings the same character
    // again. That is why one row is expected below, not two.
    server.answer("/user_characters.json",
                  {200, R"({"user_characters":[{"id":7,"character_id":1}],"page_total":2})"});
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    auto paths = server.takePaths();
    EXPECT_THAT(paths, Contains("GET /user_characters.json?page=2"));
    EXPECT_THAT(paths, Contains("GET /user_quest_libraries.json?page=1"));
    // It has to be the last request, so that the server hears of the end only once the lists have
    // been asked for.
    EXPECT_EQ(paths.back(), "POST /users/finish_sync");
    EXPECT_EQ(litesql::select<UserCharacterModel>().count(), 1);
    // What errands give is in the lists of items already.
    const auto placeOf = [&paths](const char* word) {
        // Gives the first path that contains the word, or the end of the list if there is none.
        return std::ranges::find_if(paths, [word](const std::string& path) {
            return path.find(word) != std::string::npos;
        });
    };
    EXPECT_LT(placeOf("/user_errands"), placeOf("limit_break_items"));
    // Without this the comparison above would also hold if the items had never been asked for,
    // since the end lies behind everything.
    EXPECT_LT(placeOf("limit_break_items"), paths.end());

    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    paths = server.takePaths();
    EXPECT_THAT(paths, Not(Contains("GET /user_characters.json?page=1")));
    EXPECT_THAT(paths, Not(Contains("POST /users/finish_sync")));
    EXPECT_THAT(paths, Contains("GET /adventurers.json"));
}

// It tells of a friend, whom a new phone doesn't know before.
TEST_F(StartTest, asksForNewsOfARankingOnceItHasTheFriends) {
    constexpr const char* kRequest = "POST /fellows/ranks_overview";
    constexpr const char* kRank =
        R"({"id":%d,"user_id":%lld,"fellow_rank_id":11,"last_fellow_rank_score_id":-1,"score":%d})";
    const MasterDatabases master;
    addSampleRows();
    // The ranking begins at second 1 and ends so far in the future that it is open whenever the
    // test runs.
    addRows<MstFellowRankModel>("serverId, title, scoreCategory, startAt, endAt, displayEndAt",
                                "(11, '最高スコア決戦', 1, 1, 253402214400, 253402214400)");
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    const int64_t own = player->getUserId();
    // The player's own score of 100 is on the phone beforehand. The server then adds friend 101
    // with 900, so the news has to be about him and not about the player.
    UserFellowRankModel::insertFromJson(JsonTree(formatText(kRank, 1, own, 100)));
    server.answer("/fellows/ranks_overview",
                  {200, R"({"user_fellow_ranks":[)" + formatText(kRank, 1, own, 100) + "," +
                            formatText(kRank, 2, 101LL, 900) + "]}"});
    server.takePaths();
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), Contains(kRequest));
    ASSERT_TRUE(FellowNews::current());
    EXPECT_EQ(FellowNews::current()->player.userId, 101);
    // The news is known by now, and a second synchronisation doesn't ask for it again.
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), Not(Contains(kRequest)));
}

TEST_F(StartTest, bearsEmptyRepliesWhereNothingIsAsked) {
    for (const char* const body : {"", "<html>"}) {
        for (const char* const path : {"/store_infos", "/users/google_play_service_codes.json",
                                       "/user_achievements/set", "/users/finish_sync"}) {
            server.answer(path, {200, body});
        }
        EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
        // The flag stays set when a full synchronisation breaks off, so this shows that it was
        // carried through in spite of the unreadable replies.
        EXPECT_FALSE(UserModel::isFullSync());
    }
}

TEST_F(StartTest, bearsAnEntryThatMovedToTheNextPage) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    // Both pages bring character 5, as happens when the list shifts between two requests. The
    // second copy has to be taken as the same entry instead of failing the import.
    server.answer("/user_character_libraries.json",
                  {200, R"({"user_character_libraries":[{"character_id":5}],"page_total":2})"});
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(litesql::select<UserCharacterDictionaryModel>().count(), 1);
}

TEST_F(StartTest, fetchesAgainWhatWasLeftHalf) {
    const MasterDatabases master;
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    // An ordinary synchronisation first, so that nothing from the full one is still open when the
    // cases begin.
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    const struct {
        const char* path;
        void (*leaveHalf)();
    } cases[] = {
        {"GET /user_quest_libraries.json?page=1", beginImport<UserQuestModel>},
        {"GET /user_scenarios.json?page=1", beginImport<UserScenarioModel>},
        {"GET /user_map_game_libraries.json?page=1", beginImport<UserMapGameLibraryModel>},
    };
    for (const auto& [path, leaveHalf] : cases) {
        server.takePaths();
        // Begins an import and never ends it, which is the state that a game killed in the middle
        // of a list leaves behind.
        leaveHalf();
        EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
        EXPECT_THAT(server.takePaths(), Contains(path));
        // Once more, to show that the successful fetch has closed the import. Otherwise the list
        // would be loaded at each start.
        EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
        EXPECT_THAT(server.takePaths(), Not(Contains(path)));
    }
}

// A new version of the game has them merged. A list that came beside that could still have the old
// ones.
TEST_F(StartTest, fetchesCharactersOnceTheServerHasMergedThem) {
    constexpr std::chrono::milliseconds kDelay(300);
    // Atomic, as the observer may be called from another thread than the test's.
    std::atomic<int64_t> mergeAskedAt = 0;
    std::atomic<int64_t> listAskedAt = 0;
    server.setObserver([&](const GameServer::Request& request) {
        const int64_t now = Clock::runningMicroseconds();
        if (request.path == "/user_characters/merge") {
            mergeAskedAt = now;
        } else if (request.path.starts_with("/user_characters.json")) {
            listAskedAt = now;
        }
    });
    server.answer("/user_characters/merge",
                  {.body = R"({"page_total":1,"current_user":{}})", .delay = kDelay});
    // A new phone has no list yet.
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    // The answer to the merge is held back for 300 ms. A list requested after it comes at least
    // 300,000 microseconds later than the merge, one requested beside it only a moment later.
    EXPECT_GE(listAskedAt - mergeAskedAt, std::chrono::microseconds(kDelay).count());
    // The observer refers to variables of this test, which end before the fixture's server does.
    server.setObserver({});

    // One that has it fetches it anew.
    server.takePaths();
    // Another version than the one of the last start makes the synchronisation ask for the merge.
    // The old value is kept and put back, because the variable is static and the tests after this
    // one read it too.
    const std::string before = std::exchange(KorvelCommon::m_application_version, "99.0");
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    KorvelCommon::m_application_version = before;
    // A phone that has a list only marks it here. The fetching is left to fetchMarked() below, so
    // the start doesn't wait for it.
    EXPECT_THAT(server.takePaths(), AllOf(Contains("POST /user_characters/merge"),
                                          Not(Contains("GET /user_characters.json?page=1"))));
    EXPECT_EQ(runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), Contains("GET /user_characters.json?page=1"));
}

TEST_F(StartTest, fetchesTheStoriesWhenTheServerWantsThat) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    server.takePaths();
    server.player()->figures["scenario_sync_enabled"] = true;
    // The phone logs in anew after the server's figure has changed, and synchronises after that.
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    const auto paths = server.takePaths();
    EXPECT_THAT(paths, Contains("GET /user_scenarios.json?page=1"));
    // An ordinary synchronisation doesn't send this, as an earlier test shows. Here it does,
    // because the stories had to be fetched on the server's demand.
    EXPECT_THAT(paths, Contains("POST /users/finish_sync"));
}

// Whatever else the server says, the player's characters stay.
TEST_F(StartTest, keepsTheOldListWhenTheReplyHasNone) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    const int count = litesql::select<UserCharacterModel>().count();
    EXPECT_GT(count, 0);
    for (const char* const body : {"{}", "[]", R"({"error":{"code":3}})"}) {
        server.answer("/user_characters.json", {200, body});
        // Without the mark an ordinary synchronisation would not ask for the list, and the reply
        // would go untested.
        UserCharacterModel::setDirty();
        EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS) << body;
        EXPECT_EQ(litesql::select<UserCharacterModel>().count(), count) << body;
        // The start succeeds but the table stays marked, so the next one tries again.
        EXPECT_FALSE(UserCharacterModel::isClean()) << body;
    }
    // An empty list is a list all the same and does replace the rows. The table is still marked
    // from the last round, so it is asked for without another setDirty().
    server.answer("/user_characters.json", {200, R"({"user_characters":[]})"});
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(litesql::select<UserCharacterModel>().count(), 0);
}

// The server gives with the list of errands, whether or not anybody hears of it.
TEST_F(StartTest, fetchesWhatALostListOfErrandsHasGiven) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    server.answer("/user_errands", {200, "<html>"});
    // The reply can't be read, so nobody knows what it gave. The start fails and the characters
    // are marked, though their list itself had no fault.
    EXPECT_EQ(synchronise(), ASYNC_RESULT_FAILURE);
    EXPECT_FALSE(UserCharacterModel::isClean());
    server.answer("/user_errands", {});
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(UserCharacterModel::isClean());
    server.answer(
        "/user_errands",
        {200, R"({"user_errands":[],"errand_bonuses":{"10":[{"user_ship":{"ship_id":2}}]}})"});
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(UserShipModel::isClean()) << "its list may be older than the gift";
}

// The server has given somebody with the first answer, and doesn't tell of him again.
TEST_F(StartTest, fetchesWhoeverCameWithAnAnswerThatGotLost) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    const struct {
        const char* path;
        std::function<void(const AsyncCallback&)> request;
    } cases[] = {
        {"/user_errands",
         [this](const AsyncCallback& done) { StartSync::syncUserData(agent, done, false); }},
        {"/user_login_stamp_campaigns/execute",
         [this](const AsyncCallback& done) { LoginStamps::getInstance().execute(agent, done); }},
    };
    for (const auto& [path, request] : cases) {
        SCOPED_TRACE(path);
        // The phone first gets an empty list, and character 7 is added to the server's list only
        // afterwards. So he can't be on the phone already when the answer is lost.
        server.answer("/user_characters.json", {200, R"({"user_characters":[]})"});
        EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
        server.answer("/user_characters.json",
                      {200, R"({"user_characters":[{"id":7,"character_id":1}]})"});
        // It breaks once, so the retry gets through. As the server doesn't tell of the character a
        // second time, the success of the retry alone would not bring him.
        server.answer(path,
                      {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
        std::optional<ASYNC_RESULT> end;
        request([&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; });
        ASSERT_TRUE(phone.runUntil([this] { return overlay.popup.has_value(); }, 60));
        overlay.press(POPUP_BUTTON_RETRY);
        ASSERT_TRUE(phone.runUntil([&end] { return end.has_value(); }, 60));
        EXPECT_EQ(end, ASYNC_RESULT_SUCCESS);
        // As after each question of a screen.
        EXPECT_EQ(
            runToEnd([this](const AsyncCallback& done) { StartSync::fetchMarked(agent, done); }),
            ASYNC_RESULT_SUCCESS);
        // He can have come only through the list, which has to be marked although the repeated
        // request went well.
        EXPECT_TRUE(UserCharacterModel::isExistCharacter(7));
    }
}

// The next try may go well, and nothing has to be repaired.
TEST_F(StartTest, callsNothingDamagedOnAFullDisk) {
    const ExpectedErrors errors;
    {
        // The limit ends with the block, as if the player had made room. The login after it works
        // on the same databases, which shows that the failure has left them usable.
        const FileSizeLimit full(20'000);
        EXPECT_EQ(login(), ASYNC_RESULT_FAILURE);
    }
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    {
        const FileSizeLimit full(20'000);
        EXPECT_EQ(synchronise(true), ASYNC_RESULT_FAILURE);
    }
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
}

// What a full disk couldn't note is fetched by the next start.
TEST_F(StartTest, remembersOnAFullDiskThatTablesHaveChanged) {
    const ExpectedErrors errors;
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(UserShipModel::isClean());
    {
        const FileSizeLimit full(1000);
        // False tells the caller that the mark could not be written, and that he must not change
        // the table on the strength of it.
        EXPECT_FALSE(UserShipModel::beginUpdate());
    }
    // The table still calls itself clean, since the disk didn't take its mark. That the next start
    // fetches the ships nevertheless has to come from something kept outside this mark.
    EXPECT_TRUE(UserShipModel::isClean());
    server.takePaths();
    EXPECT_EQ(synchronise(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takePaths(), Contains("GET /user_ships.json?page=1"));
    EXPECT_TRUE(UserShipModel::isClean());
}

// The first start may find a full disk, too; the byte's place is taken by a later one.
TEST_F(StartTest, takesAPlaceForTheMarkOnceThereIsRoom) {
    const std::string file =
        lussetBase::IO::Directory::getIMP()->getDocumentsPath() + "/spare_mark";
    {
        // Not a single byte fits, so there is no place to put the mark in, and setting it has no
        // effect.
        const FileSizeLimit full(0);
        SpareMark::takePlace();
        SpareMark::set();
        EXPECT_FALSE(SpareMark::isSet());
    }
    SpareMark::takePlace();
    // The byte is on the disk before it is needed. Setting the mark later overwrites it and needs
    // no further room, which is the point on a full disk.
    EXPECT_EQ(std::filesystem::file_size(file), 1u);
    EXPECT_FALSE(SpareMark::isSet());
    SpareMark::set();
    // Each start takes the place again. If that wrote the byte anew, a mark set before would be
    // lost.
    SpareMark::takePlace();
    EXPECT_TRUE(SpareMark::isSet());
}

// A tap that only the phone remembers doesn't end the game.
TEST_F(StartTest, goesOnWithoutItsNotesOnAFullDisk) {
    const ExpectedErrors errors;
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    const FileSizeLimit full(1000);
    // Outside a transaction the failed insert is swallowed: the call returns, and the row is
    // simply missing.
    FriendFavoriteModel::insertIfNotExist(7);
    EXPECT_FALSE(FriendFavoriteModel::isExistsByFriendId(7));
    // What belongs to a reply is stored as a whole or not at all.
    const litesql::Transaction reply(korveldb::KorvelDatabase::current.get());
    // Within one the same failure has to be thrown. Swallowed, it would let the rest of the reply
    // be committed without this row.
    EXPECT_THROW(FriendFavoriteModel::insertIfNotExist(7), litesql::Except);
}

// For databases that are opened from then on: each new row takes its time, on any machine.
int slowDown(sqlite3* database, const char** /*error*/, const void* /*functions*/) {
    // It captures nothing, because SQLite takes a plain function pointer. It is called for
    // inserts, updates and deletes alike, hence the check of the operation.
    const auto wait = [](void*, int operation, const char*, const char*, sqlite3_int64) {
        if (operation == SQLITE_INSERT) {
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
    };
    sqlite3_update_hook(database, wait, nullptr);
    return SQLITE_OK;
}

TEST_F(StartTest, storesALongListOverSeveralFrames) {
    // SQLite declares the parameter as a function without arguments but calls it with those of
    // slowDown(), so the cast is the way its interface asks for.
    const auto extension = reinterpret_cast<void (*)()>(slowDown);
    ASSERT_EQ(sqlite3_auto_extension(extension), SQLITE_OK);
    // The hook belongs to a connection, and the one already open has none. So the database is
    // opened anew while the extension is registered.
    korveldb::KorvelDatabase::current.reset();  // with its connection
    EXPECT_TRUE(LocalDatabases::reCreateDatabase());
    // Withdrawn as soon as the database is open. The registration holds for the whole process and
    // would slow down the databases of later tests.
    sqlite3_cancel_auto_extension(extension);
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    constexpr int kPerPage = 200;
    for (int page = 1; page <= 2; ++page) {
        std::string characters;
        for (int i = 0; i < kPerPage; ++i) {
            // Page 1 has the ids 1000 to 1199 and page 2 those from 2000 to 2199, so that no row
            // replaces another and 400 remain.
            characters += (i ? ",{\"id\":" : "{\"id\":") + std::to_string(page * 1000 + i) + "}";
        }
        server.answer("/user_characters.json?page=" + std::to_string(page),
                      {200, R"({"page_total":2,"user_characters":[)" + characters + "]}"});
    }
    std::optional<int> end;
    // Started directly and not through synchronise(), which would return only at the end and hide
    // the frames in between.
    StartSync::syncUserData(
        agent, [&end](RZHttpAgent&, ASYNC_RESULT result) { end = result; }, true);
    std::set<int> counts;
    EXPECT_TRUE(phone.runUntil(
        [&] {
            // Notes the number of rows in each round. If the list were stored in one go, the set
            // would hold hardly more than the counts before and after. The 400 rows take at least
            // 40 ms with the hook, enough for more than ten different ones.
            counts.insert(litesql::select<UserCharacterModel>().count());
            return end.has_value();
        },
        20));
    EXPECT_EQ(end, ASYNC_RESULT_SUCCESS);
    // A set is sorted, so its last element is the greatest count.
    EXPECT_EQ(*counts.rbegin(), 2 * kPerPage);
    EXPECT_GT(counts.size(), 10u);
}

TEST_F(StartTest, keepsTheOldListWhenADownloadBreaksOff) {
    EXPECT_EQ(login(), ASYNC_RESULT_SUCCESS);
    server.answer("/user_characters.json",
                  {200, R"({"user_characters":[{"id":7,"character_id":1}]})"});
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_SUCCESS);
    server.answer("/user_characters.json",
                  {200, R"({"user_characters":[{"id":8,"character_id":1}],"page_total":2})"});
    // The answer for page 2 alone goes before the one for the path. Page 1 with character 8 thus
    // arrives whole, and the download breaks after it.
    server.answer("/user_characters.json?page=2", {200, "<html>"});
    EXPECT_EQ(synchronise(true), ASYNC_RESULT_FAILURE);
    // The old rows may go only when the new list is complete, so character 7 is still there.
    EXPECT_TRUE(UserCharacterModel::isExistCharacter(7));
    EXPECT_FALSE(overlay.isCommunicating);
    // The full synchronisation is still due, and the next start has to repeat it.
    EXPECT_TRUE(UserModel::isFullSync());
}

}  // namespace
