#pragma once

#include <functional>

#include "ui/frame/StaminaEventListener.h"
#include "ui/scene/RZNormalScene.h"

class RZTouchStopLayer;

// What the raid's screens have in common: they take touches only while nothing else goes on, and
// come and go behind an animation.
class RaidScreen : public RZNormalScene, public StaminaEventListener {
public:
    void initAppearance() override;
    void keyBackClickedForScene() override;

    // Another screen takes this one's place, which stays where "create" gives null.
    void leave(const std::function<RZSceneBase*()>& create);

protected:
    // The frame stands; the screen covers itself until it has something to show.
    virtual void begin() = 0;
    // In the header, beside the stamina.
    virtual bool hasPlusButton() const { return true; }

    // Only popups are touched from now on.
    void cover(bool isLoading = false);
    void rest();
    static void playMusic();
    bool isResting() const { return m_isResting; }
    engine::Sprite& getBackground() const { return *m_background; }
    void uncover(const std::function<void()>& then);
    void hide(const std::function<void()>& then);

    // The action of a button, which is only heard while nothing else goes on.
    std::function<void()> press(const std::function<void()>& action);

private:
    void beginLater(float) { begin(); }

    bool m_isResting = false;
    // Children.
    engine::Sprite* m_background = nullptr;
    RZTouchStopLayer* m_cover = nullptr;
};
