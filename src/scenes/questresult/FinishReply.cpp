/*
 * Turns the server's reply to a finished quest into a FinishReply and, if the reply is fresh, also
 * stores and credits what it brings. FinishReply::read lets Reader::findFault check the shape
 * first and gives nothing on a fault; only then does Reader::readAll run its steps. Their order
 * counts, since some use what earlier ones have put into the result or the stored data. While a
 * kept reply is restored the same steps fill the result, but m_isFresh holds back the writes. The
 * result holds yajl_val pointers into its own tree, so that tree has to live as long as they are
 * used.
 */
#include "scenes/questresult/FinishReply.h"

#include <algorithm>
#include <cstdlib>
#include <unordered_map>

#include "data/character/CharacterDataManager.h"
#include "data/errand/Gifts.h"
#include "data/quest/QuestDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserFellowRankModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/FinishedQuest.h"

using rizud::alt_json::ValueMediator;

namespace QuestResult {
namespace {

// A member must be there in either case; mayBeNull only allows a JSON null in place of the type.
struct Expected {
    const char* name;
    yajl_type type;
    bool mayBeNull = true;
};

// Only what must be present belongs here. For a member outside the checks, such as available_money
// or extra_quest_id, the step that reads it names a fallback.
constexpr Expected kExpected[] = {
    {"user", yajl_t_array, false},
    {"user_fellow_ranks", yajl_t_array},
    {"fellow_rank_data", yajl_t_array},
    {"area_clear_bonuses", yajl_t_array},
    {"quest_drops", yajl_t_array},
    {"user_characters", yajl_t_array},
    {"increased_quest_drops", yajl_t_array, false},
    {"result_leader_skill_effects", yajl_t_object},
    {"bonus_drop_effects", yajl_t_object},
    {"quest_clear_bonuses", yajl_t_array},
    {"colosseum_quest_bonuses", yajl_t_array},
    {"fellow_rank_bonuses", yajl_t_object},
    {"user_achievements", yajl_t_array},
    {"bounty_user_achievements", yajl_t_array},
    {"errand_bonuses", yajl_t_object},
};

// Without hasEffect a drop's own drop_effect is ignored and the drop gets DropKind::None.
struct Content {
    DROP_ITEM_TYPE type;
    bool hasEffect = false;
};

// A content_type that isn't listed never reaches the list of drops, though a fresh reply still
// credits it. A new kind of item therefore needs an entry here to be shown.
const std::unordered_map<std::string, Content> kContents{
    {"item_ship_enhance", {DROP_SHIP_PARTS}},
    {"item_limit_break", {DROP_LIMIT_BREAK}},
    {"item_proficiency", {DROP_PROFICIENCY}},
    {"item_treasure_ticket", {DROP_TREASURE_TICKET}},
    {"item_vincla_boss_ticket", {DROP_RAID_BOSS_TICKET}},
    {"item_vincla_event_gacha_ticket", {DROP_RAID_GACHA_TICKET}},
    {"item_limit_break_extension", {DROP_LIMIT_BREAK_EXTENSION}},
    {"item_vincla_proof", {DROP_RAID_PROOF, true}},
    {"item_stamina_recover_meat", {DROP_STAMINA_MEAT}},
    {"item_coop_medal", {DROP_COOP_MEDAL}},
    {"item_luck_drop", {DROP_LUCK, true}},
    {"item_effect_pencil", {DROP_EFFECT_PENCIL, true}},
    {"item_great_feast_stone_spring", {DROP_SPRING_STONE, true}},
    {"item_great_feast_stone_summer", {DROP_SUMMER_STONE, true}},
    {"item_great_feast_stone_autumn", {DROP_AUTUMN_STONE, true}},
    {"item_great_feast_stone_winter", {DROP_WINTER_STONE, true}},
};

// The number is cast unchecked, so users of the kind need a branch for values they don't know, as
// styleOf and framed have.
Quest::DropKind effectOf(yajl_val drop) {
    return static_cast<Quest::DropKind>(ServerObject(drop).integer("drop_effect"));
}

// An entry carries an item or a character. If it had both, the item would win, here as in
// collectDrops.
void creditDrop(const ServerObject& drop) {
    if (const yajl_val item = ValueMediator::asObject(drop.member("quest_drop"))) {
        BonusParser::creditItem(item);
    } else if (const yajl_val character = ValueMediator::asObject(drop.member("user_character"))) {
        BonusParser::creditCharacter(character);
    }
}

// Appends to drops, so several calls build one list in the order of the calls. An entry with
// neither an item nor a character adds nothing.
void collectDrops(yajl_val entries, DROP_SOURCE source, bool isFresh,
                  std::vector<DropItem>& drops) {
    for (const yajl_val entry : arrayItems(entries)) {
        const ServerObject drop(entry);
        if (const yajl_val item = ValueMediator::asObject(drop.member("quest_drop"))) {
            const auto content = kContents.find(ServerObject(item).text("content_type"));
            if (content != kContents.end()) {
                drops.push_back(
                    {item, content->second.type, source,
                     content->second.hasEffect ? effectOf(item) : Quest::DropKind::None});
            }
        } else if (const yajl_val character =
                       ValueMediator::asObject(drop.member("user_character"))) {
            // A character's effect is read each time, since characterLook may need it for the
            // frame or the way of opening.
            drops.push_back({character, DROP_CHARACTER, source, effectOf(character)});
        }
        // This stands outside the tests above so that an item of an unknown content_type is
        // credited too.
        if (isFresh) {
            creditDrop(drop);
        }
    }
}

Achievement readAchievement(yajl_val entry) {
    const ServerObject json(entry);
    return {static_cast<int>(json.integer("achievement_id")), json.flag("is_increased_max_fellow")};
}

// Reads one reply; its steps take it over in the order in which they may ask each other.
class Reader {
public:
    Reader(FinishReply& result, const FinishedQuest& quest, bool isRestoring)
        : m_result(result),
          m_root(result.tree),
          m_quest(quest),
          m_kind(Quest::kindOf(quest.areaId)),
          m_isFresh(!isRestoring) {}

