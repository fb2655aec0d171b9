/*
 * Runs a sign-in with an outside service, either to link this account or to fetch one that is
 * linked. A page offers a list of networks, a single button or, when the account to be linked has
 * a link already, its removal. begin() sends the player to the browser, and onCallBack() receives
 * the outcome, which goes to showError(), askToLink() or findAccount() by its code and by
 * m_purpose. Requests to the server follow, and those that fail lead through openServices() back
 * to an account menu. m_signIn joins both halves: begin() prepares it, and take() turns the
 * returned values into a result.
 */
#include "scenes/menu/SignInScene.h"

#include <map>

#include "data/account/DataMigration.h"
#include "db/models/user/SnsSignIn.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/AppBridge.h"
#include "framework/ui/list/WNListViewItem.h"
#include "net/http/HttpStatus.h"
#include "scenes/menu/MovedAccount.h"
#include "sound/SoundManager.h"
#include "text/TaggedName.h"
#include "text/misc_menu.h"
#include "text/sns_backup.h"
#include "ui/layout/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"

using namespace rzresource::sns_backup;
using rzresource::misc_menu::SNS_AUTH_BACKUP;
using rzresource::misc_menu::SNS_AUTH_DATA_MIGRATION;

namespace {

constexpr float kSignInHeight = 310;
constexpr float kHighestQuestion = 360;
constexpr const char* kGap = "\n\n";

// The name is handed over twice, so that a text can use it in two places.
std::string fill(const rzresource::StringResource& format, const std::string& name) {
    return formatText(format.get(), name, name);
}

// Code 1005 names the single service and 1008 its whole group: for Facebook the first uses
// FACEBOOK, the second SNS. An unknown code gives an empty text, so that the popup of showError()
// is left with its general sentence.
std::string explainCode(int code, int service) {
    switch (code) {
    case 1005: return fill(ERROR_ALREADY_BACKUP, SignInScene::serviceName(service));
    case 1007: return ERROR_UNKNOWN_ACCOUNT;
    case 1008: return fill(DISABLE_SNS_MIGRATION, SignInScene::serviceGroup(service));
    case 1009: return SUSPEND_SNS_MIGRATION;
    default: return "";
    }
}

// X is the one service whose question contains the account; the other texts are fixed, whatever
// result.account holds.
std::string askForAccount(const SignIn::Result& result) {
    switch (result.service) {
    case SnsSignIn::AUTH_SNS_TYPE_X: return withName(FONFIRM_TWITTER_ACCOUNT, result.account);
    case SnsSignIn::AUTH_SNS_TYPE_FACEBOOK: return FONFIRM_FACEBOOK_ACCOUNT;
    case SnsSignIn::AUTH_SNS_TYPE_GOOGLE: return CONFIRM_GOOGLE_ACCOUNT;
    default: return CONFIRM_MTID_ACCOUNT;
    }
}

}  // namespace

std::string SignInScene::serviceName(int service) {
    switch (service) {
    case SnsSignIn::AUTH_SNS_TYPE_X: return TWITTER;
    case SnsSignIn::AUTH_SNS_TYPE_FACEBOOK: return FACEBOOK;
    case SnsSignIn::AUTH_SNS_TYPE_APPLE: return APPLE_ID;
    case SnsSignIn::AUTH_SNS_TYPE_GOOGLE: return GOOGLE;
    case SnsSignIn::AUTH_SNS_TYPE_PUBLISHER: return MTID;
    default: return "";
    }
}

// X and Facebook both become SNS. Other services keep what serviceName() gives, so an unknown
// number yields an empty text here too.
std::string SignInScene::serviceGroup(int service) {
    const bool isNetwork =
        service == SnsSignIn::AUTH_SNS_TYPE_X || service == SnsSignIn::AUTH_SNS_TYPE_FACEBOOK;
    return isNetwork ? std::string(SNS) : serviceName(service);
}

