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

// Rises beside the party while its members fight as one, and holds a mark for each of them;
// pressing one tells about him.
class FormationBalloon : public BaseScreenElement {
public:
    enum class Of { Fortress, CombinedParty };

    FormationBalloon(BattleRun& run, Of kind) : BaseScreenElement(run), m_kind(kind) {}

    void tick() override;
    bool message(const Message& message) override;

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
    void closeInfo();

    Of m_kind;
    RZSSPlayer* m_balloon = nullptr;
    // One for each ally, by place.
    std::array<Mark, 6> m_marks{};
    int m_opacity = 0;
    bool m_isTelling = false;
};

}  // namespace Quest
