#pragma once

#include <optional>
#include <vector>

#include "battle/bars/ShipBind.h"
#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}

namespace Quest {

// What the party's chips stand on, with the sign of the crew's common skills. A ship without a
// skill lies there, too: the others have a chip.
class PartyPanel : public BaseScreenElement {
public:
    explicit PartyPanel(BattleRun& run);

    void tick() override;

private:
    void addShip();

    std::vector<engine::Sprite*> m_pictures;
    std::optional<ShipBind> m_bind;
    int m_brightness = 255;
};

}  // namespace Quest
