/*
 * Ties the resource classes together as one object and adds what concerns them all: the pool of
 * attached containers, common and permanent holdings, fonts and the list of the last update. The
 * pool comes first, so getInstance() tries to set it up before it hands the object out, and hands
 * it out even when that fails. The checksum functions pass straight on to ContainerCRCCache.
 */
#include "resources/ResourceController.h"

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/LussetKey.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/LTFontLoader.h"
#include "framework/core/LTStorage.h"
#include "framework/core/SafeFile.h"
#include "resources/ContainerCRCCache.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"

using lussetBase::LTStorage;
using lussetBase::Data::LT159::LussetKey;
using lussetBase::util::GlobalNtyPool;
namespace GNP = lussetBase::util::GNP;

ResourceController& ResourceController::getInstance() {
    // Never destroyed, as the engine whose pictures it would drop may have gone before.
    static ResourceController& controller = *new ResourceController;
    if (!controller.m_isInitialized) {
        controller.initialize();
    }
    return controller;
}

bool ResourceController::initialize() {
    const LussetKey key(KorvelCommon::m_res_enc_key);
    // A key without a context never reaches the pool, and a negative result from the pool counts
    // as failure.
    m_isInitialized = key.context && GlobalNtyPool::initalize(&key) >= 0;
    if (m_isInitialized) {
        // Both clean-ups wait for the pool, as the purge works on it. A failed attempt skips them
        // and the first successful one makes up for that.
        GlobalNtyPool::purgeLocalCacheAll(nullptr, GNP::PURGE_COPIES | GNP::PURGE_TITLES);
        removeLeftovers(ContainerStore::folder("/"));
    }
    return m_isInitialized;
}

void ResourceController::addCommonResources(HeldResources& resources) {
    constexpr int64_t kEveryEvent = 0;
    for (const RESOURCE_TYPE type :
         {RESOURCE_MAIN_FILE, RESOURCE_BANNER, RESOURCE_CHARACTER_FACE, RESOURCE_SCENARIO,
          RESOURCE_SHIP, RESOURCE_WORLD_MAP, RESOURCE_VE, RESOURCE_UI, RESOURCE_CAMPAIGN,
          RESOURCE_BUR_RIN, RESOURCE_APP_INFO, RESOURCE_TEAM_SKILL, RESOURCE_COLOSSEUM,
          RESOURCE_MAP_GAME, RESOURCE_POTENTIAL_SKILL}) {
        resources.add(type);
    }
    // Events take a second argument, so they can't go through the loop.
    resources.add(RESOURCE_EVENT, kEveryEvent);
}

void ResourceController::holdFacesAndVoices() {
    forGood.add(RESOURCE_CHARACTER_FACE);
    forGood.add(RESOURCE_KIT_VOICE);
    forGood.loadNow();
}

bool ResourceController::loadFont(const std::string& container, const std::string& fontFile,
                                  const std::string& fontName) {
    std::string path;
    // The order matters: the lookup by name comes after the container is attached, and it fills in
    // the path that the font loader reads. The first failure ends the chain, but a container
    // attached by then is not detached here.
    return ContainerStore::attach(container) &&
           LTStorage::lookupFilePath(fontFile, lussetBase::STORAGE_READ, path) >= 0 &&
           lussetBase::LTFontLoader::getImp()->load(path, fontName) >= 0;
}

bool ResourceController::readResList() {
    // Read into a local first, so that a failure leaves ResList::current as it was.
    auto list = ResList::read(ContainerStore::folder(KorvelCommon::m_res_list_file));
    if (!list) {
        return false;
    }
    ResList::current = std::move(list);
    return true;
}

void ResourceController::startBuildCRCCache() {
    ContainerCRCCache::getInstance().startBuildCache(
        ContainerStore::folder(KorvelCommon::m_res_cache_dir));
}

void ResourceController::stopBuildCRCCache() {
    ContainerCRCCache::getInstance().stopBuildCache();
}

void ResourceController::clearCRCCache() {
    ContainerCRCCache::getInstance().resetCache();
}
