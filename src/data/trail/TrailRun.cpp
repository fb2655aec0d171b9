/*
 * Keeps the friendship, food, effects and beaten levels of a run and works out from them what a
 * grid offers. As a map opens, take() replaces the figures with the server's, and compare() then
 * marks the effects that finished grids have used. During play getChoice() tells what may be
 * taken, credit() books what was, and useUp() marks the effects that worked on the grid.
 * Friendship and food are keyed by the event id of a character, and a missing key counts as 0.
 */
#include "data/trail/TrailRun.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "data/trail/TrailTop.h"
#include "db/master/MstTrailCharacterEvent.h"
#include "db/master/MstTrailEventResource.h"
#include "db/master/MstTrailFavorite.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/trail/MstTrailCharacterLevelModel.h"
#include "db/models/master/trail/MstTrailGridEventModel.h"
#include "db/models/master/trail/MstTrailStatueModel.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

namespace {

using Kind = TrailEffect::Kind;

constexpr int kMostLevel = 150;

// Food and treasures are changed by effects of their own.
bool worksOn(const TrailEffect& effect, TrailGrid::Kind grid) {
    return grid == TrailGrid::Food ? effect.kind == TrailEffect::FoodAllOrNothing ||
                                         effect.kind == TrailEffect::MoreFood
           : grid == TrailGrid::Treasure ? effect.kind == TrailEffect::TreasureAllOrNothing ||
                                               effect.kind == TrailEffect::MoreTreasure
                                         : false;
}

bool isAllOrNothing(const TrailEffect& effect) {
    return effect.kind == TrailEffect::FoodAllOrNothing ||
           effect.kind == TrailEffect::TreasureAllOrNothing;
}

// Callers take 0 for food without an owner and skip it.
int foodOwner(int64_t favoriteId) {
    return static_cast<int>(
        MstTrailGridEventModel::getEventIdByFavoriteId(static_cast<int>(favoriteId)));
}

// The sum is made in 64 bits and then clamped: food of 20 less a price of 30 gives 0, and a sum
// just past the top of int stays at the maximum instead of overflowing.
int add(int value, int64_t more) {
    return static_cast<int>(std::clamp<int64_t>(value + more, 0, std::numeric_limits<int>::max()));
}

// The highest limit among the event's rows counts. Without one above 0, kMostLevel steps in.
int getMostLevel() {
    int most = 0;
    for (const auto& row : masterTable<masterdb8::MstTrailEventResource>().all()) {
        if (row.trailEventId == TrailTop::getInstance().getEventId()) {
            most = std::max(most, row.maxQuestLevel.value());
        }
    }
    return most > 0 ? most : kMostLevel;
}

}  // namespace

TrailRun& TrailRun::getInstance() {
    static TrailRun run;
    return run;
}

void TrailRun::empty() {
    m_isUnderWay = false;
    m_friendship.clear();
    m_food.clear();
    m_effects.clear();
    m_beatenLevels.clear();
    selectedLevel = 0;
    bossRewards.clear();
}

// take() stores -1 for a level that the server left out, which is raised to 0 here.
int TrailRun::getBeatenLevel(const TrailGrid& grid) const {
    const auto level = m_beatenLevels.find(grid.id);
    return level == m_beatenLevels.end() ? 0 : std::max(level->second, 0);
}

// Each list starts from empty, so nothing that credit() added earlier survives. For a repeated
// quest id the first level stays, as emplace() doesn't overwrite, while food and friendship keep
// the last figure.
void TrailRun::take(yajl_val bonuses) {
    const ServerObject json(bonuses);
    const auto number = [](yajl_val object, const char* name) {
        return static_cast<int>(ServerObject(object).integer(name, -1));
    };
    m_beatenLevels.clear();
    for (const yajl_val level : json.items("user_quest_levels")) {
        m_beatenLevels.emplace(number(level, "trail_grid_quest_id"), number(level, "level"));
    }
    m_effects.clear();
    for (const yajl_val id : json.items("trail_character_event_ids")) {
        if (auto effect = TrailEffect::load(rizud::alt_json::ValueMediator::asInteger(id, 0))) {
            m_effects.push_back(std::move(*effect));
        }
    }
    m_food.clear();
    for (const yajl_val food : json.items("user_trail_event_favorites")) {
        if (const int owner = foodOwner(number(food, "trail_favorite_id"))) {
            m_food[owner] = std::max(number(food, "quantity"), 0);
        }
    }
    m_friendship.clear();
    for (const yajl_val character : json.items("user_trail_event_characters")) {
        m_friendship[number(character, "trail_grid_event_id")] =
            std::max(number(character, "exp"), 0);
    }
}

