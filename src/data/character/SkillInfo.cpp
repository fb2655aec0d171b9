/*
 * Gathers the texts and numbers of many kinds of skills from the master data into one SkillInfo.
 * Simple kinds need one row; others join a skill with the effect of a level, a group or a
 * condition, and give nothing if a needed row is missing. Arena skills can be found by skill and
 * level or by effect, and both ways end in the same helpers. setLevel() later works out the turns
 * of an ability from the full ones that ability() has stored.
 */
#include "data/character/SkillInfo.h"

#include <algorithm>

#include "db/master/MstAbility.h"
#include "db/master/MstChangeSkill.h"
#include "db/master/MstExceedCharacterTypeSkill.h"
#include "db/master/MstExceedTrademarkSkill.h"
#include "db/master/MstExtraExceedSkill.h"
#include "db/master/MstLeaderSkill.h"
#include "db/master/MstMemberSkill.h"
#include "db/master/MstPiratesAbility.h"
#include "db/master/MstPiratesActiveSkill.h"
#include "db/master/MstPiratesActiveSkillEffect.h"
#include "db/master/MstPiratesGpAbility.h"
#include "db/master/MstPiratesGpAbilityEffect.h"
#include "db/master/MstPiratesPassiveSkill.h"
#include "db/master/MstPiratesPassiveSkillEffect.h"
#include "db/master/MstPotentialSkill.h"
#include "db/master/MstPotentialSkillEffect.h"
#include "db/master/MstPotentialSkillGroup.h"
#include "db/master/MstSupportSkill.h"
#include "db/master/MstSupportSkillEffect.h"
#include "db/master/MstVersusSkill.h"
#include "db/master/MstVersusSkillCondition.h"
#include "db/models/Rows.h"

using namespace masterdb;
using namespace masterdb2;
using masterdb9::MstChangeSkill;
using masterdb9::MstPotentialSkillGroup;

namespace {

// Empty if no row has this ServerId, which the callers pass on as a missing skill.
template <class Row>
std::optional<Row> rowOf(int64_t id) {
    return findRows<Row>(Row::ServerId == id).first();
}

// All that exceed skills have.
template <class Row>
std::optional<SkillInfo> exceedSkill(int64_t id) {
    // Works for each row type that has serverId, effectDescription and conditionDescription. The
    // id is narrowed to int, as SkillInfo keeps it.
    const auto row = rowOf<Row>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = static_cast<int>(row->serverId);
    info.description = row->effectDescription;
    info.conditionDescription = row->conditionDescription;
    return info;
}

// Skills of the arena have a row for what they are and one for each level.
template <class Skill, class Effect, class Fill>
std::optional<SkillInfo> arenaSkill(const std::optional<Skill>& skill,
                                    const std::optional<Effect>& effect, const Fill& fill) {
    // Both rows are checked before fill() runs, so the callbacks below can use them without a
    // check of their own.
    if (!skill || !effect) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = static_cast<int>(skill->serverId);
    info.maxLevel = skill->maxLevel;
    // Taken from the effect and not from the caller, so it is right as well when just an effect id
    // was known.
    info.currentLevel = effect->level;
    fill(info);
    return info;
}

// Texts that change with the level, the charge time and the limit come from the effect; the names
// belong to the skill and are the same at each level.
std::optional<SkillInfo> activeSkill(const std::optional<MstPiratesActiveSkill>& skill,
                                     const std::optional<MstPiratesActiveSkillEffect>& effect) {
    return arenaSkill(skill, effect, [&](SkillInfo& info) {
        info.name = skill->name;
        info.subName = skill->subName;
        info.description = effect->description;
        info.chargeIntervalTime = effect->chargeIntervalTime;
        info.limit = effect->limit;
    });
}

std::optional<SkillInfo> passiveSkill(const std::optional<MstPiratesPassiveSkill>& skill,
                                      const std::optional<MstPiratesPassiveSkillEffect>& effect) {
    return arenaSkill(skill, effect, [&](SkillInfo& info) {
        info.name = skill->name;
        info.subName = skill->subName;
        info.description = effect->description;
    });
}

// Carries two texts: description is for the leader skill, and effectDescription for the burst, to
// which the names, the condition and the limit belong.
std::optional<SkillInfo> gpAbility(const std::optional<MstPiratesGpAbility>& skill,
                                   const std::optional<MstPiratesGpAbilityEffect>& effect) {
    return arenaSkill(skill, effect, [&](SkillInfo& info) {
        info.name = skill->burstName;
        info.subName = skill->burstSubName;
        info.description = effect->leaderSkillDescription;
        info.effectDescription = effect->burstDescription;
        info.conditionDescription = skill->burstConditionDescription;
        info.limit = effect->burstLimit;
    });
}

}  // namespace

