/*
 * Runs the login as a chain of callbacks: version check, login, clock, consent and then the
 * caller's "done". For the title menu the chain ends right after the login. A version check or
 * login that fails goes to beginAgain, which chooses by the result between a popup, emptying the
 * device and another round from the version check. How soon that round comes depends on the
 * failure count in BootRetry, which outlives this object. The callbacks hold a plain pointer to
 * this object, so it must live as long as an answer or a tap can still come.
 */
#include "app/boot/BootLogin.h"

#include <algorithm>
#include <cstdlib>

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootRetry.h"
#include "data/account/DataMigration.h"
#include "data/start/AppVersion.h"
#include "data/user/Login.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "framework/platform/UpdateExecuter.h"
#include "net/Faq.h"
#include "net/session/Consent.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/popup/Popup.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"

namespace {

// So long the player may look at the overlay's picture.
constexpr int64_t kShowMs = 3000;
// The gap counts in both directions: -299 and 299 still pass, 300 brings the notice.
constexpr int64_t kLargestTimeGap = 299;
constexpr float kNewsHeight = 150;

}  // namespace

AttentionCommunicationLayer* BootLogin::overlay() const {
    return AttentionCommunicationLayer::getInstance(&m_scene);
}

void BootLogin::start(FUNC_TYPE purpose, std::function<void()> done, bool isDataBroken) {
    m_purpose = purpose;
    m_done = std::move(done);
    // Taken once per start and not again in a retry, so the time for the picture counts from the
    // first attempt. A monotonic clock doesn't jump when the player sets the device's time.
    m_startMs = Clock::monotonicMilliseconds();
    if (isDataBroken) {
        // No request goes out before the player has chosen the recovery; emptyDevice then enters
        // the chain at the version check.
        showRecoverBrokenDatabasePopup();
        return;
    }
    BootRetry::start(overlay(), [this] { checkVersion(); });
}

void BootLogin::beginAgain(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_DATABASE_BROKEN) {
        showRecoverBrokenDatabasePopup();
    } else if (result == ASYNC_RESULT_OTHER_PLAYER) {
        // Goes ahead without asking, whereas a broken database waits for the player's tap.
        emptyDevice();
    } else if (result == ASYNC_RESULT_UNEXPECTED) {
        showUnexpectedErrorPopup();
    } else {
        // Counted before the start, because BootRetry reads the count to choose the pause. With a
        // count of 0 the version check would be repeated at once.
        BootRetry::failed();
        BootRetry::start(overlay(), [this] { checkVersion(); });
    }
}

// ---- the version --------------------------------------------------------------------------------

void BootLogin::checkVersion() {
    AppVersion::fetch(RZCommunicationLayer::agent(), [this](RZHttpAgent&, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            beginAgain(result);
        } else if (AppVersion::get().needsUpdate) {
            showUpgradePopup();
        } else {
            // The host is switched before logIn, so that the login request is made with the new
            // host already set.
            if (AppVersion::get().isInReview) {
                KorvelCommon::switchHostAppAddr(KorvelCommon::HOST_TYPE_REVIEW);
            }
            logIn();
        }
    });
}

void BootLogin::showUpgradePopup() {
    using namespace rzresource::initialize;
    // Its only button stays on the screen and leads to the store. Nothing here calls "done" or a
    // next step, so the boot ends at this popup.
    Popup popup{
        .title = POPUP_TITLE_RECOMMAND,
        .rows = {PopupRow::boxed(MSG_NEED_UPDATE)},
        .buttons = {
            {.label = POPUP_BUTTON_TO_STORE, .then = UpdateExecuter::startUpdate, .stays = true}}};
    if (const std::string& message = AppVersion::get().message; !message.empty()) {
        popup.add({lines({{POPUP_TITLE_ATTENTION_WITH_RICE_MARK, PopupRow::FONT_COLOR_YELLOW},
                          PopupRow::scrolled(message, kNewsHeight)})});
    }
    overlay()->showNotice(popup);
}

// ---- the session --------------------------------------------------------------------------------

