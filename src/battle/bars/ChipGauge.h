#pragma once

#include <vector>

#include "engine/Node.h"

namespace engine {
class Sprite;
class Tintable;
}  // namespace engine
class RZLabelAtlas;
class RZSSPlayer;

namespace Quest {

class Actor;

// How far a member's skill is charged: a bar with a lap for each stage, and the turns that are
// left. It glows when the skill can be used.
class ChipGauge {
public:
    ChipGauge(engine::Node& chip, const Actor& actor);

    // Once a tick.
    void update(const Actor& actor);
    // What dims with the chip.
    const std::vector<engine::Tintable*>& parts() const { return m_parts; }

private:
    engine::Sprite* add(engine::Node& chip, const std::string& file, const engine::Point& place,
                        int depth);
    void glow(bool isReady);

    engine::Node& m_chip;
    std::vector<engine::Tintable*> m_parts;
    // From the first stage on.
    std::vector<engine::Sprite*> m_laps;
    engine::Sprite* m_full;
    engine::Sprite* m_turnsFrame;
    RZLabelAtlas* m_turns;
    int m_shownTurns = -1;
    int m_shownStage = -1;
    // While the skill is ready; they may be missing.
    RZSSPlayer* m_back = nullptr;
    RZSSPlayer* m_front = nullptr;
    bool m_isGlowing = false;
};

}  // namespace Quest
