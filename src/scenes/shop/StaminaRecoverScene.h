#pragma once

#include "ui/scene/RZNormalScene.h"

// A screen of its own for filling up stamina by a jewel. It ends at the gachas.
class StaminaRecoverScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void leave();
};