void BootLogin::logIn() {
    // Otherwise a login that brings no user would leave the code of an earlier one for the
    // recovery popup to show.
    m_friendCode.clear();
    Login::login(RZCommunicationLayer::agent(), [this](RZHttpAgent&, ASYNC_RESULT result,
                                                       const UserDataObject* user) {
        // Depends on the user alone, not on the result: if a login fails but still names the
        // player, the recovery popup can show the code.
        if (user) {
            m_friendCode = user->getFriendCode();
        }
        const int64_t shownMs = Clock::monotonicMilliseconds() - m_startMs;
        // A login that is through after 1200 ms leaves 1800 ms to wait. After 4000 ms the
        // difference is -1000, which is raised to 0, so there is no wait.
        const int64_t restMs = std::clamp<int64_t>(kShowMs - shownMs, 0, kShowMs);
        // A touch on the overlay cuts the wait short, but it is looked at only here: once the
        // timer below runs, it runs to its end.
        if (restMs == 0 || overlay()->isTouched() || m_purpose == FUNC_TITLE_MENU) {
            loginDone(result);
            return;
        }
        after(overlay(), static_cast<float>(restMs) / 1000, [this, result] { loginDone(result); });
    });
}

void BootLogin::loginDone(ASYNC_RESULT result) {
    if (result != ASYNC_RESULT_SUCCESS) {
        beginAgain(result);
    } else if (m_purpose == FUNC_TITLE_MENU) {
        // Nothing follows the login on the way to the title menu, so the count of failures ends
        // here.
        BootRetry::succeeded();
        m_done();
    } else {
        // What fails now logs in anew, so only a later step ends the count of failures.
        settleClock();
    }
}

void BootLogin::settleClock() {
    // A wrong clock doesn't stop the boot. The player is told, and OK leads on to the consent
    // without measuring the gap again.
    if (std::abs(Login::getLoginTimeGap()) <= kLargestTimeGap) {
        settleConsent();
        return;
    }
    using namespace rzresource::initialize;
    overlay()->showNotice({.title = POPUP_TITLE_ATTENTION,
                           .rows = {PopupRow::boxed(MSG_SET_CORRECT_TIME)},
                           .buttons = {Popup::ok([this] { settleConsent(); })}});
}

void BootLogin::settleConsent() {
    Consent& consent = Consent::instance();
    if (!consent.pending) {
        m_done();
        return;
    }
    consent.postConsentModuleInfos(RZCommunicationLayer::agent(), *consent.pending,
                                   [this, &consent](RZHttpAgent&, ASYNC_RESULT result) {
                                       // Dropped whatever the result, and "done" is called in both
                                       // cases, so a failed post doesn't hold up the boot. Only
                                       // the sign time depends on success.
                                       consent.pending.reset();
                                       if (result == ASYNC_RESULT_SUCCESS) {
                                           consent.saveGDPRSignTime();
                                       }
                                       m_done();
                                   });
}

// ---- what only the player can solve -------------------------------------------------------------

// The back key would lead to the support, so it does nothing.
void BootLogin::showUnexpectedErrorPopup() {
    using namespace rzresource::initialize;
    const Popup popup{.title = POPUP_TITLE_ATTENTION,
                      .rows = {PopupRow::boxed(UNEXPECTED_ERROR_POPUP_MESSAGE)},
                      .buttons = {{BUTTON_CAPTION_GO_SUPPORT_SITE, Faq::openURL}}};
    overlay()->showNotice(popup.create(TouchPriority::POPUP));
}

void BootLogin::showRecoverBrokenDatabasePopup() {
    using namespace rzresource::initialize;
    std::string message = MSG_RECOVER_BROKENDB;
    Popup popup{.title = POPUP_TITLE_ERROR,
                .buttons = {{BUTTON_CAPTION_RECOVER,
                             [this] {
                                 // emptyDevice may put this popup up again at once, so the old
                                 // notice has to be closed first. In the other order the new one
                                 // could be closed instead.
                                 overlay()->closeNotice();
                                 emptyDevice();
                             }},
                            {BUTTON_CAPTION_GO_SUPPORT_SITE, Faq::openURL}}};
    // The code is known only once a login has named the user. Without it both the ID line and the
    // copy button are left out.
    if (!m_friendCode.empty()) {
        message += "\n" + (CAPTION_USER_ID.get() + UtilityForKorvel::delimit(m_friendCode));
        // The button keeps its own copy of the code, since logIn clears the member.
        popup.buttons.push_back({BUTTON_CAPTION_COPY_ID,
                                 [code = m_friendCode] { setStringToClipboard(code.c_str()); }});
    }
    popup.rows = {PopupRow::boxed(message)};
    overlay()->showNotice(popup.create(TouchPriority::POPUP));
}

void BootLogin::emptyDevice() {
    // On success the chain starts over at the version check, without the pause of BootRetry. On
    // failure the recovery popup comes back, so the player can try again as often as he likes.
    if (DataMigration::beginMigrationMode()) {
        checkVersion();
    } else {
        showRecoverBrokenDatabasePopup();
    }
}
