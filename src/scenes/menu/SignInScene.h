#pragma once

#include "data/account/AccountRequests.h"
#include "data/account/SignIn.h"
#include "framework/platform/SignInListeners.h"
#include "scenes/menu/AccountMenuScene.h"

// Links the account to another service, or takes over one that is linked. The player signs in in
// the phone's browser; meanwhile he can do here whatever he likes.
class SignInScene : public MiscMenuBaseScene, public SnsMobileDataMigrationListener {
public:
    SignInScene(AccountPage page, SignIn::Purpose purpose, MenuRoad road)
        : MiscMenuBaseScene(road), m_page(page), m_purpose(purpose) {}

    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;
    void onCallBack(const char* code, int operation, const char* token,
                    const char* account) override;

    static std::string serviceName(int service);
    // The service's name; all social networks have one name together.
    static std::string serviceGroup(int service);

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    bool isLink() const { return m_purpose == SignIn::Purpose::Link; }
    void addNetworks();
    void addSingleService(int service);
    void addText(const std::string& text, float bottom);
    void showLinked();
    void askToRemove();

    void ask(const std::string& message, const std::function<void()>& yes);
    void askToBegin(int service);
    void begin(int service);
    void browse(const std::string& token);
    void showError(const SignIn::Result& result);
    void askToLink(const SignIn::Result& result);
    void link(const SignIn::Result& result);
    void findAccount(const SignIn::Result& result);
    void askToMove(const std::string& token, const AccountRequests::Account& account);
    void move(const std::string& token);
    void tell(const std::string& message);
    void openServices();

    const AccountPage m_page;
    const SignIn::Purpose m_purpose;
    SignIn m_signIn;
};
