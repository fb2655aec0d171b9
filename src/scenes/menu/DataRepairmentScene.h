#pragma once

#include "ui/scene/RZNormalScene.h"

// Offers to fetch damaged resources anew.
class DataRepairmentScene : public RZNormalScene {
protected:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

private:
    void leave();
};
