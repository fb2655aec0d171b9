/*
 * Drives the boot screen through the login against a test server and checks which question the
 * player gets and which requests go out. A test sets the server's answers, calls start(), and then
 * waits with waitFor(), either for a button's text or, with nullptr, for the login itself. The end
 * of the login is read from Consent's pending choices: start() puts some there, and they are gone
 * once the boot has posted them. takePaths() empties the server's list, so a test counts the
 * requests between two calls of it.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "app/boot/BootRetry.h"
#include "app/boot/InitializeScene.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "framework/net/WebRequest.h"
#include "net/session/Consent.h"
#include "net/session/DeviceUniqueKey.h"
#include "phone/Screen.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/LostPage.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Screens.h"
#include "tests/kit/TestPhone.h"
#include "text/common.h"
#include "text/day_change.h"
#include "text/initialize.h"

namespace {

using namespace rzresource::initialize;
using Answer = GameServer::Answer;
using Connection = Answer::Connection;
using testing::Contains;
using testing::IsEmpty;

constexpr std::chrono::milliseconds kSilence(5000);
constexpr const char* kGate = "/client_requirements/need_update";
constexpr const char* kMydata = "/users/mydata.json";

// The boot on a phone without resources: no font, sound or animation, and no pictures but buttons.
struct BootLoginTest : NewPlayer {
    BootLoginTest() {
        // The count of failures outlives a scene, so one left by an earlier test would bring the
        // question sooner.
        BootRetry::succeeded();
        for (const char* size : {"small", "medium"}) {
            paint(std::string("common_button_brown_") + size + ".png", 140, 60, engine::Color4());
        }
    }
    // Runs before the destructor of NewPlayer, so the scene is gone before what the base class
    // holds is taken down.
    ~BootLoginTest() override { engine::Director::instance().reset(); }

    void start(BootEntry::LAUNCH_TYPE type = BootEntry::LAUNCH_AFTER_FAILURE) {
        // Only what comes after the login ends the count.
        BootRetry::succeeded();
        // What the boot posts last, once the login is through.
        Consent::instance().pending.emplace();
        // Ends the scene of the round before, since some tests call start() in a loop.
        engine::Director::instance().reset();
        runScreen(BootEntry::create(type));
    }
    static bool isThrough() { return !Consent::instance().pending; }

    // The login gets through, or the text asks for the player.
    bool waitFor(const char* text) {
        // Returns true for either outcome. A test that must know whether the text came or the
        // login got through asks isThrough() afterwards, or taps the button, which fails if it
        // isn't there.
        return phone.runUntil(
            [&] {
                // Whoever waits for a silent server has waited long enough.
                if (silentRequests.exchange(0) > 0) {
                    // The timeout is in seconds and the clock in milliseconds. Moving the clock
                    // spares the test the real wait. exchange(0) takes the requests seen so far in
                    // one go, so none of them moves the clock twice.
                    Clock::advance(lussetBase::Net::WebRequest::defaultTimeout * 1000LL);
                }
                return isThrough() || (text && isShown(text));
            },
            20);
    }

    // Written by the server's observer and read by the test, hence atomic. silentLeft is how many
    // more requests will get no answer in time; silentRequests is how many have arrived since
    // waitFor() last moved the clock.
    std::atomic<int> silentLeft = 0;
    std::atomic<int> silentRequests = 0;
};

// What the player sees of a fault; after that the road goes on by itself.
struct Fault {
    const char* name;
    Answer answer;
    // Null where the boot goes on without asking.
    const char* button;
    bool beginsAgain = false;  // with the version
};

TEST_F(BootLoginTest, GetsThroughEveryFault) {
    const char* const ok = OK.get();
    const char* const retry = RETRY.get();
    const Fault faults[] = {
        {"401", {401}, nullptr, true},
        {"450", {450, R"({"error":{"code":1,"message":"news"}})"}, ok, true},
        {"500", {500, "{}"}, ok, true},
        {"503", {503, "{}"}, retry},
        {"closed connection", {.connection = Connection::BreaksAtOnce}, retry},
        {"no JSON", {200, "<html>"}, nullptr, true},
        {"silence", {.delay = kSilence}, retry},
    };
    struct Request {
        const char* path;
        // How often the boot repeats the request by itself after getting no reply, before it asks
        // the player.
        int silentRetries;
    };
    const Request requests[] = {{kGate, 0}, {"/users/register", 3}, {kMydata, 0}};
    for (const Request& request : requests) {
        for (const Fault& fault : faults) {
            SCOPED_TRACE(std::string(request.path) + ", " + fault.name);
            if (request.path == std::string("/users/register")) {
                // A round that gets through leaves an account behind, and with one the boot would
                // not register again. Both stores are therefore made anew for this path.
                ASSERT_TRUE(LocalDatabases::reCreateDeviceDatabase());
                ASSERT_TRUE(LocalDatabases::reCreateDatabase());
            }
            Answer answer = fault.answer;
            const bool hasNoReply = answer.connection != Connection::Whole || answer.delay.count();
            // A fault without a reply has to last through the boot's own repeats, or the button
            // would not come. Silence on /users/register takes 1 + 3 = 4 bad answers, on the
            // version request 1. A 503 is a reply and is given once.
            answer.times = hasNoReply ? 1 + request.silentRetries : 1;
            server.answer(request.path, answer);
            // A connection that breaks fails by itself, so the clock has to move for the delayed
            // answers alone.
            silentLeft = answer.delay.count() ? answer.times : 0;
            // Counting on arrival keeps waitFor() from moving the clock before the request is
            // under way. The observer holds a reference to the loop's request and is taken away
            // again below, before the paths are read.
            server.setObserver([this, &request](const GameServer::Request& seen) {
                if (seen.path == request.path && silentLeft > 0) {
                    --silentLeft;
                    ++silentRequests;
                }
            });
            start();
            ASSERT_TRUE(waitFor(fault.button));
            if (fault.button) {
                ASSERT_TRUE(tapText(phone, fault.button));
                ASSERT_TRUE(waitFor(nullptr));
            }
            server.setObserver({});
            const std::vector<std::string> paths = server.takePaths();
            // Two version requests mean that the boot began again or that the version request
            // itself was repeated. A 503 on /users/register gives 1, a 500 there gives 2, and a
            // 503 on the version request gives 2.
            EXPECT_EQ(std::count(paths.begin(), paths.end(), std::string("GET ") + kGate),
                      fault.beginsAgain || (request.path == kGate && fault.button) ? 2 : 1);
        }
    }
}

TEST_F(BootLoginTest, FollowsTheNewsThatTheDayHasChanged) {
    start(BootEntry::LAUNCH_DAY_CHANGED);
    ASSERT_TRUE(waitFor(rzresource::day_change::DAY_CHANGE_TITLE.get()));
    EXPECT_FALSE(isThrough());
    // The back key closes the news, and the login goes on without a tap on a button.
    phone.backKey();
    EXPECT_TRUE(waitFor(nullptr));
}

TEST_F(BootLoginTest, LeavesTimeToLookAtThePicture) {
    const int64_t began = Clock::monotonicMilliseconds();
    start();
    ASSERT_TRUE(waitFor(nullptr));
    // The server answers without delay here, so the three seconds are the boot's own wait.
    EXPECT_GE(Clock::monotonicMilliseconds() - began, 3000);
}

TEST_F(BootLoginTest, AsksThePlayerFromTheThirdFailureOn) {
    // Three bad answers pass without a question. The tap fetches the fourth, which brings the
    // question back at once because the count goes on, and the tap after that gets a good answer.
    // So the loop expects 3 requests, then 1.
    server.answer(kGate, {.status = 200, .body = "<html>", .times = 4});
    start();
    for (const int asked : {3, 1}) {
        ASSERT_TRUE(waitFor(RETRY.get()));
        EXPECT_EQ(server.takePaths().size(), asked);
        // While the question stands, nothing may be sent without the player.
        phone.run(4);
        EXPECT_THAT(server.takePaths(), IsEmpty());
        ASSERT_TRUE(tapText(phone, RETRY));
    }
    EXPECT_TRUE(waitFor(nullptr));
}

// What it offers for damaged data would cost him crews and settings.
TEST_F(BootLoginTest, TriesAgainWhenThePhonesKeyCanNotBeReadForAMoment) {
    const ExpectedErrors errors("DeviceUniqueKey");
    // Renaming makes the key unreadable but keeps it, so the table can be put back before the tap
    // on retry.
    devicedb::DeviceDatabase::current->execute("ALTER TABLE DeviceUniqueKey_ RENAME TO gone");
    start();
    ASSERT_TRUE(waitFor(RETRY.get()));
    EXPECT_FALSE(isShown(BUTTON_CAPTION_RECOVER));
    devicedb::DeviceDatabase::current->execute("ALTER TABLE gone RENAME TO DeviceUniqueKey_");
    ASSERT_TRUE(tapText(phone, RETRY));
    EXPECT_TRUE(waitFor(nullptr));
}

TEST_F(BootLoginTest, RepairsABrokenDatabaseWhenThePlayerSaysSo) {
    const ExpectedErrors errors("ServerCall");
    korveldb::KorvelDatabase::current.reset();
    start();
    ASSERT_TRUE(waitFor(BUTTON_CAPTION_RECOVER.get()));
    EXPECT_FALSE(isThrough());
    // Empties the record, so that what is read next comes from the tap alone.
    phone.takeRecord();
    ASSERT_TRUE(tapText(phone, BUTTON_CAPTION_GO_SUPPORT_SITE));
    // The way to the support site leaves the question standing; the next tap needs its other
    // button.
    EXPECT_THAT(phone.takeRecord(), testing::Contains(testing::HasSubstr("/user_supports")));
    ASSERT_TRUE(tapText(phone, BUTTON_CAPTION_RECOVER));
    EXPECT_TRUE(waitFor(nullptr));
    EXPECT_EQ(UserModel::getSelf().code, "123456789");
}

// Each start would fail, and nothing else lead out of it.
TEST_F(BootLoginTest, OffersToFetchAnewWhatThePhonesMemoryHasLost) {
    const ExpectedErrors errors;
    const LostPage lost("User_");
    start();
    ASSERT_TRUE(waitFor(BUTTON_CAPTION_RECOVER.get()));
    ASSERT_TRUE(tapText(phone, BUTTON_CAPTION_RECOVER));
    EXPECT_TRUE(waitFor(nullptr));
    EXPECT_EQ(UserModel::getSelf().code, "123456789");
}

TEST_F(BootLoginTest, LogsInAfterAMoveOnlyWhenTheOldDataAreGone) {
    const ExpectedErrors errors("DataMigration");
    devicedb::DeviceDatabase::current.reset();
    start(BootEntry::LAUNCH_AFTER_MIGRATION);
    ASSERT_TRUE(waitFor(BUTTON_CAPTION_RECOVER.get()));
    EXPECT_THAT(server.takePaths(), IsEmpty());
    // This check also opens the store again that was closed above, so the repair that follows
    // finds it open.
    EXPECT_EQ(LocalDatabases::openDeviceDatabase(), LocalDatabases::Opening::Open);
    ASSERT_TRUE(tapText(phone, BUTTON_CAPTION_RECOVER));
    EXPECT_TRUE(waitFor(nullptr));
}

TEST_F(BootLoginTest, StopsVersionsThatAreTooOld) {
    server.answer(kGate, {200, R"({"need_update":true,"message":"news"})"});
    start();
    ASSERT_TRUE(waitFor(POPUP_BUTTON_TO_STORE.get()));
    phone.takeRecord();
    ASSERT_TRUE(tapText(phone, POPUP_BUTTON_TO_STORE));
    phone.backKey();
    // The back key must not get round the question: whatever it and the tap caused leads to the
    // store.
    EXPECT_THAT(phone.takeRecord(), testing::Each(testing::HasSubstr("/page/store")));
    phone.run(5);
    EXPECT_TRUE(comesToShow(POPUP_BUTTON_TO_STORE));
    EXPECT_THAT(server.takePaths(), testing::SizeIs(1));
}

TEST_F(BootLoginTest, TellsThatTheClocksDiffer) {
    // The gap is how many seconds the phone is ahead: with 400 the server names a time 400 seconds
    // before the phone's. The bound lies between 200 and 400 either way.
    for (const auto& [gap, isTold] :
         {std::pair{200, false}, {-200, false}, {400, true}, {-400, true}}) {
        SCOPED_TRACE(gap);
        const std::string session =
            formatText(R"({"session_id":"s1","lt159_key":"sample-session-key-24-ch","current":%d})",
                       Clock::wallSeconds() - gap);
        server.answer("/users/register", {200, session});
        // The first round registers; later rounds already have an account and open a session, so
        // both paths give the same answer.
        server.answer("/users/sessions", {200, session});
        start();
        ASSERT_TRUE(waitFor(POPUP_TITLE_ATTENTION.get()));
        EXPECT_EQ(isThrough(), !isTold);
        if (isTold) {
            ASSERT_TRUE(tapText(phone, rzresource::common::OK_STR));
            EXPECT_TRUE(waitFor(nullptr));
        }
    }
}

}  // namespace
