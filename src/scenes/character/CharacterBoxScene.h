#pragma once

#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

// All characters that the player has, to look at them closely.
class CharacterBoxScene : public RZNormalScene {
public:
    void initAppearance() override;
    void callbackFromPopScene() override { m_box->refresh(); }
    void backButtonPressed() override;

protected:
    virtual std::string getTitle() const;
    virtual BoxUse getUse() const;
    virtual void leave();

private:
    CharacterBoxLayer* m_box = nullptr;  // a child of the base layer
};

// The same for the co-op event, in which the player looks for a captain for both players.
class CoopCaptainsScene : public CharacterBoxScene {
protected:
    std::string getTitle() const override;
    BoxUse getUse() const override;
    void leave() override;
};
