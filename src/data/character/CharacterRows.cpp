/*
 * Fills character records in two passes, from the master data's row and then from the player's.
 * The first pass sets ids, lowest figures and skills at their starting levels; for detailed
 * records it also reads texts and builds the children by calling itself for each of them. The
 * second pass writes the player's figures and levels over these, so it needs the skill slots, ids
 * and children that the first one has laid out. Both kinds of record share the helpers for the
 * lite part, and the detailed overloads add their own fields around it.
 */
#include "data/character/CharacterRows.h"

#include <set>

#include "data/character/ArenaStatus.h"
#include "data/character/LevelLimitBreak.h"
#include "data/character/VersusForms.h"
#include "db/master/MstChangeSkill.h"
#include "db/master/MstExceedCharacterTypeSkill.h"
#include "db/master/MstPotentialSkill.h"
#include "db/models/MasterTable.h"
#include "db/models/MissingText.h"
#include "db/models/master/arena/MstPiratesActiveSkillModel.h"
#include "db/models/master/arena/MstPiratesGpAbilityModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/arena/MstPiratesSkillLevelModel.h"
#include "db/models/master/character/MstCharacterCategoryModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstCharacterTagModel.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using korveldb::UserCharacter;
using masterdb::MstCharacter;
using masterdb9::MstChangeSkill;
using rizud::alt_json::readIds;
using SpecialSkill = CharacterDataDetail::SpecialPotentialSkill;

