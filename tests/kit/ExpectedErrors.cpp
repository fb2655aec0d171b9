/*
 * Collects errors from the log through a hook and turns them into failures of the running test. An
 * error is held against the expected parts at the moment it is written, so an ExpectedErrors has
 * to live by then. One lock guards both lists, as log lines can come from several threads.
 */
#include "tests/kit/ExpectedErrors.h"

#include <gmock/gmock.h>

#include <mutex>

#include "framework/core/Log.h"

namespace {

std::mutex g_mutex;
// A multiset, since two living objects may expect the same part.
std::multiset<std::string> g_expected;
std::vector<std::string> g_errors;

void* noteError(uint32_t level, const char* tag, const char* text) {
    if (level >= static_cast<uint32_t>(LogLevel::Error)) {
        const std::string error = std::string(tag) + ": " + text;
        const std::lock_guard lock(g_mutex);
        // Tag and text are searched as one string; an empty part is found in each.
        if (std::ranges::none_of(g_expected, [&error](const std::string& part) {
                return error.find(part) != std::string::npos;
            })) {
            g_errors.push_back(error);
        }
    }
    return nullptr;
}

void failByErrors() {
    const std::lock_guard lock(g_mutex);
    // Emptied while reading, so that no error is reported twice.
    for (const std::string& error : std::exchange(g_errors, {})) {
        ADD_FAILURE() << "unexpected in the log: " << error;
    }
}

class ErrorWatch : public testing::EmptyTestEventListener {
    // Anew each time, as tests put in hooks of their own.
    void OnTestStart(const testing::TestInfo&) override { LT_independence_set_hook(noteError); }
    void OnTestEnd(const testing::TestInfo&) override { failByErrors(); }
};

}  // namespace

ExpectedErrors::ExpectedErrors(std::string part) : m_part(std::move(part)) {
    const std::lock_guard lock(g_mutex);
    g_expected.insert(m_part);
}

ExpectedErrors::~ExpectedErrors() {
    const std::lock_guard lock(g_mutex);
    // Erases by iterator to remove one entry; by value it would take those of other objects too.
    g_expected.erase(g_expected.find(m_part));
}

void watchErrors() {
    // The list of listeners takes ownership of the watch.
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorWatch);
}

bool hasTestFailed() {
    failByErrors();
    return testing::Test::HasFailure();
}
