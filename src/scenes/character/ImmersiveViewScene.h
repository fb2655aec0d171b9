#pragma once

#include "ui/scene/RZNormalScene.h"

class RZMenuItemSprite;
class RZManaSprite;

// The movie of an illustration, alone on the screen and on its side. A tap shows the way back for a
// while.
class ImmersiveViewScene : public RZNormalScene {
public:
    ImmersiveViewScene(std::string movieFile, std::string copyrightFile)
        : m_movieFile(std::move(movieFile)), m_copyrightFile(std::move(copyrightFile)) {}

    void callBackForApplicationDidEnterBackground() override { leave(); }
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { showButton(); }

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    void showButton();
    void leave();

    const std::string m_movieFile;
    const std::string m_copyrightFile;
    bool m_isButtonShown = false;
    RZMenuItemSprite* m_button = nullptr;  // a child
};
