#pragma once

#include <atomic>
#include <cstdint>
#include <set>
#include <span>
#include <string>

#include "tests/road/Deals.h"
#include "tests/road/ServerProcess.h"

// While the phone has no room: every write beyond a few pages fails. Seconds of the phone's time
// from its launch; 0 for never.
struct FullDisk {
    double from = 0;
    double until = 0;
    // In place of these: from the first home on, until the game has ended.
    bool isFromHome = false;
    // Besides: while the deals at these places are made.
    std::set<size_t> deals = {};
    // So large a file still fits.
    uint64_t room = 20'000;
};

// Starts the game in a process of its own, comes home and makes these deals in turn. Answers what
// went wrong, or nothing; "killed" when somebody has ended the process.
std::string live(const std::string& device, const std::string& server, std::span<const Deal> deals,
                 const FullDisk& fullDisk = {}, std::atomic<int>* process = nullptr);

// Starts it once more and compares what the player has with what the server knows. Answers the
// difference, or nothing.
std::string compareFigures(const std::string& device, const ServerProcess& server);

// A first start and all deals, while the disk is full at some time and under some deals, and the
// line cut at another; all as random as the seed. Answers what went wrong, or nothing.
std::string liveThroughTroubles(unsigned seed);

// A first start and another one, each while the disk is full or nearly so for some seconds.
std::string startOnFullDisk(unsigned seed);
