#include "app/boot/ResourceStep.h"

#include <array>
#include "app/boot/AttentionCommunicationLayer.h"
#include "data/ResourceNeeds.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "framework/platform/LTAppPlatform.h"
#include "resources/ResourceController.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/WatchedDownload.h"
#include "ui/popup/NoticePopup.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"

namespace {

ResourceSelection wantedResources() {
    if (TutorialProgress::isInTutorial()) {
        return {.subType = SUB_TYPE_TUTORIAL, .contentIdCheckMode = CONTENT_ID_CHECK_INCLUDE};
    }
    // Other screens fetch these when they need them.
    return {.ignoreTypes = {RESOURCE_CHARACTER_SD, RESOURCE_CHARACTER_PICTURES, RESOURCE_QUEST_MAP,
                            RESOURCE_CHARACTER_SKILL, RESOURCE_CHARACTERS, RESOURCE_COLLECTION_GET,
                            RESOURCE_COLLECTION_BASE, RESOURCE_CHARACTER_IMMERSIVE_ILLUST}};
}

std::string sizeText(int64_t bytes) {
    constexpr uint32_t kStorage = 0x80000000;
    const int64_t free = lussetBase::LTAppPlatform::instance()->getDiskFreeSpace(
        kStorage, lussetBase::LTAppPlatform::SIZE_UNIT_MB);
    return UtilityForKorvel::convertFileSizeStringWithUnit(bytes) +
           formatText(rzresource::initialize::DEVICE_FREE_SIZE.get(), free);
}

}  // namespace

void ResourceStep::start(bool isRepair, std::function<void()> done) {
    m_isRepair = isRepair;
    m_done = std::move(done);
    ResourceController::getInstance().startUpdateCheck({this, &ResourceStep::checked}, isRepair,
                                                       wantedResources());
    m_poll = engine::Node::create();
    m_poll->runAction(engine::RepeatForever::create(
        engine::Call::create(whileAlive(this, [this] { continueCheck(); }))));
    overlay()->addChild(m_poll);
}

void ResourceStep::continueCheck() {
    ResourceController::getInstance().continueUpdateCheck();
}

void ResourceStep::checked(ResourceUpdate::UpdateCheckCallbackMessage* message) {
    m_poll->removeFromParent();
    m_poll = nullptr;
    if (!UserConfigModel::loadSetting("user_config_data_all_cache", true)) {
        ResourceController::clearNeedlessResourceBySmallCapacityMode(findNeededResources());
    }
    message->needUpdate ? confirm(message->totalSize) : attach();
}

void ResourceStep::confirm(int64_t size) {
    using namespace rzresource::initialize;
    const auto agree = [this] {
        SoundManager::playTapSE();
        overlay()->closeNotice();
        download();
    };
    overlay()->showNotice(
        NoticePopup{.title = DOWNLOAD_CONFIRM,
                    .message = formatText(UPDATED_RESOURCE_FOUND.get(), sizeText(size)),
                    .buttons = {{.label = rzresource::common::OK_STR}},
                    .action = agree}
            .create(),
        agree);
}

void ResourceStep::download() {
    WatchedDownload* const download = WatchedDownload::create(
        {.selection = wantedResources(), .isValidated = m_isRepair, .isMultiThread = true},
        {.started = [this](int64_t) { showProgress(); },
         .progressed =
             [this](int percentage, int) {
                 m_progress->setProgressPercentage(static_cast<float>(percentage));
             },
         .interrupted = [this] { m_progress->setVisible(false); },
         .resumed = [this] { m_progress->setVisible(true); },
         .finished =
             [this] {
                 if (m_progress) {
                     m_progress->removeFromParent();
                     m_progress = nullptr;
                     overlay()->showLoadingAnim();
                 }
                 attach();
             }});
    overlay()->addChild(download, 2);
}

void ResourceStep::showProgress() {
    if (!m_progress) {
        overlay()->hideLoadingAnim();
        m_progress = RZLoadingPopup::createForAllDownload();
        m_progress->setPosition(UtilityForKorvel::getGameWindowCenter());
        overlay()->addChild(m_progress, 1);
        UIAnimation::showPopup(m_progress);
    }
}

void ResourceStep::attach() {
    ResourceController& controller = ResourceController::getInstance();
    ResourceController::addCommonResources(controller.forGood);
    controller.forGood.load({this, &ResourceStep::attachSounds});
}

void ResourceStep::attachSounds() {
    RZAppConfig::refresh();
    const bool hasKit = RZAppConfig::getInstance().enableCri;
    const auto engine = hasKit ? SoundManager::ENGINE_KIT : SoundManager::ENGINE_DEVICE;
    SoundManager::saveSoundEngine(engine);
    HeldResources& resources = ResourceController::getInstance().forGood;
    constexpr std::array OF_THE_KIT = {RESOURCE_KIT_SE, RESOURCE_KIT_BGM, RESOURCE_KIT_VOICE};
    constexpr std::array OF_THE_DEVICE = {RESOURCE_SE, RESOURCE_BGM, RESOURCE_VOICE};
    for (const RESOURCE_TYPE type : hasKit ? OF_THE_KIT : OF_THE_DEVICE) {
        resources.add(type);
    }
    if (SoundManager::activeEngine() != engine) {
        SoundManager::restart();
    }
    resources.load({this, &ResourceStep::finish});
}
