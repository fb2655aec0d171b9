/*
 * Checks that postToMainThread() puts work off until the main thread gets to it, whether the
 * phone's loop or runPostedWork() runs it.
 */
#include "framework/platform/MainThread.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "tests/kit/TestPhone.h"

namespace {

TEST(MainThreadTest, bringsResultsOfAWorkerBackInOrder) {
    Phone& phone = testPhone();
    std::vector<int> arrived;
    std::thread::id thread;
    std::thread worker([&] {
        for (int i = 0; i < 100; ++i) {
            postToMainThread([&, i] {
                arrived.push_back(i);
                thread = std::this_thread::get_id();
            });
        }
    });
    worker.join();
    // The worker has ended and all 100 posts are made, yet nothing may run before the phone does.
    EXPECT_TRUE(arrived.empty());
    EXPECT_TRUE(phone.runUntil([&] { return arrived.size() == 100; }, 10));
    EXPECT_TRUE(std::is_sorted(arrived.begin(), arrived.end()));
    EXPECT_EQ(thread, std::this_thread::get_id());
}

TEST(MainThreadTest, keepsPostedWorkWithoutAJavaMachine) {
    // In this style the death test starts the program afresh for its child, so no phone from
    // another test exists there.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto postWithoutJava = [] {
        int sum = 0;
        postToMainThread([&] { sum += 1; });
        std::thread([&] { postToMainThread([&] { sum += 2; }); }).join();
        // Neither post may run at once. Afterwards 1 + 2 = 3 shows that both ran.
        const bool isPosted = sum == 0;
        runPostedWork();
        std::exit(isPosted && sum == 3 ? 0 : 1);
    };
    EXPECT_EXIT(postWithoutJava(), testing::ExitedWithCode(0), "");
}

}  // namespace
