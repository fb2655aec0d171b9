/*
 * Formats a message once, hands it to the hook and then writes it to standard error. The settings
 * are atomics, so they may change while other threads log.
 */
#include "framework/core/Log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>

namespace {

constexpr uint32_t kFlagBit = 0x80000000;
constexpr size_t kMessageSize = 1024;

std::atomic<uint32_t> g_level{4};
std::atomic<uint32_t> g_libraryLevel{8 | kFlagBit};
std::atomic<LogHook> g_hook{nullptr};

void writeDeviceLog(uint32_t level, const char* tag, const char* text) {
    // Indexed by level: 4 gives I, and 0 and 1 share the V of level 2.
    static constexpr char kLetters[] = "VVVDIWEF";
    std::fprintf(stderr, "%c/%s: %s\n", level <= 7 ? kLetters[level] : '?', tag, text);
}

}  // namespace

void logMessage(LogLevel logLevel, const char* tag, const char* format, ...) {
    const auto level = static_cast<uint32_t>(logLevel);
    if (g_level > level) {
        return;
    }
    char text[kMessageSize];
    va_list arguments;
    va_start(arguments, format);
    // Longer messages are cut to 1023 characters and the closing zero.
    std::vsnprintf(text, sizeof(text), format, arguments);
    va_end(arguments);
    LT_independence_call_hook(level, tag, text);
    // Asked again because the hook may have raised the level meanwhile.
    if (g_level <= level) {
        writeDeviceLog(level, tag, text);
    }
}

uint32_t LT_independence_get_log_level() {
    return g_level;
}

void LT_independence_set_log_level(uint32_t level) {
    g_level = level;
}

uint32_t LT_independence_get_library_log_level() {
    return g_libraryLevel;
}

void LT_independence_set_library_log_level(uint32_t level) {
    // The flag bit is always set, so setting 4 reads back as 0x80000004.
    g_libraryLevel = level | kFlagBit;
}

void LT_independence_set_hook(LogHook hook) {
    g_hook = hook;
}

void* LT_independence_call_hook(uint32_t level, const char* tag, const char* text) {
    const LogHook hook = g_hook;
    return hook ? hook(level, tag, text) : nullptr;
}
