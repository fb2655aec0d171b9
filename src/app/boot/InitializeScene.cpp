/*
 * Clears away what the last session left, chooses by the launch type how the boot begins, and
 * leads to the home screen or the title menu. The way to play is a chain of callbacks: login,
 * master data, resources and sync chain, then the tutorial download or the popups, and last the
 * start of play. A step begins only when the one before it calls back. The title menu needs just
 * the login.
 */
#include "app/boot/InitializeScene.h"

#include <array>
#include <random>

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/TitleLayer.h"
#include "data/account/DataMigration.h"
#include "data/deck/UnsavedCrews.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "data/user/RestoredPurchases.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "framework/platform/RZFirebaseCloudMessaging.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "net/session/Consent.h"
#include "resources/InTutorialResourceDownloader.h"
#include "resources/ResourceController.h"
#include "resources/TinyResourceController.h"
#include "scenes/menu/TitleMenuScene.h"
#include "text/RZLanguage.h"
#include "text/day_change.h"
#include "ui/animation/After.h"
#include "ui/popup/Popup.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr std::array kCharacters{"oskarin", "brennar", "quenna", "taviro", "pellam",
                                 "tobble",  "ysolde",  "dorrit", "welloc"};
constexpr float kTouchDelay = 0.1f;

std::string randomCharacter() {
    std::random_device source;
    // The distribution includes both ends, hence the size less one: nine names give 0 to 8.
    return kCharacters[std::uniform_int_distribution<size_t>(0, kCharacters.size() - 1)(source)];
}

}  // namespace

// There may be no current scene, so that is tested before its type is read. A failure in a scene
// of type LAUNCH_AFTER_REPAIR keeps that type; after any other scene it stays
// LAUNCH_AFTER_FAILURE.
InitializeScene::InitializeScene(LAUNCH_TYPE launchType)
    // A repair that fails begins anew as one, or nobody would check the files.
    : m_launchType(launchType == BootEntry::LAUNCH_AFTER_FAILURE && current() &&
                           current()->m_launchType == BootEntry::LAUNCH_AFTER_REPAIR
                       ? BootEntry::LAUNCH_AFTER_REPAIR
                       : launchType),
      m_characterName(randomCharacter()) {}

InitializeScene::~InitializeScene() {
    // The base class would remove the children only after this body, when the textures they show
    // had already been dropped from the cache.
    removeAllChildren();
    RZSSTextureCache::removeAllTextures();
}

void InitializeScene::initScene() {
    setDeviceSleep(true);
    InTutorialResourceDownloader::getInstance().workerStop();
    ResourceController& resources = ResourceController::getInstance();
    resources.abandonUpdate();
    resources.forGood.add(RESOURCE_LOADING_FILE);
    resources.forGood.loadNow();
    // Runs on beside the title; prepareToStartGame stops it, except in a repair.
    resources.startBuildCRCCache();
    // Answers that come now would be stored among what the logout empties.
    RZHttpAgent::getInstance().forgetAll();
    // Has to come before the logout, while the player's data are still there.
    keepUnsavedCrews();
    Login::logout();
    m_areDataBroken = m_launchType == BootEntry::LAUNCH_DATA_DAMAGED;
    // A migration that was noted earlier is taken up at any launch. Its outcome replaces the value
    // set above, so even LAUNCH_DATA_DAMAGED goes on without the recovery popup if the migration
    // mode begins.
    if (m_launchType == BootEntry::LAUNCH_AFTER_MIGRATION || DataMigration::isNoted()) {
        m_areDataBroken = !DataMigration::beginMigrationMode();
    }
    // The title and the day change return and wait for a tap. A failure, a migration and a repair
    // go on to the login by themselves. Types not named here, damaged data among them, show the
    // title.
    switch (m_launchType) {
    case BootEntry::LAUNCH_DAY_CHANGED: showDayChange(); return;
    case BootEntry::LAUNCH_AFTER_FAILURE:
    case BootEntry::LAUNCH_AFTER_MIGRATION: break;
    case BootEntry::LAUNCH_AFTER_REPAIR: prepareRepair(); break;
    default: showTitle(); return;
    }
    addBackground();
    prepareToStartGame();
}

