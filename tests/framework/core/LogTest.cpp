/*
 * Hooks the log's output into a shared list to see which messages pass the level filter: at first
 * Debug is dropped and Info arrives as "4t2", its level number, tag and formatted text run
 * together.
 */
#include "framework/core/Log.h"

#include <gtest/gtest.h>

namespace {

std::vector<std::string> g_hooked;

void* recordHook(uint32_t level, const char* tag, const char* text) {
    g_hooked.push_back(std::to_string(level) + tag + text);
    return nullptr;
}

TEST(LogTest, dropsWhatIsBelowTheLevel) {
    g_hooked.clear();
    LT_independence_set_hook(recordHook);
    logMessage(LogLevel::Debug, "t", "%d", 1);
    logMessage(LogLevel::Info, "t", "%d", 2);
    // At 8 even Fatal is held back.
    LT_independence_set_log_level(8);
    logMessage(LogLevel::Fatal, "t", "%d", 3);
    LT_independence_set_log_level(4);
    LT_independence_set_hook(nullptr);
    EXPECT_EQ(g_hooked, std::vector<std::string>{"4t2"});
    EXPECT_EQ(LT_independence_call_hook(4, "t", "text"), nullptr);
}

}  // namespace
