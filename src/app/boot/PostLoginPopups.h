#pragma once

#include "app/boot/BootStep.h"

// Shows what came in while the player was away: stamps, results, rewards.
class PostLoginPopups : public BootStep {
public:
    using BootStep::BootStep;

    void start(std::function<void()> done);

private:
    void showResults();
    void end();

    std::function<void()> m_done;
};
