#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "data/character/CharacterType.h"
#include "db/models/user/OptionSkills.h"

class CharacterDataDetail;

struct PotentialSkill {
    int id = -1;  // -1 is an empty slot
    int level = 0;
};

struct SupportSkill {
    int id = -1;  // -1 for one that the master data lack
    int level = 0;
    std::vector<std::pair<int, int>> targets;  // conditions: their type and its value
};

// One character as lists, decks and the arena see it: one that the player owns, or one known from
// the master data alone. CharacterDataFactory makes them. What others need to know besides stands
// in rules of their own: CharacterGrowth, LevelLimitBreak, ArenaStatus, SupportTarget.
class CharacterDataLite {
public:
    static constexpr int MAX_LUCK = 100;
    static constexpr int PLUS_STATUS_COOP_MAX = 133;
    static constexpr int COOP_PLUS_STATUS_COST_PER_ONE = 10;
    static constexpr int BLANK_CHARACTER_ID = 9999;

    CharacterDataLite() = default;
    CharacterDataLite(const CharacterDataLite&) = default;
    CharacterDataLite(CharacterDataLite&&) = default;
    CharacterDataLite& operator=(const CharacterDataLite&) = default;
    CharacterDataLite& operator=(CharacterDataLite&&) = default;
    virtual ~CharacterDataLite() = default;

    // ---- who ----
    uint64_t userCharacterId = 0;  // 0 unless it belongs to a player
    int characterId = 0;
    int logbookId = 0;
    int groupId = 0;
    int parentGroupId = 0;  // of a versus form: that of the whole character
    std::string name;
    std::string subName;
    int rarity = 0;
    bool isRarityPlus = false;
    int cost = 0;
    int unitSize = 0;
    int attribute = CHARACTER_ATTRIBUTE_NONE;
    int characterType = CHARACTER_TYPE_NONE;
    int subCharacterType = CHARACTER_TYPE_NONE;
    int comboNum = 0;
    int exchangePoint = 0;  // for a sale; some kinds are told by it, too
    int getRouteCategoryId = 0;
    bool isChoVantraCategory = false;
    bool isSpecialCategory = false;
    bool isDisplayedInLibrary = false;  // also when the player never had it
    int64_t publishTimestamp = 0;
    int64_t attributesForFilter = 0;  // 16 bits for itself, then 16 for each of three members
    int64_t typesForFilter = 0;
    std::vector<int64_t> characterTagIds;
    std::vector<int64_t> multiCharacterTagIds;  // of all members of a unit or forms

    // ---- figures ----
    int level = 1;
    int maxLevel = 0;      // raised by the level limit break
    int baseMaxLevel = 0;  // not raised
    int health = 0;
    int healthPlus = 0;
    int attackDamage = 0;
    int attackDamagePlus = 0;
    int restoration = 0;
    int restorationPlus = 0;
    int sellPrice = 0;
    int reinforceCount = 0;
    int quantity = 1;
    int64_t insertTimestamp = 0;
    int64_t lastGotTimestamp = 0;
    int effectPencilStep = 0;

    // ---- skills ----
    int abilityId = 0;      // the special skill in force
    int baseAbilityId = 0;  // before the level limit break
    int abilityMaxLevel = 0;
    int abilityLevel = 0;
    int abilityTurn = 0;
    int isActionSkill = 0;
    int limitBreakAbilityTurnPlus = 0;
    int limitBreakMaxSkillInterval = 0;
    int memberSkillId1 = -1;
    int memberSkillId2 = -1;
    int changeSkillId = -1;
    bool hasSuperChange = false;
    bool hasLeaderChange = false;
    bool hasSuperChangeParent = false;
    int exceedTrademarkSkillId = 0;
    int exceedCharacterTypeSkillId = 0;
    int exceedCharacterType = 0;
    int extraExceedSkillId = 0;
    int versusSkillId = 0;
    std::array<PotentialSkill, 3> potentialSkills;
    std::array<bool, 3> lockedPotentialSkills{};
    int extensionPotentialSkillCount = 0;
    int64_t extensionPotentialSkillAvailableTimestamp = 0;  // when the third slot opens
    std::vector<SupportSkill> supportSkills;
    bool lockedSupportSkill = false;
    std::vector<TeamSkill> optionSkills;  // also those that aren't unlocked yet
    int maxOptionSkill = 0;
    int unlockedOptionSkillCount = -1;  // -1 for all
    int teamSkillCountLimitBreakPlus = 0;

