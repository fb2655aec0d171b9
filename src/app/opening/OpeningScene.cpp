/*
 * Leads from the opened stores through terms and consent to the movie, and from there to the next
 * scene. goOn() picks the step by what the device holds, and the callback of each step calls the
 * next one. The permission check runs beside this chain; both end in playOpeningA(), where the
 * first to arrive lowers m_isWaitingForPermission and the second starts the movie. m_state keeps
 * the movie and the departure from happening twice and lets a tap count only during the movie.
 */
#include "app/opening/OpeningScene.h"

#include "app/opening/TermsPopup.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/Attribution.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "net/Faq.h"
#include "net/http/HttpStatus.h"
#include "net/session/Consent.h"
#include "net/session/DeviceUniqueKey.h"
#include "resources/ResourceController.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/opening.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/FreeSpace.h"
#include "ui/popup/NoticePopup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/popup/RZConsentModulePopup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/BootEntry.h"

using lussetBase::Device::LTPermission;

namespace {

enum Tag { TAG_MOVIE, TAG_TERMS, TAG_BROKEN_DATA, TAG_CONSENT };
enum BrokenDataButton { BUTTON_RECOVER, BUTTON_SUPPORT, BUTTON_RETRY };

// Above the popups, which are added at 0.
constexpr int kMovieZOrder = 1000;

}  // namespace

OpeningScene::~OpeningScene() {
    // The base class would remove the children only after this body, when the textures that they
    // may still draw with had already been dropped.
    removeAllChildren();
    RZSSTextureCache::removeAllTextures();
}

void OpeningScene::initScene() {
    // Opened first but judged last: goOn() may put up a popup at once, and by then the font and
    // the opening file have been asked for.
    const LocalStores::State stores = LocalStores::open();
    // The callback holds nothing of this scene, so the id may also arrive when the scene is gone.
    Attribution::requestAdvertisingId(
        [](const std::string& id) { UserDataManager::getInstance().advertisingId = id; });
    RZLanguage::setCurrentLanguage(RZLanguage::getCurrentLanguage());
    ResourceController& resources = ResourceController::getInstance();
    resources.loadFont(KorvelCommon::m_enced_font_file, KorvelCommon::m_font_normal_fname,
                       KorvelCommon::m_font_normal);
    resources.forGood.add(RESOURCE_OPENING_FILE);
    resources.forGood.loadNow();
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    // Has to come before goOn(), so that the flag is up when the chain reaches playOpeningA();
    // otherwise the movie would start over the permission dialog.
    askForPermission();
    goOn(stores);
}

