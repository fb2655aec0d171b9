/*
 * Plays days with the game in processes of their own and tells in words what went wrong. The child
 * leaves its findings in a notes file in the device folder, and faultOf makes the answer from them
 * and the exit status. live makes the deals while goOnUntil takes the room away and gives it back
 * by the phone's time. The two random runs draw their troubles from a seed, and go on to
 * compareFigures only if live found no fault.
 */
#include "tests/road/DealtLife.h"

#include <sys/wait.h>

#include <algorithm>
#include <csignal>
#include <fstream>
#include <optional>
#include <random>

#include "framework/core/Clock.h"
#include "litesql/Errors.h"
#include "net/payment/PaymentProcessManager.h"
#include "phone/Screen.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/road/Player.h"
#include "text/common.h"

namespace {

// For a deal, with all questions on the way. The phone's own time may run ahead of the server.
constexpr int64_t kPatience = 300'000'000;
// A first start with all deals takes about so much.
constexpr int kBytesOfADay = 300'000;
constexpr int kSecondsOfADay = 60;
constexpr int kDealsForFullDisk = 6;
constexpr const char* kNotes = "/notes";

// A note replaces the one before, so the parent reads the last. Runs therefore note the failure
// first and replace it on success: a child that stops halfway with exit status 0 still reports it.
void note(const std::string& device, const std::string& text) {
    std::ofstream(device + kNotes) << text;
}

// He doesn't want to go on with what was interrupted, and is sure of it. He waits until one
// question has made room for the next.
std::function<bool()> homeAtOnce(Phone& phone) {
    // The count lives in the lambda, so a new call of homeAtOnce starts with NO again. At two
    // looks for each tenth of a second, 12 looks leave 0.6 seconds between tries. isSure turns
    // only when a button was found.
    return [&phone, isSure = false, looks = 0]() mutable {
        constexpr int kPause = 12;
        if (++looks % kPause == 0 &&
            tapText(phone, isSure ? rzresource::common::YES_STR : rzresource::common::NO_STR)) {
            isSure = !isSure;
        }
        return PhoneOwner::isHome();
    };
}

// A signal or a nonzero exit outweighs the notes, which may be stale by then. For compareFigures
// the notes are the figures themselves, not a fault.
std::string faultOf(int status, const std::string& device) {
    if (WIFSIGNALED(status)) {
        return WTERMSIG(status) == SIGKILL ? "killed"
                                           : "ended by signal " + std::to_string(WTERMSIG(status));
    }
    return WEXITSTATUS(status) == 0 ? readFile(device + kNotes) : "failed";
}

}  // namespace

std::string live(const std::string& device, const std::string& server, std::span<const Deal> deals,
                 const FullDisk& fullDisk, std::atomic<int>* process) {
    const int status = runInOwnProcess(
        [&] {
            note(device, "didn't come home");
            PhoneOwner owner(device, server);
            std::optional<FileSizeLimit> limit;
            double seconds = 0;
            bool hasBeenHome = false;
            std::optional<size_t> place;  // of the deal under way
            // Lets time pass, and fills and frees the disk on the way.
            const auto goOnUntil = [&](const std::function<bool()>& mark) {
                return owner.goesOnUntil([&] {
                    seconds += 0.05;  // it asks twice for each tenth
                    // isFromHome replaces the window of seconds; the deals count either way. Both
                    // bounds are exclusive: from 12 until 15 there is no room between the two, and
                    // if they are equal the window never opens.
                    const bool isFull = (fullDisk.isFromHome ? hasBeenHome
                                                             : fullDisk.from < seconds &&
                                                                   seconds < fullDisk.until) ||
                                        (place && fullDisk.deals.contains(*place));
                    if (isFull != limit.has_value()) {
                        isFull ? void(limit.emplace(fullDisk.room)) : limit.reset();
                    }
                    return mark();
                });
            };
            if (!goOnUntil(PhoneOwner::isHome)) {
                limit.reset();
                return;
            }
            hasBeenHome = true;
            for (size_t index = 0; index < deals.size(); ++index) {
                const Deal& deal = deals[index];
                place = index;
                // begin runs outside goOnUntil, so the limit must be in place beforehand, or the
                // deal's first writes would still find room.
                if (fullDisk.deals.contains(index) && !limit) {
                    limit.emplace(fullDisk.room);
                }
                // Shared with the callback, which may still come when this turn of the loop is
                // over.
                const auto isOver = std::make_shared<bool>(false);
                try {
                    deal.begin([isOver] { *isOver = true; });
                } catch (const litesql::Except&) {
                    // The screen that begins it can't open.
                    *isOver = true;
                }
                const int64_t end = Clock::runningMicroseconds() + kPatience;
                // Some faults lead back to the title, where nobody hears of the end any more.
                goOnUntil([&] {
                    return *isOver || !PhoneOwner::isHome() || Clock::runningMicroseconds() > end;
                });
                // At home the callback alone decides, so running out of kPatience, 300 seconds,
                // counts as no end. Away from home, getting back there decides instead.
                bool hasEnded = *isOver;
                if (!PhoneOwner::isHome()) {
                    // No start comes home before there is room.
                    place.reset();
                    // With isFromHome this frees the disk for the way back; goOnUntil sees it at
                    // its next look.
                    hasBeenHome = false;
                    hasEnded = goOnUntil(homeAtOnce(owner.phone));
                    hasBeenHome = true;
                }
                if (!hasEnded) {
                    limit.reset();
                    owner.phone.savePicture("build/pictures/road-deal.png");
                    note(device, std::string(deal.name) + ": doesn't end");
                    return;
                }
            }
            place.reset();
            // The run below doesn't pass through goOnUntil, so the limit stays for that second as
            // it is left here.
            if (!fullDisk.isFromHome) {
                limit.reset();
            }
            owner.phone.run(1);
            limit.reset();
            note(device, "");
        },
        process);
    return faultOf(status, device);
}

