#pragma once

#include <string>

#include "engine/Color.h"

class RZSSPlayer;

namespace engine {
class Node;
}

namespace Quest {

class Actor;
struct Battle;

// Tells on a chip whose captain the member is, or that it has a skill as a member. It shines while
// that skill acts.
class CaptainMark {
public:
    explicit CaptainMark(engine::Node& chip) : m_chip(chip) {}

    // Once a tick.
    void update(const Battle& battle, const Actor& actor, bool mayBeTapped);
    void setColor(const engine::Color3& color);

private:
    enum class Stage { Resting, Opening, Shining, Closing };
    void play(Stage stage);
    Stage nextStage(const Battle& battle, const Actor& actor, bool mayBeTapped) const;

    engine::Node& m_chip;
    // What the names of its files begin with; empty without a mark.
    std::string m_name;
    Stage m_stage = Stage::Resting;
    RZSSPlayer* m_player = nullptr;
    engine::Color3 m_color{255, 255, 255};
};

}  // namespace Quest
