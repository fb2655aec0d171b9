#pragma once

#include <array>

#include "battle/elements/BaseScreenElement.h"
#include "engine/Geometry.h"

class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// Rises beside the party while its members fight as one, and holds a mark for each of them.
class FormationBalloon : public BaseScreenElement {
public:
    enum class Of { Fortress, CombinedParty };

    FormationBalloon(BattleRun& run, Of kind) : BaseScreenElement(run), m_kind(kind) {}

    void tick() override;
    // Whose mark lies there.
    Actor* memberAt(const engine::Point& position) const;

private:
    // Of a fortress a picture, of a combined party a light.
    struct Mark {
        engine::Sprite* picture = nullptr;
        RZSSPlayer* light = nullptr;
        engine::Rect area;
    };

    bool isOpen() const;
    void open();
    void setOpacity(int opacity);

    Of m_kind;
    RZSSPlayer* m_balloon = nullptr;
    // One for each ally, by place.
    std::array<Mark, 6> m_marks{};
    int m_opacity = 0;
};

}  // namespace Quest
