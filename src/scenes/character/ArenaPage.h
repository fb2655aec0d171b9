#pragma once

#include "data/character/ArenaStatus.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/DetailBoard.h"

// The page of a character with his values and skills for the arena.
class ArenaPage : public DetailBoard {
public:
    // The skills for single fights, or those for the grand party.
    enum class Skills { Fights, GrandParty };
    struct Actions {
        Asked explain;
        std::function<void(Skills)> show;
        std::function<void()> showAllSkills;
        std::function<void()> showHelp;
    };
    static ArenaPage* create(const ShownCharacter& character, const CharacterVisit& visit,
                             Skills skills, const Actions& actions);
    bool init(const ShownCharacter& character, const CharacterVisit& visit, Skills skills,
              const Actions& actions);
    using DetailBoard::init;

private:
    void addFigure(const CharacterDataDetail& character);
    void addName(const CharacterDataDetail& character);
    void addValues(const CharacterDataDetail& character, const CharacterVisit& visit);
    void addPower(const CharacterDataDetail& character, const ArenaFigures& figures,
                  const CharacterVisit& visit);
    void addStyle(const CharacterDataDetail& character);
};