namespace {

// An empty list says the same as none.
bool hasIds(const std::string& json) {
    // Only the exact text "[]" is taken for an empty list, since nothing is parsed here. A list
    // such as "[0]" counts as having ids.
    return !json.empty() && json != "[]";
}

constexpr int kChoVantraCategory = 1;
constexpr int kSpecialCategory = 999;

int orZero(bool isKnown, int code) {
    return isKnown ? code : 0;
}

// Keeps a code that lies between the two ends of the range or is one of the two types named apart
// from it. Any other code becomes 0, so a type unknown to this code is not passed on.
int knownType(int type) {
    return orZero((type >= CHARACTER_TYPE_HAND_TO_HAND && type <= CHARACTER_TYPE_STRONG) ||
                      type == CHARACTER_TYPE_REINFORCE || type == CHARACTER_TYPE_EVOLUTION,
                  type);
}

// Both 0 and negative ids become -1, so that a missing skill has a single value.
int orNone(int skillId) {
    return skillId > 0 ? skillId : -1;
}

void readCategories(CharacterDataLite& character, const std::string& json) {
    for (const int64_t id : readIds(json)) {
        // The flags are only ever switched on here, so an id that comes later in the list can't
        // clear what an earlier one has set.
        character.isChoVantraCategory |= id == kChoVantraCategory;
        character.isSpecialCategory |= id == kSpecialCategory;
        if (MstCharacterCategoryModel::isGetRouteCategory(static_cast<int>(id))) {
            // If several route categories apply, the highest id wins: of 12 and 30, 30 is kept,
            // whatever their order.
            character.getRouteCategoryId =
                std::max(character.getRouteCategoryId, static_cast<int>(id));
        }
    }
}

void readChangeSkill(CharacterDataLite& character, int skillId) {
    character.changeSkillId = orNone(skillId);
    // Without a row the three flags stay as they were. readChangeSkillTexts later relies on them
    // to decide which texts to fill.
    if (const auto* const skill = masterRow<MstChangeSkill>(skillId)) {
        character.hasSuperChange = skill->superChangeInterval > 0;
        character.hasSuperChangeParent = skill->superChangeParent > 0;
        character.hasLeaderChange = skill->leaderChangeUseLimit > 0;
    }
}

// A unit is also found by the tags of its members; a versus character only by those of its forms,
// from which it has its limit break in the arena too.
void readMembers(CharacterDataLite& character, const MstCharacter& row) {
    std::vector<int64_t> members = readIds(row.childCharacterIds);
    // A set, because members can share tags: {3, 5} and {5, 8} give 3, 5, 8, once each and in
    // ascending order.
    std::set<int64_t> tags;
    // A character with both kinds of children is handled as a unit: its own tags count, and the
    // tags of its versus forms are not read.
    if (character.hasChildCharacters) {
        tags.insert(character.characterTagIds.begin(), character.characterTagIds.end());
    } else {
        members = readIds(row.versusChildCharacterIds);
        // Replaces the limit break ability that readArena took from the character's own row. With
        // no forms, or no row for the first one, the character's own value stays.
        if (const auto first = members.empty() ? std::nullopt
                                               : MstCharacterModel::createModel(
                                                     static_cast<int>(members.front()))) {
            character.piratesLimitBreakAbilityId = first->piratesLimitBreakAbilityId;
        }
    }
    for (const int64_t member : members) {
        const std::vector<int64_t> ids = MstCharacterTagModel::getCharacterTagIds(member);
        tags.insert(ids.begin(), ids.end());
    }
    character.multiCharacterTagIds.assign(tags.begin(), tags.end());
}

void readArena(CharacterDataLite& character, const MstCharacter& row) {
    character.piratesActiveSkillId = row.piratesActiveSkillId;
    character.piratesPassiveSkillId = row.piratesPassiveSkillId;
    character.piratesSuperActiveSkillId = row.piratesSuperActiveSkillId;
    character.piratesAbilityId = row.piratesAbilityId;
    character.piratesGpAbilityId = row.piratesGpAbilityId;
    // An ability that exists starts at level 1, and 0 stands for having none. readOwnedArena keeps
    // to the same lowest level.
    character.piratesGpAbilityLevel = row.piratesGpAbilityId > 0 ? 1 : 0;
    character.piratesSpeed = row.piratesSpeed;
    character.piratesDefense = row.piratesDefense;
    character.piratesStyle = row.piratesStyle;
    character.piratesLimitBreakAbilityId = row.piratesLimitBreakAbilityId;
    character.zurovezEraroPoint = row.zurovezEraroPoint;
    character.zurovezEraroCost = row.piratesDeckCost;
}

void readSkills(CharacterDataLite& character, const MstCharacter& row) {
    character.limitBreakMaxSkillInterval = row.limitBreakMaxSkillInterval;
    // Level 1 without any turn bonus is the state before the player's row is read; readOwnedSkills
    // sets the ability again with the stored level and bonus.
    character.setAbility(row.abilityId, 1, 0);
    character.baseAbilityId = row.abilityId;
    character.memberSkillId1 = orNone(row.memberSkillId1);
    character.memberSkillId2 = orNone(row.memberSkillId2);
    readChangeSkill(character, row.changeSkillId);
    // From here on a missing skill is 0, not -1 as for the member skills and the change skill
    // above. Code that tests for a missing skill has to heed the difference.
    character.exceedTrademarkSkillId = std::max(row.exceedTrademarkSkillId.value(), 0);
    character.exceedCharacterTypeSkillId = std::max(row.exceedCharacterTypeSkillId.value(), 0);
    if (const auto* const skill =
            masterRow<masterdb::MstExceedCharacterTypeSkill>(row.exceedCharacterTypeSkillId)) {
        character.exceedCharacterType = skill->characterType;
    }
    character.extraExceedSkillId = static_cast<int>(std::max<int64_t>(row.extraExceedSkillId, 0));
    character.versusSkillId = static_cast<int>(std::max<int64_t>(row.versusSkillId, 0));
    // There are always three entries, also for slots without a skill. readSpecialPotentialSkills
    // and readOwnedSkills use the indexes 0 to 2 without checking the size.
    character.potentialSkills = {PotentialSkill{row.firstPotentialSkillId, 0},
                                 {row.secondPotentialSkillId, 0},
                                 {row.thirdPotentialSkillId, 0}};
    character.extensionPotentialSkillCount = row.extensionPotentialSkillCount;
    character.extensionPotentialSkillAvailableTimestamp =
        row.extensionPotentialSkillAvailableTimestamp;
    // The list stays empty if the skill has no row; readOwnedSkills deals with that case.
    if (const auto* const skill = masterRow<MstSupportSkillModel>(row.supportSkillId)) {
        character.supportSkills = {{row.supportSkillId, 0, skill->getSupportTarget()}};
    }
    character.maxOptionSkill = row.maxOptionSkill;
}

// Its texts at each level, as far as there are any.
void readLevels(SpecialSkill& special, int slot, int skillId, int maxLevel) {
    // Starts afresh, so if two slots hold skills of the same kind, the later slot replaces the
    // texts of the earlier one.
    special = {};
    for (int level = 1; level <= maxLevel; ++level) {
        auto info = SkillInfo::potentialSkill(skillId, level);
        // Stops at the first gap. With a highest level of 5 and texts for 1, 2, 3 and 5, three
        // entries remain. The text of level n thus stands at index n - 1.
        if (!info) {
            break;
        }
        special.levels.push_back(std::move(*info));
        // Set only once a text is found, so a skill without texts leaves the slot at its default.
        special.slot = slot;
    }
}

// Goes through the open slots and finds by the skill's type which field of the record it belongs
// to. Skills of other types are passed over, except those of the group that serves two kinds at
// once.
void readSpecialPotentialSkills(CharacterDataDetail& character) {
    using Model = MstPotentialSkillModel;
    // The boost has to stay the last entry, because isBoost below recognizes it by its position.
    // New kinds belong before it.
    static const std::pair<std::string_view, SpecialSkill CharacterDataDetail::*> kinds[] = {
        {Model::POTENTIAL_SKILL_TYPE_LASTTAP, &CharacterDataDetail::lastTap},
        {Model::POTENTIAL_SKILL_TYPE_SUPER_COOPERATION, &CharacterDataDetail::superCooperation},
        {Model::POTENTIAL_SKILL_TYPE_RUSH_ATTACK, &CharacterDataDetail::rushAttack},
        {Model::POTENTIAL_SKILL_TYPE_SUPER_COOPERATION_BOOST,
         &CharacterDataDetail::superCooperationBoost},
    };
    // The slot is open from the very second of its timestamp. This is decided while the record is
    // being filled, so a record read before that time has to be read again to show the third
    // slot's texts.
    const bool isThirdOpen = UtilityForDateTime::getCurrentSecond() >=
                             character.extensionPotentialSkillAvailableTimestamp;
    for (int slot = 0; slot < (isThirdOpen ? 3 : 2); ++slot) {
        const int id = character.potentialSkills[slot].id;
        const auto skill = findRows<Model>(Model::UniqueId == id).first();
        // An empty slot or an unknown skill doesn't end the loop, as a later slot can still be
        // filled.
        if (id < 1 || !skill) {
            continue;
        }
        const bool isForBoth =
            skill->groupId ==
            MstPotentialSkillGroupModel::POTENTIAL_SKILL_GROUP_ID_SUPER_COOPERATION_AND_LASTTAP;
        const auto* const kind = std::ranges::find_if(
            kinds, [&](const auto& each) { return skill->potentialSkillType == each.first; });
        const bool isBoost = kind == std::end(kinds) - 1;
        // A skill of the shared group sets the flag and gives both kinds its slot, but reads no
        // texts. If its own type is one of the first three kinds, it goes to the branch below and
        // is read like any other skill.
        if (isForBoth && (isBoost || kind == std::end(kinds))) {
            character.hasSuperCooperationAndLastTap = true;
            character.lastTap.slot = character.superCooperation.slot = slot;
        } else if (kind != std::end(kinds)) {
            readLevels(character.*kind->second, slot, id, skill->maxLevel);
        }
    }
}

void readChangeSkillTexts(CharacterDataDetail& character) {
    const auto* const skill = masterRow<MstChangeSkill>(character.changeSkillId);
    // Without a row all the change texts stay unset.
    if (!skill) {
        return;
    }
    // The number kept as the turn depends on the part: 0 for the plain change, the interval for
    // the super change and the limit of uses for the leader change.
    const auto part = [](const std::string& description, int turn) {
        SkillInfo info;
        info.description = description;
        info.turn = turn;
        return info;
    };
    character.changeSkill = part(skill->description, 0);
    character.changeSkill->id = skill->serverId;
    if (character.hasSuperChange) {
        character.superChangeSkill =
            part(skill->superChangeDescription, skill->superChangeInterval);
    }
    if (character.hasLeaderChange) {
        character.leaderChangeSkill =
            part(skill->leaderChangeDescription, skill->leaderChangeUseLimit);
        // This field carries the positions as raw JSON here, not a text to be shown.
        character.leaderChangeSkill->sub1Description = skill->leaderChangePositionsJson;
    }
}

void readSkillTexts(CharacterDataDetail& character, const MstCharacter& row) {
    character.leaderSkill = SkillInfo::leaderSkill(row.leaderSkillId);
    character.firstMemberSkill = SkillInfo::memberSkill(row.memberSkillId1);
    character.secondMemberSkill = SkillInfo::memberSkill(row.memberSkillId2);
    character.exceedTrademarkSkill = SkillInfo::exceedTrademarkSkill(row.exceedTrademarkSkillId);
    character.exceedCharacterTypeSkill =
        SkillInfo::exceedCharacterTypeSkill(row.exceedCharacterTypeSkillId);
    character.extraExceedSkill = SkillInfo::extraExceedSkill(row.extraExceedSkillId);
    character.versusSkill = SkillInfo::versusSkill(row.versusSkillId);
    // This and the next call work from the slots, ids and flags in the record, not from the row,
    // so the lite part has to be filled before.
    readSpecialPotentialSkills(character);
    readChangeSkillTexts(character);
}

void addChild(CharacterDataDetail& character, int64_t childId) {
    // An id without a row adds no child, so the children can be fewer than the ids, and their
    // positions needn't match those in the row's list.
    if (const auto row = MstCharacterModel::createModel(static_cast<int>(childId))) {
        // Calls the detailed overload, which reads the child's own children too. This ends only
        // where a row names no children, so rows must not name each other in a circle.
        readMaster(character.childCharacters.emplace_back(), *row);
    }
}

void readChildren(CharacterDataDetail& character, const MstCharacter& row) {
    // Versus forms come first, before any members of a unit. Children are appended and the list
    // isn't cleared, so reading the same record twice would double them.
    for (const int64_t id : readIds(row.versusChildCharacterIds)) {
        addChild(character, id);
    }
    if (character.hasChildCharacters) {
        // The default member leads the members and is then skipped in the loop, so that it isn't
        // there twice: a default of 7 with the list 5, 7, 9 gives 7, 5, 9.
        addChild(character, row.defaultChildId);
        for (const int64_t id : readIds(row.childCharacterIds)) {
            if (id != row.defaultChildId) {
                addChild(character, id);
            }
        }
    }
}

void readArenaBehavior(CharacterDataDetail& character, const std::string& json) {
    const JsonTree tree(json);
    for (const yajl_val item : ServerObject(tree).items("data")) {
        const ServerObject pattern(item);
        CharacterDataDetail::ZurovezEraroAIPattern& read =
            character.zurovezEraroAIPatterns.emplace_back();
        read.targetType = pattern.integer("target_type");
        read.behaviorIds = readIds(pattern.member("behavior_ids"));
        // Zeros are dropped, so 4, 0, 6 becomes 4, 6. A pattern whose list ends up empty still
        // stays among the patterns.
        std::erase(read.behaviorIds, 0);
    }
}

void readArenaSkillLimits(CharacterDataDetail& character) {
    // Has to be reset first, because each call of limitOf below adds to it.
    character.piratesSkillLimitPoint = 0;
    // Does two things at once: it returns the skill's highest level and adds the points for it to
    // the character's sum. A missing skill gives level 0 and adds nothing.
    const auto limitOf = [&character](const auto& skill) {
        if (!skill) {
            return 0;
        }
        character.piratesSkillLimitPoint += MstPiratesSkillLevelModel::getLimitPoint(
            skill->piratesSkillLevelPattern, skill->maxLevel);
        return skill->maxLevel.value();
    };
    character.piratesActiveSkillMaxLevel =
        limitOf(MstPiratesActiveSkillModel::getModel(character.piratesActiveSkillId));
    character.piratesPassiveSkillMaxLevel =
        limitOf(MstPiratesPassiveSkillModel::getModel(character.piratesPassiveSkillId));
    character.piratesGpAbilityMaxLevel =
        limitOf(MstPiratesGpAbilityModel::getModel(character.piratesGpAbilityId));
}

void readOwnedSkills(CharacterDataLite& character, const UserCharacter& row) {
    // Takes the ability id that the master pass has set and changes only level and turn bonus. A
    // stored level of 0 is raised to 1.
    character.setAbility(character.abilityId, std::max(row.abilityLevel.value(), 1),
                         row.limitBreakAbilityTurnPlus);
    character.optionSkills = unpackOptionSkills(row.teamSkills);
    character.unlockedOptionSkillCount = row.unlockedOptionSkillCount;
    character.teamSkillCountLimitBreakPlus = row.teamSkillCountLimitBreakPlus;
    character.potentialSkills[0].level = row.firstPotentialSkillLevel;
    character.potentialSkills[1].level = row.secondPotentialSkillLevel;
    character.potentialSkills[2].level = row.thirdPotentialSkillLevel;
    character.lockedPotentialSkills = {row.lockedPotentialSkill1, row.lockedPotentialSkill2,
                                       row.lockedPotentialSkill3};
    // The player can have a support skill level although the master data gave no skill. A blank
    // entry is then added to hold the level, as it would be lost otherwise.
    if (row.supportSkillLevel > 0 && character.supportSkills.empty()) {
        character.supportSkills.emplace_back();
    }
    if (!character.supportSkills.empty()) {
        // Level 0 is written as well, so a skill that isn't learned yet stays in the list.
        character.supportSkills.front().level = row.supportSkillLevel;
    }
    character.lockedSupportSkill = row.lockedSupportSkill;
}

void readOwnedArena(CharacterDataLite& character, const UserCharacter& row) {
    character.zurovezEraroPointForActiveSkill = row.zurovezEraroPointForActiveSkill;
    character.zurovezEraroPointForPassiveSkill = row.zurovezEraroPointForPassiveSkill;
    character.zurovezEraroPointForGpAbility = row.zurovezEraroPointForGpAbility;
    character.dividableZurovezEraroPoint = row.dividableZurovezEraroPoint;
    character.piratesActiveSkillLevel = row.piratesActiveSkillLevel;
    character.piratesPassiveSkillLevel = row.piratesPassiveSkillLevel;
    // With an ability, a stored 0 becomes 1 and a stored 3 stays 3. Without one, the stored level
    // is taken if it isn't negative.
    character.piratesGpAbilityLevel =
        std::max(row.piratesGpAbilityLevel.value(), character.piratesGpAbilityId > 0 ? 1 : 0);
    updatePiratesLimitBreakStatus(character, row.piratesLimitBreakStatus != 0);
}

// Used by both overloads of readOwned. Health, attack and restoration replace the lowest figures
// from the master data, while the plus values are kept apart from them. The level limit break is
// left to the callers, which apply it once their own fields are filled.
void readOwnedFigures(CharacterDataLite& character, const UserCharacter& row) {
    character.userCharacterId = row.serverId;
    character.level = row.level;
    character.health = row.health;
    character.healthPlus = row.healthPlus;
    character.attackDamage = row.attackDamage;
    character.attackDamagePlus = row.attackDamagePlus;
    character.restoration = row.restoration;
    character.restorationPlus = row.restorationPlus;
    character.reinforceCount = row.reinforceCount;
    character.sellPrice = row.sellPrice;
    character.quantity = row.quantity;
    character.insertTimestamp = row.insertTimestamp->timeStamp();
    character.lastGotTimestamp = row.lastGotTimestamp->timeStamp();
    character.effectPencilStep = row.effectPencilStep;
    character.limitBreakSequence = row.limitBreakSequence;
    character.levelLimitBreakCompositionCount = row.levelLimitBreakCompositionCount;
    character.coopLeaderSkillLevel = row.coopLeaderSkillLevel;
    character.coopSkillLevel = row.coopSkillLevel;
    character.luckDropCount = row.luckDropCount;
    character.limitBreakMemberSkillIds = {row.limitBreakFirstUpdateMemberSkillId,
                                          row.limitBreakSecondUpdateMemberSkillId};
    character.coopPlusStamina = row.coopPlusStamina;
    character.coopPlusAttack = row.coopPlusAttack;
    character.coopPlusHealing = row.coopPlusHealing;
    character.coopSupportMaterialCount = row.coopSupportMaterialCount;
    character.coopSkillBookCount = row.coopSkillBookCount;
    character.immersiveIllustCharacterIds =
        UserCharacterModel::getImmersiveIllustCharacterIds(row.immersiveIllustCharacterIdsJson);
    character.immersiveIllustCharacterIconFileName = row.immersiveIllustCharacterIconFileName;
    readOwnedSkills(character, row);
    readOwnedArena(character, row);
}

// Members and forms have figures of their own.
void readOwnedChildren(CharacterDataDetail& character, const std::string& json) {
    const JsonTree tree(json);
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject figures(item);
        // Children are matched by character id, not by position, since the default member is moved
        // to the front and children without a row are left out. An entry whose id fits no child is
        // ignored, and a child without an entry keeps the lowest figures from the master data.
        const int index =
            character.getChildCharacterIndex(static_cast<int>(figures.integer("character_id", -1)));
        if (index >= 0) {
            CharacterDataDetail& child = character.childCharacters[index];
            child.attackDamage = static_cast<int>(figures.integer("attack"));
            child.health = static_cast<int>(figures.integer("stamina"));
            child.restoration = static_cast<int>(figures.integer("healing"));
        }
    }
}