    // The first member that is missing or of a wrong kind, or null.
    const char* findFault() const {
        for (const Expected& expected : kExpected) {
            const yajl_val value = m_root.member(expected.name);
            // A missing member is a null pointer, so that test comes before the type.
            // "quest_drops": null passes, while "user": null is reported as "user".
            const bool isRight = value && (value->type == expected.type ||
                                           (expected.mayBeNull && value->type == yajl_t_null));
            if (!isRight) {
                return expected.name;
            }
        }
        // These two map ids to lists. The table above can only tell that they are objects, so each
        // list is checked here.
        for (const char* name : {"fellow_rank_bonuses", "errand_bonuses"}) {
            for (const auto& [id, bonuses] : objectMembers(m_root.member(name))) {
                if (!YAJL_IS_ARRAY(bonuses)) {
                    return name;
                }
            }
        }
        // A helper may be null but not absent: both macros are false for a null pointer, which
        // makes an absent member a fault.
        const yajl_val helper = m_root.member(helperName());
        if (!YAJL_IS_OBJECT(helper) && !YAJL_IS_NULL(helper)) {
            return helperName();
        }
        // A kind that doesn't need a result may have no resultMember at all, so needsResult has to
        // be tested first.
        const bool lacksResult =
            m_kind.needsResult && !YAJL_IS_OBJECT(m_root.member(m_kind.resultMember));
        return lacksResult ? m_kind.resultMember : nullptr;
    }

    // readSums must run before readClearRewards, which compares the bounty with lastBounty, and
    // readPlayer before both, as it stores the player's new state. The calls that read drops also
    // fix the order in the list: first those of the quest, then those of captain and friend, last
    // those of the event.
    void readAll() {
        readPlayer();
        readRanks();
        readSums();
        // Of a character who is told of several times the last count is right.
        readAreaRewards();
        readDropList(m_root.member("quest_drops"), DROP_SOURCE_QUEST);
        readCharacters();
        readMoreDrops();
        readClearRewards();
        readRankBonuses();
        readHelper();
        readAchievements();
        readErrands();
        readEvents();
    }

private:
    // In the co-op event it may be the partner.
    const char* helperName() const {
        // findFault and readHelper both ask here, so the member that was checked is the one that
        // is read. An absent or null partner leaves the friend.
        const bool isPartner = MstAreaModel::isMultiQuestEventArea(m_quest.areaId) &&
                               m_root.has("coop_user") && !m_root.isNull("coop_user");
        return isPartner ? "coop_user" : "friend";
    }

