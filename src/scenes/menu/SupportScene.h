#pragma once

#include "ui/scene/RZNormalScene.h"

// The way to the support page, with the id that it asks for.
class SupportScene : public RZNormalScene {
protected:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

private:
    void copyId();
};
