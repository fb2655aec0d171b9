/*
 * Turns the count of a character's compositions into a step, and the step into a higher level cap
 * and other skills. replaceSkills() does the shared part: reachStep() stores the step,
 * getLevelLimitBreakSkills() reads it back to collect replacements, and their ids are then written
 * into the character. The version for detailed records goes on to reload skill texts, raise the
 * experience limit and repeat everything for the children. Previews run the same path with another
 * count, then set level and figures to what the step allows. Since later parts rely on the stored
 * step, reachStep() has to run first.
 */
#include "data/character/LevelLimitBreak.h"

#include "data/character/ArenaStatus.h"
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"

namespace {

using Replacement = MstCharacterLevelLimitBreakModel;

// Zero or less means that there is no replacement, so the old id stays. A template because some
// ids are int and others int64_t.
template <class Id>
void replace(Id& id, int64_t replacement) {
    if (replacement > 0) {
        id = static_cast<Id>(replacement);
    }
}

// Puts one row on top of what earlier rows gave, so the result depends on their order. If a row of
// step 2 gives ability 500 and one of step 4 has no id, abilityId ends as 0 and the character
// keeps his own ability.
void readReplacement(LevelLimitBreakSkills& skills, const Replacement& row) {
    const JsonTree tree(row.skillReplaceJson);
    const ServerObject json(tree);
    const int64_t id = json.integer("id");
    // A row without an id leaves the character his own skill, whatever lower steps say.
    const auto take = []<class Id>(Id& taken, int64_t from) { taken = static_cast<Id>(from); };
    switch (row.getCharacterLevelLimitBreakType()) {
    case Replacement::TYPE_SKILL: take(skills.abilityId, id); break;
    case Replacement::TYPE_LEADER_SKILL:
        take(skills.leaderSkillId, id);
        take(skills.leaderSkillIdAfterLimitBreak, json.integer("after_limit_break_id"));
        break;
    case Replacement::TYPE_MEMBER_SKILL:
        // The number counts from 1 and becomes an index into an array of two, so others are
        // ignored. Unlike the skills that use take(), a member skill without an id keeps what a
        // lower step gave.
        if (const int64_t number = json.integer("number"); number == 1 || number == 2) {
            replace(skills.memberSkillIds[number - 1], id);
        }
        break;
    case Replacement::TYPE_PIRATES_ACTIVE_SKILL: take(skills.piratesActiveSkillId, id); break;
    case Replacement::TYPE_PIRATES_SUPER_ACTIVE_SKILL:
        take(skills.piratesSuperActiveSkillId, id);
        break;
    case Replacement::TYPE_PIRATES_PASSIVE_SKILL: take(skills.piratesPassiveSkillId, id); break;
    case Replacement::TYPE_PIRATES_ABILITY: take(skills.piratesAbilityId, id); break;
    case Replacement::TYPE_PIRATES_GP_ABILITY: take(skills.piratesGpAbilityId, id); break;
    case Replacement::TYPE_UNKNOWN: break;
    }
}

// Starts from 0 so that a record used again with a smaller count doesn't keep its old step. The
// step is stored even for a character who can't go beyond his highest level, but his maxLevel then
// stays. std::max() keeps a cap that is already higher than the step's.
void reachStep(CharacterDataLite& character) {
    character.levelLimitBreakStep = 0;
    if (character.levelLimitBreakEnabled && character.levelLimitBreakCompositionCount > 0) {
        if (const auto step = MstLevelLimitBreakModel::getLevelLimitBreakModelFromCount(
                character.levelLimitBreakCompositionCount, Clock::wallSeconds())) {
            character.levelLimitBreakStep = step->step;
            if (canApplyLevelLimitBreak(character)) {
                character.maxLevel = std::max(character.maxLevel, step->maxLevel.value());
            }
        }
    }
}

// The ordinary limit break writes its member skills first and the step's go over them, so the step
// wins where both have one. The leader skill isn't touched here: the caller gets the replacements
// back and can choose it without asking the master data again.
LevelLimitBreakSkills replaceSkills(CharacterDataLite& character,
                                    const LimitBreakSkills& limitBreak) {
    reachStep(character);
    const LevelLimitBreakSkills skills = getLevelLimitBreakSkills(character);
    // Goes through setAbility() with the level and the shortened turns that the character already
    // has, so that a new ability doesn't lose them.
    if (skills.abilityId && skills.abilityId != character.abilityId) {
        character.setAbility(skills.abilityId, character.abilityLevel,
                             character.limitBreakAbilityTurnPlus);
    }
    // These may fill an empty slot, and the checks below then count it as filled. With slot 0,
    // ordinary skill 20 and step skill 30 the result is 30; without the ordinary one it stays 0.
    replace(character.memberSkillId1, limitBreak.memberSkillId1);
    replace(character.memberSkillId2, limitBreak.memberSkillId2);
    // Nobody gets a member skill who had none.
    replace(character.memberSkillId1, character.memberSkillId1 > 0 ? skills.memberSkillIds[0] : 0);
    replace(character.memberSkillId2, character.memberSkillId2 > 0 ? skills.memberSkillIds[1] : 0);
    replace(character.piratesActiveSkillId, skills.piratesActiveSkillId);
    replace(character.piratesSuperActiveSkillId, skills.piratesSuperActiveSkillId);
    replace(character.piratesPassiveSkillId, skills.piratesPassiveSkillId);
    replace(character.piratesAbilityId, skills.piratesAbilityId);
    replace(character.piratesGpAbilityId, skills.piratesGpAbilityId);
    return skills;
}

// Reads the master data just when the id differs from the loaded one. An id of 0 keeps the present
// text, while an id without a row empties it.
void updateInfo(std::optional<SkillInfo>& info, int id, std::optional<SkillInfo> (*read)(int id)) {
    if (id > 0 && (!info || info->id != id)) {
        info = read(id);
    }
}

// The highest figures at a step; without any of its own the last step adds a half.
void raiseFigures(CharacterDataDetail& character) {
    const auto master = MstCharacterModel::createModel(character.characterId);
    if (!master) {
        return;
    }
    // Replaces the figure instead of adding to it, which is why the plus values have to be added
    // again. A highest figure of 0 leaves the old one, in which they aren't added a second time.
    const auto raise = [](int& figure, int64_t highest, int plus) {
        if (highest > 0) {
            figure = static_cast<int>(highest) + plus;
        }
    };
    // One plus is worth 5 health, 2 attack or 1 restoration: 10 of each give 50, 20 and 10.
    const int healthPlus = 5 * character.healthPlus;
    const int attackPlus = 2 * character.attackDamagePlus;
    const JsonTree tree(master->levelLimitBreakStatusesJson);
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject status(item);
        // The first entry for the step ends the search, and with it the method, so the rule for
        // step 5 below isn't used even if some of the entry's figures are 0.
        if (status.integer("step") == character.levelLimitBreakStep) {
            const ServerObject highest = status.object("max_status");
            raise(character.attackDamage, highest.integer("attack"), attackPlus);
            raise(character.health, highest.integer("stamina"), healthPlus);
            raise(character.restoration, highest.integer("healing"), character.restorationPlus);
            return;
        }
    }
    // Other steps without an entry keep their figures. The product is cut to a whole number before
    // the plus is added: health 1001 with 20 plus gives 1501 + 100 = 1601.
    if (character.levelLimitBreakStep == 5) {
        const auto half = [](int highest) { return static_cast<int64_t>(highest * 1.5f); };
        raise(character.attackDamage, half(master->maxAttackDamage), attackPlus);
        raise(character.health, half(master->maxHealth), healthPlus);
        raise(character.restoration, half(master->maxRestoration), character.restorationPlus);
    }
}

