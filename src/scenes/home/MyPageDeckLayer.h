#pragma once

#include <array>

#include "data/deck/Deck.h"
#include "engine/Layer.h"

class RZSSPlayer;

// The characters that the home screen shows: those that the player has put there, or else his crew.
using HomeFigures = std::array<DeckCharacter, 5>;
HomeFigures getHomeFigures();

// The small figures in the strip at the bottom, and one of them large in the middle, which changes
// behind a turning rudder and then speaks.
class MyPageDeckLayer : public engine::Layer {
public:
    static MyPageDeckLayer* create(const HomeFigures& figures);
    bool init(const HomeFigures& figures);
    using Layer::init;

    // Shows the figure under the finger. False when it stays.
    bool checkTouchBegan(const engine::Point& point);
    // Shows the next figure to that side, as the finger pulls it in.
    void LeftSwipChangeCharacter() { change(neighbour(-1), true); }
    void RightSwipChangeCharacter() { change(neighbour(1), false); }
    void playVoice();

    // Which place is shown large; -1 for none.
    int getCurrentPlace() const { return m_current; }

    void onExit() override;

private:
    struct Picture {
        std::string fileName;
        bool isLarge = false;
    };

    void addStrip();
    int neighbour(int step) const;
    void change(int place, bool isClockwise);
    void showLarge(bool isPlaying);
    void finishChange();
    Picture pictureOf(int place) const;

    HomeFigures m_figures;
    std::array<engine::Rect, 5> m_touchAreas;
    int m_current = -1;
    // Children.
    engine::Node* m_large = nullptr;
    RZSSPlayer* m_rudder = nullptr;
    RZSSPlayer* m_change = nullptr;
};
