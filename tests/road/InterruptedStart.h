#pragma once

#include <chrono>
#include <string>

// Ends the process so long after the game's so-many-th request.
struct Interruption {
    int request;
    int microseconds;
};

// Begins the first start on an empty device. False when the game came home before.
bool killFirstStart(const std::string& device, const Interruption& moment);

// Starts the game and plays up to the home screen. Answers what is wrong there, or nothing.
std::string startAgain(const std::string& device);
