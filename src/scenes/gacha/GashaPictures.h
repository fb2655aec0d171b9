#pragma once

#include <functional>

#include "data/gacha/OfferedGasha.h"
#include "engine/Node.h"

// Pictures of the gacha that the bar shows. When the page turns, the next ones take their place.
class GashaPictures : public engine::Node {
public:
    void turnTo(engine::Node* next);
    bool isEmpty() const { return !m_shown; }
    // Lights the sparks around the gacha's name, once the opening has come so far.
    void lightSparks();
    // While the list of steps is shown, only its button stays, which closes it.
    void showSteps(bool areShown);

    // The gacha's stars and its name. The bar's opening plays them from their first frame.
    static engine::Node* createTop(const OfferedGasha& gasha, bool isOpening);

    // In the bar's opening stars and name first come in over the whole bar, and fade away.
    struct Entrance {
        std::function<void()> sparks;   // the name lights up
        std::function<void()> appears;  // the name has come to its place
        std::function<void()> named;    // the name has gone
    };
    static engine::Node* createEntrance(const OfferedGasha& gasha, const Entrance& entrance);

    struct Actions {
        std::function<void()> showSteps;
        // For the festival.
        std::function<void()> showStocks;
        std::function<void()> showRanking;
    };
    // What the gacha promises: a secret, the coming step, coins.
    static engine::Node* createPromises(const OfferedGasha& gasha, const Actions& actions,
                                        bool isOpening);

    // How many of the festival's stocks the player has, and the way to them.
    static engine::Node* createStocksButton(const engine::Point& place,
                                            std::function<void()> showStocks);

private:
    engine::Node* m_shown = nullptr;  // a child
};
