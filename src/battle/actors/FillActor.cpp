/*
 * Turns a character record into a battle actor, or refreshes parts of one that exists already.
 * makeActor() creates the actor and hands it to fillActor(), which runs one helper for each group
 * of data that the FillWay asks for. The helpers write straight into the actor, and some read what
 * earlier ones left there: the starting health of an enemy replaces the full health set before,
 * and the turns until the skill depend on which kind of skill was chosen. Where a record has no
 * data for a skill, its flag is cleared or the skill is left as it was.
 */
#include "battle/actors/FillActor.h"

#include <algorithm>

#include "battle/data/CharacterRecord.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "db/models/master/coop/MstCoopActionModel.h"
#include "db/models/master/coop/MstCoopLeaderSkillModel.h"
#include "db/models/master/coop/MstCoopSkillModel.h"

namespace Quest {

namespace {

constexpr int kUsualRoutine = 7;
constexpr int kLongestWait = 99;

void fillIdentity(Actor& actor, const CharacterRecord& record) {
    auto& parameter = actor.parameter;
    parameter.userCharacterId = record.userCharacterId;
    parameter.characterId = record.characterId;
    parameter.characterGroupId = record.characterGroupId;
    parameter.gender = record.gender;
    parameter.rarity = record.rarity;
    parameter.cost = record.cost;
    parameter.level = record.level;
    parameter.exp = record.exp;
    parameter.characterTags = record.characterTags;
    actor.uniqueAbnormalState.transformLevel = record.subStatusIndex;
    actor.transformSelectCount = record.subStatusCount;
    actor.isChildForm = record.isChildForm;
    actor.hasDifferentChildAbility = record.hasDifferentChildAbility;
    actor.skillEffectId = record.skillSsdCharacterId;
}

void fillStrength(Actor& actor, const CharacterRecord& record) {
    auto& parameter = actor.parameter;
    // Current and base value start out equal here, so filling the strength again discards whatever
    // had changed the current one. The same holds for the attack below.
    actor.status.recovery = actor.status.baseRecovery = record.restoration;
    parameter.attack = parameter.baseAttack = record.attackDamage;
    parameter.defense = record.defense;
}

void fillKind(Actor& actor, const CharacterRecord& record, const FillWay& way) {
    auto& parameter = actor.parameter;
    // A locked attribute survives a refill, along with both character types, unless the way says
    // that the record is of another. The weak type is taken from the record in either case.
    const bool isChosen = parameter.attributeLocked && !way.isOther;
    parameter.weakCharacterType = static_cast<CharacterType>(record.weakCharacterType);
    // This comes before the lock: the attribute in force becomes the actor's own, and
    // staminaTrademarks stay as they are.
    if (way.keepsAttribute) {
        parameter.attribute = actor.attributeInForce();
    } else if (!isChosen) {
        const auto attribute = static_cast<Attribute>(record.attribute);
        // Codes outside the range from Power to Intellect become None, so no unknown number gets
        // into the battle.
        const bool isKnown = attribute >= Attribute::Power && attribute <= Attribute::Intellect;
        parameter.attribute = isKnown ? attribute : Attribute::None;
        parameter.staminaTrademarks = record.staminaTrademarks;
    }
    // Keeping the attribute does not keep the types; they still follow the record unless the lock
    // holds.
    if (!isChosen) {
        parameter.characterType = static_cast<CharacterType>(record.characterType);
        parameter.subCharacterType = static_cast<CharacterType>(record.subCharacterType);
    }
}

void fillLook(Actor& actor, const CharacterRecord& record) {
    auto& parameter = actor.parameter;
    parameter.unitSize = record.unitSize;
    parameter.attackDestination = record.attackDestination;
    parameter.attackDestinationOffset = record.attackDestinationOffset;
    // A key that the record lacks falls back to the actor's present value, so a partial attackType
    // changes only what it names.
    const auto number = [&record](const char* key, int fallback) {
        return static_cast<int>(record.attackType.integer(key, fallback));
    };
    parameter.attackType = number("type", parameter.attackType);
    parameter.attackFrame = number("frame", parameter.attackFrame);
    parameter.mapEffectResistances = record.mapEffectResistances;
    parameter.movementSpeed = static_cast<int>(record.movementSpeed);
    fillStrikes(actor, record);
    parameter.motionSsdPrefix = record.motionSsdPrefix;
    parameter.characterMotionGroupId = record.characterMotionGroupId;
    parameter.staminaGaugeWidth = record.staminaGaugeWidth;
    parameter.staminaGaugeHeight = record.staminaGaugeHeight;
    actor.transform.reverse = record.reverse;
}

// A character that is newer than the master data has no texts.
void fillTexts(Actor& actor, const CharacterRecord& record, bool isTransformed) {
    const auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(record.characterId);
    // Names and voices then stay as they were; for a new actor these are the defaults.
    if (!character) {
        return;
    }
    actor.parameter.characterName = character->name;
    actor.subName = character->subName;
    actor.description = character->description;
    const CharacterVoices voices(*character);
    const APPEARANCE_TYPE appearance = isTransformed ? APPEARANCE_TRANSFORMED : APPEARANCE_NORMAL;
    actor.attackVoices = voices.getAttackVoices(appearance, 0, record.subStatusIndex);
    actor.dyingVoice = voices.getDyingVoice(appearance);
    actor.knockbackVoice = voices.getKnockbackVoice(appearance, record.subStatusIndex);
    actor.changeVoice = voices.getChangeVoice();
    actor.exceedAttributeVoice = voices.getExceedTrademarkSkillVoice();
    actor.exceedTypeVoice = voices.getExceedTypeSkillVoice();
    actor.exceedMultipleVoice = voices.getExtraExceedSkillVoice();
}

// Without info the skill keeps the texts it has, which matters when an actor is filled a second
// time.
template <class State>
void tell(State& skill, const std::optional<SkillInfo>& info) {
    if (info) {
        skill.name = info->name;
        skill.subName = info->subName;
        skill.description = info->description;
    }
}

// Shared by the captain's, member, potential, change and support skills. Empty data returns before
// anything is written, so it neither switches off nor clears a skill that the actor already has.
void fillPassive(PassiveSkillState& skill, int id, const SkillData& data,
                 const std::optional<SkillInfo>& info) {
    if (data.isEmpty) {
        return;
    }
    skill.become(id);
    skill.conditions = data.conditions;
    skill.setEffects(data.effects);
    skill.isActive = true;
    tell(skill, info);
}

// The id of the other skill is an argument of one of the normal leader skill's effects. The first
// effect that has it decides; without one the normal id is used.
int extraSkillId(const AllySkills& skills) {
    for (const SkillEffect& effect : skills.leaderSkill.effects) {
        if (effect.args.has("extra_leader_skill_id")) {
            return static_cast<int>(effect.args.integer("extra_leader_skill_id"));
        }
    }
    return skills.leaderSkillId;
}

// Who was hungry and is fed leads with another skill for a while.
void fillCaptainsSkill(Actor& actor, const AllySkills& skills) {
    PassiveSkillState& skill = actor.leaderSkill;
    // Both are needed: turns left on the actor and data in the record. Once the turns have run
    // out, filling the captain group again brings the normal skill back.
    const bool isFed =
        actor.uniqueAbnormalState.extraLeaderSkillTurns > 0 && !skills.extraLeaderSkill.isEmpty;
    const int id = isFed ? extraSkillId(skills) : skills.leaderSkillId;
    fillPassive(skill, id, isFed ? skills.extraLeaderSkill : skills.leaderSkill,
                SkillInfo::leaderSkill(id));
    // The text for battles for two replaces whichever was set above, also that of the extra skill.
    if (!skills.leaderSkill.isEmpty && skills.coopLeaderSkillId > 0) {
        skill.description =
            MstCoopLeaderSkillModel::loadCoopLeaderSkillDescription(skills.coopLeaderSkillId);
    }
}

void fillMemberSkills(Actor& actor, const AllySkills& skills) {
    // The two arrays run in step: index 0 joins the first id with the first data and the first
    // slot of the actor.
    const std::array ids{skills.memberSkill1Id, skills.memberSkill2Id};
    const std::array data{&skills.memberSkill1, &skills.memberSkill2};
    for (size_t i = 0; i < ids.size(); ++i) {
        const auto info = SkillInfo::memberSkill(ids[i]);
        fillPassive(actor.memberSkills[i], ids[i], *data[i], info);
        // The group comes from the texts' info, not from the skill data, so without info it keeps
        // its former value.
        if (!data[i]->isEmpty && info) {
            actor.memberSkills[i].memberSkillGroupId = info->skillType;
        }
    }
}

void fillSkill(Actor& actor, const CharacterRecord& record) {
    const AllySkills& skills = record.alliesSkill;
    // An action ability takes precedence over the normal one. The choice is stored because
    // fillRest() needs it again for the first wait.
    actor.isActionSkill = !skills.actionAbility.isEmpty;
    const SkillData& data = actor.isActionSkill ? skills.actionAbility : skills.ability;
    actor.hasSkill = !data.isEmpty;
    // From here on hasSkill is false, but the old contents of the skill stay in place, so hasSkill
    // has to be asked before they are used.
    if (data.isEmpty) {
        return;
    }
    Skill& skill = actor.skill;
    skill.skillEnabled = true;
    skill.skillId = actor.isActionSkill ? skills.actionAbilityId : skills.abilityId;
    skill.interval = data.interval;
    skill.sub1Interval = data.sub1Interval;
    skill.sub2Interval = data.sub2Interval;
    skill.conditions = data.conditions;
    skill.sub1Conditions = data.sub1Conditions;
    skill.sub2Conditions = data.sub2Conditions;
    skill.effects = data.effects;
    skill.sub1Effects = data.sub1Effects;
    skill.sub2Effects = data.sub2Effects;
    skill.configs = data.config;
    // Once granted, this stays through later refills, even if the new record does not have it.
    skill.chargesBeyondFull |= record.chargesBeyondFull;
    const auto info = SkillInfo::ability(skill.skillId);
    tell(skill, info);
    // Unlike the texts in tell(), these two are cleared when there is no info.
    skill.sub1Description = info ? info->sub1Description : "";
    skill.sub2Description = info ? info->sub2Description : "";
    // The text for battles for two describes the skill as a whole, so the texts of the further
    // stages are dropped.
    if (skills.coopAbilityId > 0) {
        skill.description = MstCoopSkillModel::loadCoopSkillDescription(skills.coopAbilityId);
        skill.sub1Description.clear();
        skill.sub2Description.clear();
    }
}

// Gives the lookup the signature that SingleSkill::info expects, so several rows of the table can
// share it.
std::optional<SkillInfo> potentialOf(int id, int level) {
    return SkillInfo::potentialSkill(id, level);
}

// The skills with one stage, and where each comes from.
struct SingleSkill {
    // Pointers to members let one loop serve all rows: skill and mark say where to write in the
    // actor, data and id where to read in the record.
    Skill Actor::*skill;
    bool Actor::*mark;
    SkillData AllySkills::*data;
    int AllySkills::*id;
    std::optional<SkillInfo> (*info)(int id, int level);
};

// A further skill of this sort needs only a row here. Lookups that know no levels ignore the
// second argument. The last row has no info at all; its text is loaded after the loop in
// fillSingleSkills().
const std::array kSingleSkills{
    SingleSkill{&Actor::exceedAttributeSkill, &Actor::usesExceedAttributeSkill,
                &AllySkills::exceedTrademarkSkill, &AllySkills::exceedTrademarkSkillId,
                [](int id, int) { return SkillInfo::exceedTrademarkSkill(id); }},
    SingleSkill{&Actor::exceedTypeSkill, &Actor::usesExceedTypeSkill,
                &AllySkills::exceedCharacterTypeSkill, &AllySkills::exceedCharacterTypeSkillId,
                [](int id, int) { return SkillInfo::exceedCharacterTypeSkill(id); }},
    SingleSkill{&Actor::exceedMultipleSkill, &Actor::usesExceedMultipleSkill,
                &AllySkills::extraExceedSkill, &AllySkills::extraExceedSkillId,
                [](int id, int) { return SkillInfo::extraExceedSkill(id); }},
    SingleSkill{&Actor::lastTapSkill, &Actor::hasLastTapSkill, &AllySkills::lastTapSkill,
                &AllySkills::lastTapSkillId, potentialOf},
    SingleSkill{&Actor::superCooperation, &Actor::hasSuperCooperation,
                &AllySkills::superCooperation, &AllySkills::superCooperationId, potentialOf},
    SingleSkill{&Actor::rushAttack, &Actor::hasRushAttack, &AllySkills::rushAttack,
                &AllySkills::rushAttackId, potentialOf},
    SingleSkill{&Actor::fellowEffect, &Actor::hasFellowEffect, &AllySkills::superCooperationBoost,
                &AllySkills::superCooperationBoostId, potentialOf},
    SingleSkill{&Actor::coopAction, &Actor::hasCoopAction, &AllySkills::coopAction,
                &AllySkills::coopActionId, [](int, int) { return std::optional<SkillInfo>(); }},
};

void fillSingleSkills(Actor& actor, const AllySkills& skills) {
    for (const SingleSkill& row : kSingleSkills) {
        const SkillData& data = skills.*row.data;
        // The mark is written for empty data too, so a refill can take a skill away. The contents
        // of the skill itself are then left alone, and the mark alone tells whether they count.
        actor.*row.mark = !data.isEmpty;
        if (data.isEmpty) {
            continue;
        }
        Skill& skill = actor.*row.skill;
        skill.skillEnabled = true;
        skill.skillId = skills.*row.id;
        skill.conditions = data.conditions;
        skill.effects = data.effects;
        skill.configs = data.config;
        // The loop does not know which row it is on, so both level fields get the same number.
        skill.superCooperationLevel = skill.rushAttackLevel = data.level;
        if (const auto info = row.info(skill.skillId, data.level)) {
            // Potential skills have the text of their effect apart.
            skill.description =
                info->effectDescription.empty() ? info->description : info->effectDescription;
            skill.conditionDescription = info->conditionDescription;
        }
    }
    // Has to follow the loop, which sets the marks and contents of the exceed skills. With one of
    // them the actor starts at Wait, otherwise at None.
    actor.exceedSkill().exceedSkillStatus =
        actor.hasExceedSkill() ? ExceedStatus::Wait : ExceedStatus::None;
    actor.exceedCharacterType = static_cast<CharacterType>(skills.exceedCharacterType);
    actor.extraExceedTrademarks = skills.extraExceedCharacterTrademarks;
    actor.extraExceedTypes = skills.extraExceedCharacterTypes;
    // The status is set even when no description can be loaded; the text then stays as it was.
    if (actor.hasCoopAction) {
        actor.coopAction.coopActionStatus = CoopActionStatus::Ready;
        if (const auto row = MstCoopActionModel::loadCoopActionDescription(skills.coopActionId)) {
            actor.coopAction.description = row->description;
        }
    }
}

void fillVersusSkill(Actor& actor, const AllySkills& skills) {
    actor.hasVersusSkill = !skills.versusSkill.isEmpty;
    if (actor.hasVersusSkill) {
        VersusSkill& skill = actor.versusSkill;
        skill.versusSkillId = skills.versusSkillId;
        skill.effects = skills.versusSkill.effects;
        skill.conditions = skills.versusSkill.conditions;
        // The gauge is set up after id, effects and conditions are in place.
        skill.setUpGauge();
        if (const auto info = SkillInfo::versusSkill(skills.versusSkillId)) {
            skill.description = info->description;
            skill.conditionDescription = info->conditionDescription;
        }
    }
}

// Any other text, an empty one included, gives None.
SupportTerm termOf(const std::string& term) {
    return term == "TERM_ONCE"    ? SupportTerm::Once
           : term == "TERM_TURN"  ? SupportTerm::Turn
           : term == "TERM_ROUND" ? SupportTerm::Round
                                  : SupportTerm::None;
}

void fillPassiveSkills(Actor& actor, const AllySkills& skills) {
    const std::array potentials{
        std::pair{skills.potentialSkill1Id, &skills.potentialSkill1},
        std::pair{skills.potentialSkill2Id, &skills.potentialSkill2},
        std::pair{skills.potentialSkill3Id, &skills.potentialSkill3},
    };
    // Each potential skill is looked up with the level from its own data, so the text fits the
    // strength.
    for (size_t i = 0; i < potentials.size(); ++i) {
        const auto& [id, data] = potentials[i];
        fillPassive(actor.potentialSkills[i], id, *data, potentialOf(id, data->level));
    }

    // The skill for changes has the number of the character's own skill.
    actor.hasChangeAction = !skills.changeSkill.isEmpty;
    // The super change builds on the change skill: without that it is off, even if the record has
    // data for it.
    actor.hasSuperChangeSkill = actor.hasChangeAction && !skills.superChangeSkill.isEmpty;
    // One info serves three skills: its description goes to the change skill, its first
    // sub-description to the super change and its second to the leader shift.
    const auto change = SkillInfo::changeSkill(skills.changeSkillId);
    fillPassive(actor.changeSkill, skills.abilityId, skills.changeSkill, change);
    if (actor.hasSuperChangeSkill) {
        PassiveSkillState& skill = actor.superChangeSkill;
        // The number is that of the change skill, one step on from the line above, where the
        // change skill took the number of the ability. The description set here is replaced two
        // lines below.
        fillPassive(skill, skills.changeSkillId, skills.superChangeSkill, change);
        // For this skill the interval is the size of the gauge, not a number of turns to wait.
        skill.superChangeGaugeMax = skills.superChangeSkill.interval;
        skill.description = change ? change->sub1Description : "";
    }
    if (actor.hasChangeAction) {
        const LeaderShiftData& data = skills.leaderChangeSkill;
        LeaderShift& shift = actor.leaderShift;
        shift.effects = data.effects;
        shift.positions = data.positions;
        shift.useLimit = data.useLimit;
        // The state lasts at least one turn: a value of 0 in the data becomes 1, while 3 stays 3.
        shift.abnormalStateTurn = std::max(data.abnormalStateTurn, 1);
        shift.description = change ? change->sub2Description : "";
    }

    actor.hasSupportSkill = !skills.supportSkill.isEmpty;
    if (actor.hasSupportSkill) {
        PassiveSkillState& skill = actor.supportSkill;
        const auto info = SkillInfo::supportSkill(skills.supportSkillId, skills.supportSkill.level);
        fillPassive(skill, skills.supportSkillId, skills.supportSkill, info);
        // Filling again arms the support skill anew, even if it was used before.
        skill.supportState = SupportState::Armed;
        skill.supportTerm = termOf(skills.supportSkill.termType);
        skill.frameOutTo = info ? info->frameOutTo : skill.frameOutTo;
    }

    actor.leaderSkillEnabled = skills.leaderSkillActive;
    actor.memberSkillEnabled = skills.memberSkillActive;
    // The second member skill needs data of its own besides the common flag.
    actor.secondMemberSkillEnabled = skills.memberSkillActive && !skills.memberSkill2.isEmpty;
    actor.potentialSkillEnabled = skills.potentialSkillActive;
}

void fillHealth(Actor& actor, const CharacterRecord& record) {
    // The sum of six of them must still fit into 64 bits.
    constexpr int64_t kMostHealth = 1'000'000'000'000'000;
    // Negative health becomes 0. Six times the upper limit is 6 * 10^15, far below the largest
    // 64-bit value of about 9.2 * 10^18.
    const int64_t health = std::clamp<int64_t>(record.health, 0, kMostHealth);
    actor.parameter.baseMaxHealth = health;
    actor.setMaxHealth(health);
    actor.setHealth(health);
}

// Runs for allies as well, with whatever their record holds. It has to come after fillHealth(),
// whose full health it may lower.
void fillEnemy(Actor& actor, const EnemyAiData& data) {
    EnemyAI& ai = actor.enemyAI;
    ai.attackInterval = data.attackInterval;
    // A start at 150 becomes 99 and one at -5 becomes -1; values between stay.
    ai.attackTurns = std::clamp(data.startAt, -1, kLongestWait);
    ai.routines = {kUsualRoutine};
    ai.behaviors = data.behaviors;
    ai.acts = data.acts;
    for (const EnemyBehavior& behaviour : data.behaviors) {
        // A preemptive behaviour gets a count of 1, whatever its data says. The counts are
        // appended in the order of the behaviours, so both lists share their indices as long as
        // this one is empty on entry.
        const bool strikesFirst = behaviour.trigger.type == BehaviorTrigger::Preemptive;
        ai.behaviorCounts.push_back(strikesFirst ? 1 : behaviour.count);
    }
    ai.chatContent = data.talkContents;
    ai.dyingEffects = data.dyingEffects;
    // With 1000 in the record and 400 here, the maximum stays 1000 while health and initialHealth
    // become 400. A value of 0 or less means that the enemy starts with its full health.
    if (data.initHealth > 0) {
        actor.setHealth(data.initHealth);
    }
    actor.parameter.initialHealth = actor.parameter.health;
}

// Only the fields that belong to the kind are written; the others keep their defaults. A kind out
// of range leaves the whole drop untouched, so the actor drops nothing new.
void fillDrop(CharacterDrop& drop, const DropData& data) {
    if (data.type < DropKind::Wanted || data.type > DropKind::SecondRainbowChest) {
        return;
    }
    drop.kind = data.type;
    if (data.type == DropKind::WoodenChest) {
        drop.tresureId = data.tresureId;
    } else if (data.type == DropKind::Money) {
        drop.quantity = data.quantity;
    } else {
        drop.characterId = data.characterId;
        // Only a wanted character brings its own rarity; other kinds that carry a character keep
        // the present one.
        drop.rarity = data.type == DropKind::Wanted ? data.rarity : drop.rarity;
    }
}

void fillRest(Actor& actor, const CharacterRecord& record) {
    CharacterPlace& place = actor.transform;
    place.column = record.column;
    place.row = record.row;
    // The home position is set first, because the current one is copied from it. That way the
    // actor starts at the limited position and not at the raw one from the record.
    sendHome(actor, record);
    place.currentX = place.x;
    place.currentY = place.y;
    place.scale = place.currentScale = record.scale;
    // skillEffectId can be changed later by filling the identity again; this one is written only
    // with the rest and so keeps the first value.
    actor.firstSkillEffectId = record.skillSsdCharacterId;
    fillEnemy(actor, record.ai);
    fillSingleSkills(actor, record.alliesSkill);
    fillVersusSkill(actor, record.alliesSkill);
    fillPassiveSkills(actor, record.alliesSkill);
    // isActionSkill was set by fillSkill(), so that group must have been filled before, now or
    // earlier. Otherwise the wait could come from the wrong ability.
    actor.skill.remainingTurns =
        (actor.isActionSkill ? record.alliesSkill.actionAbility : record.alliesSkill.ability)
            .startAt;
    // The flag is set either way, but effects and conditions are only replaced when the record has
    // such a skill.
    actor.hasInitialSkill = !record.initialAbility.isEmpty;
    if (actor.hasInitialSkill) {
        actor.initialSkill.skillEnabled = true;
        actor.initialSkill.conditions = record.initialAbility.conditions;
        actor.initialSkill.effects = record.initialAbility.effects;
    }
    fillDrop(actor.drop, record.drop);
    actor.money = record.money;
    actor.finishMessageText = record.finishSpeechText;
    actor.finishMessageVoiceFileName = record.finishSpeechVoiceFileName;
    actor.finishMessageCharacterId = record.finishSpeechCharacterId;
    actor.supportMessageText = record.supportSpeechText;
    actor.targetedSupportMessageText = record.targetedSupportSpeechText;
    actor.supportMessageTargetGroups = record.supportSpeechTargetGroups;
}

}  // namespace

// The order of the groups matters where one builds on another: health before the rest, which may
// lower it, and the skill before the rest, which reads its kind. Groups that are not asked for
// keep their present values.
void fillActor(Actor& actor, const CharacterRecord& record, const FillWay& way) {
    // The groups are bits of one number, so a way can combine them freely.
    const auto fills = [&way](FillGroup group) { return (way.groups & group) != 0; };
    if (fills(FILL_IDENTITY)) {
        fillIdentity(actor, record);
    }
    if (fills(FILL_STRENGTH)) {
        fillStrength(actor, record);
    }
    if (fills(FILL_KIND)) {
        fillKind(actor, record, way);
    }
    if (fills(FILL_LOOK)) {
        fillLook(actor, record);
    }
    if (fills(FILL_TEXTS)) {
        fillTexts(actor, record, way.isTransformed);
    }
    if (fills(FILL_CAPTAIN)) {
        fillCaptainsSkill(actor, record.alliesSkill);
    }
    if (fills(FILL_HEALTH)) {
        fillHealth(actor, record);
    }
    if (fills(FILL_MEMBER_SKILLS)) {
        fillMemberSkills(actor, record.alliesSkill);
    }
    if (fills(FILL_SKILL)) {
        fillSkill(actor, record);
    }
    if (fills(FILL_REST)) {
        fillRest(actor, record);
    }
}

// Limits each axis on its own: x = 1500 and y = -20 give 1000 and -20. Only the home position
// changes; whoever wants the actor to stand there at once must copy it to currentX and currentY,
// as fillRest() does.
void sendHome(Actor& actor, const CharacterRecord& record) {
    // From farther off nobody would ever reach the others.
    constexpr float kFarthest = 1000;
    actor.transform.x = std::clamp(record.x, -kFarthest, kFarthest);
    actor.transform.y = std::clamp(record.y, -kFarthest, kFarthest);
}

// Stands apart from fillLook() so that combo, tap difficulty and hit effects can be exchanged
// without touching size, motions or gauge.
void fillStrikes(Actor& actor, const CharacterRecord& record) {
    auto& parameter = actor.parameter;
    parameter.combo = record.combo;
    parameter.tapDifficulty = record.tapDifficulty;
    parameter.imitativeEffectId = record.imitativeEffectId;
    parameter.hitEffectSsd = record.hitEffectSsd;
    parameter.hitEffectTexture = record.hitEffectTexture;
    actor.hitSounds = record.hitSounds;
}

engine::Ref<Actor> makeActor(const CharacterRecord& record, Team team) {
    // adopt() takes over the reference that the new object is born with, so the returned Ref is
    // its only owner.
    auto actor = engine::Ref<Actor>::adopt(new Actor());
    // The team is not part of the record, so it has to come from the caller; it is set before
    // anything is filled.
    actor->team = team;
    fillActor(*actor, record);
    return actor;
}

}  // namespace Quest