std::string compareFigures(const std::string& device, const ServerProcess& server) {
    server.behave();
    const int status = runInOwnProcess([&] {
        note(device, "didn't come home");
        PhoneOwner owner(device, server.address());
        if (owner.goesOnUntil(homeAtOnce(owner.phone))) {
            // What was paid for arrives by and by.
            owner.phone.runUntil(
                [] { return !dal::payment::PaymentProcessManager::getInstance().isBusy(); }, 10);
            owner.phone.run(0.5);
            note(device, figuresOnPhone());
        } else {
            owner.phone.savePicture("build/pictures/road-home.png");
        }
    });
    const std::string fault = faultOf(status, device);
    const std::string expected = server.figures();
    // If the child failed, its words stand in place of the figures, differ from the server's and
    // so appear in the answer.
    return fault == expected ? "" : "on the phone\n" + fault + "at the server\n" + expected;
}

std::string liveThroughTroubles(unsigned seed) {
    std::mt19937 random(seed);
    const auto pick = [&random](int from, int to) {
        return std::uniform_int_distribution(from, to)(random);
    };
    const DeviceFolder device;
    // Braces evaluate from left to right, so the draws keep their order and a seed brings the same
    // troubles again. Adding a draw in between changes what later ones give.
    const ServerProcess server({.cut = {.afterBytes = pick(0, kBytesOfADay),
                                        .lasting = std::chrono::milliseconds(pick(0, 4000))}});
    std::vector<Deal> inTurn(deals().begin(), deals().end());
    std::ranges::shuffle(inTurn, random);
    const double full = pick(0, kSecondsOfADay);
    FullDisk disk{.from = full, .until = full + pick(0, 10)};
    for (size_t deal = 0; deal < inTurn.size(); ++deal) {
        if (pick(1, kDealsForFullDisk) == 1) {
            disk.deals.insert(deal);
        }
    }
    const std::string fault = live(device.path(), server.line(), inTurn, disk);
    return fault.empty() ? compareFigures(device.path(), server) : fault;
}

std::string startOnFullDisk(unsigned seed) {
    std::mt19937 random(seed);
    const auto pick = [&random](int from, int to) {
        return std::uniform_int_distribution(from, to)(random);
    };
    // From a few pages up to most of the files.
    constexpr uint64_t kRooms[] = {20'000, 100'000, 300'000, 1'000'000, 3'000'000};
    const DeviceFolder device;
    const ServerProcess server;
    for (const char* const start : {"first", "second"}) {
        // The window lasts at least 2 seconds: draws of 3 and 2 fill the disk between seconds 3
        // and 5. Both starts share the device folder, so the second finds what the first left.
        const double full = pick(0, 12);
        const FullDisk disk{.from = full,
                            .until = full + pick(2, 15),
                            .room = kRooms[pick(0, std::size(kRooms) - 1)]};
        if (const std::string fault = live(device.path(), server.address(), {}, disk);
            !fault.empty()) {
            return std::string(start) + " start: " + fault;
        }
    }
    return compareFigures(device.path(), server);
}
