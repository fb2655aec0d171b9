#pragma once

#include <string>

#include "battle/elements/BaseScreenElement.h"

class RZLabelAtlas;

namespace Quest {

// "Left/all" on a picture in the middle of the screen, while the player chooses so often. It fades
// in, and out once it was closed.
class CountPanel : public BaseScreenElement {
public:
    struct Look {
        std::string picture;
        float height = 0;
        float heightOfNumbers = 0;
    };
    CountPanel(BattleRun& run, const Look& look, int count);

    // For what else lies on it.
    engine::Node& node() { return *m_node; }
    void show(int left);
    void close() { m_isOpen = false; }

    void tick() override;

private:
    // Null where its digits are missing.
    RZLabelAtlas* m_left;
    bool m_isOpen = true;
    int m_opacity = 0;
};

}  // namespace Quest
