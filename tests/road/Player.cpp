/*
 * Starts the game in forked processes and plays it with taps. runInOwnProcess() forks, the child
 * plays and leaves through endOwnProcess(), and the parent reads the outcome from the wait status.
 * On the phone goesOnUntil() does most of the work: it answers what it knows and taps on until a
 * mark is reached. comesHome() repeats it until the home stays free, and goesToHelpers() walks a
 * fixed path from there.
 */
#include "tests/road/Player.h"

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <stdexcept>

#include "app/boot/InitializeScene.h"
#include "app/opening/OpeningScene.h"
#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "engine/Director.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/world/WorldMapScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/misc_menu.h"

using testing::ElementsAre;
using testing::IsEmpty;

int runInOwnProcess(const std::function<void()>& start, std::atomic<int>* process) {
    // What is still buffered would otherwise be copied by the fork and printed by both processes.
    std::fflush(nullptr);
    const pid_t child = ::fork();
    if (child == 0) {
        start();
        endOwnProcess();
    }
    if (process) {
        *process = child;
    }
    // Stays -1 if waitpid() fails, so that inOwnProcess() fails as well.
    int status = -1;
    EXPECT_EQ(::waitpid(child, &status, 0), child);
    return status;
}

void inOwnProcess(const std::function<void()>& start) {
    EXPECT_EQ(runInOwnProcess(start), 0);
}

// _Exit() runs no destructors of static objects, which other threads may still be using, and
// flushes no streams, hence the fflush() before it. The code is 0 only if the test hasn't failed
// and isWell is true, otherwise 1.
void endOwnProcess(bool isWell) {
    const bool hasFailed = hasTestFailed();
    std::fflush(nullptr);
    std::_Exit(hasFailed || !isWell);
}

// Comes back if the test has failed. inKilledProcess() then ends with code 1, and requireKilled()
// throws.
void killOwnProcess() {
    if (!hasTestFailed()) {
        ::kill(::getpid(), SIGKILL);
    }
}

void requireKilled(int status) {
    // The raw wait status goes into the message, not the exit code: on Linux code 1 reads as 256.
    if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL) {
        throw std::runtime_error("the game wasn't killed but ended with " + std::to_string(status));
    }
}

bool tapNextAlly(Phone& phone, const Quest::BattleRun& run) {
    for (int place = 0; place < Quest::Party::PLACES; ++place) {
        // A place may be without a chip.
        const auto* const chip = Quest::StatusChip::at(run, place);
        if (chip && chip->mayBeTapped()) {
            phone.tap(chip->touchPoint().x, chip->touchPoint().y);
            return true;
        }
    }
    return false;
}

// PhoneTaps is a base and is built before m_phone, so its constructor may keep the reference but
// not use the phone yet.
PhoneOwner::PhoneOwner(const std::string& device, const std::string& server, int width, int height)
    : PhoneTaps(m_phone),
      m_phone({.dataFolder = device,
               .assetFolder = KORVEL_RESOURCES "/assets",
               .server = server,
               .width = width,
               .height = height,
               .isHeadless = true,
               .isChecked = true,
               .heldClock = kNoonInJapan}) {}

// OwnServer is the first base, so the server is up when the phone asks for its address, and it
// goes after the phone.
Player::Player(const std::string& device, int width, int height, const std::string& start)
    // Also the server remembers earlier starts on the device.
    : OwnServer{GameServer(0, std::make_shared<sample::World>(device + "/world", start))},
      PhoneOwner(device, server.address(), width, height) {}

// Runs only when the player goes out of scope. A process that is killed or leaves with _Exit()
// before that skips these checks.
Player::~Player() {
    EXPECT_THAT(server.takeUnknown(), IsEmpty());
    EXPECT_THAT(JavaMachine::faults(), IsEmpty());
}

std::vector<std::string> Player::takeRequests() {
    std::vector<std::string> paths;
    for (const GameServer::Request& request : server.takeRequests()) {
        if (request.path != "/top_banners") {
            paths.push_back(request.method + " " + request.path);
        }
    }
    return paths;
}

