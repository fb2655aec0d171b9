#pragma once

#include "framework/core/AsyncResult.h"
#include "ui/scene/RZNormalScene.h"

// The medals that the player has; a button leads to those that have expired, and back.
class GashaMedalsScene : public RZNormalScene {
public:
    explicit GashaMedalsScene(bool isHistory = false) : m_isHistory(isHistory) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void show(ASYNC_RESULT result);

    const bool m_isHistory;
};
