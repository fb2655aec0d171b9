/*
 * Loads in two rounds, each of which calls the next step when it is through: first the common
 * resources, then the sounds of one engine. The settings that choose the engine are read between
 * the two.
 */
#include "app/boot/GameResources.h"

#include <array>

#include "db/models/RZAppConfig.h"
#include "resources/ResourceController.h"
#include "sound/SoundManager.h"

ResourceSelection GameResources::all() {
    return {.ignoreTypes = {RESOURCE_CHARACTER_SD, RESOURCE_CHARACTER_PICTURES, RESOURCE_QUEST_MAP,
                            RESOURCE_CHARACTER_SKILL, RESOURCE_CHARACTERS, RESOURCE_COLLECTION_GET,
                            RESOURCE_COLLECTION_BASE, RESOURCE_CHARACTER_IMMERSIVE_ILLUST}};
}

void GameResources::attach(std::function<void()> done) {
    m_done = std::move(done);
    ResourceController& controller = ResourceController::getInstance();
    ResourceController::addCommonResources(controller.forGood);
    controller.forGood.load({this, &GameResources::attachSounds});
}

void GameResources::attachSounds() {
    ResourceController::getInstance().readScenarioResourceSizeList();
    // Has to come before enableCri is read, or the choice would rest on the earlier settings.
    RZAppConfig::refresh();
    const bool hasKit = RZAppConfig::getInstance().enableCri;
    const auto engine = hasKit ? SoundManager::ENGINE_KIT : SoundManager::ENGINE_DEVICE;
    SoundManager::saveSoundEngine(engine);
    HeldResources& resources = ResourceController::getInstance().forGood;
    constexpr std::array OF_THE_KIT = {RESOURCE_KIT_SE, RESOURCE_KIT_BGM, RESOURCE_KIT_VOICE};
    constexpr std::array OF_THE_DEVICE = {RESOURCE_SE, RESOURCE_BGM, RESOURCE_VOICE};
    // Both arrays must have the same length, or the two branches would differ in type and not
    // compile.
    for (const RESOURCE_TYPE type : hasKit ? OF_THE_KIT : OF_THE_DEVICE) {
        resources.add(type);
    }
    // restart takes no engine, so the choice is saved before it. An engine that already runs is
    // left alone.
    if (SoundManager::activeEngine() != engine) {
        SoundManager::restart();
    }
    resources.load({this, &GameResources::finish});
}
