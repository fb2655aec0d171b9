/*
 * Carries the server's replies over into the kept play: moves, cards, battles and the full state
 * after a lost reply. A move or battle adds to what the play already holds, and a roll clears the
 * last move first, whereas takeSync builds a new play and puts it in place of the old one. Player
 * data, event points and the lists of fighters go to their own stores on the way. What the player
 * hasn't seen yet lands in the pending fields, points and rewards, from which it can be shown
 * later. Nothing is saved to the record here.
 */
#include "data/boardgame/BoardReplies.h"

#include <algorithm>
#include <cstdlib>

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardCards.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstMapGameBoss.h"
#include "db/models/Rows.h"
#include "db/models/user/UserMapGameModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using masterdb5::MstMapGameBoss;
using QuestResult::Bonus;
using rizud::alt_json::readIds;
using rizud::alt_json::ValueMediator;

namespace {

constexpr int kMostSteps = 99;

int numberOf(const ServerObject& json, const char* name) {
    return static_cast<int>(json.integer(name));
}

double decimalOf(const ServerObject& json, const char* name) {
    return ValueMediator::asDouble(json.member(name), 0);
}

// Several characters come as an array: the first one stands for all in image and id, and the size
// gives the number. Three characters thus make one reward with count 3 and quantity 3. A single
// gift is read from its object directly.
BoardReward rewardOf(const Bonus& gift) {
    const auto characters = arrayItems(gift.json);
    const ServerObject json(characters.empty() ? gift.json : characters.front());
    BoardReward reward{.kind = gift.kind,
                       .source = gift.id,
                       .quantity = json.integer("quantity", 1),
                       .contentId = json.integer("content_id"),
                       .image = json.text("display_image"),
                       .isNew = json.flag("new_character"),
                       .userCharacterId = json.id("id"),
                       .type = json.text("content_type")};
    switch (gift.kind) {
    case QuestResult::REWARD_CHARACTERS:
    case QuestResult::REWARD_CHARACTERS_SET:
        reward.count = static_cast<int>(characters.size());
        reward.contentId = json.integer("character_id", -1);
        reward.quantity = reward.count;
        break;
    case QuestResult::REWARD_CHARACTER:
    case QuestResult::REWARD_CHARACTER_SET:
        // Characters and ships carry their id under a name of their own, so the content_id read
        // above is replaced.
        reward.contentId = json.integer("character_id", 1);
        reward.quantity = 1;
        break;
    case QuestResult::REWARD_SHIP: reward.contentId = json.integer("ship_id", 1); break;
    default: break;
    }
    return reward;
}

constexpr BonusParser::Rules kRules{.makesPlusPoints = false};

// What spots and cards do, one after the other: all of it counts.
class MoveReader {
public:
    MoveReader(const JsonTree& reply, const BoardMap& map, BoardPlay& play,
               BoardReplies::Move& move)
        : m_reply(reply), m_map(map), m_play(play), m_move(move) {}

    void read() {
        // Must be taken before saveUserJSON, which brings in the new stamina; the gain on a food
        // spot is the difference between the two.
        const Stamina before = UserDataManager::getInstance().createUserData().getMapStamina();
        const ServerObject root(m_reply);
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
        MapGameEventDataManager::getInstance().parseEventUserData(root.member("map_game"));
        // A reply without levels leaves growth as it is. shownGrowth isn't touched, so the two
        // differ until the growth has been shown.
        if (root.has("square_growth_levels")) {
            m_play.growth = m_map.readGrowth(
                BoardReplies::readGrowthLevels(root.member("square_growth_levels")));
        }
        // One reply may hold several effects. Points and rewards add up over them, while lastKind
        // and the pending status keep the values of the last one that sets them.
        for (const yajl_val effect : root.items("node_effects")) {
            readSpot(effect, before);
        }
        for (const yajl_val entry : root.items("card_effects")) {
            const ServerObject effect(entry);
            m_play.cardPoints += numberOf(effect, "available_treasure_point");
            takePointGifts(effect);
        }
    }

private:
    // Beside the gifts stand the player's figures of that moment; the reply's own are newer.
    void takePointGifts(const ServerObject& effect) {
        BoardReplies::takePointGifts(m_reply, effect.member("total_point_bonuses"),
                                     m_play.pointRewards);
        UserDataManager::getInstance().saveUserJSON(ServerObject(m_reply).member("current_user"));
    }

