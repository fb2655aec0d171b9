#pragma once

#include <functional>

#include "data/character/ShownCharacter.h"
#include "engine/Layer.h"

class CharacterFigure;
class RZLabelAtlas;
class RZMenuItemSprite;
class RZSlideText;
namespace engine {
class MenuItem;
}

// The story of a character over his figure, which goes with a tap. If his illustration has a movie,
// that plays first.
class StoryPage : public engine::Layer {
public:
    struct Actions {
        std::function<void()> close;
        // The movie of an illustration with others, alone on the screen.
        std::function<void()> showMovie;
    };
    static StoryPage* create(const ShownCharacter& character, CharacterFigure& figure,
                             const Actions& actions);
    bool init(const ShownCharacter& character, CharacterFigure& figure, const Actions& actions);
    using Layer::init;

    // Fades away and removes itself.
    void leave();
    bool isMoving() const { return m_isMoving; }

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch* touch) override;

private:
    void addText(const std::string& text);
    void addNames(const CharacterDataDetail& character);
    void addVoiceButton();
    void addIllustButtons();
    RZMenuItemSprite* addButton(const std::string& file, const engine::Point& place,
                                std::function<void()> tapped);
    void show();
    void speak();
    void playVoice() const;

    CharacterFigure* m_figure = nullptr;
    ShownCharacter::Record m_speaker;
    Actions m_actions;
    bool m_waitsForMovie = false;
    bool m_isShown = false;
    bool m_isMoving = true;
    bool m_isFresh = true;  // the second of two quick taps isn't meant for it
    int64_t m_lastSpoken = 0;
    // Children.
    RZMenuItemSprite* m_voiceButton = nullptr;
    RZLabelAtlas* m_illustNumber = nullptr;
    std::vector<engine::Layer*> m_menus;
};
