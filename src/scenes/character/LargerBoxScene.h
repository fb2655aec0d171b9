#pragma once

#include <functional>

#include "framework/core/AsyncResult.h"
#include "ui/scene/RZNormalScene.h"

class RZSliderPopupItem;
class ValueChangeRow;

// Sells more places for characters: five for a jewel.
class LargerBoxScene : public RZNormalScene {
public:
    // Makes the screen to which the player comes back.
    using ComeBack = std::function<RZSceneBase*()>;
    explicit LargerBoxScene(ComeBack comeBack) : m_comeBack(std::move(comeBack)) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    void start();
    void choose();
    void showSize(float dt);
    void confirm();
    void pay();
    void paid(ASYNC_RESULT result, int placesBefore);
    void showResult();
    void leave();

    const ComeBack m_comeBack;
    int m_jewels = 1;
    // Parts of the open question.
    RZSliderPopupItem* m_slider = nullptr;
    ValueChangeRow* m_size = nullptr;
};