LimitBreakSkills limitBreakSkills(const UserCharacter& row) {
    // The values go by position: the leader skill, then the first and the second member skill.
    return {row.limitBreakUpdateLeaderSkillId, row.limitBreakFirstUpdateMemberSkillId,
            row.limitBreakSecondUpdateMemberSkillId};
}

}  // namespace

void readMaster(CharacterDataLite& character, const MstCharacter& row) {
    character.characterId = row.serverId;
    character.logbookId = row.logbookId;
    character.groupId = row.groupId;
    character.name = row.name;
    character.subName = textOrNothing(row.subName);
    character.rarity = row.rarity;
    character.isRarityPlus = row.isRarityPlus;
    character.maxLevel = character.baseMaxLevel = row.maxLevel;
    character.cost = row.cost;
    character.unitSize = row.unitSize;
    // An attribute outside the known range becomes 0, as unknown types do below.
    character.attribute = orZero(row.attributeId >= CHARACTER_ATTRIBUTE_STRENGTH &&
                                     row.attributeId <= CHARACTER_ATTRIBUTE_INTELLIGENCE,
                                 row.attributeId);
    character.characterType = knownType(row.characterType);
    character.subCharacterType = knownType(row.subCharacterType);
    character.comboNum = row.comboNum;
    // These are the figures of a character that nobody has raised yet; for one that the player
    // owns, readOwnedFigures writes over them.
    character.health = row.minHealth;
    character.attackDamage = row.minAttackDamage;
    character.restoration = row.minRestoration;
    character.exchangePoint = row.exchangePoint;
    character.publishTimestamp = row.publishTimestamp->timeStamp();
    character.isDisplayedInLibrary = row.forcedDisplayLibrary;
    character.attributesForFilter = row.attributesForFilter;
    character.typesForFilter = row.typesForFilter;
    character.hasVoice = !row.voiceFileNames->empty();
    character.hasMotionIllust = row.motionIllust;
    character.hasImmersiveIllust = row.immersiveIllust;
    character.limitBreakCount = row.limitBreakCount;
    character.extensionLimitBreakCount = row.extensionLimitBreakCount;
    character.limitBreakMaxUpdatedLeaderSkillId = row.limitBreakMaxUpdatedLeaderSkillId;
    character.levelLimitBreakEnabled = row.levelLimitBreakEnabled;
    readSkills(character, row);
    readArena(character, row);
    readCategories(character, row.characterCategoryIdsJson);

    character.characterTagIds = MstCharacterTagModel::getCharacterTagIds(row.serverId);
    character.hasChildCharacters = hasIds(row.childCharacterIds);
    character.hasVersusChildCharacters = hasIds(row.versusChildCharacterIds);
    // Has to come after the steps above: readMembers needs the character's own tags and the flag
    // for children, and it may replace the limit break ability that readArena has set.
    if (character.hasForms()) {
        readMembers(character, row);
    }
}

