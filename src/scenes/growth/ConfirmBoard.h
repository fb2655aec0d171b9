/*
 * Declares a board that init fills once from the context's selection; the private methods then add
 * its parts.
 */
#pragma once

#include "data/growth/ReinforceContext.h"
#include "ui/character/DetailBoard.h"

// What the confirmation of a power-up shows of the base: his picture, name, figures and skills.
class ConfirmBoard : public DetailBoard {
public:
    static ConfirmBoard* create(const ReinforceContext& context, Asked asked);
    bool init(const ReinforceContext& context, Asked asked);
    using DetailBoard::init;

private:
    // Defined in the source file, which is enough for the reference that addArenaSkill takes.
    struct SkillPlaces;

    void addFigure();
    void addLevel();
    void addSpecialSkill();
    void addExperience();
    void addExperienceForArena();
    void addFigures();
    void addArenaSkills(bool isForArena);
    void addArenaSkill(int skill, const SkillPlaces& places, float height);
    void addSlots();
    void addGauge(const rzlayout::Layout& ground, const rzlayout::Layout& bar, float percent,
                  const engine::Point& raise = {});

    // Shared, so the base lives at least as long as the board.
    std::shared_ptr<const CharacterDataDetail> m_base;
    // Used for the skill slots.
    std::shared_ptr<const CharacterDataDetail> m_finalForm;
};