void SignInScene::initAppearance() {
    // The outcome of the sign-in arrives through this listener as a call of onCallBack(), so it
    // has to be set before a button can send the player to the browser.
    SnsMobileDataMigration::listener = this;
    addFrame();
    const bool isNetwork = m_page == AccountPage::SocialNetworks;
    const std::string title =
        isNetwork ? std::string(isLink() ? SNS_AUTH_BACKUP : SNS_AUTH_DATA_MIGRATION)
                  : fill(isLink() ? BACKUP_TITLE : MIGRATION_TITLE_APPLE,
                         AccountMenuScene::nameOf(m_page));
    setSceneTitleWithBackButton(
        title, true, {rzlayout::common::TITLE_LONG_LABEL, UtilityForScene::title::LONG_SLIDE});
    // An existing link counts before the kind of page: with one in place, linking offers its
    // removal and no sign-in buttons. A takeover skips this test and shows its buttons either way.
    if (isLink() && SnsSignIn::getAuthenticatedSnsType() != SnsSignIn::AUTH_SNS_TYPE_NONE) {
        showLinked();
    } else if (isNetwork) {
        addNetworks();
    } else {
        // SocialNetworks is dealt with above, so a page other than Google gets the publisher's
        // button.
        addSingleService(m_page == AccountPage::Google ? SnsSignIn::AUTH_SNS_TYPE_GOOGLE
                                                       : SnsSignIn::AUTH_SNS_TYPE_PUBLISHER);
    }
}

// ---- what can be chosen -------------------------------------------------------------------------

void SignInScene::addNetworks() {
    std::vector<MiscButton> buttons;
    for (const int service : {SnsSignIn::AUTH_SNS_TYPE_X, SnsSignIn::AUTH_SNS_TYPE_FACEBOOK}) {
        // The service's number travels with the button and comes back as the item's tag in
        // itemTouchSelected().
        buttons.push_back(
            {fill(isLink() ? BACKUP_TITLE : MIGRATION_TITLE, serviceName(service)), service});
    }
    addScrollView(buttons, kSignInHeight);
}

void SignInScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                    lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    askToBegin(args->item->getNode()->getTag());
}

// Unlike the list of networks, this button starts the sign-in without a question; the text above
// it explains matters beforehand. With the button at 30 the text begins at 60 and its frame is 320
// high; with the button at 80 it begins at 110, which leaves 270.
void SignInScene::addSingleService(int service) {
    const float height = road() == MenuRoad::Title ? 30 : 80;
    const bool isGoogle = service == SnsSignIn::AUTH_SNS_TYPE_GOOGLE;
    RZCommonButton* button =
        RZCommonButton::createMediumLargeButton(isGoogle ? GOOGLE_LOGIN_BUTTON : MTID_LOGIN_BUTTON);
    button->setPosition({160, height});
    button->setCallback([this, service] {
        SoundManager::playTapSE();
        begin(service);
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));

    const std::string name = serviceName(service);
    addText(isLink() ? LIMITAITON.get() + std::string(kGap) +
                           formatNamedValues(BACKUP_DESCRIPTION_FORMAT.get(), {{"TARGET", name}})
                     : formatNamedValues(MIGRATION_DESCRIPTION_FORMAT.get(), {{"TARGET", name}}),
            height + 30);
}

// The text gets the space between bottom and a fixed upper edge, and scrolls within it. Frame and
// scroll view are separate children at the same place, so that stretching the frame doesn't
// distort the text.
void SignInScene::addText(const std::string& text, float bottom) {
    constexpr float kTop = 380;
    constexpr float kWidth = 290;
    constexpr float kMargin = 10;
    const engine::Size size{kWidth, kTop - bottom};
    engine::Sprite* frame = UtilityForLayout::safeCreateForCCSprite(
        rzlayout::initialize::SING_IN_WITH_APPLE_BACKGROUND.getFilename());
    // The scale is the wanted size divided by the picture's own: a picture 145 wide would be
    // stretched by 2 to reach 290.
    frame->setScaleX(size.width / frame->getContentSize().width);
    frame->setScaleY(size.height / frame->getContentSize().height);
    frame->setAnchorPoint({0, 0});
    frame->setPosition({15, bottom});
    getBaseLayer()->addChild(frame);

    // Of the 290 in width the text gets 270, which leaves 10 on either side. The content is 20
    // higher than the text for the same reason.
    RZTextArea* area = RZTextArea::createTextAreaAutoResizeHeight(text, kWidth - 2 * kMargin, {});
    area->setAnchorPoint({0, 0});
    area->setPosition({kMargin, kMargin});
    engine::Node* content = engine::Node::create();
    content->setContentSize({kWidth, area->getContentSize().height + 2 * kMargin});
    content->addChild(area);
    LTScrollView* view = UtilityForScroll::createScrollView(size, content);
    view->setAnchorPoint({0, 0});
    view->setPosition({15, bottom});
    getBaseLayer()->addChild(view);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), view);
}

