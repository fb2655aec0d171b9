#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"

class RZNormalScene;

// The leagues of the event, of which the player chooses one for all its time.
class BoardLeagueMenu : public engine::Node {
public:
    // "chosen" once the server has agreed. Each league shows the picture of "island".
    static BoardLeagueMenu* create(RZNormalScene& screen, int island, std::function<void()> chosen);
    bool init(RZNormalScene& screen, int island, std::function<void()> chosen);
    using Node::init;

private:
    void choose(int league);
    void askAgain(int league);
    void confirm(int league);

    RZNormalScene* m_screen = nullptr;  // an ancestor
    std::function<void()> m_chosen;
    std::vector<int> m_leagues;
};
