/*
 * Puts characters in order by turning each into a row of whole numbers and comparing these rows,
 * the smaller first. sortFirst() looks the order up in kOrders and takes its key function from
 * there or, where the order needs more than the character, from keysInContext(). Then it adds the
 * base keys, unless the order does without them. As small comes first, figures that should lead
 * with the largest are negated, and yes-or-no questions become 0 or 1. filterAndSortCharacters()
 * moves the matching characters to the front and sorts only those.
 */
#include "ui/character/CharacterSort.h"

#include <functional>

#include "data/arena/CrewPower.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/EventCharacterBoosts.h"
#include "data/character/SupportTarget.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstExtraSkillUpCharacterModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"

namespace {

using Character = CharacterDataLite;

// What characters are compared by, the first difference counting. The smaller one comes first.
class Keys {
public:
    // The count isn't checked here, so an order and the base keys together must fit into m_keys.
    // The longest now are the two orders by character type, with 4 keys of their own and 11 base
    // keys, 15 of 20.
    void add(std::initializer_list<int64_t> keys) {
        for (const int64_t key : keys) {
            m_keys[m_count++] = key;
        }
    }
    // Rows are compared key by key up to m_count. All rows in one sort come from the same
    // function, so equal positions mean the same thing.
    bool operator<(const Keys& other) const {
        return std::lexicographical_compare(m_keys.begin(), m_keys.begin() + m_count,
                                            other.m_keys.begin(),
                                            other.m_keys.begin() + other.m_count);
    }

private:
    // Only the first m_count entries count; what stands behind them must not be read.
    std::array<int64_t, 20> m_keys;
    size_t m_count = 0;
};

using AddKeys = std::function<void(const Character& character, Keys& keys)>;

// Turns a condition into a key that puts those who meet it in front, as 0 is less than 1.
int64_t first(bool isFirst) {
    return isFirst ? 0 : 1;
}

// Keys are whole numbers, so a factor keeps six decimals: 1.5 becomes -1500000 and comes before
// 1.25 with -1250000. Smaller differences than that are lost.
int64_t highest(double factor) {
    return -std::llround(factor * 1'000'000);
}

bool isMaterial(const Character& character) {
    return character.characterType == CHARACTER_TYPE_REINFORCE ||
           character.characterType == CHARACTER_TYPE_EVOLUTION;
}

// Nearly every order ends with these keys.
void addBaseKeys(const Character& c, Keys& keys) {
    // The type counts for materials only; all others get 0 there and are told apart by the later
    // keys. The id of the owned character comes last and decides between two copies that are
    // otherwise alike. The attribute must stay in front, since SORT_ORDER_ATTRIBUTE adds no key of
    // its own and relies on it.
    keys.add({c.attribute, isMaterial(c) ? c.characterType : 0, -c.groupId, -c.rarity,
              first(c.isRarityPlus), c.logbookId, c.characterId, -c.level, -c.getTotalPlus(),
              -c.abilityLevel, static_cast<int64_t>(c.userCharacterId)});
}

// The figure may be a data member or a method, as std::invoke takes both. The cast stands before
// the minus, so that an unsigned figure is negated as a signed number and doesn't wrap around.
template <auto figure>
void mostFirst(const Character& character, Keys& keys) {
    keys.add({-static_cast<int64_t>(std::invoke(figure, character))});
}

template <auto figure>
void leastFirst(const Character& character, Keys& keys) {
    keys.add({static_cast<int64_t>(std::invoke(figure, character))});
}

// Only whether the figure is above 0 counts, not how large it is, so this fits ids, levels and
// flags alike. Among the owners the base keys decide.
template <auto skillId>
void ownersFirst(const Character& character, Keys& keys) {
    keys.add({first(std::invoke(skillId, character) > 0)});
}

// Characters with limit breaks come first, among them the complete ones, those with the longest
// sequence leading. With 5 of 5 the keys are 0, 0, -5; with 3 of 5 they are 0, 1, -3; without any
// limit break 1, 0, 0. Both branches add three keys, so the base keys behind them stay in line.
void addLimitBreak(const Character& c, Keys& keys) {
    const int highestSequence = getLimitBreakMaxSequence(c);
    const bool isComplete = c.limitBreakSequence >= highestSequence;
    if (c.limitBreakCount > 0) {
        keys.add({0, first(isComplete), isComplete ? -highestSequence : -c.limitBreakSequence});
    } else {
        keys.add({1, 0, 0});
    }
}

// This order does without the base keys, so it brings its own tie-breakers. If even the timestamps
// are equal, the characters keep their places in the list.
void addArenaLimitBreak(const Character& c, Keys& keys) {
    keys.add({-c.piratesLimitBreakStatus, -c.piratesLimitBreakPriority, c.logbookId, -c.level,
              -c.piratesActiveSkillLevel, -c.piratesPassiveSkillLevel, c.insertTimestamp});
}

void addGpAbility(const Character& c, Keys& keys) {
    constexpr int64_t kCommon = 100000;
    // The second key is 1 for the ability kCommon, which puts its owners behind those of other
    // abilities whatever their level. Characters without an ability come last.
    keys.add({first(c.piratesGpAbilityId > 0), c.piratesGpAbilityId == kCommon,
              -c.piratesGpAbilityLevel, -c.characterId});
}

void addArenaCost(const Character& c, Keys& keys) {
    // A negative answer means that there is no boosted cost, and the character's own one counts. A
    // boosted cost of 0 is valid and replaces it.
    const int boosted = EventCharacterBoosts::getArenaCost(c.characterId);
    keys.add({-(boosted >= 0 ? boosted : c.zurovezEraroCost)});
}

// Whoever has a co-op skill comes before all who don't, whatever the figure: luck 1 with the skill
// stands before luck 50 without.
void addCoop(const Character& c, Keys& keys, int64_t figure) {
    keys.add({first(c.coopSkillLevel > 0), -figure});
}

constexpr bool kNoBaseKeys = false;

// An entry with {} for its keys gets them from keysInContext() and needs a case there, because
// calling an empty function throws. An order that is complete with the base keys alone, like the
// one by attribute, must have a function that adds nothing instead.
const struct {
    int order;
    const char* image;
    AddKeys add;
    bool hasBaseKeys = true;
} kOrders[] = {
    {SORT_ORDER_FAVORITE, "common_sort_btn_favorite.png",
     [](const Character& c, Keys& keys) { keys.add({first(c.isFavorite())}); }},
    {SORT_ORDER_GET_TIMING, "common_sort_btn_get.png", leastFirst<&Character::getLastGotTimestamp>},
    {SORT_ORDER_REINFORCE_COUNT, "common_sort_btn_strengthen.png",
     mostFirst<&Character::reinforceCount>},
    {SORT_ORDER_ATTACK_DAMAGE, "common_sort_btn_attack.png", mostFirst<&Character::attackDamage>},
    {SORT_ORDER_COMBO_NUM, "common_sort_btn_combo.png", mostFirst<&Character::comboNum>},
    {SORT_ORDER_SKILL_TURN_COUNT, "common_sort_btn_killer_technique.png",
     [](const Character& c, Keys& keys) {
         // Within a group the fewest turns come first, but 0 goes to the end: turns of 12, 0 and 8
         // become 8, 12, 0.
         keys.add({c.groupId, first(c.abilityTurn != 0), c.abilityTurn});
     }},
    {SORT_ORDER_HEALTH, "common_sort_btn_power.png", mostFirst<&Character::health>},
    {SORT_ORDER_RESTORATION, "common_sort_btn_arecovery.png", mostFirst<&Character::restoration>},
    {SORT_ORDER_LEVEL, "common_sort_btn_level.png", mostFirst<&Character::level>},
    {SORT_ORDER_COST, "common_sort_btn_cost.png", mostFirst<&Character::cost>},
    {SORT_ORDER_RARITY, "common_sort_btn_rare.png",
     [](const Character& c, Keys& keys) {
         keys.add({-c.rarity, first(c.isRarityPlus)});
     }},
    {SORT_ORDER_ATTRIBUTE, "common_sort_btn_attribution.png", [](const Character&, Keys&) {}},
    {SORT_ORDER_CHARACTER_TYPE, "",
     [](const Character& c, Keys& keys) {
         // Group 0 comes first here. A sub type of 0 goes behind the others of its type, which the
         // comparison with 0 before the sub type itself brings about.
         keys.add({c.groupId != 0, c.characterType, c.subCharacterType == 0, c.subCharacterType});
     }},
    {SORT_ORDER_SELL_PRICE, "common_sort_btn_value.png", mostFirst<&Character::sellPrice>},
    {SORT_ORDER_PLUS, "common_sort_btn_wata-ame.png", mostFirst<&Character::getTotalPlus>},
    {SORT_ORDER_SUB_CHARACTER_TYPE, "",
     [](const Character& c, Keys& keys) {
         keys.add({c.groupId != 0, c.subCharacterType == 0, c.subCharacterType, c.characterType});
     }},
    {SORT_ORDER_TEAMSKILL_COUNT, "common_sort_btn_teamskill.png",
     [](const Character& c, Keys& keys) { keys.add({-std::ssize(c.getActiveOptionSkills())}); }},
    {SORT_ORDER_LOGBOOK_ID, "common_sort_btn_number.png", leastFirst<&Character::logbookId>},
    {SORT_ORDER_MEMBERSKILL, "common_sort_btn_memberskill.png",
     ownersFirst<&Character::hasMemberSkill>},
    {SORT_ORDER_EXCHANGE_POINT, "common_sort_btn_point.png", mostFirst<&Character::exchangePoint>},
    {SORT_ORDER_CHARACTER_GROUP, "common_sort_btn_party.png", leastFirst<&Character::groupId>},
    {SORT_ORDER_SUPER_EVOLUTION, "common_sort_btn_superevolution.png", {}},
    {SORT_ORDER_LIMIT_BREAK, "common_sort_btn_limitbreak.png", addLimitBreak},
    {SORT_ORDER_SKILL, "common_sort_btn_skill.png", {}},
    {SORT_ORDER_SUPPORT, "common_sort_btn_support.png", {}},
    {SORT_ORDER_EXCEED_ATTRIBUTE, "common_sort_btn_cho.png",
     ownersFirst<&Character::exceedTrademarkSkillId>},
    {SORT_ORDER_SPECIAL, "common_sort_btn_special.png", {}},
    {SORT_ORDER_EXCEED_TYPE, "common_sort_btn_supertype.png",
     ownersFirst<&Character::exceedCharacterTypeSkillId>},
    {SORT_ORDER_EXCEED_MULTIPLE, "common_sort_btn_ex.png",
     ownersFirst<&Character::extraExceedSkillId>},
    {SORT_ORDER_CHARACTER_ID, "common_sort_btn_charaid.png", leastFirst<&Character::characterId>},
    {SORT_ORDER_COOP_UNLOCKED, "common_sort_btn_fight_together_captain.png",
     ownersFirst<&Character::coopSkillLevel>},
    {SORT_ORDER_LUCK, "common_sort_btn_luck.png",
     [](const Character& c, Keys& keys) { addCoop(c, keys, c.getLuck()); }},
    {SORT_ORDER_COOP_LEADER_SKILL, "common_sort_btn_fight_together_captainskill.png",
     [](const Character& c, Keys& keys) { addCoop(c, keys, c.coopLeaderSkillLevel); }},
    {SORT_ORDER_COOP_SKILL, "common_sort_btn_fight_together_skill.png",
     [](const Character& c, Keys& keys) { addCoop(c, keys, c.coopSkillLevel); }},
    {SORT_ORDER_COOP_EVENT_LEVEL, "common_sort_btn_level.png", {}},
    {SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER, "common_sort_btn_pirates_strength.png", {}},
    {SORT_ORDER_ZUROVEZ_ERARO_COST, "common_sort_btn_pirates_cost.png", addArenaCost},
    {SORT_ORDER_ZUROVEZ_ERARO_BOOST, "common_sort_btn_pirates_special.png",
     [](const Character& c, Keys& keys) {
         // A boost in the arena outranks one elsewhere; a character with both leads.
         keys.add({first(EventCharacterBoosts::isBoostedInArena(c.characterId)),
                   first(EventCharacterBoosts::isBoosted(c.characterId))});
     }},
    {SORT_ORDER_ZUROVEZ_ERARO_LIMIT_BREAK, "common_sort_btn_pirates_limitbreak.png",
     addArenaLimitBreak, kNoBaseKeys},
    {SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER, "common_sort_btn_gp_strength.png", {}},
    {SORT_ORDER_GP_ABILITY, "common_sort_btn_gp_stat.png", addGpAbility, kNoBaseKeys},
    {SORT_ORDER_GP_AUTO_EDIT, "",
     [](const Character& c, Keys& keys) {
         keys.add({c.groupId, -c.zurovezEraroCost});
     }},
    {SORT_ORDER_AR_COMBAT_POWER, "common_sort_btn_assault_rumble_strength.png", {}},
    {SORT_ORDER_AR_COST, "common_sort_btn_assault_rumble_cost.png",
     mostFirst<&Character::zurovezEraroCost>},
};

// Quests and raids share the default case. Without boosts to go by, the level takes their place.
AddKeys boostKeys(IconBoosts boosts) {
    switch (boosts) {
    case IconBoosts::ON_TRAILS:
        return [](const Character& c, Keys& keys) {
            keys.add({first(EventCharacterBoosts::isBoostedOnTrails(c.characterId)),
                      highest(EventCharacterBoosts::getTrailDropRate(c.characterId))});
        };
    case IconBoosts::NONE: return mostFirst<&Character::level>;
    default:
        return [](const Character& c, Keys& keys) {
            // The coefficient decides among the boosted ones, and the arena boost only between
            // equal coefficients.
            keys.add({first(EventCharacterBoosts::isBoosted(c.characterId)),
                      highest(EventCharacterBoosts::getCoefficient(c.characterId)),
                      first(EventCharacterBoosts::isBoostedInArena(c.characterId))});
        };
    }
}

// Orders that need more than the character; asked once for the whole list.
AddKeys keysInContext(int order, const SortContext& context) {
    // What is looked up here is captured by the returned function, so the queries aren't repeated
    // for each character. The default is empty and may only be reached by orders that have their
    // own function in kOrders.
    switch (order) {
    case SORT_ORDER_SUPER_EVOLUTION:
        return [evolving = MstEvolutionModel::getCanSuperEvolutionCharaIds(Clock::wallSeconds())](
                   const Character& c, Keys& keys) {
            const bool canEvolve = evolving.contains(c.characterId);
            // Those with isRarityPlus lead, then those that can evolve now, both by falling
            // rarity. The rest get 0 as third key, which leaves their order to the base keys.
            // Rarity 6 with the plus gives 0, 1, -6, one of rarity 5 that can evolve 1, 0, -5, any
            // other 1, 1, 0.
            keys.add({first(c.isRarityPlus), first(canEvolve),
                      c.isRarityPlus || canEvolve ? -c.rarity : 0});
        };
    case SORT_ORDER_SKILL:
        return [extra = MstExtraSkillUpCharacterModel::getCharacterIdAndSkillIdHasExtraSkill()](
                   const Character& c, Keys& keys) {
            const auto found = extra.find(c.characterId);
            const int extraId = found == extra.end() ? 0 : found->second;
            // The smaller of the two skill ids counts if there is an extra one: 300 beside a base
            // of 500 gives 300, beside a base of 200 it gives 200. Characters without a base
            // ability come last.
            keys.add({first(c.baseAbilityId != 0),
                      extraId >= 1 && extraId <= c.baseAbilityId ? extraId : c.baseAbilityId});
        };
    case SORT_ORDER_SUPPORT:
        // Only the pointer is captured, so the supported character must live until the sort is
        // over.
        return [supported = context.supported](const Character& c, Keys& keys) {
            // The higher support state comes first, then the higher level of the first support
            // skill. Without support skills the level counts as 0.
            keys.add({-getSupportState(c, supported),
                      c.supportSkills.empty() ? 0 : -c.supportSkills.front().level});
        };
    case SORT_ORDER_SPECIAL: return boostKeys(context.boosts);
    case SORT_ORDER_COOP_EVENT_LEVEL:
        return [hero = context.heroId](const Character& c, Keys& keys) {
            // The hero leads whatever his level. A heroId of 0 means that there is none, so it
            // must not match a character.
            keys.add({first(hero && c.userCharacterId == hero), -c.level});
        };
    case SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER:
    case SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER:
    case SORT_ORDER_AR_COMBAT_POWER:
        return [rules = getRulesOfOrder(order, context.isOnTrail)](const Character& c, Keys& keys) {
            keys.add({-rules.getCombatPower(c)});
        };
    default: return {};
    }
}

// The keys are worked out once for each character and not in every comparison, as some of them
// need lookups. Entries from count on aren't touched.
void sortFirst(LiteCharacterList& characters, size_t count, int sortOrder,
               const SortContext& context) {
    const auto order = std::ranges::find(kOrders, sortOrder,
                                         [](const auto& candidate) { return candidate.order; });
    if (order == std::end(kOrders)) {
        // Leaves before any character has been moved out of the list.
        return;
    }
    const AddKeys add = order->add ? order->add : keysInContext(sortOrder, context);
    std::vector<std::pair<Keys, std::shared_ptr<const Character>>> sorted(count);
    for (size_t index = 0; index < count; ++index) {
        auto& [keys, character] = sorted[index];
        // From here until the last loop the list holds empty pointers in its first count places,
        // so there must be no early return in between.
        character = std::move(characters[index]);
        add(*character, keys);
        if (order->hasBaseKeys) {
            addBaseKeys(*character, keys);
        }
    }
    // Compares the keys alone; comparing whole pairs would let the addresses of the characters
    // decide between equals.
    std::ranges::stable_sort(sorted,
                             [](const auto& a, const auto& b) { return a.first < b.first; });
    for (size_t index = 0; index < count; ++index) {
        characters[index] = std::move(sorted[index].second);
    }
}

}  // namespace

