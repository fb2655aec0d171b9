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

// A film that shows by how much a growth has changed a figure. Null without its file.
RZSSPlayer* createRisingNumber(RisingFigure figure, int change);
