#pragma once

class RZSSPlayer;

enum class RisingFigure {
    Level,
    SkillLevel,
    Health,
    HealthPlus,
    Attack,
    AttackPlus,
    Restoration,
    RestorationPlus,
    TotalPlus,
};

// By how much a growth has changed a figure, as a film with these digits. Null without the film.
RZSSPlayer* createRisingNumber(RisingFigure figure, int change);
