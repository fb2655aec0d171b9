#pragma once

#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"
#include "engine/Geometry.h"

namespace Quest {

class CharacterScElm;

// An enemy leaves the field on foot. It counts as beaten.
class RunAwayStep : public Step {
public:
    RunAwayStep(CharacterScElm& character, const orders::RunAway& order)
        : m_character(character), m_order(order) {}

    void start() override;
    bool tick() override;

private:
    CharacterScElm& m_character;
    orders::RunAway m_order;
    engine::Point m_from;
    int m_ticks = 0;
    bool m_hasDropped = false;
};

}  // namespace Quest
