#pragma once

#include "app/boot/BootStep.h"

// Shows what came in while the player was away, one after the other.
class PostLoginPopups : public BootStep {
public:
    using BootStep::BootStep;

    void start(std::function<void()> done);

private:
    void showFrom(size_t index);

    std::function<void()> m_done;
    bool m_hasMusic = false;  // once there is something to show
};
