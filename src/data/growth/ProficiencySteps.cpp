/*
 * Lists the proficiency that a character's limit break asks for, by building a LimitBreakBoard for
 * him and reading the prices and locks of its cells.
 */
#include "data/growth/ProficiencySteps.h"

#include <algorithm>

#include "data/character/CharacterGrowth.h"
#include "data/growth/LimitBreakBoard.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "framework/core/Clock.h"

std::vector<ProficiencyStep> getProficiencySteps(const CharacterDataDetail& character) {
    // One form of somebody has the steps of the whole.
    CharacterDataDetail whole = character;
    if (const int id = MstCharacterModel::getParentVersusCharacterId(character.characterId);
        id > 0) {
        whole.characterId = id;
    }
    // Asked of the character himself, not of the whole: he sets how far the list goes, the whole
    // only which cells there are.
    const int last = getLimitBreakMaxSequence(character);
    std::vector<ProficiencyStep> steps;
    const LimitBreakBoard board(whole, LimitBreakBoard::Means::self(), Clock::wallSeconds());
    for (const LimitBreakBoard::Cell& cell : board.getCells()) {
        if (cell.sequence <= last && cell.price.proficiency > 0) {
            steps.push_back({cell.price.proficiency, !cell.isLock});
        }
    }
    // The cells come by sequence, which need not be the order of their needs; steps with equal
    // needs keep it.
    std::ranges::stable_sort(steps, {}, &ProficiencyStep::needed);
    return steps;
}
