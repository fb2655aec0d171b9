#pragma once

#include "app/boot/BootStep.h"
#include "app/boot/GameResources.h"
#include "resources/ResourceUpdate.h"

namespace engine {
class Node;
}
class ResourceDownloadingLayer;

// Fetches the pictures and sounds that the device lacks, once the player agrees, and attaches them.
class ResourceStep : public BootStep {
public:
    using BootStep::BootStep;

    void start(bool isRepair, std::function<void()> done);
    // Downloads the rest behind a new player's back while he goes through the tutorial, and tells
    // him so.
    void startTutorialDownload(std::function<void()> done);

private:
    void check(const ResourceUpdate::CheckDelegate& checked, const ResourceSelection& selection);
    void poll(std::function<void()> step);
    void endPoll();
    void tutorialChecked(ResourceUpdate::UpdateCheckCallbackMessage* message);
    void announceTutorialDownload(int64_t size);
    void checked(ResourceUpdate::UpdateCheckCallbackMessage* message);
    void confirm(int64_t size);
    void download();
    void showProgress();
    void downloaded();
    void attach();

    std::function<void()> m_done;
    GameResources m_resources;
    bool m_isRepair = false;
    // Children of the overlay.
    engine::Node* m_poll = nullptr;
    ResourceDownloadingLayer* m_progress = nullptr;
};
