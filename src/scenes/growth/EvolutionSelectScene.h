#pragma once

#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

// Where the player picks who shall evolve. Crews that can't stay as they are come first.
class EvolutionSelectScene : public RZNormalScene {
public:
    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    // Whether there is a crew that has to be put together anew.
    bool showFaultyCrew();

    CharacterBoxLayer* m_box = nullptr;  // a child
};
