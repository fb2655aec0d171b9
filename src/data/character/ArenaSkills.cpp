/*
 * Gathers what can be said about a character's arena skills from the master tables. The functions
 * keep no state and work from ids, levels and status already in the character, so
 * piratesLimitBreakStatus has to be up to date before getArenaResistances is called. Where a
 * pattern or an ability is missing, the text stays empty.
 */
#include "data/character/ArenaSkills.h"

#include "data/character/ArenaStatus.h"
#include "data/character/SkillInfo.h"
#include "db/models/master/arena/MstPiratesActionTargetModel.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesBehaviorModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"
#include "db/models/master/arena/MstPiratesSuperActiveSkillModel.h"

// Without a row for the super skill the answer is None. Waiting also covers an active skill that
// has no row. With a maxLevel of 5, level 4 gives Waiting and level 5 Usable.
SuperSkill getSuperSkill(const CharacterDataLite& character) {
    if (!MstPiratesSuperActiveSkillModel::getModel(character.piratesSuperActiveSkillId)) {
        return SuperSkill::None;
    }
    const auto skill = MstPiratesActiveSkillModel::getModel(character.piratesActiveSkillId);
    return skill && character.piratesActiveSkillLevel == skill->maxLevel ? SuperSkill::Usable
                                                                         : SuperSkill::Waiting;
}

std::string getRoutineText(const CharacterDataDetail& character, bool isDetailed) {
    std::string text;
    if (character.zurovezEraroAIPatterns.empty()) {
        return text;
    }
    for (const auto& behavior :
         MstPiratesBehaviorModel::getModels(character.zurovezEraroAIPatterns.front().behaviorIds)) {
        // The arrow goes in front of a text only when something is already there, so the line
        // never begins with one.
        text += text.empty() ? "" : " <icon=characterdetail_icon_cursor.png> ";
        text += isDetailed ? behavior.descriptionDetail.value() : behavior.name.value();
    }
    return text;
}

std::string getTargetText(const CharacterDataDetail& character) {
    // Reads the same first pattern as getRoutineText, so both texts belong together.
    return character.zurovezEraroAIPatterns.empty()
               ? ""
               : MstPiratesActionTargetModel::getDescription(
                     character.zurovezEraroAIPatterns.front().targetType);
}

std::string ArenaResistances::getLine() const {
    // An unreleased text counts as empty, which also drops the separator. With own "A" and granted
    // "B" this gives "A / B" once released and "A" before; with own empty it gives just "B" or
    // nothing.
    const std::string second = isReleased ? granted : "";
    return own + (own.empty() || second.empty() ? "" : " / ") + second;
}

ArenaResistances getArenaResistances(const CharacterDataLite& character) {
    const auto describe = [](int64_t abilityId) {
        const auto ability = SkillInfo::piratesAbility(abilityId);
        return ability ? ability->description : "";
    };
    const auto limitBreak = MstPiratesLimitBreakAbilityModel::loadByPiratesLimitBreakAbilityId(
        character.piratesLimitBreakAbilityId);
    // The granted text is filled in even before the release. Only isReleased keeps it out of
    // getLine, while isEmpty does count it.
    return {describe(character.piratesAbilityId),
            limitBreak ? describe(limitBreak->piratesAbilityId) : "",
            character.piratesLimitBreakStatus >= PIRATES_LIMIT_BREAK_DONE};
}
