#pragma once

#include "data/character/HomeCharacters.h"
#include "ui/character/CharacterBoxLayer.h"
#include "ui/scene/RZNormalScene.h"

// All of the player's characters, to put one of them into a place of the home screen.
class DeckEditCharacterSelectScene : public RZNormalScene {
public:
    explicit DeckEditCharacterSelectScene(int place) : m_place(place) {}

    void initAppearance() override;
    void callbackFromPopScene() override { m_box->refresh(); }
    void backButtonPressed() override;

private:
    bool isPlaced(const CharacterDataLite& character) const;
    void look(RZCharacterIconSprite& icon) const;
    void choose(const CharacterDataLite& character);
    void decide(uint64_t userCharacterId);
    void leave();

    const int m_place;
    HomePlaces m_places{};
    bool m_isDeciding = false;
    CharacterBoxLayer* m_box = nullptr;  // a child of the base layer
};
