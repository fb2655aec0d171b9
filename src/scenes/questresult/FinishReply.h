#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "data/errand/BonusParser.h"
#include "db/models/user/FellowRank.h"

struct FinishedQuest;
class UserDataObject;

namespace QuestResult {

// A state of the player on his way through the levels that a quest brought.
class LevelupHistory {
public:
    LevelupHistory(yajl_val step, yajl_val last) : m_step(step), m_last(last) {}

    int getLevel() const { return integer("level"); }
    int getExp() const { return integer("exp"); }
    int getMinExp() const { return integer("min_exp"); }
    // -1 at the highest level.
    int getMaxExp() const { return integer("max_exp"); }
    int getMaxDeckCost() const { return integer("max_deck_cost"); }
    int getMaxStamina() const { return integer("max_stamina"); }
    std::string getTotalBounty() const;
    // What this step lacks is taken from the last one.
    yajl_val getValue(const char* name) const;
    void applyTo(UserDataObject& user) const;

private:
    int integer(const char* name) const;

    yajl_val m_step;
    yajl_val m_last;
};

enum DROP_ITEM_TYPE : int {
    DROP_CHARACTER = 0,
    DROP_SHIP_PARTS,
    DROP_LIMIT_BREAK,
    DROP_PROFICIENCY,
    DROP_TREASURE_TICKET,
    DROP_RAID_BOSS_TICKET,
    DROP_RAID_GACHA_TICKET,
    DROP_LIMIT_BREAK_EXTENSION,
    DROP_RAID_PROOF,
    DROP_STAMINA_MEAT,
    DROP_EFFECT_PENCIL,
    DROP_LUCK,
    DROP_SPRING_STONE,
    DROP_SUMMER_STONE,
    DROP_AUTUMN_STONE,
    DROP_WINTER_STONE,
    DROP_COOP_MEDAL,
};

enum DROP_SOURCE : int {
    DROP_SOURCE_QUEST = 0,
    DROP_SOURCE_CAPTAIN = 1,  // his skill brought it
    DROP_SOURCE_FRIEND = 2,
    DROP_SOURCE_EVENT = 3,
};

struct DropItem {
    yajl_val json = nullptr;
    DROP_ITEM_TYPE type = DROP_CHARACTER;
    DROP_SOURCE source = DROP_SOURCE_QUEST;
    Quest::DropKind effect = Quest::DropKind::None;  // how precious it is, for items

    int64_t getItemId() const;  // of a character: which it is
    int getItemQuantity() const;
    uint64_t getUserCharacterId() const;
    bool isNew() const;
    int getTotalPlus() const;
};

// The drops of a quest that was skipped; the player gets them by this call. The reply has to
// outlive them.
std::vector<DropItem> takeDrops(yajl_val entries);

struct Achievement {
    int id = 0;
    bool isIncreasedMaxFellow = false;
};

struct BountyAchievement {
    std::string bounty;
    Achievement achievement;
};

// The player's place in a ranking among friends before and after the quest.
struct FellowRankState {
    FellowRank before;
    FellowRank after;
    int64_t score = 0;
    bool isExpired = false;
};

struct ScoreEvent {
    int availablePoint = 0;
    int basePoint = 0;  // without the bonus
    double coefficient = 0;
};

struct CoopReward {
    int greatFeastStones = 0;
    int greatFeastStoneLuckBonus = 0;
    int medals = 0;
    int medalLuckBonus = 0;
    int seasonCode = 1;
    int totalLuck = 0;
    bool hasMoneyBonus = false;
    bool hasExpBonus = false;
};

// What raised money, experience and drops.
enum REWARD_EFFECT : uint32_t {
    EFFECT_CAPTAIN = 1,
    EFFECT_FRIEND = 2,
    EFFECT_DOUBLED = 4,
    EFFECT_TRIPLED = 8,
    EFFECT_SHIP = 16,
    EFFECT_EVENT = 32,
};
enum class RewardEffect { Exp, Money, Drops };

// What the missions of a voyage's quest brought; rewards by their numbers in the master data.
struct VoyageOutcome {
    int levelBefore = 0;
    int level = 0;
    std::vector<int64_t> missionRewards;
    std::vector<int64_t> pointRewards;
};

// All that the server says about a quest that was won.
struct FinishReply {
    // Nothing when it isn't such a reply. What the player got is stored, unless the reply is read
    // once more after a restart.
    static std::optional<FinishReply> read(const JsonTree& reply, const FinishedQuest& quest,
                                           bool isRestoring);

    uint32_t effectsOn(RewardEffect reward) const {
        return effects.at(static_cast<size_t>(reward));
    }
    // What the player had before the quest, without what came with it; but with the gifts of an
    // area or a challenge, which are held back until he hears of them.
    int64_t getMoneyBefore() const;
    int getJewelsBefore() const;
    // The player hears of it once he has left the result.
    bool hasNewsOfArea() const {
        return isAreaInitialClear || !areaClearRewards.empty() || !challengeClearBonuses.empty();
    }

    JsonTree tree;  // keeps everything below

    std::vector<LevelupHistory> levels;
    std::string lastBounty;
    int64_t availableExp = 1;
    int64_t baseAvailableExp = 1;  // before skills raised it
    int64_t availableMoney = 1;
    int64_t baseAvailableMoney = 1;
    int availableJewels = 0;
    int increasedStaminaRate = 1;
    std::array<uint32_t, 3> effects{};

    bool isAreaInitialClear = false;
    bool isQuestInitialClear = false;
    std::vector<Bonus> areaClearRewards;
    std::vector<Bonus> questClearRewards;  // a raised bounty is a reward without JSON
    std::vector<Bonus> challengeClearBonuses;
    std::vector<Bonus> fellowRankBonuses;
    std::vector<Bonus> errandBonuses;
    std::optional<Bonus> colosseumBonus;
    std::vector<DropItem> drops;
    std::vector<FellowRankState> fellowRankStates;
    std::vector<Achievement> achievements;
    std::vector<BountyAchievement> bountyAchievements;
    std::vector<yajl_val> raidResults;
    VoyageOutcome voyage;
    std::vector<Bonus> eventGifts;  // that the kind of quest brings besides
    bool isIncreasedMaxFellow = false;

    // Whoever came along, null for nobody.
    yajl_val helper = nullptr;
    bool isHelperFellow = false;
    int supportPoint = 1;

    int extraQuestId = -1;
    ScoreEvent scoreEvent;
    std::optional<CoopReward> coopReward;
};

}  // namespace QuestResult
