#pragma once

#include <string>

#include "ui/layout/world_map_pop.h"
#include "ui/popup/RZPopupHelperPopupInterface.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZMenuItemSprite;
class RZSSPlayer;

// Base of the popups that announce a reward: a title animation brings in a frame, a word of praise,
// the reward, which spins in, and its description; the OK button comes last. Derived classes make
// the pieces and add them, unseen, when they are asked for them first; null leaves one out.
class RZAchievementPopupLayer : public RZTouchStopLayer, public RZPopupHelperPopupInterface {
public:
    bool init() override;

    // Called once, by the button or the back key.
    void setOkButtonDelegate(const FastDelegate0& delegate) { m_okDelegate = delegate; }

    void showPopup(engine::IntervalAction* then) override;
    void closePopup(engine::IntervalAction* then) override;
    void closePopupEnd() override { removeFromParent(); }
    // Stands for the button, and does nothing before that is there.
    void backKeyPressed() override;
    engine::Node* getCCNode() override { return this; }

    void keyBackClicked() override;

protected:
    virtual std::string getTitleSSDName() = 0;
    virtual engine::Node* getShowCongrats() = 0;
    virtual engine::Node* getRewardPlate() = 0;
    virtual engine::Node* getDescription() = 0;
    virtual engine::Node* getSubDescription() = 0;
    virtual engine::Node* getComplementDescription() = 0;
    virtual std::string getPopupFrameFileName() const;
    virtual float getPopupFrameScale() const { return 1; }
    virtual engine::Point getPopupFramePlace() const;
    // The title has come to where it tells of a cleared area.
    virtual void showAreaClear() {}

    virtual void showCongrats();
    virtual void showRewardPlate();
    virtual void showGetDescription();
    virtual void playBoundSE();
    virtual RZMenuItemSprite* createOkButton();
    virtual void showOkButton();
    virtual void callOkButtonDelegate();
    // All but title and frame, for another reward in the same popup.
    void removeAllItemInPopup();
    // In the place of the one before; null when it is missing.
    RZSSPlayer* playTitle(const std::string& file);

    const rzlayout::Layout* m_okButtonLayout = &rzlayout::world_map_pop::MEDIUM_BTN_BROWN;
    float m_okDelay = 2;
    // How far title and button stand over their usual places.
    float m_titleRaise = 0;
    float m_okRaise = 0;

private:
    void showPopupFrame();

    FastDelegate0 m_okDelegate;
    bool m_hasButton = false;
};