    void readSpot(yajl_val entry, const Stamina& before) {
        const ServerObject effect(entry);
        m_play.lastKind = numberOf(effect, "type");
        const auto kind = static_cast<SpotKind>(m_play.lastKind);
        if (isTreasure(kind) || kind == SpotKind::BossOnTheWay) {
            // Two effects of 100 and 50 points make 150, but the coefficient is that of the later
            // one.
            m_play.points += numberOf(effect, "available_treasure_point");
            m_play.basePoints += numberOf(effect, "base_available_treasure_point");
            m_play.pointCoefficient = decimalOf(effect, "treasure_point_coefficient");
            takePointGifts(effect);
        } else if (kind == SpotKind::Stamina) {
            m_play.pointCoefficient = decimalOf(effect, "coefficient");
            const Stamina now = UserDataManager::getInstance().createUserData().getMapStamina();
            // The small addition keeps a product just below a whole number from losing one: 100 *
            // 0.29 gives 28.999999999999996 as a double, which would be cut to 28 instead of 29.
            const int most = static_cast<int>(now.maximum * m_play.pointCoefficient + 0.0001);
            // The roll's stamina is taken off the old value first, or the gain would come out too
            // small. With 30 before, 5 for the roll and 45 now, the gain is 45 - 25 = 20. The
            // share worked out above is the upper limit, and the inner max keeps that limit from
            // falling below 0, which std::clamp doesn't allow.
            m_move.gainedStamina = std::clamp(
                now.current() - (before.current() - m_move.rollStamina), 0, std::max(most, 0));
        } else if (isGift(kind)) {
            std::vector<Bonus> gifts;
            BonusParser::parseBonus(m_reply, effect.member("rewards"), 0, kRules, gifts);
            for (const Bonus& gift : gifts) {
                m_play.spotRewards.push_back(rewardOf(gift));
            }
        } else if (isCard(kind)) {
            const int64_t card = effect.integer("treasure_card_id");
            m_play.spotRewards.push_back({.kind = QuestResult::REWARD_TREASURE_CARD,
                                          .source = card,
                                          .quantity = effect.integer("quantity", 1)});
            // The card joins the hand at once, even beyond the limit; isHandTooFull() then tells
            // that one has to go.
            m_play.hand.push_back(card);
        } else if (kind == SpotKind::Buff || kind == SpotKind::Debuff) {
            // Held as pending only: the effects in force stay unchanged here.
            m_play.pendingStatus = numberOf(effect, "status_id");
            m_play.pendingValue = numberOf(effect, "value");
            m_play.pendingDuration = numberOf(effect, "duration");
        }
    }

    const JsonTree& m_reply;
    const BoardMap& m_map;
    BoardPlay& m_play;
    BoardReplies::Move& m_move;
};

// Null for any type other than the two that last for a time; callers skip such entries.
BoardEffect* effectOf(BoardEffects& effects, int type) {
    return type == static_cast<int>(SpotKind::Buff)     ? &effects.buff
           : type == static_cast<int>(SpotKind::Debuff) ? &effects.debuff
                                                        : nullptr;
}

auto countWheelCards(const BoardPlay& play) {
    return std::ranges::count(BoardCards::ofHand(play), CardType::Roulette, &CardNumbers::type);
}

// Used on a fresh play after a sync, so effects that the server doesn't list are simply absent.
void readEffects(const ServerObject& root, BoardEffects& effects) {
    for (const yajl_val entry : root.items("duration_effects")) {
        const ServerObject json(entry);
        BoardEffect* const effect = effectOf(effects, numberOf(json, "type"));
        if (!effect) {
            continue;
        }
        *effect = {.status = numberOf(json, "status_id")};
        for (const int64_t type : readIds(json.member("character_types"))) {
            effect->characterTypes.push_back(static_cast<int>(type));
        }
        // The status decides what the numbers mean. For SHIP, a duration of 3 and a value of 2
        // become three rolls with 2 steps; for SKILL_TURNS, the same duration becomes 3 turns. The
        // others have just a coefficient.
        if (effect->status == BoardEffect::SHIP) {
            effect->duration = numberOf(json, "duration");
            effect->steps = numberOf(json, "value");
        } else if (effect->status == BoardEffect::SKILL_TURNS) {
            effect->turns = numberOf(json, "duration");
        } else {
            effect->coefficient = static_cast<float>(decimalOf(json, "coefficient"));
        }
    }
}

}  // namespace

BoardMap::Hand BoardReplies::readHand(yajl_val hand) {
    const ServerObject json(hand);
    return {readIds(json.member("cards")), json.integer("limit"), readIds(json.member("boosts"))};
}

