/*
 * Checks the layer that fetches missing files of characters and then calls back. The fixture
 * finishes an update check, shows a screen and deletes the container of character 1, keeping the
 * address at which the server has it. Tests set the server's answers for that address, open a
 * layer and count its callbacks in ends. Failures lead to a question with a retry, to a silent new
 * try or, in the end, to a new start of the game.
 */
#include "ui/download/ResourceUpdateLayer.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "phone/Screen.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"
#include "resources/ResourceController.h"
#include "tests/kit/BootWatch.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

using testing::IsEmpty;

// A screen that shows a character whose pictures the device lacks.
struct GateTest : FrameTest {
    GateTest() {
        auto& controller = ResourceController::getInstance();
        // Driven to its end before removeContainerOf() looks the character up in ResList::current.
        controller.startUpdateCheck({this, &GateTest::checked}, false);
        EXPECT_TRUE(phone.runUntil([&] { return !controller.continueUpdateCheck(); }, 20));
        m_screen = show(new Screen());
        m_address = removeContainerOf(1);
    }

    void checked(ResourceUpdate::UpdateCheckCallbackMessage*) {}
    // Answers where the server has the character's pictures.
    std::string removeContainerOf(int character) {
        const auto& entries = ResList::current->entries();
        const auto entry = std::ranges::find_if(entries, [character](const ResEntry& each) {
            return each.type == "character" && each.contentId == character;
        });
        EXPECT_NE(entry, entries.end());
        // Only the latest path is kept: after removeContainerOf(2), hasContainer() speaks of
        // character 2.
        m_path = entry->localPath();
        ContainerStore::remove(m_path);
        server.takeRequests();
        return "/res/" + entry->name;
    }
    bool hasContainer() const { return std::filesystem::exists(m_path); }
    ResourceUpdateLayer* open(const std::vector<int64_t>& ids,
                              const ResourceUpdateLayer::Options& options = {}) {
        auto* const gate = ResourceUpdateLayer::create(
            RESOURCE_CHARACTERS, ids, [this] { ++ends; }, options);
        m_screen->getBaseLayer()->addChild(gate);
        return gate;
    }
    // True from the first end on, so a test that expects two compares ends itself.
    bool ended() {
        return phone.runUntil([this] { return ends > 0; }, 20);
    }

    int ends = 0;
    std::string m_address;
    Screen* m_screen;

private:
    std::string m_path;
};

TEST_F(GateTest, FetchesWhatTheDeviceLacksOnce) {
    // The same id twice still makes one end; the extra second below would let another one show.
    open({1, 1});
    EXPECT_TRUE(ended());
    EXPECT_TRUE(hasContainer());
    phone.run(1);
    EXPECT_EQ(ends, 1);
    ends = 0;
    // Neither a character whose file is there nor an empty list has anything to fetch, yet both
    // layers have to call back.
    open({1});
    open({});
    EXPECT_TRUE(phone.runUntil([this] { return ends == 2; }, 5));
    EXPECT_THAT(server.takePaths(), IsEmpty());
}

TEST_F(GateTest, SaysWhyItTakesLongAndAsksWhenItFails) {
    // Fails once, after 0.9 seconds; the retry then gets the file. A failure alone is no end, so
    // ends is still 0 while the question stands.
    server.answer(m_address, {.status = 404, .delay = std::chrono::milliseconds(900), .times = 1});
    open({1});
    ASSERT_TRUE(comesToShow(rzresource::initialize::RETRY));
    look("download-failed");
    EXPECT_EQ(ends, 0);
    ASSERT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    EXPECT_TRUE(ended());
    EXPECT_TRUE(hasContainer());
}

// A show over the whole screen waits for its pictures.
TEST_F(GateTest, CanBeAnsweredWithinWhatKeepsTouchesAway) {
    auto* const show = RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL);
    m_screen->addLayerAboveAllFront(show);
    server.answer(m_address, {.status = 404, .times = 1});
    // As a child of the layer that stops touches, its retry button still has to hear the press.
    show->addChild(ResourceUpdateLayer::create(RESOURCE_CHARACTERS, {1}, [this] { ++ends; }));
    ASSERT_TRUE(press(rzresource::initialize::RETRY));
    EXPECT_TRUE(ended());
}

TEST_F(GateTest, KeepsTheScreenUntilAllIsRead) {
    struct Waiting : WeakTarget {
        void end() { hasEnded = true; }
        bool hasEnded = false;
    } waiting;
    HeldResources held;
    loadResources(m_screen->getBaseLayer(), held, RESOURCE_CHARACTERS, {1},
                  {&waiting, &Waiting::end});
    EXPECT_TRUE(phone.runUntil(
        [&] {
            // Looked at on every try of the wait: until the callback has come, the screen may not
            // be free for a moment.
            EXPECT_TRUE(waiting.hasEnded || m_screen->isBusy());
            return waiting.hasEnded;
        },
        20));
    EXPECT_FALSE(m_screen->isBusy());
}

// The server has replaced the file since the game was started, or has ended the session.
TEST_F(GateTest, StartsTheGameAnewWhenARetryBringsNothing) {
    const BootWatch boot;
    // Without a number of times every request fails. The first failure and the failed first retry
    // both lead to the question; only after the second retry does the game start anew.
    server.answer(m_address, {.status = 404});
    open({1});
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(boot.hasBegun());
        ASSERT_TRUE(press(rzresource::initialize::RETRY));
    }
    EXPECT_TRUE(phone.runUntil([&boot] { return boot.hasBegun(); }, 5));
}

// It was asked for before he answered.
TEST_F(GateTest, AsksOnceMoreForAFileThatHeHasntTriedAgain) {
    const BootWatch boot;
    server.answer(m_address, {.status = 404, .times = 1});
    // Character 1 fails at once and 2 after two seconds, so the first question comes while the
    // request for 2 is still under way. That late failure has to bring a second question and not a
    // new start, since the player's tap came before it.
    server.answer(removeContainerOf(2),
                  {.status = 404, .delay = std::chrono::seconds(2), .times = 1});
    open({1, 2}, {.isMultiThread = true});
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(phone.runUntil([] { return isShown(rzresource::initialize::RETRY); }, 20));
        phone.run(0.5);
        // Until the other one has failed.
        server.answer(m_address, {.status = 404, .delay = std::chrono::seconds(5)});
        ASSERT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    }
    // This waits for character 2, whose container was removed last.
    EXPECT_TRUE(phone.runUntil([this] { return hasContainer(); }, 20));
    EXPECT_FALSE(boot.hasBegun());
}

TEST_F(GateTest, TriesAgainByItselfBehindThePlayersBack) {
    // Two failures, then the file: a hidden layer gets there without anybody tapping.
    server.answer(m_address, {.status = 500, .times = 2});
    open({1}, {.isHidden = true});
    EXPECT_TRUE(ended());
    EXPECT_TRUE(hasContainer());
}

TEST_F(GateTest, LetsANewerOneGoFirst) {
    // Both want the same character, the hidden one a frame earlier, and both have to call back.
    open({1}, {.isHidden = true});
    phone.frame();
    open({1});
    EXPECT_TRUE(phone.runUntil([this] { return ends == 2; }, 20));
    EXPECT_TRUE(hasContainer());
}

}  // namespace