// Needs the effects from take() and runs once after it, as a second run would add the special
// bonus again. The bonus is added ahead of the loop so that it's brought up to date like the
// others.
void TrailRun::compare(const TrailMap& map) {
    const auto grids = map.grids() | std::views::values;
    if (std::ranges::any_of(grids, [](const TrailGrid& grid) {
            return grid.isFinished && grid.kind == TrailGrid::Bonus;
        })) {
        addSpecialBonus();
    }
    for (TrailEffect& effect : m_effects) {
        const auto won = std::ranges::find_if(grids, [&effect](const TrailGrid& grid) {
            return grid.isFinished && grid.kind == TrailGrid::Character &&
                   grid.id == effect.characterEventId;
        });
        // Only columns beyond the one where the effect was won count. A food effect from column 4
        // isn't touched by a food grid finished in column 3 or 4, but one in column 5 uses it up.
        // When no finished grid accounts for the effect, counting starts with column 2.
        const int since = won == grids.end() ? 1 : (*won).column;
        for (const TrailGrid& grid : grids) {
            if (grid.column > since) {
                effect.isUsedUp |= grid.isFinished && worksOn(effect, grid.kind);
                // Arriving is enough to meet the condition, whereas using an effect up takes a
                // finished grid.
                effect.isConditionMet |= effect.kind == TrailEffect::GrowingBoost &&
                                         grid.isArrived && grid.kind == TrailGrid::Character &&
                                         grid.id == effect.conditionEventId;
            }
        }
    }
}

bool TrailRun::isHungry(int characterEventId) const {
    std::vector<std::pair<int, int>> prices;  // by level
    for (const auto& row : masterTable<masterdb8::MstTrailCharacterEvent>().all()) {
        if (row.trailGridEventId == characterEventId) {
            prices.emplace_back(row.unlockLevel, row.favoriteCount);
        }
    }
    // After sorting, index 1 is the second event. With prices of 10 at level 1 and 30 at level 5,
    // it takes 30 food. A single row, or no entry in m_food, gives false.
    std::ranges::stable_sort(prices, {}, &std::pair<int, int>::first);
    return m_food.contains(characterEventId) && prices.size() > 1 &&
           getFood(characterEventId) >= prices[1].second;
}

int TrailRun::getLevel(const TrailGrid& grid, int offered) const {
    // Only the first effect of this kind counts, and only on the goal. The limit holds on other
    // grids too: 148 offered and 5 more make 153, which a limit of 150 cuts to 150.
    const auto raise = std::ranges::find(m_effects, TrailEffect::HigherBoss, &TrailEffect::kind);
    const int more = grid.isGoal() && raise != m_effects.end() ? raise->getAmount() : 0;
    return std::min(add(offered, more), getMostLevel());
}

std::vector<int> TrailRun::getLevels(const TrailGrid& grid) const {
    std::vector<int> levels;
    for (const int level : grid.levels) {
        levels.push_back(getLevel(grid, level));
    }
    return levels;
}