void OpeningScene::keyBackClickedForScene() {
    BackKeyNotAvailableToastDisplay::getInstance()->show();
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

// ---- the permission to notify -------------------------------------------------------------------

void OpeningScene::askForPermission() {
    LTPermission* permission = LTPermission::getInstance();
    if (permission->isNeedCheckNotificationPermission()) {
        // Raised before the check starts, so that even an immediate answer finds it.
        m_isWaitingForPermission = true;
        permission->listener = this;
        permission->checkPermission(LTPermission::kNotifications);
    }
}

void OpeningScene::resultCheckPermission(int result) {
    // Each path through the three answers ends in one call of playOpeningA(). The player is asked
    // only if the result isn't 0 and no rationale is due.
    if (result == 0) {
        playOpeningA();
    } else {
        LTPermission::getInstance()->shouldShowRequestPermissionRationale(
            LTPermission::kNotifications);
    }
}

void OpeningScene::resultShouldShowRequestPermissionRationale(bool shouldShow) {
    if (shouldShow) {
        playOpeningA();
    } else {
        LTPermission::getInstance()->requestPermission(LTPermission::kNotifications);
    }
}

void OpeningScene::resultRequestPermission(bool) {
    // A refusal counts like a consent here: the movie waits for the answer, not for the
    // permission.
    playOpeningA();
}

// ---- what the device keeps ----------------------------------------------------------------------

void OpeningScene::goOn(LocalStores::State stores) {
    if (stores != LocalStores::State::Ready) {
        showBrokenData(stores);
    } else if (UserConditionModel::isShowedRiyoukiyaku() && DeviceUniqueKey::get() != "") {
        checkConsentVersion();
    } else {
        showTerms();
    }
}

void OpeningScene::showBrokenData(LocalStores::State stores) {
    using namespace rzresource::opening;
    // As it stands this fits DeviceDataBroken, which gets the support button alone. The other two
    // states change the message and put a button of their own before it.
    NoticePopup popup{.title = POPUP_TITLE_ERROR, .message = MSG_BROKENDB};
    if (stores == LocalStores::State::PlayerDataBroken) {
        popup.message = MSG_RECOVER_BROKENDB;
        popup.buttons.push_back({.label = BUTTON_CAPTION_RECOVER, .tag = BUTTON_RECOVER});
    } else if (stores == LocalStores::State::Unreachable) {
        // A full disk is named as the cause, since the player can make room himself and then try
        // again.
        popup.message = FreeSpace::isLow() ? FreeSpace::text()
                                           : std::string(rzresource::common::UNEXPECTED_ERROR_MSG);
        popup.buttons.push_back({.label = rzresource::initialize::RETRY, .tag = BUTTON_RETRY});
    }
    popup.buttons.push_back({.label = BUTTON_CAPTION_GO_SUPPORT_SITE, .tag = BUTTON_SUPPORT});
    popup.action = [this](engine::MenuItem* button) {
        SoundManager::playTapSE();
        // The support page leaves the popup standing, so that he can still choose another button
        // afterwards.
        if (button->getTag() == BUTTON_SUPPORT) {
            Faq::openURL();
            return;
        }
        removeChildByTag(TAG_BROKEN_DATA);
        if (button->getTag() == BUTTON_RETRY) {
            // Opens all the stores afresh and takes the same decision again; another failure
            // brings a new popup.
            goOn(LocalStores::open());
        } else {
            // Keeps a late answer about the permission from starting the movie in a scene that is
            // being left.
            m_state = State::Leaving;
            topScene(BootEntry::create(BootEntry::LAUNCH_AFTER_MIGRATION));
        }
    };
    RZPopupWindow* const window = popup.create();
    addChild(window, 0, TAG_BROKEN_DATA);
    UIAnimation::showPopup(window);
}

void OpeningScene::showTerms() {
    m_state = State::Terms;
    addChild(createTermsPopup({this, &OpeningScene::termsAccepted}), 0, TAG_TERMS);
}

void OpeningScene::termsAccepted() {
    removeChildByTag(TAG_TERMS);
    SoundManager::playTapSE();
    // The flag alone doesn't spare him the terms at the next start: goOn() shows them again as
    // long as the key is empty.
    UserConditionModel::updateShowedRiyoukiyakuFlag(true);
    checkConsentVersion();
}

// ---- consent ------------------------------------------------------------------------------------

void OpeningScene::checkConsentVersion() {
    HeldResources& resources = ResourceController::getInstance().forGood;
    resources.add(RESOURCE_LOADING_FILE);
    resources.loadNow();
    // Not by askServer(), which then fetches what lost replies left open: that needs a login.
    RZCommunicationLayer::overwrapLayer(this);
    const auto read = [](yajl_val reply) {
        Consent::instance().setUpdateGDPRTime(
            ServerObject(reply).integer("last_update_time", Consent::GDPR_DEFAULT_UPDATE_TIME));
    };
    // The failures named here are all led to the callback, so a server under maintenance or a
    // lacking session doesn't hold up the start.
    callServer(RZCommunicationLayer::agent(),
               {.path = "/consent/version",
                .errorHandling = HTTPERROR_HANDLING_CALLBACK,
                .statusHandling = {{HTTP_STATUS_NO_SESSION, HTTPERROR_HANDLING_CALLBACK},
                                   {HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_CALLBACK}},
                .communicationHandling = HTTPERROR_HANDLING_CALLBACK},
               read, [this](RZHttpAgent&, ASYNC_RESULT result) {
                   RZCommunicationLayer::unoverwrapLayer(this);
                   consentVersionChecked(result == ASYNC_RESULT_SUCCESS);
               });
}

void OpeningScene::consentVersionChecked(bool isKnown) {
    const Consent& consent = Consent::instance();
    // A time known from before stands in for a failed reply. If the call fails and the time is 0,
    // consent is passed over and the movie comes next.
    if ((isKnown || consent.getUpdateGDPRTime() > 0) && consent.isUpdateGDPRSignTime()) {
        showConsent();
    } else {
        playOpeningA();
    }
}

void OpeningScene::showConsent() {
    m_state = State::Consent;
    RZConsentModulePopup* popup =
        RZConsentModulePopup::create({}, [this](const ConsentChoices& choices) {
            // The choices are only laid down in Consent; this scene sends them nowhere.
            Consent::instance().pending = choices;
            removeChildByTag(TAG_CONSENT);
            playOpeningA();
        });
    addChild(popup, 0, TAG_CONSENT);
    UIAnimation::showPopup(popup);
}

// ---- the movie ----------------------------------------------------------------------------------

void OpeningScene::playOpeningA() {
    // If no check was needed, the flag was never raised and the first call goes straight on.
    if (m_isWaitingForPermission) {
        m_isWaitingForPermission = false;
        return;
    }
    // A further call would put a second movie on top of the first, or start one after the
    // departure.
    if (m_state == State::Movie || m_state == State::Leaving) {
        return;
    }
    m_state = State::Movie;
    SoundManager::fadeOutAndPlayBGM("bgm_01_main.ogg");
    RZSSPlayer* movie = RZSSPlayer::create(rzresource::opening::OPENING_MOVIE_PART_A_ANIM.get(), 1);
    if (movie) {
        addChild(movie, kMovieZOrder, TAG_MOVIE);
    }
    playToEnd(movie, [this](engine::Node*) { toInitializeScene(false); });
}

bool OpeningScene::ccTouchBegan(engine::Touch*) {
    m_stateAtTouchBegan = m_state;
    return true;
}

void OpeningScene::ccTouchEnded(engine::Touch*) {
    // A touch that began on a popup doesn't skip the movie behind it.
    if (m_state == State::Movie && m_stateAtTouchBegan == State::Movie) {
        SoundManager::stopAllVoice();
        toInitializeScene(true);
    }
}

void OpeningScene::toInitializeScene(bool isTapped) {
    // A tap and the movie's own end both lead here, perhaps close together. The first one decides
    // how the title opens, and the other is dropped.
    if (m_state == State::Leaving) {
        return;
    }
    m_state = State::Leaving;
    topScene(BootEntry::create(isTapped ? BootEntry::LAUNCH_TITLE_SHOWN : BootEntry::LAUNCH_TITLE));
}
