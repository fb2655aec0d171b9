#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/Layer.h"
#include "resources/HeldResources.h"

class RZLoadingPopup;
class RZTouchStopLayer;
class WatchedDownload;

// The gate before a part of the game whose resources may be missing on the device: downloads them
// while the player waits. Whoever only wants them to be there calls loadResources().
class ResourceUpdateLayer : public engine::Layer {
public:
    struct Options {
        // Downloads behind the player's back until he has to wait for it: showDownloadLayer().
        bool isHidden = false;
        bool isMultiThread = false;
        // For databases: a damaged one is downloaded again.
        bool isValidated = false;
        // With RESOURCE_QUEST, whose ids are characters: the lands that are seen, too.
        std::vector<std::string> questMapPrefixes = {};
    };

    // "done" is called once, when nothing is missing any more; the gate has gone by then. Without
    // ids nothing can be missing, except for types that have none.
    static ResourceUpdateLayer* create(RESOURCE_TYPE type, const std::vector<int64_t>& contentIds,
                                       std::function<void()> done, const Options& options);
    static ResourceUpdateLayer* create(RESOURCE_TYPE type, const std::vector<int64_t>& contentIds,
                                       std::function<void()> done) {
        return create(type, contentIds, std::move(done), Options());
    }

    bool init(RESOURCE_TYPE type, const std::vector<int64_t>& contentIds,
              std::function<void()> done, const Options& options);
    using Layer::init;

    // Keeps touches and the back key away from now on, and soon says why.
    void showDownloadLayer();

    void keyBackClicked() override;

private:
    void finish();
    void finishLater(float) { finish(); }
    void delayIsOver(float);
    void showPopup();
    void hidePopup();

    std::function<void()> m_done;
    int64_t m_size = 0;
    bool m_isDownloading = false;
    bool m_isDelayOver = false;
    int m_percentage = 0;
    // Children.
    WatchedDownload* m_download = nullptr;
    RZTouchStopLayer* m_blocker = nullptr;
    RZLoadingPopup* m_popup = nullptr;
};

// Downloads what the device lacks of these, over the screen, and makes all of it readable. "done"
// is called once, whether or not all could be had.
void loadResources(engine::Node* screen, HeldResources& resources, RESOURCE_TYPE type,
                   const std::vector<int64_t>& contentIds, const FastDelegate0& done);
