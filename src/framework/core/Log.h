#pragma once

#include <cstdint>

// Priorities of the device log. The application raises the level to 8, which silences all of them.
enum class LogLevel : uint32_t { Verbose = 2, Debug, Info, Warning, Error, Fatal };

// The one way to log: the message goes to the hook, if any, and to the device log. Nothing secret,
// and no bodies of requests or replies.
void logMessage(LogLevel level, const char* tag, const char* format, ...)
    __attribute__((format(printf, 3, 4)));

extern "C" {
using LogHook = void* (*)(uint32_t level, const char* tag, const char* text);

uint32_t LT_independence_get_log_level();
void LT_independence_set_log_level(uint32_t level);
uint32_t LT_independence_get_library_log_level();
void LT_independence_set_library_log_level(uint32_t level);
void LT_independence_set_hook(LogHook hook);
void* LT_independence_call_hook(uint32_t level, const char* tag, const char* text);
}