std::map<int64_t, int> BoardReplies::readGrowthLevels(yajl_val levels) {
    std::map<int64_t, int> read;
    for (const auto& [group, level] : objectMembers(levels)) {
        // The group's id is the member's name, as text. A name that isn't a number reads as 0,
        // which readGrowth never looks up.
        read[std::atoll(group)] = static_cast<int>(ValueMediator::asInteger(level, 0));
    }
    return read;
}

void BoardReplies::takeHand(yajl_val hand, BoardPlay& play) {
    const BoardMap::Hand read = readHand(hand);
    play.hand = read.cards;
    play.handLimit = read.limit;
    play.boosts = read.boosts;
}

// Each member's name is the id of a point goal, and its gifts carry that id as their source.
// Rewards are appended, so those of an earlier effect in the same move stay.
void BoardReplies::takePointGifts(const JsonTree& reply, yajl_val goals,
                                  std::vector<BoardReward>& rewards) {
    for (const auto& [goal, entries] : objectMembers(goals)) {
        std::vector<Bonus> gifts;
        BonusParser::parseBonuses(reply, entries, std::atoll(goal), kRules, gifts);
        for (const Bonus& gift : gifts) {
            rewards.push_back(rewardOf(gift));
        }
    }
    UserDataManager::getInstance().saveUserJSON(ServerObject(goals).member("current_user"));
}

bool BoardReplies::takeMove(const JsonTree& reply, const BoardMap& map, BoardPlay& play,
                            Move& move) {
    const ServerObject root(reply);
    // Checked before anything is changed: on false the play and the stored player data are as they
    // were.
    if (!YAJL_IS_OBJECT(static_cast<yajl_val>(reply)) || (move.isRoll && !root.has("roulette"))) {
        return false;
    }
    if (move.isRoll) {
        // Has to come before MoveReader, which adds to points and rewards. The choice of a way
        // isn't a roll, so it skips this and adds to what the roll has brought up to the branch.
        play.clearMove();
        play.transactionId = root.id("transaction_id");
        // Keeps the steps within 0 and 99, whatever the reply says; 120 would become 99.
        play.steps = std::clamp(numberOf(root, "roulette"), 0, kMostSteps);
    }
    MoveReader(reply, map, play, move).read();
    if (move.isRoll) {
        // An ordinary roll forgets the extra steps of the last one, and the loop below sets those
        // that still apply. On a roll from a card they stay unless the reply names them anew.
        if (!play.isCardRoll) {
            play.effects.buff.steps = play.effects.debuff.steps = 0;
        }
        for (const yajl_val entry : root.items("duration_effects")) {
            const ServerObject json(entry);
            if (BoardEffect* const effect = effectOf(play.effects, numberOf(json, "type"))) {
                effect->duration = numberOf(json, "duration");
                effect->steps = numberOf(json, "value");
            }
        }
    }
    // A roll that comes to a branch leaves this to the choice there.
    if (!move.isRoll || numberOf(root, "branch_node_id") < 1) {
        BoardIntruder& intruder = play.intruder;
        // Without a coefficient in the reply, a trigger that is still pending is kept and not
        // overwritten with 0.
        if (const ServerObject trigger = root.object("intrusion_trigger_effect");
            trigger.has("treasure_point_bonus_coefficient")) {
            intruder.pendingTrigger =
                static_cast<float>(decimalOf(trigger, "treasure_point_bonus_coefficient"));
        }
        const int64_t goal = root.integer("intrusion_enemy_to_node_id");
        // A goal that isn't on this map becomes 0, which stands for no move of the intruder.
        intruder.to = map.find(goal) ? goal : 0;
        intruder.pendingBlockBroken = root.flag("route_block_broken");
        intruder.isWarning = root.flag("intrusion_warning");
    }
    return true;
}

