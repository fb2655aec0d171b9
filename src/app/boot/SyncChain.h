#pragma once

#include <cstdint>
#include <deque>

#include "app/boot/BootStep.h"

// Brings what the home screen and the scenarios at the start need, and plays these.
class SyncChain : public BootStep {
public:
    using BootStep::BootStep;

    void start(std::function<void()> done);

private:
    void askNext(size_t index);
    void playScenarios();
    void playNext();

    std::function<void()> m_done;
    std::deque<int64_t> m_scenarios;
};