    void readPlayer() {
        // Each state is paired with the last one, from which LevelupHistory::getValue takes what
        // the state itself leaves out.
        const auto states = m_root.items("user");
        for (const yajl_val state : states) {
            if (YAJL_IS_OBJECT(state)) {
                m_result.levels.emplace_back(state, states.back());
            }
        }
        // What a kept reply tells was stored as it came, and may have changed since.
        if (!m_isFresh) {
            return;
        }
        // Only the last state is stored; the earlier ones serve the result alone.
        if (!states.empty()) {
            UserDataManager::getInstance().saveUserJSON(states.back());
        }
        const ServerObject cleared = m_root.object("user_quest_library");
        if (const yajl_val row = ValueMediator::asObject(m_root.member("user_quest_library"))) {
            UserQuestModel::save({m_quest.areaId, m_quest.questId}, row);
            // Without this test a reply that names no deck would pass an empty text to
            // setClearedDeck.
            if (cleared.has("last_cleared_deck_json") &&
                !cleared.isNull("last_cleared_deck_json")) {
                UserQuestModel::setClearedDeck({m_quest.areaId, m_quest.questId},
                                               cleared.text("last_cleared_deck_json"));
            }
        }
    }

    void readRanks() {
        for (const yajl_val pair : m_root.items("user_fellow_ranks")) {
            // A pair holds the rank before the quest and the rank after it. Shorter ones are
            // skipped, and only the second rank is stored.
            const auto ranks = arrayItems(pair);
            if (ranks.size() < 2) {
                continue;
            }
            m_result.fellowRankStates.push_back(
                {FellowRank::parseJson(ranks[0]), FellowRank::parseJson(ranks[1])});
            if (m_isFresh) {
                UserFellowRankModel::updateOrInsertFromJson(ranks[1]);
            }
        }
        for (const yajl_val entry : m_root.items("fellow_rank_data")) {
            const ServerObject rank(entry);
            const int64_t id = rank.integer("id", -1);
            const int64_t score = rank.integer("score");
            auto& states = m_result.fellowRankStates;
            // An ended ranking gets a state of its own in which before and after are the same,
            // with nothing set but the id.
            if (rank.flag("expired")) {
                FellowRank ended;
                ended.fellowRankId = id;
                states.push_back({ended, ended, score, true});
                continue;
            }
            // Who joins a ranking with this quest had no place in it before.
            const auto state = std::ranges::find(
                states, id, [](const FellowRankState& each) { return each.after.fellowRankId; });
            // Without a match the score is dropped: running rankings get their states only from
            // the pairs above.
            if (state != states.end()) {
                state->score = score;
                state->isExpired = false;
            }
        }
    }

    void readSums() {
        m_result.availableMoney = m_root.integer("available_money", 1);
        m_result.availableExp = m_root.integer("available_exp", 1);
        m_result.availableJewels = static_cast<int>(m_root.integer("available_dpoint"));
        m_result.isAreaInitialClear = m_root.flag("area_initial_clear");
        m_result.isQuestInitialClear = m_root.flag("quest_initial_clear");
        m_result.lastBounty = m_root.text("last_bounty");
        m_result.isIncreasedMaxFellow = m_root.flag("is_increased_max_fellow");

        const ServerObject effects = m_root.object("result_leader_skill_effects");
        // A base of zero or less, or none, becomes the full amount, so that no bonus shows. With
        // 500 available, a base of 0 gives 500 and a base of 400 stays 400.
        const auto base = [&effects](const char* name, int64_t all) {
            const int64_t value = effects.integer(name);
            return value > 0 ? value : all;
        };
        m_result.baseAvailableMoney = base("base_available_money", m_result.availableMoney);
        m_result.baseAvailableExp = base("base_available_exp", m_result.availableExp);
        // Clamped first and then cut to a whole number: 0.5 gives 1, 2.5 gives 2 and 7 gives 3.
        // Only 1, 2 and 3 can come out, which is why the choice below needs just two bits.
        const double rate = ValueMediator::asDouble(effects.member("increased_result"), 1);
        m_result.increasedStaminaRate = static_cast<int>(std::clamp(rate, 1.0, 3.0));
        if (m_result.increasedStaminaRate > 1) {
            for (uint32_t& effect : m_result.effects) {
                effect |= m_result.increasedStaminaRate == 2 ? EFFECT_DOUBLED : EFFECT_TRIPLED;
            }
        }
        readCoefficients(effects.object("LeaderEffectType::Money::Coefficient"),
                         RewardEffect::Money);
        readCoefficients(effects.object("LeaderEffectType::Exp::Coefficient"), RewardEffect::Exp);
    }
    // The presence of a coefficient sets the bit, whatever its size, so even 0 counts. The value
    // -1 stands for "absent" and can't be told from a real -1. The bits are added with |= because
    // readSums may have set others already.
    void readCoefficients(const ServerObject& effect, RewardEffect reward) {
        const std::pair<const char*, REWARD_EFFECT> kSources[] = {
            {"leader", EFFECT_CAPTAIN}, {"ship", EFFECT_SHIP}, {"friend_leader", EFFECT_FRIEND}};
        for (const auto& [name, bit] : kSources) {
            if (ValueMediator::asDouble(effect.member(name), -1) != -1) {
                m_result.effects[static_cast<size_t>(reward)] |= bit;
            }
        }
    }

