/*
 * Keeps score for a quest's missions while it is played, and settles them at the end. The count
 * functions leave numbers and flags in those missions that ask for them; judgeMissions then finds
 * the mission's type in kKinds and stores what its judge returns. Some judges read these counters,
 * others the battle's own totals, drops or crew, so the counting has to be over before the
 * judging. A combined mission has a set of arguments for each part, and argsOf picks the right
 * one, so that the counters needn't know whether a task stands alone or is a part.
 */
#include "battle/rules/Missions.h"

#include <algorithm>
#include <numeric>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/MissionCrew.h"
#include "battle/rules/States.h"
#include "data/character/CharacterGroups.h"

namespace Quest {
namespace {

// How a kind of mission is judged. One that is made of several names each by its "part".
struct Kind {
    const char* mission;
    // Null for a kind that can't be a part of a combined mission.
    const char* part;
    // Gives 0 for not done. Other results may be a plain 1 or an amount, such as the number of
    // skills used, so they are to be compared with 0 and not with 1.
    int (*judge)(const Battle& battle, const Mission& mission, const Arguments& args);
};

constexpr const char* kCombined = "Mission::Quest::Multi";

// What the mission asks for in this respect; null when it doesn't.
const Arguments* argsOf(const Mission& mission, const char* type, const char* part) {
    // The pointer leads into the mission itself and holds only as long as its contents aren't
    // replaced.
    if (mission.type == type) {
        return &mission.contents.args;
    }
    const auto found = mission.contents.groupArgs.find(part);
    return mission.type == kCombined && found != mission.contents.groupArgs.end() ? &found->second
                                                                                  : nullptr;
}

// Visits the missions that ask for this, alone or as a part, each with the arguments that fit. The
// mission can be changed by the visitor, which is how the counters get into it.
template <class Visit>
void eachOf(Battle& battle, const char* type, const char* part, const Visit& visit) {
    for (Mission& mission : battle.quest.missions) {
        if (const Arguments* args = argsOf(mission, type, part)) {
            visit(mission, *args);
        }
    }
}

// Ids of skills go before ids of groups; with neither, all uses count. If skill 10 was used twice
// and skill 11 three times, "skill_ids" of [10, 12] gives 2, as 12 has no entry, and no ids at all
// give 5.
int skillUses(const Battle& battle, const Arguments& args) {
    const TeamStatus& party = battle.field.status;
    const bool isByGroup = !args.has("skill_ids") && args.has("character_group_ids");
    const std::map<int, int>& uses = isByGroup ? party.skillUseCountsByGroup : party.skillUseCounts;
    int sum = 0;
    if (isByGroup || args.has("skill_ids")) {
        for (const int id : args.integers(isByGroup ? "character_group_ids" : "skill_ids")) {
            const auto found = uses.find(id);
            sum += found == uses.end() ? 0 : found->second;
        }
    } else {
        for (const auto& [id, count] : uses) {
            sum += count;
        }
    }
    return sum;
}

// The flag gives the direction, and the asked number itself passes both ways: with 50 asked, 50 is
// enough as a minimum and still allowed as a maximum.
bool reaches(const Arguments& args, int64_t combos) {
    const int64_t asked = args.integer("combo");
    return args.integer("is_greater_than_or_equal_to") != 0 ? combos >= asked : combos <= asked;
}

int comboResult(const Battle& battle, const Mission& mission, const Arguments& args) {
    if (!args.has("combo") || !args.has("is_greater_than_or_equal_to")) {
        return 0;
    }
    // The widest span that is named decides. For the battle and for waves the totals are compared
    // here; for turns countMissionTurn has already compared them, since it sees each turn as it
    // ends.
    return args.has("battle")  ? reaches(args, battle.progress.combos)
           : args.has("waves") ? reaches(args, mission.comboCountInTargetWaves)
           : args.has("turn")  ? mission.comboInTargetTurnsCleared
                               : 0;
}

int damageResult(const Battle& battle, const Mission& mission, const Arguments& args) {
    const int64_t asked = args.integer("damage");
    // Damage is only ever asked as a minimum, so there is no flag for the direction. Without a
    // span the mission isn't done.
    return !args.has("damage")  ? 0
           : args.has("battle") ? battle.progress.damage >= asked
           : args.has("waves")  ? mission.damageAmountInTargetWaves >= asked
           : args.has("turn")   ? mission.damageInTargetTurnsCleared
                                : 0;
}

// Gives the number of drops and not just whether there were some: characters 5, 5 and 7 dropped,
// with 5 and 7 asked, make 3.
int droppedCharacters(const Battle& battle, const Mission&, const Arguments& args) {
    int sum = 0;
    for (const int id : args.integers("character_ids")) {
        sum += static_cast<int>(std::ranges::count(battle.quest.drops, id, &DropData::characterId));
    }
    return sum;
}

// Counts the drops themselves, whatever their quantity; money() adds up the quantities.
int moneyDrops(const Battle& battle, const Mission&, const Arguments&) {
    return static_cast<int>(std::ranges::count(battle.quest.drops, MONEY_DROP, &DropData::type));
}

// The money of the enemies in all waves and of the drops is summed first, and only then raised, so
// that each factor works on the whole. Factors multiply: 1000 with 1.5 and 2 becomes 3000. The
// fraction is cut off once, at the end.
int money(const Battle& battle, const Mission&, const Arguments&) {
    constexpr int kMoreMoney = 31;
    float sum = 0;
    for (const Wave& wave : battle.quest.waves) {
        for (const CharacterRecord& enemy : wave.characters) {
            sum += static_cast<float>(enemy.money);
        }
    }
    for (const DropData& drop : battle.quest.drops) {
        sum += drop.type == MONEY_DROP ? static_cast<float>(drop.quantity) : 0;
    }
    const auto raise = [&sum](const std::vector<SkillEffect>& effects) {
        for (const SkillEffect& effect : effects) {
            sum *= effect.type == kMoreMoney ? static_cast<float>(effect.args.number("coefficient"))
                                             : 1;
        }
    };
    battle.field.allies.each([&raise](const Actor& ally) {
        // Only allies with the captain's mark bring in their leader skill; the ship's skill is
        // added after them.
        if (ally.hasCaptainMark()) {
            raise(ally.leaderSkill.effects);
        }
    });
    raise(battle.quest.shipSkill.effects);
    return static_cast<int>(sum);
}

int shipDrops(const Battle& battle, const Mission&, const Arguments&) {
    return static_cast<int>(
        std::ranges::count(battle.quest.drops, "item_ship_enhance", &DropData::contentType));
}

// Declared ahead because the table names it, while its body searches the table.
int combinedResult(const Battle& battle, const Mission& mission, const Arguments& args);

// judgeMissions looks here by the mission's name, combinedResult by the part's. A kind needs its
// row to be judged at all, and a part's name to be usable in a combined mission. The combined kind
// has none, so it can't contain itself.
constexpr Kind kKinds[] = {
    {"Mission", nullptr, [](const Battle&, const Mission&, const Arguments&) { return 1; }},
    {"Mission::QuestDeck::Member", "member",
     [](const Battle& battle, const Mission&, const Arguments& args) {
         return static_cast<int>(isCrewAsAsked(battle, args));
     }},
    {"Mission::Quest::ClearTotal", nullptr,
     [](const Battle&, const Mission&, const Arguments&) { return 1; }},
    {"Mission::Quest::SkillTotal", "skill_total",
     [](const Battle& battle, const Mission&, const Arguments& args) {
         // The number of uses itself is the result, whereas the kind for one quest below compares
         // it with a count.
         return skillUses(battle, args);
     }},
    {"Mission::Quest::TurnLessThan", "turn_less_than",
     [](const Battle& battle, const Mission&, const Arguments& args) {
         // The limit itself still passes: with 5 asked, five turns are fine and six are too many.
         return static_cast<int>(args.integer("turn") >= battle.progress.battleTurns);
     }},
    {"Mission::Quest::TapLessThan", "tap_less_than",
     [](const Battle& battle, const Mission&, const Arguments& args) {
         return static_cast<int>(args.integer("tap") >= battle.progress.attacks);
     }},
    {"Mission::Quest::StrikeBySkill", "strike_by_skill",
     [](const Battle&, const Mission& mission, const Arguments&) {
         // Set by countMissionFall at the moment of the fall, since the battle doesn't tell
         // afterwards who was beaten by which skill.
         return mission.strikeBySkillCleared;
     }},
    {"Mission::Quest::Slot", "slot",
     [](const Battle&, const Mission& mission, const Arguments&) {
         return mission.slotMatchCleared;
     }},
    {"Mission::Quest::Combo", "combo", comboResult},
    {"Mission::Quest::Damage", "damage", damageResult},
    {"Mission::QuestDrop::CharacterTotal", nullptr, droppedCharacters},
    {"Mission::QuestDrop::MoneyTotal", nullptr, money},
    {"Mission::QuestDrop::MoneyEffectTotal", nullptr, moneyDrops},
    {"Mission::QuestDrop::ShipEnhanceTotal", nullptr, shipDrops},
    {kCombined, nullptr, combinedResult},
    {"Mission::Quest::SetAbnormalState", "set_abnormal_state",
     [](const Battle&, const Mission& mission, const Arguments&) {
         return mission.setAbnormalStateCleared;
     }},
    {"Mission::Quest::SkillTotalOneQuest", "skill_total_one_quest",
     [](const Battle& battle, const Mission&, const Arguments& args) {
         return static_cast<int>(skillUses(battle, args) >= args.integer("count"));
     }},
    {"Mission::Quest::NoDamageClear", "no_damage_clear",
     [](const Battle& battle, const Mission&, const Arguments&) {
         return static_cast<int>(battle.field.status.isUnharmed);
     }},
    {"Mission::Quest::OverDamageCount", "over_damage_count",
     [](const Battle&, const Mission& mission, const Arguments& args) {
         return static_cast<int>(mission.overDamageCount >= args.integer("count"));
     }},
    {"Mission::Quest::SpecificTapProhibition", "specific_tap_prohibition",
     [](const Battle&, const Mission& mission, const Arguments&) {
         // Fails as soon as countMissionTap has seen one prohibited tap.
         return static_cast<int>(mission.tapProhibitionCount == 0);
     }},
};

// All parts; one that nobody knows is never done.
int combinedResult(const Battle& battle, const Mission& mission, const Arguments&) {
    // Each part is judged with its own arguments, but on the counters of the one mission that
    // holds them all. Any result other than 0 counts as done. A combined mission without parts is
    // done, as nothing in it fails.
    return std::ranges::all_of(mission.contents.groupArgs, [&](const auto& part) {
        // Kinds without a part's name are passed over first, since a string mustn't be compared
        // with a null pointer.
        const auto* const kind = std::ranges::find_if(
            kKinds, [&part](const Kind& each) { return each.part && part.first == each.part; });
        return kind != std::end(kKinds) && kind->judge(battle, mission, part.second) != 0;
    });
}

// The last turns, as many as the mission looks at.
template <class Number>
int64_t sumOfTurns(std::vector<Number>& turns, Number value, int64_t window) {
    // One value comes in per call, so taking out one is enough to keep the window. With a window
    // of 3, the turns 10, 20 and 30 give 60; a following 40 drops the 10 and gives 90. Until the
    // window is full, the sum covers the turns there are.
    turns.push_back(value);
    if (static_cast<int64_t>(turns.size()) > window) {
        turns.erase(turns.begin());
    }
    // The start value makes the sum 64 bits wide even where the turns are kept as int.
    return std::accumulate(turns.begin(), turns.end(), int64_t{0});
}

}  // namespace

// One tap with a listed timing spoils the mission for good, so the count is set to 1 and not
// raised.
void countMissionTap(Battle& battle, Timing timing) {
    eachOf(battle, "Mission::Quest::SpecificTapProhibition", "specific_tap_prohibition",
           [timing](Mission& mission, const Arguments& args) {
               if (contains(args.integers("prohibition_taps"), static_cast<int>(timing))) {
                   mission.tapProhibitionCount = 1;
               }
           });
}

void countMissionAttack(Battle& battle, const Actor& target, int64_t damage) {
    const auto id = static_cast<int64_t>(target.parameter.userCharacterId);
    eachOf(battle, "Mission::Quest::OverDamageCount", "over_damage_count",
           [&](Mission& mission, const Arguments& args) {
               // Without "enemy_id" the default is the target's own id, so every target is meant.
               const bool isMeant = args.integer("enemy_id", id) == id;
               mission.overDamageCount += isMeant && damage >= args.integer("damage");
           });
}

// To be called once for each turn, while battle.taps still has that turn's combos and damage. A
// second call would add them to the waves again and take up another place in the window of turns.
void countMissionTurn(Battle& battle) {
    const int wave = battle.progress.wave;
    const int combos = battle.taps.comboCount;
    const int64_t damage = battle.taps.damage.total;
    eachOf(battle, "Mission::Quest::Combo", "combo", [&](Mission& mission, const Arguments& args) {
        const std::vector<int> waves = args.integers("waves");
        // A wave that isn't listed adds nothing: with waves [2, 3], 12 combos add 12 in wave 2 and
        // 0 in wave 1.
        mission.comboCountInTargetWaves +=
            combos * static_cast<int>(std::ranges::count(waves, wave));
        // Once reached, the goal stays reached, and no further turns are collected.
        if (args.has("turn") && mission.comboInTargetTurnsCleared == 0) {
            mission.comboInTargetTurnsCleared = reaches(
                args, sumOfTurns(mission.comboCountsInTargetTurns, combos, args.integer("turn")));
        }
    });
    eachOf(
        battle, "Mission::Quest::Damage", "damage", [&](Mission& mission, const Arguments& args) {
            const std::vector<int> waves = args.integers("waves");
            mission.damageAmountInTargetWaves += damage * std::ranges::count(waves, wave);
            // As for the combos, but always as a minimum: the damage of the last turns together
            // has to reach what is asked.
            if (args.has("turn") && mission.damageInTargetTurnsCleared == 0) {
                mission.damageInTargetTurnsCleared =
                    sumOfTurns(mission.damageAmountsInTargetTurns, damage, args.integer("turn")) >=
                    args.integer("damage");
            }
        });
}

// One enemy under one of the listed states is enough, and the mission keeps this even when the
// state ends later. Without "enemy_ids" any enemy will do.
void countMissionStates(Battle& battle) {
    eachOf(
        battle, "Mission::Quest::SetAbnormalState", "set_abnormal_state",
        [&battle](Mission& mission, const Arguments& args) {
            const std::vector<uint64_t> ids = args.ids("enemy_ids");
            const std::vector<int> states = args.integers("badstates");
            const Actor* const found = battle.field.enemies.find([&](const Actor& enemy) {
                return (!args.has("enemy_ids") || contains(ids, enemy.parameter.userCharacterId)) &&
                       std::ranges::any_of(states, [&](int state) {
                           // Numbers of 0 and below are no states to look for, and are sorted out
                           // before the cast.
                           return state > 0 &&
                                  suffersFrom(battle.field, enemy, static_cast<StateKind>(state));
                       });
            });
            mission.setAbnormalStateCleared |= found != nullptr;
        });
}

void countMissionFall(Battle& battle, const Actor& enemy, const Actor& user) {
    eachOf(battle, "Mission::Quest::StrikeBySkill", "strike_by_skill",
           [&](Mission& mission, const Arguments& args) {
               const CharacterParameter& fallen = enemy.parameter;
               // The character's id goes before the enemy's. A mission that names neither is never
               // fulfilled by a fall.
               const bool isMeant =
                   args.has("character_id")
                       ? args.integer("character_id") == fallen.characterId
                       : args.has("enemy_id") && args.integer("enemy_id") ==
                                                     static_cast<int64_t>(fallen.userCharacterId);
               // The user's group goes before the skill ids. A mission that names neither takes
               // any user, unlike with the fallen above.
               const bool isUser =
                   args.has("character_group_id")
                       ? CharacterGroups::isIdentical(
                             user.parameter.characterGroupId,
                             static_cast<int>(args.integer("character_group_id")))
                       : !args.has("skill_ids") ||
                             contains(args.integers("skill_ids"), user.skill.skillId);
               mission.strikeBySkillCleared |= isMeant && isUser;
           });
}

void countMissionSlots(Battle& battle) {
    std::vector<int> slots;
    battle.field.allies.each(
        [&slots](const Actor& ally) { slots.push_back(static_cast<int>(ally.status.chanceSlot)); });
    // std::includes needs both ranges sorted, so slotMatchProgress has to be in ascending order
    // too. It minds repeats: slots 3, 1, 1 become 1, 1, 3, which contain 1, 1 but not 3, 3.
    std::ranges::sort(slots);
    // True takes the mission off the list of pending ones: when it is fulfilled, or when its index
    // leads nowhere. The others stay and are looked at again at the next call.
    std::erase_if(battle.quest.pendingSlotMissions, [&](int index) {
        if (index < 0 || index >= static_cast<int>(battle.quest.missions.size())) {
            return true;
        }
        Mission& mission = battle.quest.missions[index];
        const Arguments* const args = argsOf(mission, "Mission::Quest::Slot", "slot");
        // Without "waves" every wave counts.
        const bool isWave =
            !args || !args->has("waves") || contains(args->integers("waves"), battle.progress.wave);
        if (!isWave || !std::ranges::includes(slots, mission.slotMatchProgress)) {
            return false;
        }
        mission.slotMatchCleared = 1;
        return true;
    });
}

void judgeMissions(Battle& battle) {
    for (Mission& mission : battle.quest.missions) {
        const auto* const kind = std::ranges::find_if(
            kKinds, [&mission](const Kind& each) { return mission.type == each.mission; });
        // A type without a row in the table counts as not cleared.
        mission.isCleared =
            kind == std::end(kKinds) ? 0 : kind->judge(battle, mission, mission.contents.args);
    }
}

}  // namespace Quest
