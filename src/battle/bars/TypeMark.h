#pragma once

#include "battle/data/Codes.h"
#include "engine/Color.h"

class RZSSPlayer;

namespace engine {
class Node;
class Sprite;
}  // namespace engine

namespace Quest {

class Actor;
struct BattleField;

// One of a member's two types on its chip. It glows while an exceed skill strengthens the type, and
// tells when a state has changed it.
class TypeMark {
public:
    enum class Of { Main, Sub };
    TypeMark(engine::Node& chip, Of kind) : m_chip(chip), m_kind(kind) {}

    // Once a tick.
    void update(const BattleField& field, const Actor& actor);
    void setColor(const engine::Color3& color);

private:
    void build();

    engine::Node& m_chip;
    Of m_kind;
    CharacterType m_type = CharacterType::None;
    engine::Sprite* m_icon = nullptr;
    // Null while there is nothing to tell.
    RZSSPlayer* m_glow = nullptr;
    RZSSPlayer* m_change = nullptr;
    engine::Color3 m_color{255, 255, 255};
};

}  // namespace Quest
