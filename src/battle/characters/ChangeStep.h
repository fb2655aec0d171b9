#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "battle/run/Waits.h"
#include "engine/Node.h"

class RZSSPlayer;

namespace Quest {

class CharacterScElm;

// A character takes another form, or is itself again: the new look fades in over the old one.
class ChangeStep : public Step {
public:
    ChangeStep(CharacterScElm& character, const orders::Change& change);
    ~ChangeStep() override;

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    orders::Change m_change;
    Waits::Hold m_wait;
    engine::Ref<RZSSPlayer> m_oldLook;
    int m_opacity = 0;
    int m_speed = 0;
};

}  // namespace Quest
