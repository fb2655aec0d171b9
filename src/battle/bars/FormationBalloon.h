#pragma once

#include <array>

#include "battle/elements/BaseScreenElement.h"

class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// Rises beside the party while its members fight as one. Of a fortress it holds a mark for each of
// them; pressing one tells about him.
class FormationBalloon : public BaseScreenElement {
public:
    enum class Of { Fortress, CombinedParty };

    FormationBalloon(BattleRun& run, Of kind) : BaseScreenElement(run), m_kind(kind) {}

    void tick() override;
    bool message(const Message& message) override;

private:
    bool isOpen() const;
    void open();
    void setOpacity(int opacity);
    void closeInfo();

    Of m_kind;
    RZSSPlayer* m_balloon = nullptr;
    // One for each ally, by place.
    std::array<engine::Sprite*, 6> m_marks{};
    int m_opacity = 0;
    bool m_isTelling = false;
};

}  // namespace Quest