// The limit-break bonuses come last because raiseFigures() overwrites the figures and would drop
// them.
void showHighestFigures(CharacterDataDetail& character) {
    raiseFigures(character);
    character.attackDamage += character.attackDamageLimitBreakPlus;
    character.health += character.healthLimitBreakPlus;
    character.restoration += character.restorationLimitBreakPlus;
}

// A preview also shows what the step alone would give.
void showMemberSkills(CharacterDataDetail& character) {
    // Leaves out the check of replaceSkills() for a filled slot: an empty one for which the step
    // has skill 30 shows 30 here.
    const LevelLimitBreakSkills skills = getLevelLimitBreakSkills(character);
    replace(character.memberSkillId1, skills.memberSkillIds[0]);
    replace(character.memberSkillId2, skills.memberSkillIds[1]);
    updateInfo(character.firstMemberSkill, character.memberSkillId1, SkillInfo::memberSkill);
    updateInfo(character.secondMemberSkill, character.memberSkillId2, SkillInfo::memberSkill);
}

// 0 if the master data have no step at the present time; then nobody can grow further.
int highestStep() {
    const auto highest = MstLevelLimitBreakModel::getMaxLevelLimitBreakModel(Clock::wallSeconds());
    return highest ? highest->step.value() : 0;
}

}  // namespace

