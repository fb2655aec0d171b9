#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"

// What the player currently needs of the resources that come with each character and quest.
struct NeededResources {
    std::vector<int64_t> characterIds;
    std::vector<std::string> questMapPrefixes;
};

// Deletes downloaded resources a few at a time, so that a screen can show how it gets on.
class ResourceRemoval {
public:
    struct ClearResourcesCallbackMessage {
        bool finished;
    };
    using ClearDelegate = FastDelegate1<ClearResourcesCallbackMessage*>;

    static bool isDownloaded();
    static bool isMasterDownloaded();

    // ---- everything, one file with each removeResource() ----
    void initRemoveAll();
    int getRemoveResourceCount() const { return static_cast<int>(m_removeList.size()); }
    // False when nothing was left.
    bool removeResource();

    // ---- what a player who saves space doesn't need ----
    static void clearNeedlessResourceBySmallCapacityMode(const NeededResources& needed);
    // Deletes nothing yet.
    void clearNeedlessResourceBySmallCapacityMode(const NeededResources& needed,
                                                  const ClearDelegate& delegate);
    // Deletes up to so many files; false when that was the last.
    bool clearResources(int count);
    void getClearProgress(int* cleared, int* total) const;

private:
    void tellClearDelegate(bool isFinished) const;

    std::deque<std::string> m_removeList;
    std::deque<std::string> m_clearList;
    int m_clearTotal = 0;
    ClearDelegate m_clearDelegate;
};