    void readAreaRewards() {
        readGifts(m_root.member("area_clear_bonuses"), 0, BonusParser::Rules::List::AreaClear,
                  m_result.areaClearRewards);
    }
    void readClearRewards() {
        using List = BonusParser::Rules::List;
        // The stored bounty is by now the one after the quest. If it is "300" and last_bounty is
        // "100", one REWARD_BOUNTY is added; if both are equal or the stored one is empty, none
        // is.
        const std::string bounty = UserModel::getSelf().currentBounty;
        if (!bounty.empty() && bounty != m_result.lastBounty) {
            m_result.questClearRewards.push_back({m_result.tree, nullptr, REWARD_BOUNTY});
        }
        const yajl_val cleared = m_root.member("quest_clear_bonuses");
        // The gifts of a challenge go into a list of their own, which sumOf doesn't count.
        if (QuestDataManager::getQuestInfo(m_quest.areaId, m_quest.questId).episodeDisplayType ==
            MstQuestModel::CHALLENGE_EPISODE) {
            readGifts(cleared, -1, List::Any, m_result.challengeClearBonuses);
        } else {
            readGifts(cleared, 0, List::QuestClear, m_result.questClearRewards);
        }
        std::vector<Bonus> colosseum;
        readGifts(m_root.member("colosseum_quest_bonuses"), -1, List::Any, colosseum);
        // Of several bonuses only the first in the order of sortGifts is kept.
        if (!colosseum.empty()) {
            m_result.colosseumBonus = colosseum.front();
        }
    }
    // The whole list is sorted after each call, including what it held before, such as the bounty
    // or the gifts of another ranking.
    void readGifts(yajl_val entries, int64_t id, BonusParser::Rules::List list,
                   std::vector<Bonus>& gifts, bool makesPlusPoints = false) {
        BonusParser::parseBonuses(m_result.tree, entries, id, {list, m_isFresh, makesPlusPoints},
                                  gifts);
        sortGifts(gifts);
    }
    // Ids 8, 3, 8 become 3, 8, 8. The two with the same id are ordered by kind, and if that is
    // equal too, the stable sort keeps them as the reply had them.
    static void sortGifts(std::vector<Bonus>& gifts) {
        std::ranges::stable_sort(gifts, {},
                                 [](const Bonus& gift) { return std::pair(gift.id, gift.kind); });
    }

    // A kept reply is skipped, since its counts may be older than those stored now. The valid
    // entries are gathered first and applied as one change.
    void readCharacters() {
        if (!m_isFresh) {
            return;
        }
        CharacterDataManager::Change change;
        for (const yajl_val character : m_root.items("user_characters")) {
            if (YAJL_IS_OBJECT(character)) {
                change.characters.push_back(character);
            }
        }
        CharacterDataManager::apply(change);
    }

    void readMoreDrops() {
        // These are credited but not added to m_result.drops, which is why they don't go through
        // readDropList.
        for (const yajl_val entry : m_root.items("increased_quest_drops")) {
            if (m_isFresh) {
                creditDrop(ServerObject(entry));
            }
        }
        const ServerObject effects = m_root.object("result_leader_skill_effects");
        for (const char* name :
             {"LeaderEffectType::Bonus::Drop", "LeaderEffectType::Additional::Drop"}) {
            const ServerObject effect = effects.object(name);
            readDropList(effect.object("leader").member("quest_drops"), DROP_SOURCE_CAPTAIN);
            readDropList(effect.object("friend_leader").member("quest_drops"), DROP_SOURCE_FRIEND);
        }
        readDropList(m_root.object("bonus_drop_effects").member("quest_drops"), DROP_SOURCE_EVENT);
    }
    void readDropList(yajl_val entries, DROP_SOURCE source) {
        // Indexed by DROP_SOURCE in the order quest, captain, friend, event, just as kSources in
        // createDropAnimation. A drop of the quest itself sets no bit.
        constexpr uint32_t kBits[] = {0, EFFECT_CAPTAIN, EFFECT_FRIEND, EFFECT_EVENT};
        // One entry is enough to set the bit, even if collectDrops then leaves it out for its
        // content_type.
        if (!arrayItems(entries).empty()) {
            m_result.effects[static_cast<size_t>(RewardEffect::Drops)] |= kBits[source];
        }
        collectDrops(entries, source, m_isFresh, m_result.drops);
    }

