#pragma once

#include <string>

#include "ui/animation/RZSSPlayer.h"

namespace Quest {

// Shows that something lasts: its beginning, then a loop, then its end. Each may be missing.
class LastingPlayer {
public:
    struct Look {
        engine::Point place;
        std::string loop;
        std::string beginning = {};
        std::string ending = {};
        int depth = 0;
        RZSSTextureChangeData changes = {};
    };

    // The parent has to outlive it.
    LastingPlayer(engine::Node& parent, Look look);
    ~LastingPlayer();
    LastingPlayer(const LastingPlayer&) = delete;
    LastingPlayer& operator=(const LastingPlayer&) = delete;

    // False: it is over.
    bool tick(bool lasts);
    void setColor(const engine::Color3& color);
    bool isBeginning() const { return m_phase == Phase::Beginning; }

private:
    enum class Phase { Beginning, Loop, Ending };
    void play(Phase phase);
    bool isPlayed() const;

    engine::Node& m_parent;
    Look m_look;
    Phase m_phase = Phase::Beginning;
    engine::Color3 m_color{255, 255, 255};
    RZSSPlayer* m_player = nullptr;
};

}  // namespace Quest
