#pragma once

#include "data/growth/ReinforceManager.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

// Where the player picks who shall grow.
class ReinforceBaseSelectScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;
    enum class For {
        Menu,       // of growth, which opens at once for the context's base
        OtherBase,  // for a power-up that is being prepared
    };

    ReinforceBaseSelectScene() = default;
    explicit ReinforceBaseSelectScene(Context context, For use = For::Menu)
        : m_context(std::move(context)), m_for(use) {}

    void callbackFromPopScene() override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Record = CharacterListing::Record;

    void look(RZCharacterIconSprite& icon) const;
    bool canChoose(const CharacterDataLite& character) const;
    bool isInPowerUp(const CharacterDataLite& character) const;
    void choose(const Record& character);
    void chooseOther(const Record& character);
    void addAutomaticButton();

    Context m_context;  // null without one
    const For m_for = For::Menu;
    // Children.
    CharacterBoxLayer* m_box = nullptr;
    engine::Node* m_automatic = nullptr;
};