    void readRankBonuses() {
        // The key is the ranking's id as text. atoll turns "12" into 12, and text without a
        // leading number into 0.
        for (const auto& [id, gifts] : objectMembers(m_root.member("fellow_rank_bonuses"))) {
            readGifts(gifts, std::atoll(id), BonusParser::Rules::List::Any,
                      m_result.fellowRankBonuses);
        }
    }

    void readHelper() {
        const char* name = helperName();
        m_result.helper = ValueMediator::asObject(m_root.member(name));
        // The comparison goes through std::string because two plain pointers would compare
        // addresses and not text.
        m_result.isHelperFellow =
            m_root.flag(name == std::string("friend") ? "friend_fellow" : "coop_friend");
        m_result.supportPoint = static_cast<int>(m_root.integer("quest_support_point", 1));
    }

    // Both lists go into the result even when a kept reply is restored; store alone decides
    // whether a row is written.
    void readAchievements() {
        for (const yajl_val entry : m_root.items("user_achievements")) {
            m_result.achievements.push_back(readAchievement(entry));
            store(entry);
        }
        for (const yajl_val entry : m_root.items("bounty_user_achievements")) {
            const ServerObject achievement(entry);
            // Here the achievement lies one level deeper, next to the bounty that it belongs to.
            const yajl_val earned = achievement.member("user_achievement");
            m_result.bountyAchievements.push_back(
                {achievement.text("bounty"), readAchievement(earned)});
            store(earned);
        }
    }
    // insert gets only real objects, so a bounty entry without an achievement leaves no row.
    void store(yajl_val achievement) const {
        if (m_isFresh && YAJL_IS_OBJECT(achievement)) {
            const ServerObject json(achievement);
            UserAchievementsModel::insert(json.id("id"), json.integer("achievement_id"),
                                          json.time("created_at"), json.time("updated_at"));
        }
    }

    void readErrands() {
        // This flag runs opposite to the one in readGifts: here true means that the reply has been
        // read before.
        m_result.errandBonuses = takeGifts(m_result.tree, !m_isFresh);
        sortGifts(m_result.errandBonuses);
    }

    void readEvents() {
        const ServerObject score = m_root.object("score_event");
        m_result.scoreEvent = {static_cast<int>(score.integer("available_point")),
                               static_cast<int>(score.integer("base_point")),
                               ValueMediator::asDouble(score.member("coefficient"), 0)};
        m_result.extraQuestId = static_cast<int>(m_root.integer("extra_quest_id", -1));

        // This gift is credited without a place in the result, so for a kept reply there is
        // nothing to do.
        if (m_isFresh) {
            BonusParser::creditItem(m_root.member("level_up_bonus"));
        }
        // findFault insists on this object only for kinds that need it, so for others it may be
        // absent and is then skipped. takeResult gets m_isFresh because it too must tell a first
        // reading from a repeated one.
        if (const yajl_val result =
                m_kind.resultMember ? ValueMediator::asObject(m_root.member(m_kind.resultMember))
                                    : nullptr) {
            m_kind.takeResult(result, m_quest, m_result, m_isFresh);
        }
        readCoop();
    }
    void readCoop() {
        // An explicit null leaves coopReward as it was made. Otherwise all its fields are
        // replaced, with a season code of at least 1, so 0 becomes 1.
        if (m_root.isNull("coop_quest_reward")) {
            return;
        }
        const ServerObject reward = m_root.object("coop_quest_reward");
        const auto number = [&reward](const char* name) {
            return static_cast<int>(reward.integer(name));
        };
        m_result.coopReward = {number("available_great_feast_stone"),
                               number("great_feast_stone_luck_bonus"),
                               number("available_coop_medal"),
                               number("coop_medal_luck_bonus"),
                               std::max(number("current_season_code"), 1),
                               number("total_luck"),
                               reward.flag("has_money_bonus"),
                               reward.flag("has_exp_bonus")};
    }