// ---- an account that is linked already ----------------------------------------------------------

void SignInScene::showLinked() {
    constexpr float kHighestText = 240;
    // The type isn't AUTH_SNS_TYPE_NONE here, because initAppearance() tests that before it calls
    // this method.
    const int service = SnsSignIn::getAuthenticatedSnsType();
    const std::string words = fill(ALREADY_BACKUP, serviceName(service)) + kGap +
                              fill(EDIT_OR_REMOVE_ACCOUNT, serviceGroup(service));
    const Popup popup{.rows = {PopupRow::scrolled(words, kHighestText)},
                      .buttons = {{REMOVE_ACCOUNT, [this] { askToRemove(); }}}};
    getBaseLayer()->addChild(popup.create(TouchPriority::LIST));
}

void SignInScene::askToRemove() {
    // The name is read before the request and carried along to the notice, so that the message
    // doesn't depend on what is stored once the link is gone.
    const std::string name = serviceName(SnsSignIn::getAuthenticatedSnsType());
    ask(fill(CONFIRM_REMOVE, name), [this, name] {
        askServer(this, AccountRequests::unlink, [this, name](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? tell(fill(DONE_REMOVE, name)) : openServices();
        });
    });
}

// ---- the sign-in --------------------------------------------------------------------------------

void SignInScene::ask(const std::string& message, const std::function<void()>& yes) {
    // Agreement runs yes through closing(); a refusal gets the plain close and leaves the scene as
    // it was.
    const auto close = popups().closing();
    popups().show(UtilityForPopup::createAskPopup("", message, popups().closing(yes), close,
                                                  ScreenPopups::BUTTON_PRIORITY, kHighestQuestion),
                  close);
}

// Asks before a sign-in that was chosen from the list of networks. The text has three parts with a
// blank line between them: a limitation, an alert and the question itself, all chosen by purpose.
void SignInScene::askToBegin(int service) {
    const std::string name = serviceName(service);
    const std::string warning =
        isLink() ? LIMITAITON.get() + std::string(kGap) + ALERT_BACKUP.get() + kGap +
                       fill(CONFIRM_BACKUP, name)
                 : DISABLE_PLAY_OLD_MOBILE.get() + std::string(kGap) + ALERT_TAKEOVER.get() + kGap +
                       fill(CONFIRM_TAKEOVER, name);
    ask(warning, [this, service] { begin(service); });
}

void SignInScene::begin(int service) {
    // Service and purpose have to be set before browse() asks m_signIn for the address.
    m_signIn.begin(service, m_purpose);
    // A takeover goes to the browser at once, without a token from the server. Linking has to
    // fetch one first; if it comes back empty, the player is taken to the menu and no browser
    // opens.
    if (!isLink()) {
        browse("");
        return;
    }
    askServer(this, AccountRequests::fetchLinkToken,
              [this](const std::string& token) { token.empty() ? openServices() : browse(token); });
}

void SignInScene::browse(const std::string& token) {
    // The pointer is good for the length of this call, since a temporary string lives until the
    // end of the statement.
    execUrlScheme(m_signIn.openAddress(token).c_str());
}

void SignInScene::onCallBack(const char* code, int operation, const char* token,
                             const char* account) {
    // Without a result the call is ignored, and popups that are open stay as they are.
    const auto result = m_signIn.take(code, operation, token, account);
    if (!result) {
        return;
    }
    // The player may have opened popups here while the browser was in front. They go first, so
    // that the outcome's own popup doesn't join them.
    popups().removeAll();
    if (result->code != HTTP_STATUS_OK) {
        showError(*result);
    } else if (isLink()) {
        askToLink(*result);
    } else {
        findAccount(*result);
    }
}

