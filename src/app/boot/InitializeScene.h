#pragma once

#include "app/boot/BootLogin.h"
#include "app/boot/MasterDataStep.h"
#include "app/boot/PostLoginPopups.h"
#include "app/boot/ResourceStep.h"
#include "app/boot/StartOfPlay.h"
#include "app/boot/SyncChain.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/RZScene.h"

class TitleLayer;

// The boot, from the title to the home screen. Each stretch of the way is an object of its own; the
// scene leads from one to the next.
class InitializeScene : public RZScene<InitializeScene> {
public:
    using LAUNCH_TYPE = BootEntry::LAUNCH_TYPE;

    explicit InitializeScene(LAUNCH_TYPE launchType);
    ~InitializeScene() override;

    void initScene() override;

private:
    void showTitle();
    void showDayChange();
    void prepareRepair();
    void addBackground();
    void enableTouch();

    void prepareToStartGame();
    void prepareToTitleMenu();
    void transitTitleMenu();
    void startInitializeAfterLogin();
    void chainDone();
    void startPlay();

    const LAUNCH_TYPE m_launchType;
    // Who calls out the title, and looks after the login.
    const std::string m_characterName;
    // Children.
    TitleLayer* m_title = nullptr;
    // The player's data on the device are damaged, missing or another account's.
    bool m_areDataBroken = false;

    BootLogin m_login{*this};
    const std::function<void(ASYNC_RESULT)> m_beginAgain = [this](ASYNC_RESULT result) {
        m_login.beginAgain(result);
    };
    MasterDataStep m_masterData{*this, m_beginAgain};
    ResourceStep m_resources{*this, m_beginAgain};
    SyncChain m_syncChain{*this, m_beginAgain};
    PostLoginPopups m_popups{*this, m_beginAgain};
    StartOfPlay m_startOfPlay{*this, m_beginAgain};
};
