#pragma once

#include <functional>

#include "engine/Node.h"

class RZSSPlayer;

// Somebody on the map of a trail: the crew's adventurer, or who stands on a grid and looks at him.
class TrailFigure : public engine::Node {
public:
    static TrailFigure* create(int characterId, bool isOfCrew);
    bool init(int characterId, bool isOfCrew);
    using Node::init;

    void stand();
    // Up or down to whoever waits there, and to a halt.
    void meet(bool isUpwards);
    // Stands at once where meet() ends.
    void standBeside(bool isUpwards);
    // Past him, to the middle of the grid.
    void goOn();
    void walk();
    void fall();
    void setShadowVisible(bool isVisible);
    // A balloon with what he likes, by his event.
    void showHunger(int characterEventId, bool isHungry);

    void update(float dt) override;

private:
    void play(const char* motion);
    void fit(const char* motion);
    void move(const char* film, int loop, const char* part);

    int m_characterId = 0;
    bool m_isOfCrew = false;
    const char* m_part = "";
    // Children.
    RZSSPlayer* m_figure = nullptr;
    RZSSPlayer* m_way = nullptr;  // unseen; its parts say where the figure is
    engine::Node* m_shadow = nullptr;
    engine::Node* m_balloon = nullptr;
};
