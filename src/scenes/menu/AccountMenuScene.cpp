/*
 * One scene class serves all the account menus: the page given to the constructor decides title,
 * buttons and where back leads. The services page lists the other pages, and those lead on to
 * signing in or to moving by password. Every step makes a new scene and hands the road on, so that
 * the way back to the start is kept.
 */
#include "scenes/menu/AccountMenuScene.h"

#include "data/account/AccountRequests.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/SnsSignIn.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/menu/AboutMoveScene.h"
#include "scenes/menu/PasswordMoveScene.h"
#include "scenes/menu/SignInScene.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "text/sns_backup.h"
#include "ui/scene/AskServer.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::misc_menu;
namespace text = rzresource::sns_backup;

namespace {

// The buttons for pages are tagged with the pages' own numbers, which are lower.
enum Entry { ABOUT = 100, LINK, MOVE, MOVE_BY_PASSWORD };

}  // namespace

// Serves for titles as well as for the buttons that lead to the pages. The services page gets its
// name from the default case.
std::string AccountMenuScene::nameOf(AccountPage page) {
    switch (page) {
    case AccountPage::SocialNetworks: return MIGRATION_WITH_SNS_AUTH;
    case AccountPage::Publisher: return text::MTID;
    case AccountPage::Google: return text::GOOGLE;
    case AccountPage::Password: return MIGRATION_WITH_ID_PASS;
    default: return CHANGING_MOBILE_MODEL;
    }
}

void AccountMenuScene::initAppearance() {
    addFrame();
    setSceneLongTitleWithBackButton(nameOf(m_page), true);
    std::vector<MiscButton> entries;
    if (m_page == AccountPage::Services) {
        entries.push_back({ABOUT_CHANGING_MOBILE_MODEL, ABOUT});
        for (const AccountPage page : {AccountPage::Publisher, AccountPage::SocialNetworks,
                                       AccountPage::Google, AccountPage::Password}) {
            // The page's number becomes the button's tag, from which itemTouchSelected gets the
            // page back. These are 1 to 4 and so can't meet the entries that begin at 100.
            entries.push_back({nameOf(page), static_cast<int>(page)});
        }
    } else if (m_page == AccountPage::Password) {
        entries.push_back({DATA_MIGRATION, MOVE_BY_PASSWORD});
    } else {
        // The social networks have fixed texts of their own; for the other services the name is
        // put into a common one.
        const bool isNetwork = m_page == AccountPage::SocialNetworks;
        const std::string name = nameOf(m_page);
        // A player who has just begun has nothing to lose.
        if (!TutorialProgress::isInTutorial()) {
            entries.push_back({isNetwork ? std::string(SNS_AUTH_BACKUP)
                                         : formatText(text::BACKUP_TITLE.get(), name),
                               LINK});
        }
        entries.push_back({isNetwork ? std::string(SNS_AUTH_DATA_MIGRATION)
                                     : formatText(text::MIGRATION_TITLE_APPLE.get(), name),
                           MOVE});
    }
    constexpr float kInGame = 310;
    constexpr float kFromTitle = 385;
    // The list may be taller when the player comes from the title: 385 instead of 310.
    addScrollView(entries, road() == MenuRoad::Title ? kFromTitle : kInGame);
    if (m_page == AccountPage::Services) {
        askStatus();
    }
}

// Asks whether the account is linked, which a lost reply may have left open.
void AccountMenuScene::askStatus() {
    // The result is ignored on purpose: the menu is already complete and works the same whatever
    // the reply.
    askServer(this, AccountRequests::fetchStatus, [](ASYNC_RESULT) {});
}

void AccountMenuScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                         lussetApp::ui::WNListViewEventArgs* args) {
    SoundManager::playTapSE();
    const int entry = args->item->getNode()->getTag();
    switch (entry) {
    case ABOUT: replaceScene(new AboutMoveScene(road())); break;
    case LINK: replaceScene(new SignInScene(m_page, SignIn::Purpose::Link, road())); break;
    case MOVE: replaceScene(new SignInScene(m_page, SignIn::Purpose::Move, road())); break;
    case MOVE_BY_PASSWORD: replaceScene(new PasswordMoveScene(road())); break;
    // Any other tag is a page's number: 3, for example, opens the page for Google.
    default: openPage(static_cast<AccountPage>(entry));
    }
}

void AccountMenuScene::openPage(AccountPage page) {
    // Moving by password is refused while the account is linked to a service. The test stands
    // here, before the page is made, so the player stays on the list and sees a notice.
    if (page == AccountPage::Password &&
        SnsSignIn::getAuthenticatedSnsType() != SnsSignIn::AUTH_SNS_TYPE_NONE) {
        refusePassword();
    } else {
        replaceScene(new AccountMenuScene(page, road()));
    }
}

void AccountMenuScene::refusePassword() {
    // The notice names the service that is linked now, which is what keeps the password page shut.
    popups().showNotice(
        formatText(text::DISABLE_ID_PASS_MIGRATION.get(),
                   SignInScene::serviceGroup(SnsSignIn::getAuthenticatedSnsType())));
}

void AccountMenuScene::backButtonPressed() {
    SoundManager::playTapSE();
    // Only the first page leaves for the menu outside; the others go back to the first, as they
    // are never nested deeper.
    if (m_page == AccountPage::Services) {
        openMenu();
    } else {
        replaceScene(new AccountMenuScene(AccountPage::Services, road()));
    }
}
