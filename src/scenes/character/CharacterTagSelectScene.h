#pragma once

#include <functional>

#include "scenes/character/CharacterTagSelectLayer.h"
#include "ui/scene/RZNormalScene.h"

// Lets the player choose words for a list of characters; whoever pushed it gets them when it
// closes.
class CharacterTagSelectScene : public RZNormalScene {
public:
    using TagIds = CharacterTagSelectLayer::TagIds;
    using Then = std::function<void(const TagIds&)>;

    CharacterTagSelectScene(const TagIds& selected, Then then)
        : m_selected(selected), m_then(std::move(then)) {}

protected:
    void initAppearance() override;
    void initEnd() override { m_isBackKeyEnabled = true; }
    void backButtonPressed() override;

private:
    TagIds m_selected;
    Then m_then;
    CharacterTagSelectLayer* m_layer = nullptr;  // a child of the base layer
};