    FinishReply& m_result;
    const ServerObject m_root;
    const FinishedQuest& m_quest;
    const Quest::QuestKind& m_kind;
    // A step that writes to stored data has to ask this first, or restoring the result would
    // credit the same things again.
    const bool m_isFresh;
};

// Sums up one kind of the gifts that the next screens tell of. Those of an area wait for the map.
int64_t sumOf(const FinishReply& reply, REWARD_KIND kind) {
    int64_t sum = 0;
    for (const auto* gifts : {&reply.questClearRewards, &reply.fellowRankBonuses,
                              &reply.errandBonuses, &reply.eventGifts}) {
        for (const Bonus& gift : *gifts) {
            // A gift that names no quantity counts as one. Gifts of other kinds add 0, whatever
            // their quantity.
            sum += gift.kind == kind ? ServerObject(gift.json).integer("quantity", 1) : 0;
        }
    }
    return sum;
}

// Works back from the stored figure: with 1000 now, 200 from the quest and gifts of 50, the player
// had 750. The figure is that of the first level, or of the last state if that level leaves it
// out.
int64_t before(const FinishReply& reply, const char* name, int64_t available, REWARD_KIND kind) {
    const int64_t start =
        reply.levels.empty() ? 0 : ValueMediator::asInteger(reply.levels.front().getValue(name), 0);
    return start - available - sumOf(reply, kind);
}

}  // namespace

// Credits at once and has no flag for a repeated reading, so each list may be passed only once.
std::vector<DropItem> takeDrops(yajl_val entries) {
    std::vector<DropItem> drops;
    collectDrops(entries, DROP_SOURCE_QUEST, true, drops);
    return drops;
}

std::string LevelupHistory::getTotalBounty() const {
    return ValueMediator::asString(getValue("current_bounty"), "");
}

// Only an absent member falls back to the last state. A JSON null in the step is a value of its
// own and is returned.
yajl_val LevelupHistory::getValue(const char* name) const {
    const yajl_val value = ServerObject(m_step).member(name);
    return value ? value : ServerObject(m_last).member(name);
}

void LevelupHistory::applyTo(UserDataObject& user) const {
    user.setUserDataJSON(m_step, m_last);
}

// Narrows to int; before() goes through getValue instead and keeps 64 bits for the money.
int LevelupHistory::integer(const char* name) const {
    return static_cast<int>(ValueMediator::asInteger(getValue(name), 0));
}

// Characters and items name their id differently in the JSON, so the type has to be right before
// the id is asked for.
int64_t DropItem::getItemId() const {
    return type == DROP_CHARACTER ? ServerObject(json).integer("character_id", 1)
                                  : ServerObject(json).integer("content_id");
}

int DropItem::getItemQuantity() const {
    return static_cast<int>(ServerObject(json).integer("quantity"));
}

// The id of the player's own copy, whereas getItemId gives the character in the master data. Two
// copies of one character differ here only.
uint64_t DropItem::getUserCharacterId() const {
    return ServerObject(json).id("id");
}

bool DropItem::isNew() const {
    return ServerObject(json).flag("new_character");
}

// The three values are added up: 3, 2 and 0 give 5.
int DropItem::getTotalPlus() const {
    const ServerObject character(json);
    return static_cast<int>(character.integer("plus_stamina") + character.integer("plus_attack") +
                            character.integer("plus_healing"));
}

std::optional<FinishReply> FinishReply::read(const JsonTree& reply, const FinishedQuest& quest,
                                             bool isRestoring) {
    FinishReply result;
    // The tree must be in the result before the Reader is made, since the Reader builds its root
    // from it.
    result.tree = reply;
    Reader reader(result, quest, isRestoring);
    // readAll stores and credits as it goes, so the check has to come first; a fault found halfway
    // would leave part of the reply applied.
    if (const char* const fault = reader.findFault()) {
        logMessage(LogLevel::Error, "FinishReply", "%s is missing or of a wrong kind", fault);
        return std::nullopt;
    }
    reader.readAll();
    return result;
}

int64_t FinishReply::getMoneyBefore() const {
    return before(*this, "current_money", availableMoney, REWARD_MONEY);
}

int FinishReply::getJewelsBefore() const {
    return static_cast<int>(before(*this, "dpoint", availableJewels, REWARD_JEWEL));
}

}  // namespace QuestResult
