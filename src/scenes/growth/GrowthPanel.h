#pragma once

#include "data/growth/ReinforceContext.h"
#include "ui/character/DetailBoard.h"

namespace engine {
class ProgressTimer;
}

// The figures of a character while a power-up raises them: what is higher than before it glows.
class GrowthPanel : public engine::Node {
public:
    using Character = ReinforceResult::Character;

    // "final" decides whether plus values are there to be shown.
    static GrowthPanel* create(const Character& before, const Character& final);
    bool init(const Character& before, const Character& final);
    using Node::init;

    // Numbers that have risen since the last state jump up.
    void show(const Character& state);
    // The gauge of experience; above 100 it begins anew.
    void setGauge(float percent);
    float getGauge() const;
    // Adds the slots of his skills, as they are then.
    void showSlots(const Character& state, const Character& finalForm);

private:
    void addSupportSkill(const CharacterDataDetail& state);

    Character m_before;
    Character m_shown;
    DetailBoard* m_numbers = nullptr;  // children
    engine::ProgressTimer* m_gauge = nullptr;
};
