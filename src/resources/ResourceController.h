#pragma once

#include "resources/ContentResources.h"
#include "resources/HeldResources.h"
#include "resources/ResourceRemoval.h"
#include "resources/ResourceUpdate.h"
#include "resources/ScenarioResources.h"
#include "resources/ServerDocuments.h"
#include "resources/TopBanners.h"

// Everything about downloaded resources, in one place for all screens.
class ResourceController : public ContentResources,
                           public ResourceRemoval,
                           public ResourceUpdate,
                           public ScenarioResources,
                           public ServerDocuments,
                           public TopBanners {
public:
    static ResourceController& getInstance();

    // Makes the pool of attached containers, which every call of getInstance() tries until it
    // succeeds.
    bool initialize();

    // What stays readable until the game ends.
    HeldResources forGood;
    // What screens need all the time, which starts with the game's own pictures.
    static void addCommonResources(HeldResources& resources);
    // For good, once a new player's characters have been downloaded.
    void holdFacesAndVoices();
    // Takes a font out of a container and gives it a name.
    bool loadFont(const std::string& container, const std::string& fontFile,
                  const std::string& fontName);

    // Takes up the list of the last update; false when there is none.
    bool readResList();

    // The checksums of all containers, read in the background while the game boots.
    void startBuildCRCCache();
    void stopBuildCRCCache();
    void clearCRCCache();

private:
    bool m_isInitialized = false;
};