void InitializeScene::addBackground() {
    engine::Node* background =
        UtilityForLayout::safeCreateForCCSprite("loading_initial_download_bg.png");
    background->setAnchorPoint({0, 0});
    addChild(background);
}

// ---- how the boot begins ------------------------------------------------------------------------

void InitializeScene::showTitle() {
    m_title = TitleLayer::create(m_characterName, {.startGame = [this] { prepareToStartGame(); },
                                                   .openMenu = [this] { prepareToTitleMenu(); }});
    addChild(m_title);
    m_launchType == BootEntry::LAUNCH_TITLE ? m_title->play() : m_title->playShown();
    // The tap that has brought the player here is over by then.
    after(this, kTouchDelay, [this] { enableTouch(); });
}

void InitializeScene::enableTouch() {
    m_title->setTouchEnabled(true);
}

void InitializeScene::showDayChange() {
    constexpr float kWidth = 303;
    addBackground();
    // OK is the button that leads on, so the login doesn't begin before the player has read the
    // message.
    const Popup popup{
        .rows = {{rzresource::day_change::DAY_CHANGE_TITLE, PopupRow::FONT_PATTERN_13}},
        .width = kWidth,
        .buttons = {Popup::ok([this] { prepareToStartGame(); })}};
    popup.showOver(*this, TouchPriority::POPUP);
}

void InitializeScene::prepareRepair() {
    // Both stores are emptied before the login; the steps for master data and resources are told
    // later that this is a repair.
    ResourceController::getInstance().clearScenarioAllResouces();
    TinyResourceController::deleteAllCacheDirectory();
}

// ---- the way to the home screen -----------------------------------------------------------------

void InitializeScene::prepareToStartGame() {
    if (const int language = RZLanguage::getCurrentLanguage();
        language != KorvelCommon::m_default_language) {
        RZFirebaseCloudMessaging::initLanguageTopics(language,
                                                     Consent::instance().isGDPRPushSign());
    }
    // There is no title when the boot began with the day change, a failure, a migration or a
    // repair.
    if (m_title) {
        m_title->finish();
    }
    if (m_launchType != BootEntry::LAUNCH_AFTER_REPAIR) {
        ResourceController::getInstance().stopBuildCRCCache();
    }
    // The title and the overlay get the same name, picked once per scene, so the character doesn't
    // change between them.
    const bool hasCharacter = m_title || m_launchType == BootEntry::LAUNCH_AFTER_MIGRATION;
    AttentionCommunicationLayer::overwrapLayer(this, hasCharacter, m_characterName);
    // With broken data the login shows the recovery popup first and sends nothing until the player
    // has answered it.
    m_login.start(
        BootLogin::FUNC_START_GAME, [this] { startInitializeAfterLogin(); }, m_areDataBroken);
}

void InitializeScene::startInitializeAfterLogin() {
    RestoredPurchases::finish();
    const bool isRepair = m_launchType == BootEntry::LAUNCH_AFTER_REPAIR;
    // The flag is captured by value because the callbacks run after this method has returned.
    m_masterData.start(isRepair, [this, isRepair] {
        m_resources.start(isRepair, [this] { m_syncChain.start([this] { chainDone(); }); });
    });
}

void InitializeScene::chainDone() {
    // A player in the tutorial gets its download in place of the popups; both ways meet in
    // startPlay.
    if (TutorialProgress::isInTutorial()) {
        m_resources.startTutorialDownload([this] { startPlay(); });
    } else {
        m_popups.start([this] { startPlay(); });
    }
}

void InitializeScene::startPlay() {
    // Unlike in the steps before, the callback here isn't the way on: it shows the popup that asks
    // for an update.
    m_startOfPlay.start([this] { m_login.showUpgradePopup(); });
}

void InitializeScene::prepareToTitleMenu() {
    // Needs no test for null, since only the title's own menu callback leads here.
    m_title->finish();
    AttentionCommunicationLayer::overwrapLayer(this, false);
    // With this purpose the login waits neither for the picture nor for the clock and consent
    // checks.
    m_login.start(
        BootLogin::FUNC_TITLE_MENU, [this] { transitTitleMenu(); }, m_areDataBroken);
}

void InitializeScene::transitTitleMenu() {
    topScene(new TitleMenuScene);
}
