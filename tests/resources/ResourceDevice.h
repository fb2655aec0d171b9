#pragma once

#include <chrono>
#include <map>
#include <string>

#include "resources/ResList.h"
#include "resources/ResourceController.h"
#include "tests/kit/DeviceStorage.h"

// A device with a resource controller of its own.
class ResourceDevice {
public:
    using Files = std::map<std::string, std::string>;

    ResourceDevice();
    ~ResourceDevice();

    // A container's bytes.
    std::string pack(const Files& files) const;
    // Stores a container as a download does. The path is "type/name".
    void put(const std::string& path, const Files& files) const;
    // Stores the list with these items and lets the controller read it; "'" stands for '"'.
    void putList(std::string items);
    bool has(const std::string& path) const;

    // A container's bytes as parts of a split file, in a container each: "x.00", "x.01", "x.idx".
    std::map<std::string, Files> split(const std::string& name, const std::string& contents) const;

    // Lets work come back to the main thread until the test is content.
    template <class Test>
    bool wait(const Test& test) const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!test()) {
            if (std::chrono::steady_clock::now() > end) {
                return false;
            }
            frames(1);
        }
        return true;
    }
    void frames(int count) const;

    DeviceStorage storage;
    ResourceController controller;
};

// What an attached file holds, or "none".
std::string readResource(const std::string& name);