bool BoardReplies::takeSync(const JsonTree& reply, BoardPlay& play) {
    const ServerObject root(reply);
    const std::string text = root.json("map_game_summary");
    // A text that can't be read as a map ends the sync before the play is touched.
    const auto map = BoardMap::read(text);
    if (!map) {
        return false;
    }
    // Fields not named here start from their defaults, so points, rewards and pending effects of
    // the interrupted move are dropped. What is copied from the old play are things that aren't
    // read from the reply, or that serve as a fallback.
    BoardPlay synced{.isOnBoard = play.isOnBoard,
                     .lapLevel = play.lapLevel,
                     .pointFactor = play.pointFactor,
                     .attackFactor = play.attackFactor,
                     .staminaFactor = play.staminaFactor,
                     .userMapGameId = map->userMapGameId ? map->userMapGameId : play.userMapGameId,
                     .isStarted = play.isStarted,
                     .spot = root.integer("current_node_id"),
                     .mapGameId = numberOf(root, "map_game_id"),
                     .map = text,
                     .phase = BoardPhase::Turn,
                     .lockedBefore = play.lockedBefore,
                     .transactionId = play.transactionId,
                     .needsSync = play.needsSync,
                     .hand = map->hand.cards,
                     .handLimit = map->hand.limit,
                     .boosts = map->hand.boosts,
                     .catSteps = play.catSteps,
                     .bonusCount = play.bonusCount,
                     .isSuperBonus = play.isSuperBonus};
    // Both get the same level, so the sync itself leaves no growth to be shown.
    synced.growth = synced.shownGrowth = map->readGrowth(map->growthLevels);
    // The factors are looked up again for another area, or when none are known, as after loading
    // another version's record. If the area isn't found, the old ones stay.
    if (synced.mapGameId != play.mapGameId || play.pointFactor == 0) {
        if (const auto area = BoardAreas::find(synced.mapGameId)) {
            synced.lapLevel = map->lapLevel;
            synced.pointFactor = static_cast<float>(area->row.treasurePointCoefficient);
            synced.attackFactor = static_cast<float>(area->row.enemyAttackCoefficient);
            synced.staminaFactor = area->row.enemyStaminaCoefficient;
        }
    }
    if (const ServerObject transaction = root.object("transaction");
        transaction.has("transaction_id")) {
        synced.transactionId = transaction.id("transaction_id");
        // An open transaction means that a roll isn't finished. With a rest of 3 and a branch at
        // spot 42, the ship is put on 42 with 3 steps to go, and the play resumes at the choice of
        // a way.
        synced.steps = std::clamp(numberOf(transaction, "roulette_rest"), 0, kMostSteps);
        if (const int64_t branch = transaction.integer("branch_node_id"); branch >= 1) {
            synced.spot = branch;
            synced.phase = BoardPhase::Branch;
        }
    }
    readEffects(root, synced.effects);
    BoardIntruder& intruder = synced.intruder;
    intruder.trigger = static_cast<float>(
        decimalOf(root.object("intrusion_trigger_effect"), "treasure_point_bonus_coefficient"));
    intruder.clear =
        static_cast<float>(decimalOf(root.object("intrusion_enemy_effect"), "coefficient"));
    intruder.at = root.integer("intrusion_enemy_current_node_id");
    intruder.to = root.integer("intrusion_enemy_to_node_id");
    // A goal equal to his own spot is no move and is written as 0.
    intruder.to = intruder.to == intruder.at ? 0 : intruder.to;
    intruder.isBlockBroken = root.flag("route_block_broken");
    intruder.isWarning = root.flag("intrusion_warning");
    intruder.hasCome = intruder.at > 0 || root.flag("met_intrusion_enemy");
    // Comes after the branch has been settled, since synced.spot may have changed there and the
    // meeting takes precedence over the phase set before.
    if (intruder.at > 0 && intruder.at == synced.spot) {
        synced.phase = BoardPhase::Intruder;
        intruder.step = IntruderStep::MeetsShip;
    }
    // A roll owed by a card is still open only if the ship hasn't moved since and isn't waiting at
    // a branch. Otherwise the roll has already taken place and would be given twice.
    if (synced.spot == play.spot && synced.phase != BoardPhase::Branch) {
        if (play.isCardRollDue) {
            synced.isCardRollDue = true;
            synced.isCardRoll = 1;
        }
        // If the play stopped while a card was being used and the server now has fewer wheel
        // cards, say one instead of two, the card is gone but its result is unknown.
        synced.mayOweRoll = play.mayOweRoll || (play.phase == BoardPhase::Card &&
                                                countWheelCards(synced) < countWheelCards(play));
    }
    takeFighters(reply, Fighters::Sync);
    // Replaced only now, because the lines above still compare with the old spot, phase and hand.
    play = std::move(synced);
    return true;
}

