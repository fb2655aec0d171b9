/*
 * Runs one test on two phones at once, with the phones, their servers and the test spread over
 * several processes that meet in one shared Table. playTogether maps the table, forks both phones,
 * then builds one world with a server for each side and sets isOpen, for which the phones have
 * waited. Each phone plays its part in a further process, and begins it anew whenever that run has
 * raised its count of kills. Within a part, steps are taps and waits for a scene, and look() is
 * where both sides wait for each other. At the end the parent collects both exit codes and joins
 * the pictures.
 */
#include "tests/road/CoopFriend.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <optional>
#include <thread>

#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "sample/server/GameServer.h"
#include "sample/server/World.h"
#include "scenes/coop/CoopLobbyScene.h"
#include "scenes/coop/CoopQuestScene.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/quest/QuestScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "tests/road/SideBySide.h"
#include "text/common.h"
#include "text/multi_quest_event_room_matching.h"
#include "text/multi_quest_event_room_select.h"

namespace {

namespace lobby = rzresource::multi_quest_event_room_matching;
namespace rooms = rzresource::multi_quest_event_room_select;

// The index is the Side, as in kNames, so the two players of the one world have different codes.
constexpr const char* kCodes[] = {"111111111", "222222222"};

// Seconds, and not of the game.
constexpr unsigned kLongestTest = 1400;
constexpr std::chrono::seconds kPatienceToFight{480};

}  // namespace

// The server's address is read from the table right here, so a friend may be made only after
// isOpen is set.
CoopFriend::CoopFriend(const std::string& device, Table& table, Side side, const std::string& name)
    : PhoneOwner(device, table.servers[side].data(), 320, 480),
      table(table),
      side(side),
      name(name) {}

bool CoopFriend::until(const std::function<bool()>& mark, std::chrono::seconds patience) {
    const auto end = std::chrono::steady_clock::now() + patience;
    // The mark is asked before the first frame, so one that holds already costs no time. A mark
    // may also act, as the taps below do: then it is tried again after each frame until it
    // succeeds.
    while (!mark()) {
        if (std::chrono::steady_clock::now() > end) {
            return false;
        }
        frame();
    }
    return true;
}

void CoopFriend::rest(double seconds) {
    // This counts frames of the game at 60 a second, not real time: rest(0.5) is 30 frames, which
    // can pass in about 90 ms outside the lobby. A part of a frame counts as a whole one.
    for (int i = 0; i < seconds * 60; ++i) {
        frame();
    }
}

void CoopFriend::tap(const std::string& text) {
    EXPECT_TRUE(until([this, &text] { return tapText(phone, text); })) << text;
    rest(1);
}

void CoopFriend::tap(float x, float y) {
    phone.tap(x, y);
    rest(1);
}

// A failure is noted and pictured, but the part goes on, so callers that need the screen have to
// look at the result.
bool CoopFriend::isThere(bool isThere) {
    EXPECT_TRUE(isThere) << kNames[side];
    if (!isThere) {
        phone.savePicture(picturePath(name + "-lost-" + std::to_string(side)));
    }
    rest(0.5);
    return isThere;
}

void CoopFriend::look() {
    // Each side raises its own count and waits until the other's has reached the same number, so
    // both parts need their looks in matching order. A partner who is gone no longer holds anybody
    // up. The first mark is 1 and its picture ends in 0. Since the count lives in the table, it
    // goes on after a kill.
    const int mark = ++table.marks[side];
    EXPECT_TRUE(until([&] { return table.isGone[1 - side] || table.marks[1 - side] >= mark; }))
        << kNames[side] << " waits at " << mark;
    phone.savePicture(
        picturePath(name + (side == LEFT ? "-left-" : "-right-") + std::to_string(mark - 1)));
}

void CoopFriend::openEvent() {
    EXPECT_TRUE(comesHome());
    tap(35, 24);
    tap(160, 158);
    comesTo<CoopTopScene>();
}

void CoopFriend::chooseQuest() {
    tap(160, 148);
    comesTo<CoopQuestScene>();
    tap(110, 330);
    comesTo<CoopRoomsScene>();
}

void CoopFriend::makeRoom() {
    chooseQuest();
    tap(160, 82);
    tap(rooms::CREATE_STR);
    comesTo<CoopLobbyScene>();
    // The code is hidden until it's copied.
    phone.tap(40, 396);
    rest(0.3);
    // Copies at most 15 characters and adds no terminator: the last of the 16 bytes stays zero, so
    // the guest can read the array as a C string.
    phone.get("clipboard").copy(table.passcode.data(), table.passcode.size() - 1);
}

void CoopFriend::findRoom() {
    // A first byte other than zero is the sign that the host has copied his code. Before a second
    // room the old code must be wiped with forgetRoom(), or the guest would enter that one.
    EXPECT_TRUE(until([this] { return table.passcode[0] != 0; }));
    tap(42, 190);
    comesTo<CoopRoomsScene>();
    tap(44, 82);
    phone.tap(160, 240);
    rest(0.5);
    phone.enterText(table.passcode.data());
    rest(0.5);
    tap(rooms::JOIN_ROOM);
    comesTo<CoopLobbyScene>();
}

void CoopFriend::seesPartner() {
    EXPECT_TRUE(
        until([this] { return isShown(kNames[1 - side]) && !isShown(lobby::UNKNOWN_STR); }));
    rest(0.5);
}

