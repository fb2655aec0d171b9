#pragma once

#include "data/character/CharacterBox.h"
#include "data/character/HomeCharacters.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/scene/RZNormalScene.h"

class RZCharacterIconSprite;

// All of the player's characters, to put one of them into a place of the home screen.
class DeckEditCharacterSelectScene : public RZNormalScene,
                                     public lussetApp::ui::WNVirtualListViewEventListener {
public:
    explicit DeckEditCharacterSelectScene(int place) : m_place(place) {}

    void initAppearance() override;
    void backButtonPressed() override;

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

private:
    void addList();
    // Null for the icon that empties the place.
    const CharacterDataLite* characterAt(int index) const;
    bool isPlaced(const CharacterDataLite& character) const;
    void decide(uint64_t userCharacterId);
    void leave();

    const int m_place;
    HomePlaces m_places{};
    LiteCharacterList m_characters;
    bool m_isDeciding = false;
};
