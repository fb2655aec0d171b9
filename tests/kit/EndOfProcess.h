#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/kit/DeviceFolder.h"

// Takes these steps in a process of its own, which ends at once, whatever its threads are doing.
template <class Steps>
void expectSoundEndAfter(const Steps& steps) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // For what that process leaves behind.
    const DeviceFolder folder;
    ::setenv("TMPDIR", folder.path().c_str(), 1);
    EXPECT_EXIT(
        {
            steps();
            std::exit(0);
        },
        testing::ExitedWithCode(0), "");
    ::unsetenv("TMPDIR");
}