void readMaster(CharacterDataDetail& character, const MstCharacter& row) {
    // The cast chooses the overload for the lite part. Without it this function would call itself
    // without end.
    readMaster(static_cast<CharacterDataLite&>(character), row);
    character.description = row.description;
    // Moves the row's codes down by one and gathers the rest: 1 becomes 0, 2 becomes 1, and
    // anything else becomes 2.
    character.sex = row.sex == 1 || row.sex == 2 ? row.sex - 1 : 2;
    character.movementSpeed = row.movementSpeed;
    character.voiceFileNames = row.voiceFileNames;
    character.maxProficiency = row.maxProficiency;
    character.extensionMaxProficiency = row.extensionMaxProficiency;
    character.limitExp = row.limitExp;
    character.levelLimitBreakLimitExpsJson = row.levelLimitBreakLimitExpsJson;
    character.piratesReplaceFilePrefix = textOrNothing(row.piratesReplaceFilePrefix);
    readSkillTexts(character, row);
    // Needs the flag for children that the lite part sets, or the members of a unit would be
    // missing.
    readChildren(character, row);
    readArenaBehavior(character, row.piratesBehaviorPatternsJson);
    // Until a player's row is read, the arena limit break counts as not done. readOwnedArena calls
    // this again with the stored status.
    updatePiratesLimitBreakStatus(character, false);
}