// The highest step that has something for a skill counts.
LevelLimitBreakSkills getLevelLimitBreakSkills(const CharacterDataLite& character) {
    // All zeros, meaning no change, for step 0 or a character whose baseMaxLevel is below 99.
    LevelLimitBreakSkills skills;
    if (character.levelLimitBreakStep > 0 && canApplyLevelLimitBreak(character)) {
        auto rows = Replacement::getCharacterLevelLimitBreakModels(
            character.characterId, character.levelLimitBreakStep, Clock::wallSeconds());
        // Low steps come first so that higher ones overwrite them: ability 500 at step 1 and 700
        // at step 3 give 700. The serverId settles the order within a step, which keeps the result
        // the same each time.
        std::ranges::sort(rows, {}, [](const Replacement& row) {
            return std::pair(row.step.value(), row.serverId.value());
        });
        for (const Replacement& row : rows) {
            readReplacement(skills, row);
        }
    }
    return skills;
}

void applyLevelLimitBreak(CharacterDataLite& character, const LimitBreakSkills& skills) {
    replaceSkills(character, skills);
}

void applyLevelLimitBreak(CharacterDataDetail& character, const LimitBreakSkills& skills) {
    const LevelLimitBreakSkills replaced = replaceSkills(character, skills);
    // Reaching this skill is the sign that the ordinary limit breaks have given their best. The
    // flag has to be set before the choice below, which depends on it.
    if (skills.leaderSkillId > 0 &&
        skills.leaderSkillId == character.limitBreakMaxUpdatedLeaderSkillId) {
        character.leaderSkillLimitBreakMax = true;
    }
    const int leaderSkillId = character.leaderSkillLimitBreakMax
                                  ? replaced.leaderSkillIdAfterLimitBreak
                                  : replaced.leaderSkillId;
    // The step's leader skill goes before the ordinary one. With 700 before and 710 after the best
    // limit break, a character with the flag gets 710 and another 700; if the chosen one is 0,
    // skills.leaderSkillId is taken, and if that is 0 as well, the present text stays.
    updateInfo(character.leaderSkill, leaderSkillId > 0 ? leaderSkillId : skills.leaderSkillId,
               SkillInfo::leaderSkill);
    updateInfo(character.firstMemberSkill, character.memberSkillId1, SkillInfo::memberSkill);
    updateInfo(character.secondMemberSkill, character.memberSkillId2, SkillInfo::memberSkill);

    // The experience limit is kept per step. A step without an entry changes nothing, and a higher
    // limit isn't lowered.
    if (character.levelLimitBreakStep > 0 && canApplyLevelLimitBreak(character)) {
        const auto limits = MstCharacterModel::createLevelLimitBreakLimitExpMap(
            character.levelLimitBreakLimitExpsJson);
        const auto limit = limits.find(character.levelLimitBreakStep);
        if (limit != limits.end()) {
            character.limitExp = std::max(character.limitExp, limit->second);
        }
    }
    // Children take the count, not the step, and work out their own from it, so their own
    // levelLimitBreakEnabled and baseMaxLevel decide. They get 0 for the leader skill, as the
    // ordinary one belongs to the whole.
    for (CharacterDataDetail& child : character.childCharacters) {
        child.levelLimitBreakCompositionCount = character.levelLimitBreakCompositionCount;
        applyLevelLimitBreak(child, {0, skills.memberSkillId1, skills.memberSkillId2});
    }
}

// Changes the record itself, including its count, so callers who still need the real state should
// pass a copy.
void previewLevelLimitBreak(CharacterDataDetail& character, int compositionCount) {
    character.levelLimitBreakCompositionCount = compositionCount;
    applyLevelLimitBreak(character);
    if (character.levelLimitBreakStep <= 0) {
        return;
    }
    // Needs maxLevel as applyLevelLimitBreak() has just raised it. Children have been through that
    // call as well, so they are merely shown here, and the step of the whole decides whether they
    // are.
    const auto show = [](CharacterDataDetail& one) {
        one.level = one.maxLevel;
        showHighestFigures(one);
        showMemberSkills(one);
        updatePiratesLimitBreakStatus(one, true);
    };
    show(character);
    std::ranges::for_each(character.childCharacters, show);
}

void previewHighestLevelLimitBreak(CharacterDataDetail& character) {
    if (const auto highest =
            MstLevelLimitBreakModel::getMaxLevelLimitBreakModel(Clock::wallSeconds())) {
        previewLevelLimitBreak(character, highest->compositionCount);
    }
}

bool canGrowthLevelLimitBreak(const CharacterDataLite& character) {
    return character.levelLimitBreakEnabled && character.levelLimitBreakStep < highestStep();
}

// The first test keeps a character at step 0 from counting as complete when highestStep() is 0,
// too.
bool isLevelLimitBreakMax(const CharacterDataLite& character) {
    return character.levelLimitBreakStep > 0 && character.levelLimitBreakStep >= highestStep();
}
