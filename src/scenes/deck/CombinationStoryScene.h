#pragma once

#include <functional>

#include "ui/scene/RZNormalScene.h"

// Tells once what combinations of characters are, before they are shown.
class CombinationStoryScene : public RZNormalScene {
public:
    // Makes the story, or at once the next screen for a player who has heard it.
    static RZSceneBase* before(std::function<RZSceneBase*()> createNext);
    explicit CombinationStoryScene(std::function<RZSceneBase*()> createNext)
        : m_createNext(std::move(createNext)) {}

    void initAppearance() override;

private:
    void finish();

    const std::function<RZSceneBase*()> m_createNext;
};
