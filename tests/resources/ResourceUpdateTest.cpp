/*
 * Runs the resource update of a device against a scripted server and compares three things: what
 * the screen hears, which paths were asked for, and which files the cache then holds. The screen
 * writes its callbacks into one string, a digit per status message, so that "012" is a whole
 * update and "03" one that stopped at a file. A check brings the list and the update then works
 * from it, unless it is told to fetch the list itself. Both advance through run(), which also
 * moves the held clock. A failed update stays open until it is retried, paused or abandoned.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "resources/ContainerStore.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/resources/ResourceServer.h"

namespace {

// A screen that waits for updates and notes what it is told.
struct UpdatedScreen : WeakTarget {
    // Appends instead of assigning, so a second answer to the same check would break the
    // comparison.
    void checked(ResourceUpdate::UpdateCheckCallbackMessage* message) {
        events += message->needUpdate ? "needs " + std::to_string(message->totalSize) : "complete";
    }
    // The entry is replaced with each message, so read failed before the update goes on. The
    // pointer is borrowed from the message and not owned here.
    void updated(UpdateCallbackMessage* message) {
        events += std::to_string(message->status);
        failed = message->entry;
    }
    void paused() { events += "paused"; }

    std::string events;
    const ResEntry* failed = nullptr;
};

// The server takes the device by reference, so the device must stay declared before it. It is then
// built first and destroyed last.
struct Update : testing::Test {
    Update() {
        // From here time moves only where a test advances it, which keeps waiting periods
        // independent of the speed of the machine.
        Clock::hold(0);
        whole["a.nty"] = server.offer("ui/a.nty", {{"a.png", "a"}});
        whole["b.nty"] = server.offer("ui/b.nty", {{"b.png", "b"}});
        // This one and the database stay out of "whole", because the interrupted updates below
        // fetch and compare the user interface alone.
        server.offer("event/c.nty", {{"c.png", "c"}}, 7);
        server.offer("sqlite_database/db.nty", {{"x.db", "x"}});
    }
    ~Update() override { Clock::release(); }

    // Frames until the continuing function answers false, or the test is content.
    template <class Test>
    void run(const Test& isDone) {
        // The check has the first turn, and the update is stepped only when no check goes on.
        // isDone is asked only while there is more to do, so a test that counts its polls counts
        // unfinished turns.
        EXPECT_TRUE(device.wait([&] {
            Clock::advance(100'000);
            const bool goesOn = controller.continueUpdateCheck() || controller.updateResource();
            return !goesOn || isDone();
        })) << screen.events;
    }
    // Ends when the controller has nothing left to do, not at the first event. The start must be
    // accepted, so an earlier update that failed has to be abandoned first.
    std::string check(bool isValidated = false, ResourceSelection selection = {}) {
        screen.events.clear();
        EXPECT_TRUE(controller.startUpdateCheck({&screen, &UpdatedScreen::checked}, isValidated,
                                                selection));
        run([] { return false; });
        return screen.events;
    }
    // The parameters have to be set before the start. With isWithList the update fetches the list
    // first; without it, it uses the one that an earlier check or update has left.
    void start(bool isWithList, ResourceSelection selection = {}) {
        screen.events.clear();
        EXPECT_TRUE(controller.setUpdateResourceParams(std::move(selection),
                                                       {&screen, &UpdatedScreen::updated}));
        EXPECT_TRUE(controller.startUpdateResource(isWithList));
    }
    // A '3' has to end the loop, because a failed update waits for an answer and would keep run()
    // going. The caller then has to retry, pause or abandon it before the next start.
    std::string update(bool isWithList, ResourceSelection selection = {}) {
        start(isWithList, std::move(selection));
        // A file that was on its way may still arrive beside the one that failed.
        run([&] { return screen.events.find('3') != std::string::npos; });
        return screen.events;
    }
    // One character for each of the four containers, in fixed order: "-bc-" means that a.nty and
    // db.nty are absent.
    std::string files() const {
        std::string names;
        for (const char* path : {"ui/a.nty", "ui/b.nty", "event/c.nty", "sqlite_database/db.nty"}) {
            // Takes the first letter after the slash: in "ui/a.nty" the slash is at 2, so the
            // character at 3, 'a', stands for the file.
            names += device.has(path) ? path[std::string(path).find('/') + 1] : '-';
        }
        return names;
    }

    ResourceDevice device;
    ResourceServer server{device};
    ResourceController& controller = device.controller;
    UpdatedScreen screen;
    std::map<std::string, std::string> whole;  // the containers of the user interface
};

// The database comes first and alone, as its own update with the list; the rest follows from a
// check.
TEST_F(Update, FillsAnEmptyDeviceAndThenFetchesNothing) {
    EXPECT_EQ(update(true, {.type = RESOURCE_DATABASE}), "012");
    // Taking the requests also empties the record, so each later comparison sees only what was
    // asked for since this one.
    EXPECT_EQ(server.takeRequests(),
              "/db.nty /download_bonuses/finish /download_bonuses/start /list.nty "
              "/resources/resource_list_path.json ");
    EXPECT_EQ(controller.getDownloadBonus().rewardCount, 3);
    EXPECT_EQ(files(), "---d");

    EXPECT_TRUE(check().starts_with("needs "));
    EXPECT_EQ(server.takeRequests(), "/list.nty /resources/resource_list_path.json ");
    // The check above has just brought the list, so the requests of this update are the three
    // missing containers and nothing else.
    start(false);
    controller.setMultiThreadDownload(true);
    run([] { return false; });
    // With several downloads at a time the number of progress messages varies, so just the
    // beginning is compared.
    EXPECT_TRUE(screen.events.starts_with("01")) << screen.events;
    EXPECT_EQ(files(), "abcd");
    EXPECT_EQ(server.takeRequests(), "/a.nty /b.nty /c.nty ");

    EXPECT_EQ(check(), "complete");
    // Nothing is missing, so the update ends with '2' at once and never tells of a beginning.
    EXPECT_EQ(update(false), "2");
    EXPECT_EQ(update(true, {.type = RESOURCE_DATABASE}), "2");
    EXPECT_EQ(server.takeRequests().find("/a.nty"), std::string::npos);
    HeldResources resources;
    EXPECT_TRUE(resources.add(RESOURCE_UI));
    EXPECT_TRUE(resources.loadNow());
    EXPECT_EQ(readResource("a.png") + readResource("b.png"), "ab");
}

// Goes from damage that only the contents reveal to damage that shows in the length or in the
// folder.
TEST_F(Update, RepairsWhatIsDamagedMissingOrCutOff) {
    check();
    update(false);
    const std::string whole = readFile(device.storage.cache("container/ui/a.nty"));
    // The replacement has the same length, so a check that does not validate still answers
    // "complete".
    device.storage.put("files/Cache/container/ui/a.nty", std::string(whole.size(), 'x'));
    EXPECT_EQ(check(), "complete");
    // Without this the validating check could rely on the checksum remembered from before the
    // damage. Afterwards it finds the file, removes it and counts its full size as needed.
    controller.clearCRCCache();
    EXPECT_EQ(check(true), "needs " + std::to_string(whole.size()));
    EXPECT_EQ(files(), "-bc-");

    // One byte is gone, which a check finds without validating. The container put in below is in
    // no list, so the same check deletes it.
    device.storage.put("files/Cache/container/ui/a.nty", whole.substr(1));
    std::filesystem::remove(device.storage.cache("container/ui/b.nty"));
    device.put("ui/old.nty", {{"old.png", "old"}});
    check();
    EXPECT_FALSE(device.has("ui/old.nty"));
    // Files that arrive within one frame are told together.
    EXPECT_THAT(update(false), testing::AnyOf("0112", "012"));
    EXPECT_EQ(readFile(device.storage.cache("container/ui/a.nty")), whole);
    EXPECT_EQ(files(), "abc-");
}

// An update whose process ends at any moment, or whose disk is full.
struct InterruptedUpdate : Update {
    // The two large containers make a write long enough to be cut short. The check at the end
    // stores the list, which the tests read back and update(false) needs.
    InterruptedUpdate() {
        for (const char* name : {"d.nty", "e.nty"}) {
            whole[name] = server.offer(std::string("ui/") + name, {{name, picture}});
        }
        check();
    }

    // What is there is whole, and nothing else has been left behind.
    void expectWholeFiles() {
        // Does what a new start does first, with whatever the interruption has left. Both calls
        // must succeed before the folder is judged.
        EXPECT_TRUE(controller.initialize());
        EXPECT_TRUE(controller.readResList());
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(device.storage.cache(""))) {
            const std::string name = file.path().filename();
            // The stored list and its variants are exempt. Any other file has to be a known
            // container with the right bytes, so a half-written temporary file fails here. Asking
            // contains() first keeps whole[name] from adding an entry.
            if (file.is_regular_file() && !name.starts_with("res_list.nty") &&
                name != "new_res_list.nty") {
                EXPECT_TRUE(whole.contains(name) && readFile(file.path()) == whole[name]) << name;
            }
        }
    }
    // Shows that the device recovers fully, then empties the container folder so that the next
    // round starts from the same state. How many messages precede the final '2' depends on what
    // survived.
    void goOn() {
        check();
        update(false, {.type = RESOURCE_UI});
        EXPECT_EQ(screen.events.back(), '2');
        for (const auto& [name, container] : whole) {
            EXPECT_EQ(readFile(device.storage.cache("container/ui/" + name)), container);
        }
        std::filesystem::remove_all(device.storage.cache("container"));
    }

    // Initialized before the constructor body runs, which already uses it. It is 200'004 bytes
    // long, twice what the first limit of the full disk test lets a file have.
    const std::string picture = "\x89PNG" + std::string(200'000, 'x');
};

TEST_F(InterruptedUpdate, GoesOnAfterAKill) {
    const std::string list = readFile(device.storage.cache("res_list.nty"));
    // The writer is killed a little later in each round, after 2'000 microseconds in the first and
    // 17'500 in the last, so that the kill meets different moments of the writing.
    for (int round = 0; round < 6; ++round) {
        // The child saves the containers and the list over and over and never leaves the loop by
        // itself. If a save fails it ends with _exit, so it runs none of the destructors it shares
        // with the test.
        const pid_t writer = ::fork();
        while (writer == 0) {
            for (const auto& [name, container] : whole) {
                if (!ContainerStore::save(device.storage.cache("container/ui/"), name, container)) {
                    ::_exit(1);
                }
            }
            ResList::store(list);
        }
        ::usleep(static_cast<useconds_t>(2'000 + 3'100 * round));
        ::kill(writer, SIGKILL);
        int status = 0;
        ::waitpid(writer, &status, 0);
        // True only if the signal ended the writer; a failed save would show as an ordinary exit.
        EXPECT_TRUE(WIFSIGNALED(status));
        expectWholeFiles();
        goOn();
    }
}

TEST_F(InterruptedUpdate, GoesOnAfterAFullDisk) {
    {
        // The limit holds to the end of the block, so it also covers the look at the files. The
        // small containers fit below it, the large ones do not.
        const FileSizeLimit full(100'000);
        // The others may or may not come before the one that fails.
        EXPECT_THAT(update(false, {.type = RESOURCE_UI}), testing::HasSubstr("3"));
        controller.abandonUpdate();
        expectWholeFiles();
    }
    {
        // Now not even the list can be stored, so the update fails before it begins: "3" without a
        // '0'.
        const FileSizeLimit full(16);
        EXPECT_EQ(update(true), "3");
        controller.abandonUpdate();
        expectWholeFiles();
    }
    goOn();
}

// Whatever is wrong with the list, the old list and the containers must stay as they are and
// remain usable.
TEST_F(Update, BadListChangesNothing) {
    check();
    update(false);
    const std::string list = readFile(device.storage.cache("res_list.nty"));
    const auto answerList = [&](std::string body, int status = 200) {
        server.answer("/list.nty", {std::move(body), status});
    };
    // They range from replies that are no container, through a container without the list and
    // broken JSON, to names that lead out of their folder and an address that is no string. Each
    // replaces the reply of the one before.
    const std::vector<std::function<void()>> faults{
        [&] { answerList(""); },
        [&] { answerList("<html>"); },
        [&] { answerList(list.substr(0, list.size() / 2)); },
        [&] {
            answerList(device.pack({{"other.json", "{}"}}));
        },
        [&] { answerList(list, 500); },
        [&] { server.answerList("{'resources':[]}"); },
        [&] { server.answerList("{'resources':[{'type':'ui','name':'a.nty'}"); },
        [&] { server.answerList("{'resources':[{'type':'ui','name':'../a.nty'}]}"); },
        [&] { server.answerList("{'resources':[{'type':'..','name':'device.db'}]}"); },
        [&] { server.answer(KorvelCommon::m_res_list_path, {"{\"resource_list_uri\":7}"}); },
    };
    for (size_t i = 0; i < faults.size(); ++i) {
        faults[i]();
        EXPECT_EQ(update(true), "3") << i;
        controller.abandonUpdate();
        EXPECT_EQ(files(), "abc-") << i;
        EXPECT_EQ(readFile(device.storage.cache("res_list.nty")), list) << i;
        // Works from the stored list without asking for a new one, which proves that the old one
        // is still in force.
        EXPECT_EQ(update(false), "2") << i;
    }
    // The check goes on as soon as the server has recovered.
    EXPECT_TRUE(controller.startUpdateCheck({&screen, &UpdatedScreen::checked}, false));
    screen.events.clear();
    // A hundred turns pass with the broken reply in place. The check neither gives up nor tells
    // the screen anything.
    int polls = 0;
    run([&] { return ++polls >= 100; });
    EXPECT_EQ(screen.events, "");
    // The list moves to another path, so the check succeeds only if it asks for the address again
    // and not just for the list.
    server.answer(KorvelCommon::m_res_list_path,
                  {"{\"resource_list_uri\":\"" + server.url() + "/new.nty\"}"});
    server.answer("/new.nty", {list});
    run([] { return false; });
    EXPECT_EQ(screen.events, "complete");
}

// A kill would lose what has arrived.
TEST_F(Update, OneSlowFileKeepsNobodyWaiting) {
    // Forty more containers, so the others clearly outnumber the one connection that the gate
    // holds back.
    for (int i = 10; i < 50; ++i) {
        server.offer("ui/" + std::to_string(i) + ".nty", {{"x.png", "x"}});
    }
    const auto gate = std::make_shared<std::atomic<bool>>(false);
    server.answer("/a.nty", {.body = whole["a.nty"], .gate = gate});
    start(true);
    controller.setMultiThreadDownload(true);
    // The default selection leaves out databases, so '-' in the last place is expected here and
    // only the first '-' is the slow file.
    const auto areOthersStored = [this] {
        if (files() != "-bc-") {
            return false;
        }
        for (int i = 10; i < 50; ++i) {
            if (!device.has("ui/" + std::to_string(i) + ".nty")) {
                return false;
            }
        }
        return true;
    };
    // Time stands still, or the slow one would be given up.
    EXPECT_TRUE(device.wait([&] { return !controller.updateResource() || areOthersStored(); }));
    // The wait also ends if the update stops by itself, so this confirms that the slow file is
    // still outstanding.
    EXPECT_EQ(files(), "-bc-");
    *gate = true;
    run([] { return false; });
    EXPECT_EQ(files(), "abc-");
}

// One file fails, is reported once and is then fetched by the same update.
TEST_F(Update, FailedFileWaitsForItsRetry) {
    const std::string whole = server.offer("ship/d.nty", {{"d.png", "d"}});
    check();
    server.answer("/d.nty", {"no container"});
    EXPECT_EQ(update(false, {.type = RESOURCE_SHIP}), "03");
    EXPECT_EQ(screen.failed->name, "d.nty");
    EXPECT_FALSE(device.has("ship/d.nty"));

    server.takeRequests();
    EXPECT_TRUE(controller.needResourceUnavailableNotification(screen.failed));
    controller.requestResourceUnavailableNotification(screen.failed);
    EXPECT_FALSE(controller.needResourceUnavailableNotification(screen.failed));
    std::string requests;
    // The report is sent in the background, so requests are collected until one arrives. In its
    // address "%2e" is the dot of "d.nty".
    EXPECT_TRUE(device.wait([&] { return !(requests += server.takeRequests()).empty(); }));
    EXPECT_EQ(requests, "/resources/unavailable?resource_filename=d%2enty ");

    server.answer("/d.nty", {whole});
    controller.replyRetryConfirm(screen.failed);
    run([] { return false; });
    // The events were not cleared, so "12" follows the "03" of the first attempt: a retry
    // continues the update and does not begin it again.
    EXPECT_EQ(screen.events, "0312");
    EXPECT_TRUE(device.has("ship/d.nty"));
}

// Status 503 gives '4' and leaves nothing open, since the next update may start at once. A reply
// that is no JSON gives '3' and waits for a retry.
TEST_F(Update, ServerMayRefuseTheWholeUpdate) {
    server.answer("/download_bonuses/start", {"{}", 503});
    EXPECT_EQ(update(true), "4");
    server.answer("/download_bonuses/start", {"busy"});
    EXPECT_EQ(update(true), "3");
    server.answer("/download_bonuses/start", {"{}"});
    // No file has failed here, so there is no entry to name.
    controller.replyRetryConfirm(nullptr);
    run([] { return false; });
    // How often it tells of its progress depends on the machine.
    EXPECT_THAT(screen.events, testing::MatchesRegex("301+2"));
    EXPECT_FALSE(controller.getDownloadBonus().isEnabled);
}

TEST_F(Update, EndsForWhoeverLeaves) {
    check();
    server.answer("/a.nty", {"", 404});
    EXPECT_EQ(update(false), "03");
    // The failed update is still open, and while it is, neither a check nor new parameters are
    // accepted.
    EXPECT_FALSE(controller.startUpdateCheck({&screen, &UpdatedScreen::checked}, false));
    EXPECT_FALSE(controller.setUpdateResourceParams({}, {&screen, &UpdatedScreen::updated}));
    controller.pauseUpdate({&screen, &UpdatedScreen::paused});
    run([] { return false; });
    EXPECT_EQ(screen.events, "03paused");

    start(false);
    int polls = 0;
    // Leaves the update in the middle of its work, so that abandoning it has something to cut off.
    run([&] { return ++polls >= 3; });
    const std::string events = screen.events;
    controller.abandonUpdate();
    EXPECT_FALSE(controller.updateResource());
    EXPECT_TRUE(controller.startUpdateCheck({&screen, &UpdatedScreen::checked}, false));
    controller.abandonUpdate();
    EXPECT_FALSE(controller.continueUpdateCheck());
    // Gives late replies time to arrive; none of them may reach the screen.
    device.frames(50);
    EXPECT_EQ(screen.events, events);
}

}  // namespace
