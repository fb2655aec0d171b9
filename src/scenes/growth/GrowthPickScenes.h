#pragma once

#include "text/Resource.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

// Where the player picks somebody for a growth that only some characters have.
class GrowthPickScene : public RZNormalScene {
public:
    void callbackFromPopScene() override;

protected:
    struct Use {
        const rzresource::StringResource& title;
        UtilityForScene::TitleLook titleLook = {};
        const rzresource::StringResource& information;
        bool (*isOpen)(const CharacterDataLite& character);
        RZSceneBase* (*createNext)(const CharacterListing::Record& character);
        // Filters the list, where it doesn't show everybody.
        std::function<void(SortFilterCondition& condition)> adjust = {};
    };
    explicit GrowthPickScene(Use use) : m_use(std::move(use)) {}

    void initAppearance() override;
    void backButtonPressed() override;

private:
    const Use m_use;
    CharacterBoxLayer* m_box = nullptr;  // a child
};

class LimitBreakSelectScene : public GrowthPickScene {
public:
    LimitBreakSelectScene();
};

class EffectPencilSelectScene : public GrowthPickScene {
public:
    EffectPencilSelectScene();
};
