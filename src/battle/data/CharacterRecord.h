/*
 * Holds what the server tells about one character in a battle: numbers, place, skills, enemy
 * behaviour, drop and speeches. Each struct names its members and their keys in a static fields
 * template, which readFields walks to fill them. CharacterRecord builds on CharacterParameters and
 * adds what needs more than one key, in read, readSpeeches and removeOwnForm. Members listed
 * without a key get their values there or elsewhere in code, not by a key of their own.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/AllySkills.h"
#include "battle/data/EnemyActs.h"

namespace Quest {

// An attribute that counts while the health is within a share of the whole.
struct StaminaTrademark {
    int trademarkId = 0;
    // As sent, both rates may refer to a whole raid boss. After CharacterRecord::read they are
    // shares of this character's own health, with rateTop no higher than 1.
    double rateBottom = 0;
    double rateTop = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.trademarkId, "trademark_id");
        field(self.rateBottom, "rate_bottom");
        field(self.rateTop, "rate_top");
    }
};

// What an enemy leaves behind.
struct DropData {
    DropKind type = DropKind::None;
    // Starts at -1 rather than 0, as tresureId does, so an unset id differs from an id of 0.
    int characterId = -1;
    int rarity = 0;
    int tresureId = -1;
    int quantity = 0;
    std::string contentType;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.type, "type");
        field(self.characterId, "character_id");
        field(self.rarity, "rarity");
        // The spelling is part of the key: changed on this side alone, the value would no longer
        // be found.
        field(self.tresureId, "tresure_id");
        field(self.quantity, "quantity");
        field(self.contentType, "content_type");
    }
};

// The plain numbers of a character, kept as a base of their own so that they can be read and
// passed on apart from the rest of the record.
struct CharacterParameters {
    uint64_t userCharacterId = 0;
    int characterId = 0;
    int characterGroupId = 0;
    int gender = 0;
    int rarity = 0;
    int cost = 0;
    int level = 0;
    int attribute = 0;
    int characterType = 0;
    int subCharacterType = 0;
    int weakCharacterType = 0;
    std::vector<int> characterTags;
    int unitSize = 0;
    // Must be read before the health bands are converted, as they are divided by it.
    int64_t health = 0;
    int attackDamage = 0;
    int defense = 0;
    int restoration = 0;
    float movementSpeed = 0;
    int money = 0;
    int exp = 0;
    int combo = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        // The key differs from the member's name, so searching for one doesn't find the other.
        field(self.userCharacterId, "unique_id");
        field(self.characterId, "character_id");
        field(self.characterGroupId, "character_group_id");
        field(self.gender, "gender", IgnoresZero());
        field(self.rarity, "rarity");
        field(self.cost, "cost");
        field(self.level, "level");
        field(self.attribute, "attribute", IgnoresZero());
        field(self.characterType, "character_type", IgnoresZero());
        field(self.subCharacterType, "sub_character_type", IgnoresZero());
        // Here the key has its words in another order than the member.
        field(self.weakCharacterType, "character_weak_type", IgnoresZero());
        field(self.characterTags, "character_tags");
        field(self.unitSize, "unit_size", IgnoresZero());
        field(self.health, "health");
        field(self.attackDamage, "attack_damage");
        field(self.defense, "defense");
        field(self.restoration, "restoration");
        field(self.movementSpeed, "movement_speed");
        field(self.money, "money");
        field(self.exp, "exp");
        field(self.combo, "combo");
    }
};

// A character as the server describes it for one battle. Its other forms begin as copies of it and
// read what differs.
struct CharacterRecord : CharacterParameters {
    // Nobody stands here.
    bool isUnread = true;

    // Where it stands is told both as column and row and as x and y; all four are read as they
    // come.
    int column = 0;
    int row = 0;
    float x = 0;
    float y = 0;
    float scale = 0;
    bool reverse = false;

    // Way.cpp tells four values of the actor's member of this name apart: 0 stands at 0.7 of the
    // touching distance, 1 at all of it, 2 and 3 at up to 1.8 and 2.1 times, limited by the
    // screen.
    int attackDestination = 0;
    // In Way.cpp one unit of the actor's member of this name is 20 points, to the right for allies
    // and to the left for others: 1.5 moves an ally by 30.
    float attackDestinationOffset = 0;
    Arguments attackType;
    Arguments mapEffectResistances;
    int imitativeEffectId = 0;
    std::string hitEffectSsd;
    std::string hitEffectTexture;
    std::string tapDifficulty;
    std::string motionSsdPrefix;
    int characterMotionGroupId = 0;
    int staminaGaugeWidth = 0;
    int staminaGaugeHeight = 0;
    std::vector<std::string> hitSounds;
    int skillSsdCharacterId = 0;

    // Filled by one of two readers, depending on whether this is a partner's captain.
    AllySkills alliesSkill;
    SkillData initialAbility;
    EnemyAiData ai;
    DropData drop;
    // A friend's character, no guest's.
    bool fellow = false;
    std::vector<StaminaTrademark> staminaTrademarks;
    // The health of the whole raid boss, of which health is this battle's part. Below 1 the bands
    // are left as they were sent. Each read sets it back to 0 first.
    int64_t vinclaBossMaxStamina = 0;

    std::string finishSpeechText;
    std::string finishSpeechVoiceFileName;
    // Set together with the text and voice when readSpeeches finds an entry for this character,
    // and left alone otherwise.
    int finishSpeechCharacterId = 0;
    std::string supportSpeechText;
    // Belongs with supportSpeechTargetGroups; the two are always written as a pair, while
    // supportSpeechText holds the line that has no target groups.
    std::string targetedSupportSpeechText;
    std::string supportSpeechTargetGroups;

    // Of another form: the place of the character that it belongs to, and which form it is.
    int parentIndex = -1;
    // Starts at -1, since 0 is a usable index.
    int subStatusIndex = -1;
    int subStatusCount = 0;
    bool characterGroupIsDefault = true;
    // A child form has taken its place.
    bool isOriginalForm = false;
    bool isChildForm = false;
    bool hasDifferentChildAbility = false;
    // Kept as JSON text. It is replaced only when the server sends an object, and emptied for a
    // partner's captain, whose useTransformCondition is switched off as well.
    std::string transformConditionJson;
    bool useTransformCondition = false;
    int supportedCharacterIndex = -1;
    // Of its skill, see SkillData.
    bool chargesBeyondFull = false;

    // An ordinary character. With its single argument it has the same shape as the read of
    // Arguments and AllySkills.
    void read(yajl_val object) { read(object, false); }
    // The flag decides which skills are read and rules out a beginning in another form.
    void read(yajl_val object, bool isPartnersCaptain);
    // What it says at the end and as a supporter, from the whole quest's list.
    void readSpeeches(yajl_val speeches);
    // Leaves out what the child forms of a character don't share.
    void removeOwnForm();

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        // No key: read sets it by whether the server sent an object at all.
        field(self.isUnread);
        field(self.characterGroupIsDefault, "character_group_is_default");
        field(self.column, "column");
        field(self.row, "row");
        field(self.x, "x");
        field(self.y, "y");
        field(self.scale, "scale");
        field(self.reverse, "reverse");
        // This fields hides the one of the base, so the inherited members are visited only through
        // this line.
        field(part<CharacterParameters>(self));
        field(self.attackDestination, "attack_destination");
        field(self.attackDestinationOffset, "attack_destination_offset");
        field(self.attackType, "attack_type");
        field(self.mapEffectResistances, "map_effect_resistances");
        field(self.imitativeEffectId, "imitative_effect_id");
        field(self.hitEffectSsd, "hit_effect_ssd");
        field(self.hitEffectTexture, "hit_effect_texture");
        field(self.tapDifficulty, "tap_difficulty");
        field(self.motionSsdPrefix, "motion_ssd_prefix");
        field(self.characterMotionGroupId, "character_motion_group_id");
        field(self.staminaGaugeWidth, "stamina_gauge_width", IgnoresZero());
        field(self.staminaGaugeHeight, "stamina_gauge_height");
        field(self.hitSounds, "hit_sounds");
        // Without a key because its values lie in the character's own object, not in one below it;
        // read hands that same object on.
        field(self.alliesSkill);
        field(self.initialAbility, "initial_ability");
        field(self.ai, "ai");
        field(self.drop, "drop");
        field(self.skillSsdCharacterId, "skill_ssd_character_id");
        field(self.fellow, "fellow");
        // The speeches come from a list for the whole quest, so readSpeeches fills these six and
        // not the character's object.
        field(self.finishSpeechText);
        field(self.finishSpeechVoiceFileName);
        field(self.finishSpeechCharacterId);
        field(self.supportSpeechText);
        field(self.targetedSupportSpeechText);
        field(self.supportSpeechTargetGroups);
        field(self.parentIndex);
        field(self.subStatusIndex);
        field(self.subStatusCount);
        field(self.isOriginalForm);
        field(self.isChildForm);
        field(self.hasDifferentChildAbility);
        // read copies this by hand, as it wants the text of an object and not a plain value.
        field(self.transformConditionJson);
        field(self.useTransformCondition, "use_transform_condition");
        field(self.supportedCharacterIndex);
        // Taken over from the ability once the skills have been read.
        field(self.chargesBeyondFull);
        // Comes in as the server's shares; read converts it only after this whole list is done,
        // when the boss's total in the next line is known too.
        field(self.staminaTrademarks, "stamina_trademarks");
        field(self.vinclaBossMaxStamina, "vincla_boss_max_stamina");
    }
};

}  // namespace Quest