    // ---- limit breaks ----
    int limitBreakSequence = 0;
    int limitBreakCount = 0;
    int extensionLimitBreakCount = 0;
    int limitBreakMaxUpdatedLeaderSkillId = 0;
    // What limit breaks have put in place of the member skills; 0 for nothing.
    std::array<int, 2> limitBreakMemberSkillIds{};
    bool levelLimitBreakEnabled = false;
    int levelLimitBreakCompositionCount = 0;
    int levelLimitBreakStep = 0;

    // ---- co-op ----
    int coopLeaderSkillLevel = 0;
    int coopSkillLevel = 0;
    int luckDropCount = 0;
    int coopPlusStamina = 0;  // in points, of which ten raise a figure by one
    int coopPlusAttack = 0;
    int coopPlusHealing = 0;
    int coopSupportMaterialCount = 0;
    int coopSkillBookCount = 0;

    // ---- arena ----
    int64_t piratesActiveSkillId = 0;
    int64_t piratesPassiveSkillId = 0;
    int64_t piratesSuperActiveSkillId = 0;
    int64_t piratesAbilityId = 0;
    int64_t piratesGpAbilityId = 0;
    int piratesActiveSkillLevel = 0;
    int piratesPassiveSkillLevel = 0;
    int piratesGpAbilityLevel = 0;
    int piratesSpeed = 0;
    int piratesDefense = 0;
    int piratesStyle = 0;
    int zurovezEraroPoint = 0;
    int zurovezEraroCost = 0;
    int zurovezEraroPointForActiveSkill = 0;
    int zurovezEraroPointForPassiveSkill = 0;
    int zurovezEraroPointForGpAbility = 0;
    int dividableZurovezEraroPoint = 0;
    int64_t piratesLimitBreakAbilityId = 0;
    int piratesLimitBreakStatus = 0;  // a PIRATES_LIMIT_BREAK_STATUS
    int piratesLimitBreakPriority = 0;
    bool isAREnemy = false;
    bool isARNpcLeader = false;
    int arAdditionalBehaviorCount = 0;
    // What the server tells of another player's character; 0 where it tells nothing.
    int toldArenaHealth = 0;
    int toldArenaAttack = 0;
    int toldArenaRestoration = 0;

    // ---- forms and pictures ----
    bool hasChildCharacters = false;        // a unit of several characters
    bool hasVersusChildCharacters = false;  // one of several forms
    int childIndex = -1;                    // the chosen one of them
    bool hasVoice = false;
    bool hasMotionIllust = false;
    bool hasImmersiveIllust = false;
    std::vector<int64_t> immersiveIllustCharacterIds;
    std::string immersiveIllustCharacterIconFileName;

    // ---- in lists that open stacks ----
    int deployIndex = 0;    // which single copy of a stack this is; 0 for the entry itself
    int deployedCount = 0;  // how many copies the stack's entry has given off
    bool isFirstDeployedCopy = false;
    bool isQuantitySelectCopy = false;
    bool isDeployed() const { return deployedCount > 0; }