void Player::look(const std::string& name) {
    // A window that still opens turns, and doesn't cover yet what lies under it.
    std::vector<std::string> faults;
    // The result isn't needed: if the texts stay untidy, the last faults are kept, the picture is
    // taken all the same and the expectation names them.
    waitFor([&faults] {
        faults = untidyTexts(engine::Director::instance().getRunningScene());
        return faults.empty();
    });
    EXPECT_TRUE(phone.savePicture(picturePath("road-" + name)));
    EXPECT_THAT(faults, IsEmpty());
}

bool Player::isLoggedIn() {
    return UserDataManager::getUserId() == 1;
}

void Player::waitForTitle() {
    ASSERT_TRUE(waitFor([] { return InitializeScene::current(); }));
    phone.run(0.2);
    phone.tap(160, 200);
}

void Player::tapThroughTitle() {
    waitForTitle();
    phone.run(0.1);
    look("title");
    // Nothing else may have been asked of the server before the player taps on to the login.
    EXPECT_THAT(takeRequests(), ElementsAre("GET /consent/version"));
    tap(160, 200, 0.5);
    look("login");
    ASSERT_TRUE(waitFor(isLoggedIn));
}

// The mark is asked before each tap, so nothing is tapped if it holds already. Gives up after 40
// taps.
bool PhoneOwner::tapUntil(float x, float y, const std::function<bool()>& mark) {
    constexpr int kMostTaps = 40;
    for (int i = 0; i < kMostTaps && !mark(); ++i) {
        tap(x, y, 0.3);
    }
    return mark();
}

bool PhoneOwner::goesOnUntil(const std::function<bool()>& mark) {
    // The first of these that is on the screen gets the tap, so the order decides when two are
    // shown.
    const std::string answers[] = {rzresource::misc_menu::BEGINNING_OF_USE,
                                   rzresource::common::OK_STR, rzresource::initialize::RETRY,
                                   rzresource::initialize::BUTTON_CAPTION_RECOVER,
                                   rzresource::common::CLOSE};
    // 1200 rounds of 0.1 are two minutes of the phone's time.
    for (int i = 0; i < 1200 && !mark(); ++i) {
        // He has seen the sea, whose guide takes its time. Before the login his data may be shut.
        if (UserDataManager::getUserId() > 0 &&
            TutorialProgress::get() == TutorialProgress::kWorldMap) {
            TutorialProgress::set(TutorialProgress::kWorldMap + 1);
        }
        phone.run(0.1);
        // The mark is asked again after the run, so that no tap lands on the screen that was just
        // reached.
        if (!mark() && !std::ranges::any_of(answers, [this](const std::string& text) {
                return tapText(phone, text);
            })) {
            // No known answer is shown, so a tap in the middle moves on a story or a greeting.
            phone.tap(160, 300);
        }
    }
    return mark();
}

bool PhoneOwner::comesHome() {
    // Between two who greet him the home rests for a moment.
    constexpr int kRests = 3;
    // Each round reaches the home and waits a second. If somebody greets him in that time,
    // isHome() fails in the next call and he is answered. With nobody there it costs three
    // seconds.
    for (int i = 0; i < kRests && goesOnUntil(isHome); ++i) {
        phone.run(1);
    }
    return goesOnUntil(isHome);
}

// The taps go on even after a step has failed, but each flag includes the one before it, so the
// answer is true only if the whole way was seen.
bool PhoneOwner::goesToHelpers() {
    const auto tap = [this](float x, float y) {
        phone.run(1.5);
        phone.tap(x, y);
    };
    tap(35, 24);
    tap(160, 337);
    const bool isAtSea =
        waitFor([] { return RZScene<WorldMapScene>::current() && isScreenFree(); });
    tap(160, 200);
    phone.run(1.5);
    // The message at sea has to be there: without an OK to tap, the answer is false.
    const bool isOnMap = isAtSea && tapText(phone, rzresource::common::OK_STR) && waitFor([] {
                             const auto* map = RZScene<AreaMapScene>::current();
                             return map && map->getMenu();
                         });
    tap(160, 105);
    const bool hasHelpers = isOnMap && waitFor([] {
                                const auto* helpers = RZScene<SelectHelperScene>::current();
                                return helpers && helpers->getList();
                            });
    phone.run(1);
    return hasHelpers;
}

bool PhoneOwner::isHome() {
    const auto* home = RZScene<MyPageScene>::current();
    return home && !home->isBusy();
}