// Each level above the first and each turnPlus takes off one turn, but at least one remains. 20
// full turns at level 6 with a plus of 2 give 20 - 7 = 13, and 5 full turns give 1. The count
// starts from m_fullTurns, so repeated calls don't shorten it further.
void SkillInfo::setLevel(int level, int turnPlus) {
    const auto shortened = [cut = level + turnPlus - 1](int turns) {
        return std::max(turns - cut, 1);
    };
    currentLevel = level;
    maxLevel = std::max(maxLevel, level);  // the server may know a higher one
    limitBreakTurnPlus = turnPlus;
    turn = shortened(m_fullTurns.turn);
    // A part without a text has 0 turns; the lower bound of shortened() would otherwise make that
    // 1.
    sub1Turn = sub1Description.empty() ? 0 : shortened(m_fullTurns.sub1);
    sub2Turn = sub2Description.empty() ? 0 : shortened(m_fullTurns.sub2);
}

std::optional<SkillInfo> SkillInfo::ability(int id) {
    const auto row = rowOf<MstAbility>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = row->serverId;
    info.maxLevel = row->maxLevel;
    info.name = row->name;
    info.subName = row->subName;
    info.description = row->description;
    info.sub1Description = row->sub1Description;
    info.sub2Description = row->sub2Description;
    info.turn = row->turn;
    info.sub1Turn = row->sub1Turn;
    info.sub2Turn = row->sub2Turn;
    // Keeps the turns of level 1 for setLevel(), which overwrites the visible ones. An ability
    // that is read anew has its full turns until that call.
    info.m_fullTurns = {info.turn, info.sub1Turn, info.sub2Turn};
    return info;
}

std::optional<SkillInfo> SkillInfo::leaderSkill(int id) {
    const auto row = rowOf<MstLeaderSkill>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = row->serverId;
    info.name = row->name;
    info.subName = row->subName;
    info.description = row->description;
    return info;
}

// Member skills bring a type but no name, so name stays empty.
std::optional<SkillInfo> SkillInfo::memberSkill(int id) {
    const auto row = rowOf<MstMemberSkill>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = row->serverId;
    info.description = row->description;
    info.skillType = row->memberSkillType;
    return info;
}

// Joins three rows: the skill gives the highest level, its group the name and the effect the texts
// of this level. The first and the last are found by UniqueId or SkillId, not by ServerId as
// elsewhere.
std::optional<SkillInfo> SkillInfo::potentialSkill(int id, int level) {
    const auto skill = findRows<MstPotentialSkill>(MstPotentialSkill::UniqueId == id).first();
    const auto effect = findRows<MstPotentialSkillEffect>(MstPotentialSkillEffect::SkillId == id &&
                                                          MstPotentialSkillEffect::Level == level)
                            .first();
    // The group can be asked for just when there is a skill. A group therefore proves the skill,
    // and the check below needn't name it.
    const auto group = skill ? findRows<MstPotentialSkillGroup>(MstPotentialSkillGroup::UniqueId ==
                                                                skill->groupId.value())
                                   .first()
                             : std::nullopt;
    if (!group || !effect) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = id;
    info.maxLevel = skill->maxLevel;
    info.currentLevel = level;
    info.name = group->name;
    info.description = effect->description;
    info.effectDescription = effect->effectDescription;
    if (effect->effectDescriptionDetail != "NULL") {  // a missing value
        info.effectDescriptionDetail = effect->effectDescriptionDetail;
    }
    info.conditionDescription = effect->conditionDescription;
    return info;
}

// The two sub-texts have another use here: the first describes the super change and the second the
// leader change.
std::optional<SkillInfo> SkillInfo::changeSkill(int id) {
    const auto row = rowOf<MstChangeSkill>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = row->serverId;
    info.description = row->description;
    info.sub1Description = row->superChangeDescription;
    info.sub2Description = row->leaderChangeDescription;
    return info;
}

