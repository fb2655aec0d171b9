#pragma once

#include "app/boot/BootStep.h"
#include "resources/ResourceUpdate.h"

namespace engine {
class Node;
}
class RZLoadingPopup;

// Fetches the pictures and sounds that the device lacks, once the player agrees, and attaches them.
class ResourceStep : public BootStep {
public:
    using BootStep::BootStep;

    void start(bool isRepair, std::function<void()> done);

private:
    void continueCheck();
    void checked(ResourceUpdate::UpdateCheckCallbackMessage* message);
    void confirm(int64_t size);
    void download();
    void showProgress();
    void attach();
    void attachSounds();
    void finish() { m_done(); }

    std::function<void()> m_done;
    bool m_isRepair = false;
    // Children of the overlay.
    engine::Node* m_poll = nullptr;
    RZLoadingPopup* m_progress = nullptr;
};
