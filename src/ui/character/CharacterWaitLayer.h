#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;

// Covers a screen until all characters of the player are in memory, and keeps him there. Then it
// goes, and the work that needs them begins.
class CharacterWaitLayer : public RZTouchStopLayer {
public:
    static void cover(RZNormalScene& screen, std::function<void()> then);

    void keyBackClicked() override;

private:
    void end();

    std::function<void()> m_then;
};
