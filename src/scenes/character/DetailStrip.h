#pragma once

#include "ui/character/CharacterVisit.h"
#include "ui/character/DetailBoard.h"

// At the left of a character's figure: his types, and buttons for what can be done with him.
class DetailStrip : public DetailBoard {
public:
    struct Actions {
        std::function<void()> showStory;
        std::function<void()> grow;
        // To the highest limit break, and back.
        std::function<void()> switchLimitBreak;
    };
    // With the limit break switched on, the button leads back to the level before.
    static DetailStrip* create(const ShownCharacter& character, const CharacterVisit& visit,
                               std::optional<int> levelBefore, const Actions& actions);
    bool init(const ShownCharacter& character, const CharacterVisit& visit,
              std::optional<int> levelBefore, const Actions& actions);
    using DetailBoard::init;

private:
    void addStory(const CharacterDataDetail& whole, const std::function<void()>& show);
    void addFavorite();
    void showBalloon();

    // Null for a character whom the player can't mark as a favourite.
    std::unique_ptr<const CharacterDataLite> m_held;
    // Children.
    engine::Sprite* m_favorite = nullptr;
    engine::Sprite* m_balloon = nullptr;
};
