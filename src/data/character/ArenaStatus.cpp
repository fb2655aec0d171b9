/*
 * Calculates a character's arena figures from its quest figures and sums them up in one number,
 * the combat power. Training raises health, attack and restoration; the coefficients of a finished
 * limit break then raise all five figures. Both the figures and the power read
 * piratesLimitBreakStatus, so updatePiratesLimitBreakStatus has to run before them whenever level
 * or limit break change.
 */
#include "data/character/ArenaStatus.h"

#include <cmath>

#include "db/master/MstPiratesLimitBreak.h"
#include "db/master/MstPiratesLimitBreakAbility.h"
#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"

using masterdb2::MstPiratesLimitBreak;
using masterdb2::MstPiratesLimitBreakAbility;

namespace {

// Lists go by another number (CharacterFilter.cpp).
constexpr int64_t kCommonAbilityId = 10000;

// Null when the character has no such limit break.
const MstPiratesLimitBreak* limitBreakOf(const CharacterDataLite& character) {
    // The way to the row takes two steps, from the character to the ability and from there to the
    // limit break. A missing row at either step gives null, as does a character without an active
    // skill for the arena.
    if (character.piratesActiveSkillId <= 0 || character.piratesLimitBreakAbilityId == 0) {
        return nullptr;
    }
    const auto* const ability =
        masterRow<MstPiratesLimitBreakAbility>(character.piratesLimitBreakAbilityId);
    return ability ? masterRow<MstPiratesLimitBreak>(ability->piratesLimitBreakId) : nullptr;
}

bool isDone(const CharacterDataLite& character) {
    // The comparison covers DONE and DONE_FOR_SOME, so it depends on these two staying the highest
    // values of the enum.
    return character.piratesLimitBreakStatus >= PIRATES_LIMIT_BREAK_DONE;
}

// How much the skills are trained: that of the special skill weighs the others'.
float training(const CharacterDataLite& character) {
    // Without a trained special skill the others count for nothing. This also keeps the division
    // below from a divisor of 0.
    if (character.abilityMaxLevel == 0 || character.abilityLevel == 0) {
        return 0;
    }
    int potential = 0;
    for (int slot = 0; slot < std::ssize(character.potentialSkills); ++slot) {
        // A slot that isn't released adds 0, whatever level is stored for it.
        potential +=
            character.isPotentialSkillRelease(slot) ? character.potentialSkills[slot].level : 0;
    }
    int option = 0;
    for (const TeamSkill& skill : character.getActiveOptionSkills()) {
        option += skill.plus;
    }
    const float rate = std::min(1.0f, static_cast<float>(character.abilityLevel) /
                                          static_cast<float>(character.abilityMaxLevel));
    // Potential skills count up to 15 and option skills up to 25, so the result is at most 40.
    // With the special skill at 5 of 10, potential levels of 12 and a plus of 30 it is 0.5 * (12 +
    // 25) = 18.5.
    return rate * static_cast<float>(std::min(potential, 15) + std::min(option, 25));
}

// Rounds up twice, first after training and then after the coefficient, and the steps can't be
// merged. A figure of 1001 with training 20, rate 0.015 and coefficient 1.25 gives 1301.3, so
// 1302, then 1627.5, so 1628; in one step it would be 1627. Negative figures become 0.
int grown(int figure, float training, float rate, float highestRate, double coefficient) {
    if (figure < 0) {
        return 0;
    }
    const float raised = std::min(std::fma(training, rate, 1.0f), highestRate);
    const int base = static_cast<int>(std::ceil(raised * static_cast<float>(figure)));
    return static_cast<int>(std::ceil(coefficient * base));
}

// For figures that training doesn't touch: only the coefficient applies, and the product is
// rounded up once.
int fixed(int figure, double coefficient) {
    return figure < 0 ? 0
                      : static_cast<int>(std::ceil(static_cast<float>(coefficient) *
                                                   static_cast<float>(figure)));
}

// Rounds up, so 1001 divided by 5 is 201.
int divided(int figure, float divisor) {
    return static_cast<int>(std::ceil(static_cast<float>(figure) / divisor));
}

}  // namespace

