#pragma once

#include <array>
#include <optional>

#include "battle/data/Codes.h"
#include "battle/elements/LastingPlayer.h"

namespace Quest {

class Actor;
struct Battle;

// His skill is ready and brings another character from the same place, whose skill differs.
bool mayExchangeSkills(const Actor& actor);

// What a member can do or suffers that shows on its chip without a number.
class ChipStates {
public:
    static constexpr size_t KINDS = 21;

    explicit ChipStates(engine::Node& chip) : m_chip(chip) {}

    // Once a tick. Some are seen only while the player may act.
    void update(const Battle& battle, const Actor& actor, bool isPlayersTurn);
    // Some go dark with the chip.
    void setColor(const engine::Color3& color);
    // A skill has given it another form, which is still seen to come.
    bool isTakingForm() const;

private:
    engine::Node& m_chip;
    std::array<std::optional<LastingPlayer>, KINDS> m_players;
    // Ticks for which each has lasted.
    std::array<int, KINDS> m_waited{};
    engine::Color3 m_color{255, 255, 255};
    Attribute m_attribute = Attribute::None;
};

}  // namespace Quest