void SignInScene::showError(const SignIn::Result& result) {
    const auto close = popups().closing();
    popups().show(
        UtilityForPopup::createDetailPopup("",
                                           fill(ERROR_AUTH, serviceName(result.service)) + kGap +
                                               explainCode(result.code, result.service),
                                           close, ScreenPopups::BUTTON_PRIORITY),
        close);
}

void SignInScene::askToLink(const SignIn::Result& result) {
    ask(fill(SUCCEED_AUTH, serviceName(result.service)) + kGap + askForAccount(result),
        [this, result] { link(result); });
}

void SignInScene::link(const SignIn::Result& result) {
    // The popup whose closure holds result may be gone by the time the answer comes. Request and
    // answer therefore keep copies of what they need.
    const auto request = [result](RZHttpAgent& agent, auto done) {
        AccountRequests::link(result.token, result.service, agent, done);
    };
    askServer(this, request, [this, name = serviceName(result.service)](ASYNC_RESULT answer) {
        answer == ASYNC_RESULT_SUCCESS ? tell(fill(COMPLETE_BACKUP, name)) : openServices();
    });
}

// ---- an account that comes to this device -------------------------------------------------------

void SignInScene::findAccount(const SignIn::Result& result) {
    // This step only looks the account up. A notice and the question of askToMove() follow, and a
    // yes there calls move().
    const auto request = [token = result.token](RZHttpAgent& agent, auto done) {
        AccountRequests::findLinked(token, agent, done);
    };
    askServer(
        this, request, [this, result](const std::optional<AccountRequests::Account>& account) {
            if (!account) {
                openServices();
                return;
            }
            // An account that this device has already ends here with a notice, before a takeover
            // is offered.
            if (DataMigration::isAlreadyHere(account->code)) {
                tell(fill(ERROR_ALREADY_BACKUP, ""));
                return;
            }
            // The account is copied out of the optional, which is only lent to this callback,
            // while the notice is closed later.
            popups().showNotice(
                fill(SUCCEED_AUTH, serviceName(result.service)),
                [this, token = result.token, account = *account] { askToMove(token, account); });
        });
}

// The account serves only to fill the question with level, code and nickname. What move() sends is
// the token alone.
void SignInScene::askToMove(const std::string& token, const AccountRequests::Account& account) {
    ask(formatText(RECONFIRM_TAKEOVER.get(), account.level, withName("%s", account.code),
                   withName("%s", account.nickname)),
        [this, token] { move(token); });
}

void SignInScene::move(const std::string& token) {
    const auto request = [token](RZHttpAgent& agent, auto done) {
        AccountRequests::move(token, agent, done);
    };
    askServer(this, request, [this](MoveAnswer answer, const AccountRequests::Account&) {
        // Every answer but No counts as a move and is passed on, so that beginAnew() can tell the
        // kinds apart.
        if (answer == MoveAnswer::No) {
            openServices();
        } else {
            MovedAccount::beginAnew(*this, answer);
        }
    });
}

// ---- the ways out -------------------------------------------------------------------------------

void SignInScene::tell(const std::string& message) {
    // Closing the notice leads to the menu, so a message shown this way is the last step in this
    // scene.
    popups().showNotice(message, [this] { openServices(); });
}

// Some services have a menu of their own, to which the player comes back.
void SignInScene::openServices() {
    // The networks have their own menu for both purposes, the publisher only for a takeover. After
    // linking with the publisher, or after either purpose with Google, the player lands on
    // Services.
    const bool hasOwnMenu =
        m_page == AccountPage::SocialNetworks || (m_page == AccountPage::Publisher && !isLink());
    replaceScene(new AccountMenuScene(hasOwnMenu ? m_page : AccountPage::Services, road()));
}

void SignInScene::backButtonPressed() {
    SoundManager::playTapSE();
    // Back leads to the menu of m_page itself, even where openServices() would choose Services.
    replaceScene(new AccountMenuScene(m_page, road()));
}
