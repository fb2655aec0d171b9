#pragma once

#include "resources/ContentResources.h"
#include "resources/ResourceRemoval.h"
#include "resources/ResourceUpdate.h"

// Everything about downloaded resources, in one place for all screens.
class ResourceController : public ContentResources, public ResourceRemoval, public ResourceUpdate {
public:
    static ResourceController& getInstance();

    // Makes the pool of attached containers, which every call of getInstance() tries until it
    // succeeds.
    bool initialize();

    // Takes up the list of the last update; false when there is none.
    bool readResList();

    // The checksums of all containers, read in the background while the game boots.
    void startBuildCRCCache();
    void stopBuildCRCCache();
    void clearCRCCache();

private:
    bool m_isInitialized = false;
};