TrailChoice TrailRun::getChoice(const TrailGrid& grid) const {
    TrailChoice choice{.most = 1};
    for (const TrailReward& reward : grid.rewards) {
        // Only character events have a price. The other rewards leave this empty and just have to
        // be known; a type that isn't listed below can't be taken.
        const auto effect =
            reward.type == "TrailCharacterEvent" ? TrailEffect::load(reward.id) : std::nullopt;
        const bool isKnown =
            reward.type == "TrailCharacterEvent" ? effect.has_value()
            : reward.type == "TrailStatue"
                ? MstTrailStatueModel::getStatueDataById(static_cast<int>(reward.id)).has_value()
            : reward.type == "TrailFavorite"
                ? masterRow<masterdb8::MstTrailFavorite>(reward.id) != nullptr
            : reward.type == "Character::Exp" || reward.type == "Character::PiratesSkillMaterial"
                ? !MstCharacterModel::getCharacterName(static_cast<int>(reward.id)).empty()
                : reward.type == "Jewel" || reward.type == "Item::ShipEnhance" ||
                      reward.type == "Item::StaminaRecoverMeat" ||
                      reward.type == "Item::EffectPencil" || reward.type == "Item::TrailTicket";
        choice.canTake.push_back(isKnown &&
                                 (!effect || getFood(effect->characterEventId) >= effect->price));
    }
    bool isAllOrNothingThere = false;
    for (const TrailEffect& effect : m_effects) {
        if (!effect.isUsedUp && worksOn(effect, grid.kind)) {
            const bool givesAll = !isAllOrNothing(effect) || grid.rewardIndices.size() == 3;
            choice.announcements.push_back({effect, givesAll ? 0 : 1});
            isAllOrNothingThere |= isAllOrNothing(effect);
            // The amount replaces the count so far, so the last such effect in the list decides.
            choice.most = isAllOrNothing(effect) ? choice.most : effect.getAmount();
        } else if (effect.kind == TrailEffect::GrowingBoost && !effect.isUsedUp &&
                   grid.kind == TrailGrid::Character && grid.id == effect.conditionEventId) {
            choice.announcements.push_back({effect, 1});
        }
    }
    // At 0 the player has nothing to pick. Testing for no takeable reward first also spares
    // std::clamp() a range from 1 to 0, which would be undefined. An amount of 3 with 2 takeable
    // rewards gives 2.
    const int takeable = static_cast<int>(std::ranges::count(choice.canTake, true));
    choice.most = isAllOrNothingThere || takeable == 0 ? 0 : std::clamp(choice.most, 1, takeable);
    return choice;
}

// Comes after getChoice() for the same grid, which passes over used effects and would no longer
// announce them.
void TrailRun::useUp(const TrailGrid& grid) {
    for (TrailEffect& effect : m_effects) {
        effect.isUsedUp |= worksOn(effect, grid.kind);
        effect.isConditionMet |= effect.kind == TrailEffect::GrowingBoost &&
                                 grid.kind == TrailGrid::Character &&
                                 grid.id == effect.conditionEventId;
    }
}

void TrailRun::addStatues(int64_t statueId, int count, Gains& gains) {
    using Level = MstTrailCharacterLevelModel;
    const auto statue = MstTrailStatueModel::getStatueDataById(static_cast<int>(statueId));
    if (!statue) {
        return;
    }
    const int character = static_cast<int>(statue->trailGridEventId);
    const int before = getFriendship(character);
    // Multiplied in 64 bits, so a large count can't overflow int. With 100 before, 3 statues of 50
    // give 250 and a gain of 150; the gain is measured after clamping.
    const int after = add(before, int64_t{statue->exp.value()} * count);
    m_friendship[character] = after;
    gains.friendship += after - before;
    if (Level::isLevelup(character, before, after)) {
        gains.isLevelUp = true;
        const Boosts more =
            Level::getTrademarksBuffDiff(character, before, after).value_or(Boosts{});
        for (size_t i = 0; i < more.size(); ++i) {
            gains.boosts[i] += more[i];
        }
    }
}

TrailRun::Gains TrailRun::credit(const std::vector<TrailReward>& rewards) {
    Gains gains;
    for (const auto& [type, id, quantity] : rewards) {
        if (type == "TrailStatue") {
            addStatues(id, quantity, gains);
        } else if (type == "TrailFavorite") {
            if (const int owner = foodOwner(id)) {
                m_food[owner] = add(getFood(owner), quantity);
            }
        } else if (type == "TrailCharacterEvent") {
            if (const auto effect = TrailEffect::load(id)) {
                m_effects.push_back(*effect);
                // The price is taken off here, down to 0 at the lowest. This also creates the
                // entry that isHungry() asks for, even when the price is 0.
                m_food[effect->characterEventId] =
                    add(getFood(effect->characterEventId), -effect->price);
                // The range relies on the order of the enum: a kind placed outside Boost to
                // WeakerBoss still works but isn't announced.
                if (effect->kind >= TrailEffect::Boost && effect->kind <= TrailEffect::WeakerBoss) {
                    gains.effects.push_back(*effect);
                }
            }
        }
    }
    return gains;
}