    // ---- kinds ----
    CHARACTER_DATA_TYPE getCharacterDataType() const { return ::getCharacterDataType(groupId); }
    bool isNormalCharacter() const { return getCharacterDataType() == CHARACTER_DATA_NORMAL; }
    bool isNormalSkillBook() const;
    bool isAllRoundSkillBook() const;
    bool isSkillBook() const;
    bool isCottonCandy() const { return getCharacterDataType() == CHARACTER_DATA_COTTON_CANDY; }
    bool isSecretBook() const { return getCharacterDataType() == CHARACTER_DATA_SECRET_BOOK; }
    bool isExpItem() const { return getCharacterDataType() == CHARACTER_DATA_EXP_ITEM; }
    bool isSuperEvolutionMaterial() const;
    bool isLimitBreakStone() const;
    bool isSupportMaterial() const;
    bool isLevelLimitBreakMaterial() const;
    bool isPiratesSkillMaterial() const;
    bool isPiratesSkillCommonMaterial() const { return isPiratesSkillMaterial() && rarity == 2; }
    bool isPiratesSkillRareMaterial() const { return isPiratesSkillMaterial() && rarity == 3; }
    bool isPiratesSkillSuperRareMaterial() const { return isPiratesSkillMaterial() && rarity == 4; }
    // A book shows the character that it belongs to.
    int getActualCharacterId() const { return characterId - (isNormalSkillBook() ? 5000 : 0); }
    bool isChoVantraCharacter() const { return exchangePoint == 5000; }
    bool isGashaLimitedCharacter() const { return exchangePoint == 300 || exchangePoint == 100; }
    // Equal ones are held as one with a quantity.
    bool canOverlap() const;
    bool belongsToExceptionalGroup() const { return !isNormalCharacter() || canOverlap(); }
    bool hasMemberSkill() const { return memberSkillId1 > 0 || memberSkillId2 > 0; }
    bool isVersusForm() const { return versusSkillId != 0 && !hasVersusChildCharacters; }
    bool hasForms() const { return hasChildCharacters || hasVersusChildCharacters; }
    bool hasChangeSkill() const { return changeSkillId > 0; }

    // ---- what the player did with it ----
    bool isNew() const;
    bool isFavorite() const;
    void setFavorite(bool isFavorite) const;
    // In how many crews of all kinds it stands.
    int countInDecks() const;
    bool isInDeck() const { return countInDecks() > 0; }
    bool getIsHomeCharacter() const;
    // Whether the player ever had one of its kind.
    bool isGet() const;
    int64_t getLastGotTimestamp() const { return std::max(insertTimestamp, lastGotTimestamp); }

    // ---- texts ----
    std::string getCharacterGroupName() const;
    std::string getCharacterGroupSubName() const;
    std::string getCharacterTypeName() const;

    // ---- figures made of others ----
    int getTotalPlus() const { return healthPlus + attackDamagePlus + restorationPlus; }
    int getLuck() const { return std::min(MAX_LUCK, sumOfLuck()); }
    bool isMaxLuck() const { return sumOfLuck() >= MAX_LUCK; }
    int getCoopPlusStamina() const { return coopPlusStamina / COOP_PLUS_STATUS_COST_PER_ONE; }
    int getCoopPlusAttack() const { return coopPlusAttack / COOP_PLUS_STATUS_COST_PER_ONE; }
    int getCoopPlusHealing() const { return coopPlusHealing / COOP_PLUS_STATUS_COST_PER_ONE; }
    bool isCoopPlusStatusMAX() const;
    bool isCoopLeaderSkillLevelMax() const { return coopLeaderSkillLevel >= 5; }
    bool isCoopSkillLevelMax() const { return coopSkillLevel >= 5; }

    std::span<const TeamSkill> getActiveOptionSkills() const;
    bool isTeamSkillRelease(int index) const;
    int getMaxOptionSkillCount() const { return maxOptionSkill + teamSkillCountLimitBreakPlus; }

    bool isPotentialSkillRelease(int slot) const;
    void setLockedPotentialSkill(int slot, bool isLocked);
    // Some slot has a level, and is not locked.
    bool hasPotentialSkill() const;
    // Some slot has a level.
    bool hasPotentialSkillAll() const;
    bool hasSupportSkill() const;
    bool isSupportSkillRelease() const { return !lockedSupportSkill; }

    // Takes the special skill from the master data, with the turns that it needs at a level.
    // "turnPlus" comes from limit breaks.
    virtual void setAbility(int id, int level, int turnPlus);

    // The whole record of this owned character, or of its chosen form. Null when the player has it
    // no longer.
    std::unique_ptr<CharacterDataDetail> createFullCharacterData() const;

private:
    int sumOfLuck() const;
};

// Whether two entries of a list stand for the same thing.
bool isSameEntry(const CharacterDataLite& a, const CharacterDataLite& b);
