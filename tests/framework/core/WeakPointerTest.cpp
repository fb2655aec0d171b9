/*
 * Checks callbacks that must not reach a target that is gone. FastDelegate1 binds an object and a
 * method, while whileAlive wraps any callable, for a WeakTarget as well as for an object held by
 * shared_ptr.
 */
#include "framework/core/WeakPointer.h"

#include <gtest/gtest.h>

#include "framework/core/FastDelegate.h"

namespace {

struct Screen : WeakTarget {
    int sum = 0;
    virtual void add(int value) { sum += value; }
    void subtract(int value) { sum -= value; }
    virtual ~Screen() = default;
};

struct LargeScreen : Screen {
    void add(int value) override { sum += 10 * value; }
};

TEST(FastDelegateTest, callsTheObjectAndComparesEqual) {
    LargeScreen screen;
    const FastDelegate1<int> add(&screen, &Screen::add);
    add(2);
    // The pointer names Screen::add, but the call is virtual and reaches LargeScreen: 10 * 2.
    EXPECT_EQ(screen.sum, 20);
    EXPECT_TRUE(add == FastDelegate1<int>(&screen, &Screen::add));
    EXPECT_FALSE(add == FastDelegate1<int>(&screen, &Screen::subtract));
    // An empty delegate may be called and does nothing.
    FastDelegate1<int>()(1);
}

TEST(FastDelegateTest, doesNothingOnceItsTargetIsGone) {
    auto screen = std::make_unique<Screen>();
    const FastDelegate1<int> add(screen.get(), &Screen::add);
    EXPECT_TRUE(add);
    screen.reset();
    EXPECT_FALSE(add);
    add(1);
}

TEST(WhileAliveTest, callsOnlyForATargetThatIsThere) {
    auto screen = std::make_unique<Screen>();
    int calls = 0;
    const std::function<void()> weak = whileAlive(screen.get(), [&calls] { ++calls; });
    weak();
    screen.reset();
    weak();
    EXPECT_EQ(calls, 1);

    struct Download : std::enable_shared_from_this<Download> {
        int sum = 0;
    };
    auto download = std::make_shared<Download>();
    int sum = 0;
    const std::function<void(int)> shared =
        whileAlive(download.get(), [&, self = download.get()](int value) {
            // It lives until the call returns.
            download.reset();
            sum = self->sum += value;
        });
    shared(3);
    // The first call dropped the last outside reference, so this one finds no target and the sum
    // stays 3.
    shared(4);
    EXPECT_EQ(sum, 3);
}

}  // namespace
