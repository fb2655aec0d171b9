#pragma once

#include "scenes/menu/MiscMenuBaseScene.h"

// The account's menus, of which each leads back to the first.
enum class AccountPage {
    Services,  // by which an account can come to another device
    SocialNetworks,
    Publisher,
    Google,
    Password,
};

// How the player takes his account to another device.
class AccountMenuScene : public MiscMenuBaseScene {
public:
    AccountMenuScene(AccountPage page, MenuRoad road) : MiscMenuBaseScene(road), m_page(page) {}

    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

    // What a page's service is called.
    static std::string nameOf(AccountPage page);

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void askStatus();
    void openPage(AccountPage page);
    void refusePassword();

    const AccountPage m_page;
};
