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

    // Health, attack and healing, what materials have added to them, or both in turn.
    enum class Figures { Values, Plus, InTurn, PlusFirst };
    // Numbers that have risen since the last state jump up.
    void show(Character state, Figures figures = Figures::Values);
    // Shows only what materials have added, until the next state.
    void turnToPlus(const std::function<void()>& then);
    // The gauge of experience; above 100 it begins anew. What he had before has a colour of its own
    // until then, or until the films are skipped.
    void setGauge(float percent);
    void endGain();
    float getGauge() const;
    // Adds the slots of his skills, as they are then; above the sign of a great success.
    void showSlots(const Character& state, const Character& finalForm, bool isGreatSuccess);

private:
    void addFigures(Figures figures, const Character& last);
    void addNumber(engine::Node* number, const rzlayout::Layout& place, bool jumps,
                   engine::Node* parent = nullptr);
    // For the few layouts that name the number's middle, where the others name its corner.
    void addNumberInMiddle(engine::Node* number, const rzlayout::Layout& place, bool jumps);
    void placeNumber(engine::Node* number, const engine::Point& place, bool jumps,
                     engine::Node* parent);
    void addSupportSkill(const CharacterDataDetail& state);

    Character m_before;
    Character m_shown;
    DetailBoard* m_numbers = nullptr;   // children
    engine::Node* m_figures = nullptr;  // in the numbers
    engine::ProgressTimer* m_gauge = nullptr;
    engine::ProgressTimer* m_had = nullptr;
};