ArenaRules getRulesOfOrder(int sortOrder, bool isOnTrail) {
    switch (sortOrder) {
    case SORT_ORDER_ZUROVEZ_ERARO_COMBAT_POWER: return getArenaRules(ArenaKind::Attack, isOnTrail);
    case SORT_ORDER_ZUROVEZ_ERARO_GP_COMBAT_POWER:
        return getArenaRules(ArenaKind::GrandParty, isOnTrail);
    case SORT_ORDER_AR_COMBAT_POWER: return getArenaRules(ArenaKind::AssaultRumble, isOnTrail);
    default: return {};
    }
}

void sortCharacters(LiteCharacterList& characters, int sortOrder, const SortContext& context) {
    sortFirst(characters, characters.size(), sortOrder, context);
}

size_t filterAndSortCharacters(LiteCharacterList& characters, const SortFilterCondition& condition,
                               bool hasArenaFilters, const SortContext& context) {
    const CharacterFilter filter(condition, hasArenaFilters);
    // The partition returns the part that doesn't match. If 4 of 10 characters match, others has 6
    // and the count is 4. It has to be stable, because the characters behind keep their order, and
    // so do those in front when the sort order is unknown.
    const auto others = std::ranges::stable_partition(
        characters, [&filter](const auto& character) { return filter.matches(*character); });
    const size_t count = characters.size() - others.size();
    sortFirst(characters, count, condition.sortOrder, context);
    return count;
}

std::string getSortOrderLabelFileName(int sortOrder) {
    for (const auto& order : kOrders) {
        if (order.order == sortOrder) {
            return order.image;
        }
    }
    return "";
}
