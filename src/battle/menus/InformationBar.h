#pragma once

#include "battle/elements/BaseScreenElement.h"

namespace engine {
class Sprite;
}
class RZSSPlayer;

namespace Quest {

// The buttons at the top: the pause menu, and the list of all that is in force. An animation beside
// them says that a captain's condition is met.
class InformationBar : public BaseScreenElement {
public:
    explicit InformationBar(BattleRun& run);

    void tick() override;
    bool message(const Message& message) override;

private:
    enum class Button { None, Menu, Effects };
    Button buttonAt(const engine::Point& position) const;
    void open(Button button);
    bool needsAttention() const;

    // Children.
    engine::Sprite* m_menu;
    engine::Sprite* m_effects;
    RZSSPlayer* m_attention;
    Button m_pressed = Button::None;
    int m_finger = 0;
    bool m_isAttentionShown = false;
};

}  // namespace Quest