// A level without an effect row gives nothing, even if the skill exists: with rows for levels 1 to
// 5, level 6 is empty.
std::optional<SkillInfo> SkillInfo::supportSkill(int id, int level) {
    const auto skill = rowOf<MstSupportSkill>(id);
    const auto effect =
        findRows<MstSupportSkillEffect>(MstSupportSkillEffect::SupportSkillId == id &&
                                        MstSupportSkillEffect::Level == level)
            .first();
    if (!skill || !effect) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = id;
    // Kept beside the skill's id because the effect row differs from level to level.
    info.effectId = effect->serverId;
    info.maxLevel = skill->maxLevel;
    info.currentLevel = level;
    info.description = effect->description;
    info.frameOutTo = effect->frameOutTo;
    return info;
}

std::optional<SkillInfo> SkillInfo::exceedTrademarkSkill(int id) {
    return exceedSkill<MstExceedTrademarkSkill>(id);
}

std::optional<SkillInfo> SkillInfo::exceedCharacterTypeSkill(int id) {
    return exceedSkill<MstExceedCharacterTypeSkill>(id);
}

std::optional<SkillInfo> SkillInfo::extraExceedSkill(int64_t id) {
    return exceedSkill<MstExtraExceedSkill>(id);
}

std::optional<SkillInfo> SkillInfo::versusSkill(int64_t id) {
    const auto skill = rowOf<MstVersusSkill>(id);
    // Found through the skill, so a condition proves that there is one, and the check of the
    // condition covers both.
    const auto condition =
        skill ? rowOf<MstVersusSkillCondition>(skill->versusSkillConditionId) : std::nullopt;
    if (!condition) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = static_cast<int>(skill->serverId);
    info.description = skill->effectDescription;
    info.conditionDescription = condition->conditionDescription;
    return info;
}

// The pair of skill id and level picks the effect row, while the skill row is found by id alone.
// Both are read before activeSkill() checks them.
std::optional<SkillInfo> SkillInfo::piratesActiveSkill(int64_t id, int level) {
    using Effect = MstPiratesActiveSkillEffect;
    return activeSkill(
        rowOf<MstPiratesActiveSkill>(id),
        findRows<Effect>(Effect::PiratesActiveSkillId == id && Effect::Level == level).first());
}

std::optional<SkillInfo> SkillInfo::piratesPassiveSkill(int64_t id, int level) {
    using Effect = MstPiratesPassiveSkillEffect;
    return passiveSkill(
        rowOf<MstPiratesPassiveSkill>(id),
        findRows<Effect>(Effect::PiratesPassiveSkillId == id && Effect::Level == level).first());
}

// Has a single row without levels, so it doesn't go through arenaSkill().
std::optional<SkillInfo> SkillInfo::piratesAbility(int64_t id) {
    const auto row = rowOf<MstPiratesAbility>(id);
    if (!row) {
        return std::nullopt;
    }
    SkillInfo info;
    info.id = static_cast<int>(row->serverId);
    info.description = row->description;
    return info;
}

// The id means the ability, not its effect; piratesGpAbilityOfEffect() is for the latter.
std::optional<SkillInfo> SkillInfo::piratesGpAbility(int64_t id, int level) {
    using Effect = MstPiratesGpAbilityEffect;
    return gpAbility(
        rowOf<MstPiratesGpAbility>(id),
        findRows<Effect>(Effect::PiratesGpAbilityId == id && Effect::Level == level).first());
}

// The effect is read first because it names its skill. An effect 31 that belongs to skill 4 at
// level 3 gives id 4 and currentLevel 3, so the result's id isn't the one passed in.
std::optional<SkillInfo> SkillInfo::piratesActiveSkillOfEffect(int64_t effectId) {
    const auto effect = rowOf<MstPiratesActiveSkillEffect>(effectId);
    return effect ? activeSkill(rowOf<MstPiratesActiveSkill>(effect->piratesActiveSkillId), effect)
                  : std::nullopt;
}

std::optional<SkillInfo> SkillInfo::piratesPassiveSkillOfEffect(int64_t effectId) {
    const auto effect = rowOf<MstPiratesPassiveSkillEffect>(effectId);
    return effect
               ? passiveSkill(rowOf<MstPiratesPassiveSkill>(effect->piratesPassiveSkillId), effect)
               : std::nullopt;
}

// Gives the same as piratesGpAbility() with the ability and level that the effect row names. An
// effect whose ability has no row gives nothing.
std::optional<SkillInfo> SkillInfo::piratesGpAbilityOfEffect(int64_t effectId) {
    const auto effect = rowOf<MstPiratesGpAbilityEffect>(effectId);
    return effect ? gpAbility(rowOf<MstPiratesGpAbility>(effect->piratesGpAbilityId), effect)
                  : std::nullopt;
}
