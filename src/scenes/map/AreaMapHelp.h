#pragma once

#include <functional>

class RZNormalScene;

// What explains a map: topics with a picture each, and somebody who talks about the tabs of the
// special island on the first visit.
class AreaMapHelp {
public:
    explicit AreaMapHelp(RZNormalScene& screen) : m_screen(screen) {}

    void showTopics();
    void showColosseum();
    // False when all has been said before.
    bool explainTabs(std::function<void()> ended);

private:
    RZNormalScene& m_screen;
};
