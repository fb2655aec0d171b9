/*
 * Runs startAgain once per process, in one folder that all instances share, and gives each
 * instance its own copy of what that start left there.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "tests/kit/DeviceFolder.h"
#include "tests/road/InterruptedStart.h"

// The device of somebody who has been home before.
struct UsedDevice : DeviceFolder {
    UsedDevice() {
        namespace fs = std::filesystem;
        static const DeviceFolder first;
        static const std::string fault = startAgain(first.path());
        EXPECT_EQ(fault, "");
        fs::copy(first.path(), path(),
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    }
};
