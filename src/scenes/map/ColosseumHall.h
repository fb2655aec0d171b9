#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"
#include "scenes/map/MapEntry.h"

class RZSSPlayer;

// The champions of a colosseum, who stand in its hall, and the light on one of them. He comes
// forward when his fights are looked at, and the others step out of the way.
class ColosseumHall : public engine::Node {
public:
    static ColosseumHall* create(const std::vector<MapEntry>& champions);

    // Has the light fall on that champion.
    void lookAt(int64_t championId);
    void callForward(int64_t championId);
    // Sends all champions back to their places; false when they are there already.
    bool letBack();
    // The champion on whom the light falls vanishes with it, until openLight().
    void closeLight(std::function<void()> then);
    void openLight();

private:
    struct Champion {
        int64_t id = 0;
        engine::Point home;
        float scale = 1;
        float nearScale = 1;  // once he has come forward
        engine::Node* figure = nullptr;
    };

    static engine::Node* createFigure(int characterId);
    const Champion* find(int64_t championId) const;
    void light(const char* animation, int loop, const engine::Point& place, float scale);

    std::vector<Champion> m_champions;
    int64_t m_lit = -1;
    bool m_isForward = false;
    bool m_isDark = false;
    RZSSPlayer* m_light = nullptr;  // a child
};
