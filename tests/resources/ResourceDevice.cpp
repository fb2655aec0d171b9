/*
 * Sets up a device for resource tests: it packs containers, stores them where the controller looks
 * for them and runs the work posted to the main thread. Tests put containers first and then the
 * list, which the controller reads at once. Part of the state is shared by the whole process, so
 * the destructor resets it.
 */
#include "tests/resources/ResourceDevice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <thread>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTStorage.h"
#include "framework/net/WebRequest.h"
#include "framework/platform/MainThread.h"
#include "sample/resources/Containers.h"

ResourceDevice::ResourceDevice() {
    // Held clocks run far ahead of a server that is only a little late.
    lussetBase::Net::WebRequest::defaultTimeout = 3'600'000;
    // The path is relative, so the tests depend on the directory they are started in.
    loadKeys(readFile("sample/assets/settings.json"));
    EXPECT_TRUE(controller.initialize());
}

// The current list and the pool of containers outlast this object, and the next test would
// otherwise start with them.
ResourceDevice::~ResourceDevice() {
    ResList::current = std::make_shared<ResList>();
    lussetBase::util::GlobalNtyPool::terminate();
}

// Writes to one scratch path each time and reads it back after the commit, so the bytes are those
// of a finished file.
std::string ResourceDevice::pack(const Files& files) const {
    const std::string path = storage.path("packed");
    Container container(path);
    for (const auto& [name, contents] : files) {
        container.add(name, contents);
    }
    EXPECT_TRUE(container.commit());
    return readFile(path);
}

std::map<std::string, ResourceDevice::Files> ResourceDevice::split(
    const std::string& name, const std::string& contents) const {
    // Half the size plus one gives two parts even for odd sizes: 11 bytes become 6 and 5, where a
    // plain half of 5 would need three. Contents below 3 bytes fit in one part.
    storage.putSplit("split/" + name, contents, contents.size() / 2 + 1, 1);
    std::map<std::string, Files> containers;
    for (const char* ending : {".00", ".01", ".idx"}) {
        containers[name + ending] = {
            {name + ending, readFile(storage.path("split/" + name + ending))}};
    }
    return containers;
}

void ResourceDevice::put(const std::string& path, const Files& files) const {
    storage.put("files/Cache/container/" + path, pack(files));
}

// Each call replaces the whole list. Names can't contain an apostrophe, as every one becomes a
// double quote.
void ResourceDevice::putList(std::string items) {
    std::ranges::replace(items, '\'', '"');
    storage.put("files/Cache/res_list.nty",
                pack({{KorvelCommon::m_res_list_json, "{\"resources\":[" + items + "]}"}}));
    EXPECT_TRUE(controller.readResList());
}

bool ResourceDevice::has(const std::string& path) const {
    return std::filesystem::exists(storage.cache("container/" + path));
}

// Sleeps before each round so that other threads get time to post their work, which then runs on
// the calling thread.
void ResourceDevice::frames(int count) const {
    for (; count > 0; --count) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        runPostedWork();
    }
}

// Only a negative result counts as missing; an empty file gives an empty string.
std::string readResource(const std::string& name) {
    std::string contents;
    return lussetBase::LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, contents) < 0
               ? "none"
               : contents;
}