BoardReplies::CardResult BoardReplies::takeCard(const JsonTree& reply, const CardNumbers& card,
                                                BoardPlay& play) {
    const ServerObject root(reply);
    // The hand is taken over whether or not the card has worked.
    takeHand(root.member("treasure_card_deck"), play);
    const ServerObject result = root.object("activation_result");
    CardResult outcome{.hasWorked = result.flag("activation_result")};
    switch (card.type) {
    case CardType::Roulette:
        if (outcome.hasWorked) {
            // Two marks with different uses: isCardRoll makes takeMove keep the extra steps, while
            // isCardRollDue lets a sync carry the owed roll on.
            play.isCardRoll = 1;
            play.isCardRollDue = true;
        }
        break;
    // The larger number counts, not the sum: with 3 steps left, a card of 5 makes 5 and not 8.
    case CardType::TreasurePoint: play.catSteps = std::max(play.catSteps, card.number); break;
    case CardType::Boss:
        if (YAJL_IS_ARRAY(result.member("boss_result"))) {
            takeFighters(root.member("activation_result"), Fighters::Card);
            int sum = 0;
            for (const yajl_val entry : result.items("boss_result")) {
                const ServerObject boss(entry);
                const auto row = findRows<MstMapGameBoss>(MstMapGameBoss::ServerId ==
                                                          numberOf(boss, "map_game_boss_id"))
                                     .first();
                // A boss without a row in the master data is neither listed as beaten nor counted
                // in the sum.
                if (row) {
                    outcome.beaten.push_back(row->characterId);
                    sum += numberOf(boss, "available_treasure_point");
                }
            }
            play.bossCardPoints = numberOf(result, "available_treasure_point");
            MapGameEventDataManager::getInstance().addTreasurePoints(play.bossCardPoints);
            // cardPoints holds the sum over the single bosses and bossCardPoints the total for the
            // whole card. If two bosses give 100 and 150 and the total is 500, they are 250 and
            // 500, and countPoints() takes the 500 alone.
            if (play.bossCardPoints != 0) {
                play.cardPoints = sum;
                play.cardCoefficient = static_cast<float>(card.multiple);
            }
            takePointGifts(reply, result.member("total_point_bonuses"), play.pointRewards);
        }
        break;
    default: break;
    }
    return outcome;
}

void BoardReplies::takeBattle(const JsonTree& reply, yajl_val result, bool isAtIntruder,
                              BoardPlay& play) {
    const ServerObject json(result);
    MapGameEventDataManager::getInstance().parseEventUserData(result);
    takeFighters(result, Fighters::Battle);
    // What the spot gave before the fight is still to be counted, and then there is no one factor.
    const bool isAlone = play.points == 0;
    // On a food spot it is the share of stamina, which is told behind the fight.
    if (play.lastKind != static_cast<int>(SpotKind::Stamina)) {
        // With 80 points from the spot still uncounted, the factor becomes 1; with none, the
        // battle's own is used. Whether there are any must be settled before the battle's points
        // are added below.
        play.pointCoefficient = isAlone && json.has("treasure_point_coefficient")
                                    ? decimalOf(json, "treasure_point_coefficient")
                                    : 1;
    }
    play.points += numberOf(json, "available_treasure_point");
    play.basePoints += numberOf(json, "base_available_treasure_point");
    takePointGifts(reply, json.member("total_point_bonuses"), play.pointRewards);
    if (isAtIntruder) {
        // The factor for the crew stays pending here, apart from the one in force. Step and phase
        // are set together, so a play taken up again goes on right after the victory.
        play.intruder.pendingClear =
            static_cast<float>(decimalOf(json.object("intrusion_enemy_effects"), "coefficient"));
        play.intruder.step = IntruderStep::Beaten;
        play.phase = BoardPhase::Intruder;
    } else {
        play.phase = BoardPhase::Arrived;
    }
}

void BoardReplies::takeFighters(yajl_val reply, Fighters from) {
    const ServerObject json(reply);
    UserMapGameModel fighters = UserMapGameModel::getSelf();
    const yajl_val used = json.member("used_character_ids_at_boss");
    // A sync tells the whole state, so a missing list then means that nobody has fought and clears
    // the old one. After a battle a missing list changes nothing, and a card leaves the used
    // characters alone.
    if (from != Fighters::Card && (YAJL_IS_ARRAY(used) || from == Fighters::Sync)) {
        fighters.setUsedCharacterIds(readIds(used));
    }
    const yajl_val beaten = json.member("cleared_boss_ids");
    if (YAJL_IS_ARRAY(beaten) || from == Fighters::Sync) {
        UserMapGameModel::Ids characters;
        // The reply names bosses by their server ids, whereas the model holds the ids of their
        // characters.
        for (const auto& boss :
             findRowsInOrder<MstMapGameBoss>(&MstMapGameBoss::serverId, readIds(beaten))) {
            characters.push_back(boss.characterId);
        }
        fighters.setKnockoutBossIds(characters);
    }
    // Unlike the two lists above, this one is replaced on each call, whichever reply it comes
    // from.
    fighters.setKnockoutBossOnTheWayIds(readIds(json.member("weakened_character_ids")));
    fighters.update();
}