ArenaFigures getArenaFigures(const CharacterDataLite& character) {
    // Null unless the limit break is done, and then the lambda below answers 1.0 for each column,
    // which leaves the figures as they are.
    const auto* const limitBreak = isDone(character) ? limitBreakOf(character) : nullptr;
    const auto coefficient = [limitBreak](auto column) {
        return limitBreak ? (limitBreak->*column).value() : 1.0;
    };
    using Row = MstPiratesLimitBreak;
    const float trained = training(character);
    // A told figure of 0 means that nothing was told. Defense and speed have no told figures and
    // are always calculated. In the calls below each highest rate is what the full training of 40
    // reaches: 40 * 0.015 + 1 = 1.6, and likewise 1.3 and 1.1.
    const auto orTold = [](int told, int figure) { return told != 0 ? told : figure; };
    return {
        orTold(character.toldArenaHealth, grown(character.health, trained, 0.015f, 1.6f,
                                                coefficient(&Row::staminaCoefficient))),
        orTold(character.toldArenaAttack, grown(character.attackDamage, trained, 0.0075f, 1.3f,
                                                coefficient(&Row::attackCoefficient))),
        orTold(character.toldArenaRestoration, grown(character.restoration, trained, 0.0025f, 1.1f,
                                                     coefficient(&Row::healingCoefficient))),
        fixed(character.piratesDefense, coefficient(&Row::defenseCoefficient)),
        fixed(character.piratesSpeed, coefficient(&Row::speedCoefficient)),
    };
}

ArenaFigures addRuleEffects(const ArenaFigures& figures, const ArenaFigures& effects) {
    return {
        std::max(figures.health + effects.health, 0),
        std::max(figures.attackDamage + effects.attackDamage, 0),
        std::max(figures.restoration + effects.restoration, 0),
        std::max(figures.defense + effects.defense, 0),
        std::max(figures.speed + effects.speed, 0),
    };
}

int getCombatPower(const CharacterDataLite& character, const ArenaFigures& figures) {
    if (character.characterId == CharacterDataLite::BLANK_CHARACTER_ID) {
        return 0;
    }
    // The arena ability and a finished limit break bring 750 each. With both, skill levels 5 and
    // 5, restoration 100, defense 200, attack 1001, speed 100 and health 10001 the sum is 1500 +
    // 1500 + 600 + 501 + 500 + 2001 = 6602. For an enemy health brings 501 instead of 2001. A
    // leader with 2 additional behaviors has the sum multiplied by 2.6.
    const int abilities = (character.piratesAbilityId != 0 ? 1 : 0) + (isDone(character) ? 1 : 0);
    const int power =
        750 * abilities +
        150 * (character.piratesActiveSkillLevel + character.piratesPassiveSkillLevel) +
        2 * (figures.restoration + figures.defense) + divided(figures.attackDamage, 2) +
        5 * figures.speed + divided(figures.health, character.isAREnemy ? 20 : 5);
    // The captain of a crew that the game plays is stronger by what he does besides.
    return character.isARNpcLeader
               ? static_cast<int>(
                     (static_cast<float>(character.arAdditionalBehaviorCount) * 0.8f + 1) *
                     static_cast<float>(power))
               : power;
}

// Uses the character's plain figures. Where rules of a season or event apply, pass the result of
// addRuleEffects to the other overload.
int getCombatPower(const CharacterDataLite& character) {
    return getCombatPower(character, getArenaFigures(character));
}

void updatePiratesLimitBreakStatus(CharacterDataLite& character, bool isDone) {
    const MstPiratesLimitBreak* const limitBreak = limitBreakOf(character);
    // Reset first, so that a character without a limit break doesn't keep an earlier status.
    character.piratesLimitBreakStatus = PIRATES_LIMIT_BREAK_NONE;
    if (!limitBreak) {
        return;
    }
    // Comes before isDone is looked at: with too low a level the status is LEVEL_TOO_LOW even if
    // the server says done.
    if (character.level < limitBreak->requireCharacterLevel) {
        character.piratesLimitBreakStatus = PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW;
        return;
    }
    // A list of character ids restricts the limit break to certain characters. Adding 1 turns
    // READY (2) into 3 and DONE (4) into 5, so each value for some must directly follow its
    // general one.
    const bool isForSome = !rizud::alt_json::readIds(limitBreak->characterIdsJson).empty();
    character.piratesLimitBreakStatus =
        (isDone ? PIRATES_LIMIT_BREAK_DONE : PIRATES_LIMIT_BREAK_READY) + (isForSome ? 1 : 0);
    character.piratesLimitBreakPriority = limitBreak->priority;
}

int getGpLeaderPriority(const CharacterDataLite& character) {
    return character.piratesGpAbilityId <= 0                  ? 0
           : character.piratesGpAbilityId == kCommonAbilityId ? 1
                                                              : 2;
}