void CoopFriend::departs() {
    // The start is tapped again after each half second of frames, so the host needn't know when
    // his guest is ready.
    EXPECT_TRUE(until([this] {
        tapText(phone, lobby::START_STR);
        rest(0.5);
        return RZScene<Quest::QuestScene>::current() != nullptr;
    }));
}

void CoopFriend::cutOff() {
    phone.set("realtime", "offline");
    // Two others read this flag: the parent then takes down the right side's server, and frame()
    // no longer slows down in the lobby. As it stands for the right side, only that part may call
    // this.
    table.isRightCutOff = true;
}

void CoopFriend::kill() {
    // Who has failed isn't started again.
    table.kills[side] += !hasTestFailed();
    // SIGKILL leaves no time to flush, so what is still buffered would be lost.
    std::fflush(nullptr);
    ::kill(::getpid(), SIGKILL);
    // Tells the compiler that nothing returns from here.
    std::abort();
}

bool CoopFriend::fight() {
    EXPECT_TRUE(until([] { return RZScene<Quest::QuestScene>::current(); }));
    int frame = 0;
    // True once the quest scene is gone, false when the patience runs out. On every 20th frame an
    // OK on the screen goes first, and only without one is an ally tapped.
    return until(
        [&] {
            auto* const battle = RZScene<Quest::QuestScene>::current();
            if (!battle) {
                return true;
            }
            // Hints come in between.
            if (++frame % 20 == 0 && !tapText(phone, rzresource::common::OK_STR)) {
                tapNextAlly(phone, battle->run());
            }
            return false;
        },
        kPatienceToFight);
}

void CoopFriend::comesBack() {
    EXPECT_TRUE(goesOnUntil([] { return isShown("終了する"); }));
    tap("終了する");
    comesTo<CoopTopScene>();
}

void CoopFriend::frame() {
    // In a room a busy machine must not look like a dead line.
    const bool isInRoom = RZScene<CoopLobbyScene>::current() && !table.isRightCutOff;
    // The end of the frame is fixed before the work is done, so a frame of 2 ms sleeps for one
    // more, or for four in the lobby. One that takes longer isn't followed by a sleep.
    const auto next =
        std::chrono::steady_clock::now() + std::chrono::milliseconds(isInRoom ? 6 : 3);
    phone.frame();
    std::this_thread::sleep_until(next);
}

namespace {

// They start before the servers do, since a process with threads can't be doubled.
pid_t startPhone(Table& table, Side side, const std::string& name, const std::string& device,
                 const Part& play) {
    // Output still buffered would be copied by the fork and come out twice.
    std::fflush(nullptr);
    const pid_t process = ::fork();
    if (process == 0) {
        ::alarm(kLongestTest);
        while (!table.isOpen) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        int status = 0;
        int kills = 0;
        do {
            // With kills at 0, a run that ends by kill() leaves 1 and is followed by another on
            // the same device folder, whose lives() is then 1. A run that ends in any other way
            // leaves the count alone, and its status is the one that counts.
            kills = table.kills[side];
            status = runInOwnProcess([&] {
                ::alarm(kLongestTest);
                CoopFriend self(device, table, side, name);
                play(self);
            });
        } while (table.kills[side] > kills);
        // Set before the exit, so that the partner doesn't wait at a mark that nobody will reach.
        table.isGone[side] = true;
        // Leaves without running destructors, since the parent's objects, such as the device
        // folders, were copied by the fork and still belong to the parent.
        std::_Exit(status != 0);
    }
    return process;
}

}  // namespace

void playTogether(const std::string& name, const Part& left, const Part& right,
                  const std::function<void(sample::World& world)>& prepare) {
    inOwnProcess([&] {
        ::alarm(kLongestTest);
        // The mapping has to be shared and made before the forks: with a private one each process
        // would write to a copy of its own.
        void* const memory = ::mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE,
                                    MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        Table& table = *new (memory) Table;
        const DeviceFolder devices[2];
        const std::array processes = {startPhone(table, LEFT, name, devices[LEFT].path(), left),
                                      startPhone(table, RIGHT, name, devices[RIGHT].path(), right)};
        Clock::hold(kNoonInJapan * 1'000'000);
        const auto world = std::make_shared<sample::World>("", "veteran");
        if (prepare) {
            prepare(*world);
        }
        std::array<std::optional<GameServer>, 2> servers;
        for (const Side side : {LEFT, RIGHT}) {
            // Both servers get the same world, which is how the two players can meet.
            servers[side].emplace(0, world);
            const auto player = servers[side]->player();
            player->figures["nickname"] = kNames[side];
            player->figures["code"] = kCodes[side];
            // At most 63 of the 64 bytes are filled, so the zero at the end remains.
            servers[side]->address().copy(table.servers[side].data(), 63);
        }
        // This comes last, because the phones read their addresses as soon as they see it.
        table.isOpen = true;
        for (const Side side : {LEFT, RIGHT}) {
            int status = -1;
            // Polls instead of blocking, so that the right server can be taken down while the
            // parent still waits for the left phone. Resetting it again in later rounds does
            // nothing.
            while (::waitpid(processes[side], &status, WNOHANG) == 0) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
                if (table.isRightCutOff) {
                    servers[RIGHT].reset();
                }
            }
            // Covers a phone whose process ended before it could set this itself, for example by
            // its alarm.
            table.isGone[side] = true;
            EXPECT_EQ(status, 0) << kNames[side];
        }
    });
    joinPictures(name);
}