// Expects a record that readMaster has filled: the potential skills are written by index, and the
// ability keeps the id it has there.
void readOwned(CharacterDataLite& character, const UserCharacter& row) {
    readOwnedFigures(character, row);
    applyLevelLimitBreak(character, limitBreakSkills(row));
}

void readOwned(CharacterDataDetail& character, const UserCharacter& row) {
    readOwnedFigures(character, row);
    character.startExperience = row.startExperience;
    character.currentExperience = row.currentExperience;
    character.nowMaxExperience = row.nowMaxExperience;
    character.reinforceBasePrice = row.reinforceBasePrice;
    character.reinforceExperience = row.reinforceExperience;
    character.proficiency = row.proficiency;
    character.healthLimitBreakPlus = row.healthLimitBreakPlus;
    character.attackDamageLimitBreakPlus = row.attackDamageLimitBreakPlus;
    character.restorationLimitBreakPlus = row.restorationLimitBreakPlus;
    // Needs the children that readMaster has built, as this step only fills in figures and adds no
    // child.
    readOwnedChildren(character, row.childCharacterParams);
    applyLevelLimitBreak(character, limitBreakSkills(row));
    // Works from the arena skill ids in the record. These limits are filled only here, so a record
    // made from master data alone doesn't get them.
    readArenaSkillLimits(character);
    if (character.hasVersusChildCharacters) {
        // Comes last, so that the whole character is filled when its forms take from it. The
        // members of a unit without versus forms are left with what readOwnedChildren gave them.
        for (CharacterDataDetail& form : character.childCharacters) {
            VersusForms::takeFromWhole(form, character);
        }
    }
}
