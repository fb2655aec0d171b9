#pragma once

#include <memory>
#include <utility>

#include "framework/core/Artillery.h"
#include "framework/platform/MainThread.h"

// Runs the work on a thread of its own and hands what it answers to the main thread. Whoever may be
// gone by then lets the second function hold a weak pointer.
template <class Work, class Then>
void runInBackground(Work work, Then then) {
    auto job = [work = std::move(work), then = std::move(then)] {
        auto answer = std::make_shared<decltype(work())>(work());
        postToMainThread([answer = std::move(answer), then] { then(std::move(*answer)); });
    };
    if (lussetBase::Threading::Artillery::runImmediate(job) < 0) {
        job();
    }
}
