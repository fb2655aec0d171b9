/*
 * Decides which scene follows the boot. A player in the tutorial may be sent back to its early
 * lessons; others may resume an interrupted session or be led to the festival stocks. These ways
 * meet in checkVersion(), which either reports an outdated app or leaves. A scene chosen on the
 * way waits in m_next, and without one the tutorial or the home screen is created.
 */
#include "app/boot/StartOfPlay.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BackupRecoveryLayer.h"
#include "data/festival/FestivalStocks.h"
#include "data/start/AppVersion.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "db/models/user/TutorialModel.h"
#include "engine/TextureCache.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/WeakPointer.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "resources/ResourceController.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/great_feast_stocklist.h"
#include "text/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/scene/ScreenEntries.h"

void StartOfPlay::start(std::function<void()> outdated) {
    m_outdated = std::move(outdated);
    if (TutorialProgress::isInTutorial()) {
        beginTutorial();
        return;
    }
    const bool isStockFull = FestivalStocks::getInstance().mustChoose(Login::getServerTime());
    // The callback may run while create() is still at work, before recovery has a value. The
    // shared flag records that, and a layer that has already ended is not added to the overlay.
    const auto hasEnded = std::make_shared<bool>(false);
    BackupRecoveryLayer* const recovery = BackupRecoveryLayer::create(
        [this, hasEnded](RZSceneBase* next) {
            *hasEnded = true;
            // m_next takes over the reference that comes with the scene and holds it during the
            // version check.
            m_next = engine::Ref<RZSceneBase>::adopt(next);
            checkVersion();
        },
        isStockFull,
        [this](bool isAsking) {
            isAsking ? overlay()->hideLoadingAnim() : overlay()->showLoadingAnim();
        });
    // The layer was told about full stocks when it was created, so the separate notice is for the
    // case without a layer.
    if (recovery) {
        if (!*hasEnded) {
            overlay()->addChild(recovery, 1);
        }
    } else if (isStockFull) {
        leadToStocks();
    } else {
        checkVersion();
    }
}

// Lessons of another version of the game may not fit what the player has seen. What he has won or
// drawn stays his.
void StartOfPlay::beginTutorial() {
    namespace text = rzresource::initialize;
    constexpr int kLargeDownload = 106;
    constexpr int kFirstStep = 2;
    TutorialModel row = TutorialModel::getRow();
    // The old version is copied first, because the row is then stored with the current one. A
    // further start with the same version therefore doesn't restart the lessons.
    const std::string version = row.appVersion;
    row.appVersion = KorvelCommon::m_application_version;
    row.update();
    // The lessons restart for a known, different version and a progress from 3 to 105. At 50 the
    // player goes back to 2; at 2 or 106 the progress stays as it is.
    if (version.empty() || version == KorvelCommon::m_application_version ||
        TutorialProgress::get() <= kFirstStep || TutorialProgress::get() >= kLargeDownload) {
        checkVersion();
        return;
    }
    TutorialProgress::set(kFirstStep);
    overlay()->showNotice({.title = text::TUTORIAL_RESTART,
                           .rows = {PopupRow::boxed(std::string(text::TUTORIAL_RESTART_1.get()) +
                                                    "\n" + text::TUTORIAL_RESTART_2.get() + "\n" +
                                                    text::TUTORIAL_RESTART_3.get())},
                           .buttons = {Popup::ok(whileAlive(this, [this] { checkVersion(); }))}});
}

void StartOfPlay::leadToStocks() {
    namespace text = rzresource::great_feast_stocklist;
    // Noted before the notice is shown, not when the player presses the button.
    FestivalStocks::getInstance().noteToldToChoose();
    const auto goOn = whileAlive(this, [this] {
        m_next =
            engine::Ref<RZSceneBase>::adopt(ScreenEntries::festivalStocks.create(StockUse::Choose));
        checkVersion();
    });
    overlay()->showNotice(
        {.rows = {PopupRow::boxed(std::string(text::MESSAGE_POPUP_STOCK_COUNT_LIMIT_TEXT) + "\n\n" +
                                  text::MESSAGE_POPUP_MOVE_SCENE_TEXT.get())},
         .buttons = {Popup::ok(goOn)}});
}

// A new version may have come out while all that was fetched.
void StartOfPlay::checkVersion() {
    // Both outcomes end this step: m_outdated takes over, or the next scene is entered.
    ask(AppVersion::fetch, [this] { AppVersion::get().needsUpdate ? m_outdated() : leave(); });
}

void StartOfPlay::leave() {
    ResourceController::getInstance().clearCRCCache();
    RZSceneBase* next = m_next;
    if (next) {
        // Clearing m_next gives up its reference. The extra retain keeps the scene alive until
        // topScene() gets it, with a reference to hand over as for a newly created scene.
        next->retain();
        m_next = nullptr;
    } else {
        if (TutorialProgress::isInTutorial()) {
            next = ScreenEntries::tutorial.create();
        }
        // Covers a player past the tutorial as well as a tutorial entry that yields no scene.
        if (!next) {
            next = ScreenEntries::home.create(ScreenEntries::CREATE_FROM_LOGIN);
        }
    }
    m_scene.topScene(next);
}
