#pragma once

#include <array>
#include <optional>
#include <vector>

#include "battle/bars/ShipBind.h"
#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// Adds the berth of a ship without a skill, and the ship. Answers both pictures.
std::array<engine::Sprite*, 2> addBerth(engine::Node& panel, int depth, int shipId);

// What the party's chips stand on, with the sign of the crew's common skills. A ship without a
// skill lies there, too: the others have a chip.
class PartyPanel : public BaseScreenElement {
public:
    explicit PartyPanel(BattleRun& run);

    // Whether the ally's chip is bright although the player can't act: enemies break into his turn,
    // or an exceed skill begins on it.
    bool lightsUp(const Actor& ally) const;
    void lightUp(int ticks) { m_litTicks = ticks; }
    uint8_t brightness() const { return static_cast<uint8_t>(m_brightness); }

    // Null while the ship has a chip.
    ShipBind* bind() { return m_bind ? &*m_bind : nullptr; }

    void tick() override;

private:
    void addShip();
    void listen();

    std::vector<engine::Sprite*> m_pictures;
    std::optional<ShipBind> m_bind;
    int m_brightness = 255;
    bool m_isBrokenInto = false;
    int m_litTicks = 0;
};

}  // namespace Quest
