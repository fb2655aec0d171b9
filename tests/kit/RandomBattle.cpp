#include "tests/kit/RandomBattle.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/Packing.h"
#include "battle/effects/GameOver.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/rules/Counters.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "engine/Object.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/BattleTroubles.h"

namespace Quest {
namespace {

using rizud::alt_json::JsonMember;

constexpr int kMostTicks = 60'000;
constexpr int kMostTurns = 25;
constexpr int kMostStateTurns = 99;

// Characters of the made-up resources.
constexpr int kFirstAlly = 1;
constexpr int kFirstEnemy = 101;

class Dice {
public:
    explicit Dice(uint32_t seed) : m_engine(seed) {}

    int roll(int least, int most) {
        return least + static_cast<int>(m_engine() % static_cast<uint32_t>(most - least + 1));
    }
    bool happens(int percent) { return roll(1, 100) <= percent; }

private:
    std::mt19937 m_engine;
};

// What a skill does: of any type, with the words that most of them read. Some hold the effects of
// another one, as a text.
std::string effects(Dice& dice, bool areInner = false) {
    // Changes of form, which would be rare else.
    constexpr int kForms[]{100, 124, 131, 134, 144, 167};
    std::ostringstream text;
    const int count = dice.roll(1, 3);
    for (int i = 0; i < count; ++i) {
        text << (i ? "," : "") << R"({"type":)"
             << (dice.happens(10) ? kForms[dice.roll(0, 5)] : dice.roll(1, 285)) << R"(,"turn":)"
             << dice.roll(0, 4);
        if (dice.happens(80)) {
            text << R"(,"coefficient":)" << dice.roll(0, 30) / 10.0 << R"(,"value":)"
                 << dice.roll(0, 900) << R"(,"count":)" << dice.roll(0, 4);
        }
        if (dice.happens(40)) {
            text << R"(,"from":[1,2,95],"to":[2,200],"slots":[1,95],"rates":[30,20],"rate":0.5,)"
                 << R"("badstates":[14,7],"goodstates":[5,8],"reduce_hp_percent":0.2,)"
                 << R"("remain_hp_percent":0.5,"percent_coefficient":0.3)";
        }
        if (dice.happens(40)) {
            constexpr const char* kPlaces[] = {"single", "front", "back", "random", "self"};
            text << R"(,"location":")" << kPlaces[dice.roll(0, 4)] << '"';
        }
        if (dice.happens(10)) {
            text << R"(,"select":)" << dice.roll(1, 2);
        }
        if (dice.happens(20)) {
            text << R"(,"trademarks":[1,2,3])";
        }
        if (!areInner && dice.happens(30)) {
            // As often as all others: most skills within skills stand there.
            constexpr const char* kLists[] = {
                "effects1",    "effects2",      "abnormal_effects",   "start_effects",
                "end_effects", "after_effects", "obliterate_effects", "disadvantage_effects"};
            const char* const name = dice.happens(50) ? "effects" : kLists[dice.roll(0, 7)];
            text << "," << JsonMember(name, "[" + effects(dice, true) + "]").text;
        }
        text << "}";
    }
    return text.str();
}

std::string behaviours(Dice& dice) {
    std::ostringstream text;
    const int count = dice.happens(50) ? dice.roll(1, 3) : 0;
    for (int i = 0; i < count; ++i) {
        constexpr int kTriggers[] = {0, 0, 1, 3, 4, 5};
        // All but redirects.
        constexpr int kActs[] = {1, 2, 2, 2, 3, 4, 5, 6, 8};
        const int act = kActs[dice.roll(0, 8)];
        text << (i ? "," : "") << R"({"trigger":{"type":)" << kTriggers[dice.roll(0, 5)]
             << R"(,"trigger_skill_type":[1,2,8]},"conditions":[],"count":)" << dice.roll(1, 3)
             << R"(,"act_finish":)" << (dice.happens(30) ? "true" : "false")
             << R"(,"acts":[{"behavior_type":)" << act << R"(,"coefficient":1.5)"
             << (act == 2 ? R"(,"effects":[)" + effects(dice) + "]" : "") << "}]}";
    }
    return text.str();
}

// A skill that works by itself, with the words that most of them read.
std::string passive(Dice& dice, int lastType) {
    std::ostringstream text;
    const auto share = [&dice] { return dice.roll(0, 20) / 10.0; };
    // What captains do by themselves.
    constexpr int kActions[]{48, 52, 53, 55, 64, 89};
    text << R"({"effects":[)";
    const int count = dice.roll(1, 3);
    for (int i = 0; i < count; ++i) {
        const bool isAction = lastType > 100 && dice.happens(40);
        text << (i ? "," : "") << R"({"type":)"
             << (isAction ? kActions[dice.roll(0, 5)] : dice.roll(1, lastType))
             << R"(,"stealth_turn":1,"combine_turn":2)";
        if (dice.happens(80)) {
            text << R"(,"coefficient":)" << share();
        }
        if (dice.happens(50)) {
            text << R"(,"value":)" << dice.roll(0, 300) << R"(,"turn":)" << dice.roll(0, 3);
        }
        if (dice.happens(50)) {
            text << R"(,"rate":)" << share() << R"(,"count":)" << dice.roll(0, 5)
                 << R"(,"rates":[1,1.2,1.5,2,2.5,3],"values":[1,2,3,4,5,6],"from":[1,2,95],)"
                 << R"("to":[101],"slots":[1,2,95],"tap_timing":)" << dice.roll(0, 9)
                 << R"(,"badstates":[5,7,14],"target_abnormal_types":[1,5,7,13],"wave_count":)"
                 << dice.roll(0, 2) << R"(,"skill_type":)" << dice.roll(1, 200)
                 << R"(,"cooling_turn":1,"max_gear_count":2,)"
                 << R"("max_renko_count":2,"reduce_hp_percent":0.1,"character_types":[1,2,3])";
        }
        if (dice.happens(40)) {
            const char* const name = dice.happens(80) ? "effects" : "replace_effect";
            text << "," << JsonMember(name, "[" + effects(dice, true) + "]").text
                 << R"(,"condition_type":)" << dice.roll(0, 4);
        }
        if (dice.happens(30)) {
            text << R"(,"trademarks":[1,3],"greater_than":0.3)";
        }
        text << "}";
    }
    text << R"(],"conditions":[)";
    if (dice.happens(40)) {
        text << R"({"type":)" << dice.roll(1, 39)
             << R"(,"greater_than":0.2,"turn":1,"min":1,"max":6,"trademarks":[1]})";
    }
    text << "]}";
    return text.str();
}

std::string passives(Dice& dice, bool isCaptain) {
    constexpr struct {
        const char* name;
        int lastType;
    } kSkills[]{{"leader_skill", 112},     {"member_skill_1", 29},    {"member_skill_2", 29},
                {"potential_skill_1", 23}, {"potential_skill_2", 23}, {"potential_skill_3", 23}};
    std::ostringstream text;
    text << R"(,"leader_skill_active":)" << (isCaptain ? "true" : "false")
         << R"(,"member_skill_active":true)";
    for (const auto& [name, lastType] : kSkills) {
        if (dice.happens(50)) {
            text << ",\"" << name << "\":" << passive(dice, lastType);
        }
    }
    if (dice.happens(30)) {
        text << R"(,"support_character":{"unique_id":50,"character_id":50,"attack_damage":100,)"
             << R"("health":100,"support_skill":)" << passive(dice, 10) << "}";
    }
    return text.str();
}

// What only some characters can, mostly without conditions: all kinds are to come up.
std::string specials(Dice& dice) {
    constexpr const char* kSkills[]{
        "last_tap_skill", "super_cooperation",      "rush_attack",
        "versus_skill",   "exceed_trademark_skill", "exceed_character_type_skill",
        "change_skill",   "super_cooperation_boost"};
    constexpr const char* kConditions[]{
        "", R"({"type":1,"value":5})",
        R"({"type":6,"trademarks":[1,2,3],"target_self":1,"min":2})"};
    std::ostringstream text;
    for (const char* const name : kSkills) {
        if (!dice.happens(25)) {
            continue;
        }
        text << ",\"" << name << R"(":{"name":"Special","level":1,"config":[{"tap_count":)"
             << dice.roll(0, 4) << R"(,"consumed_hp_value":)" << dice.roll(0, 200)
             << R"(,"start_message":"Go","gauge_max":5}],"conditions":[)"
             << kConditions[dice.roll(0, 2)] << R"(],"effects":[)" << effects(dice);
        if (dice.happens(50)) {
            // Their own effects, which other skills don't have.
            text << R"(,{"type":)" << dice.roll(1, 12) << R"(,"coefficient":1.5,"value":40})";
        }
        text << "]}";
    }
    text << R"(,"change_skill_active":true)";
    return text.str();
}

std::string cooperations(Dice& dice) {
    std::ostringstream text;
    text << R"("cooperations":[)";
    if (dice.happens(40)) {
        const int first = dice.roll(1, 5);
        text << R"({"id":1,"name":"Together","member":[)" << first << "," << first + 1
             << R"(],"conditions":[],"effects":[)" << effects(dice) << "]}";
    }
    text << "],";
    return text.str();
}

std::string party(Dice& dice, bool isAllies) {
    std::ostringstream text;
    const int count = dice.happens(30) ? 6 : dice.roll(1, 6);
    for (int i = 0; i < count; ++i) {
        const int row = i % 3 + 1;
        const int id = (isAllies ? 1 : 11) + i;
        text << (i ? "," : "") << R"({"unique_id":)" << id << R"(,"character_id":)"
             << (isAllies ? kFirstAlly : kFirstEnemy) + i << R"(,"motion_ssd_prefix":"motion")"
             << R"(,"column":)" << i / 3 + 1 << R"(,"row":)" << row << R"(,"x":)"
             << (isAllies ? 90 : 230) << R"(,"y":)" << 230 + 30 * row << R"(,"attribute":)"
             << dice.roll(1, 5) << R"(,"character_type":)" << dice.roll(1, 8) << R"(,"health":)"
             << (isAllies ? dice.roll(300, 3000) : dice.roll(1, 9000)) << R"(,"attack_damage":)"
             << (isAllies ? dice.roll(1, 1500) : dice.roll(1, 900)) << R"(,"defense":)"
             << dice.roll(0, 300) << R"(,"scale":1,"movement_speed":20,"ai":{"attack_interval":)"
             << dice.roll(1, 4) << R"(,"start_at":)" << dice.roll(0, 4) << R"(,"behaviors":[)"
             << (isAllies ? "" : behaviours(dice)) << "]}";
        if (!isAllies && dice.happens(20)) {
            text << R"(,"initial_ability":{"effects":[)" << effects(dice) << "]}";
        }
        if (isAllies) {
            text << R"(,"ability_id":1,"ability":{"start_at":0,"is_action_skill":)"
                 << (dice.happens(20) ? "true" : "false") << R"(,"conditions":[],"interval":)"
                 << dice.roll(1, 5) << R"(,"effects":[)" << effects(dice) << "]}"
                 << passives(dice, row == 1) << specials(dice);
        }
        text << "}";
    }
    return text.str();
}

std::string quest(Dice& dice) {
    std::ostringstream text;
    text << "{" << cooperations(dice) << R"("allies":[)" << party(dice, true) << R"(],"enemies":[)";
    const int waves = dice.roll(1, 3);
    for (int i = 0; i < waves; ++i) {
        text << (i ? "," : "") << R"({"characters":[)" << party(dice, false) << "]}";
    }
    text << R"(],"chance_slot_rate":[)";
    constexpr int kSlots[] = {0, 1, 2, 3, 4, 5, 90, 93, 95, 96, 99};
    for (const int slot : kSlots) {
        text << (slot ? "," : "") << R"({"type":)" << slot << R"(,"frequency":)" << dice.roll(0, 9)
             << "}";
    }
    text << "]";
    if (dice.happens(30)) {
        text << R"(,"ship":{"skill":)" << passive(dice, 112) << "}";
    }
    text << "}";
    return text.str();
}

// Characters give and lose all kinds of states, as skills would do it.
void meddle(Dice& dice, BattleRun& run) {
    Battle& battle = *run.battle;
    Outcome outcome;
    for (int i = dice.roll(0, 4); i > 0; --i) {
        const bool isAlly = dice.happens(60);
        Party& side = isAlly ? battle.field.allies : battle.field.enemies;
        Actor* const user = side.at(dice.roll(0, 5));
        if (!user || !user->isStanding()) {
            continue;
        }
        user->versusSkill.add(static_cast<float>(dice.roll(0, 9)));
        const std::string share = std::to_string(dice.roll(-1, 30) / 10.0);
        const SkillEffect effect{
            dice.roll(0, 290), "",
            Arguments(Arguments::Texts{{"turn", std::to_string(dice.roll(0, 5))},
                                       {"coefficient", share},
                                       {"percent_coefficient", share},
                                       {"value", std::to_string(dice.roll(0, 500))},
                                       {"count", std::to_string(dice.roll(0, 3))},
                                       {"slots", "[1,95]"},
                                       {"from", "[1,2]"},
                                       {"to", "[95,200]"},
                                       {"rates", "[30,20]"},
                                       {"badstates", "[14,7]"},
                                       {"trademarks", dice.happens(30) ? "[1,4]" : "[]"}})};
        setState(battle, *user, effect, outcome);
        const auto counter = static_cast<Counter>(dice.roll(0, 19));
        // Only an enemy's skill blows somebody off the field.
        if (const int turns = dice.roll(0, 2); counter != Counter::Blow) {
            hinder(battle, *user, counter, turns, outcome);
        }
        if (dice.happens(10)) {
            cure(battle, Team::Allies, Team::Allies, outcome);
        }
    }
    run.logic->show(outcome);
}

std::string faultOf(const Battle& battle) {
    const TeamStatus& status = battle.field.status;
    const int64_t most = std::max(status.totalMaxHp + status.hpExtra, status.teamHpBefore);
    if (status.teamHp < 0 || status.teamHp > most) {
        return "the party's health is " + std::to_string(status.teamHp) + " of " +
               std::to_string(status.totalMaxHp);
    }
    const Actor* const strange = battle.field.enemies.find([](const Actor& enemy) {
        return enemy.parameter.health < 0 || enemy.parameter.health > enemy.parameter.maxHealth;
    });
    if (strange) {
        return "an enemy's health is " + std::to_string(strange->parameter.health) + " of " +
               std::to_string(strange->parameter.maxHealth);
    }
    for (const AbnormalState& state : status.states) {
        if (state.left() > kMostStateTurns) {
            return "state " + std::to_string(static_cast<int>(state.abnormalState)) + " lasts " +
                   std::to_string(state.left()) + " turns";
        }
    }
    return {};
}

void prepare(Battle& battle, Dice& dice, const std::string& answer) {
    QuestData madeUp;
    madeUp.read(JsonTree(quest(dice)));
    if (answer.empty()) {
        battle.quest = madeUp;
    } else {
        battle.quest.read(JsonTree(answer));
        if (battle.quest.allyDeck.members.empty()) {
            battle.quest.allyDeck = madeUp.allyDeck;
        }
    }
    battle.quest.turnLimit = kMostTurns;
}

// The player has left the game and comes back.
std::unique_ptr<BattleRun> resumed(const BattleSave& save, std::string& fault) {
    auto run = std::make_unique<BattleRun>();
    resumeBattle(*run->battle, save);
    run->resumed = std::make_unique<BattleSave>(save);
    run->isKept = true;
    run->logic->start();
    for (int i = 0; i < kMostTicks && run->resumed; ++i) {
        run->tick();
    }
    if (run->resumed) {
        fault = "the resumed battle doesn't begin";
    }
    return run;
}

// The save that the battle has made in this tick.
std::optional<BattleSave> takeSave() {
    std::optional<BattleSave> save = loadKeptBattle();
    if (save) {
        forgetKeptBattle();
    }
    return save;
}

// What the player does next: at times he uses a skill first.
void tapNext(BattleRun& run, Dice& dice) {
    // Captains can do more than others.
    Actor* const user = run.battle->field.allies.at(dice.happens(40) ? 0 : dice.roll(0, 5));
    // As a chip allows it.
    const auto waits = [&run](const Actor& ally) {
        return run.logic->mayPlayerAct() && ally.status.tapOrder < 0 && canTap(*run.battle, ally);
    };
    if (user && dice.happens(25) && run.battle->allStopped(Team::Allies) && waits(*user) &&
        (run.taps->specialAction(*user) || run.taps->skill(*user))) {
        return;
    }
    if (Actor* const ally = run.battle->field.allies.find(waits)) {
        run.taps->attack(*ally);
    } else if (Actor* const attacking = run.battle->taps.currentAttacker.get();
               attacking && !run.battle->taps.isFinalTapMade) {
        run.taps->lastTap(*attacking, nullptr);
    }
}

}  // namespace
}  // namespace Quest

// What every ally does, and whom the director waits for.
static std::string whyStill(const Quest::BattleRun& run) {
    std::ostringstream text;
    for (int wait = 0; wait < static_cast<int>(Quest::Wait::Count); ++wait) {
        if (run.waits->any({static_cast<Quest::Wait>(wait)})) {
            text << ", waits for " << wait;
        }
    }
    run.battle->field.allies.each([&](const Quest::Actor& ally) {
        const auto* character = run.elements->character(ally);
        text << ", ally " << ally.originalSlotIndex << " in motion "
             << static_cast<int>(ally.motion) << " and state "
             << static_cast<int>(ally.status.actionState)
             << (ally.status.actedThisTurn ? " has acted" : "")
             << (character && character->isIdle() ? "" : " is busy")
             << (Quest::canTap(*run.battle, ally) ? "" : " can't") << " tap "
             << ally.status.tapOrder;
    });
    run.battle->field.enemies.each([&](const Quest::Actor& enemy) {
        text << ", enemy " << enemy.originalSlotIndex << " with " << enemy.parameter.health
             << " in motion " << static_cast<int>(enemy.motion) << " and state "
             << static_cast<int>(enemy.status.actionState);
    });
    const Quest::TapTurn& taps = run.battle->taps;
    text << ", " << taps.alliesAttackIndex << " of " << taps.alliesAttacks.size() << " taps, "
         << taps.inputLockTicks;
    return text.str();
}

BattleAnimations::BattleAnimations() {
    for (int place = 0; place < Quest::Party::PLACES; ++place) {
        for (const int character : {Quest::kFirstAlly + place, Quest::kFirstEnemy + place}) {
            m_fighters.add(RESOURCE_CHARACTERS, character);
            m_fighters.add(RESOURCE_CHARACTER_SKILL, character);
        }
    }
    EXPECT_TRUE(m_fighters.loadNow());
}

RandomBattle::RandomBattle(uint32_t seed, const std::string& answer, int interruptions,
                           Quest::BattleWatcher* watcher) {
    using namespace Quest;
    Dice dice(seed);
    Dice interrupting(seed);
    Dice tapping(seed);
    auto run = std::make_unique<BattleRun>();
    prepare(*run->battle, dice, answer);
    run->battle->random = BattleRandom(seed);
    run->isKept = true;
    if (watcher) {
        watcher->begin(*run);
    }
    run->logic->start();
    const bool isAutoPlay = dice.happens(30);
    run->autoTap->setAutoPlay(isAutoPlay);
    const int ticksBetweenTaps = dice.roll(1, 40);
    int turn = 0;
    DirectorState stateBefore = DirectorState::Initialized;
    // Whoever comes back to a moment finds the same numbers and the same target there. A battle
    // doesn't remember the cursor.
    const auto beginAnew = [&run, seed] {
        const auto turn = static_cast<uint32_t>(run->battle->progress.battleTurns);
        run->battle->random = BattleRandom(seed + turn);
        moveCursor(*run->battle, run->battle->field.enemies.find(&Actor::isStanding));
    };
    SlowSights sights(seed + 1000 * static_cast<uint32_t>(interruptions));
    Lasting lasting;
    // Who has tapped so many lets the turn end.
    int tapsOfTurn = 0;
    int movies = 0;
    int ticksOfTurn = 0;
    int ticksAtRest = 0;
    for (; ticks < kMostTicks && !run->logic->isOver() && fault.empty(); ++ticks) {
        const DirectorState state = run->logic->state();
        const int running = run->battle->progress.battleTurns;
        const bool isNewState = std::exchange(stateBefore, state) != state;
        if (isNewState || state == DirectorState::PlayerTurnStart) {
            beginAnew();
        }
        if (state == DirectorState::PlayerTurn) {
            if (std::exchange(turn, running) != running) {
                ticksOfTurn = ticksAtRest = 0;
                tapping = Dice(seed + static_cast<uint32_t>(running));
                tapsOfTurn = tapping.happens(30) ? tapping.roll(1, 6) : 99;
                meddle(dice, *run);
            }
            // He watches skills to their end before he goes on.
            const auto isWatching = [&run] {
                return run->logic->isBusy() && run->battle->taps.attackCount == 0;
            };
            // Somebody runs back, and the turn ends when nobody else is tapped until he is home.
            const auto isLastMoment = [&run] {
                const Actor* const striking = run->battle->taps.currentAttacker.get();
                return striking && judge(*striking) == Timing::Impossible;
            };
            const auto isAtRest = [&run](const Actor& actor) {
                const auto* const character = run->elements->character(actor);
                return !character || character->isIdle();
            };
            // How long a blow shakes those whom it has hit is nothing that it remembers, either,
            // nor that slots spin, which he waits for.
            ticksAtRest = run->logic->mayPlayerAct() && run->battle->field.allies.all(isAtRest) &&
                                  run->battle->field.enemies.all(isAtRest)
                              ? ticksAtRest + 1
                              : 0;
            // A revival ends automatic play.
            if (isWatching()) {
                ticksOfTurn = 0;
            } else if (!run->autoTap->isAutoPlay() && (ticksOfTurn > 0 || ticksAtRest > 1) &&
                       (ticksOfTurn++ % ticksBetweenTaps == 0 || isLastMoment())) {
                const bool mayGoOn = run->battle->taps.attackCount < tapsOfTurn;
                // An interrupted turn may go on for a single moment, which nobody meets on purpose.
                if (mayGoOn && !isNewState) {
                    tapNext(*run, tapping);
                }
            }
            // Whoever comes back to a skill with a movie finds the same numbers.
            if (isWatching()) {
                beginAnew();
            }
        }
        run->tick();
        engine::drainAutoreleasePool();
        if (watcher) {
            watcher->tick(*run);
        }
        fault = fault.empty() ? faultOf(*run->battle) : fault;
        fault = fault.empty() ? lasting.fault(*run) : fault;
        sights.tick(*run);
        const std::optional<BattleSave> save = takeSave();
        const bool isMovie = save && save->marks.resumeFlag;
        // With the first tap a turn is spent, whatever would have come of it.
        const bool comesBack = isMovie
                                   ? !save->marks.firstAttackRequested
                                   : save && run->logic->mainState() != DirectorState::PlayerTurn;
        if (comesBack && interrupting.happens(interruptions)) {
            interruptedTurn = running;
            const bool wasAutoPlay = run->autoTap->isAutoPlay();
            sights.stop();
            run = resumed(*save, fault);
            run->autoTap->setAutoPlay(wasAutoPlay);
            stateBefore = DirectorState::Initialized;
        }
        if (isMovie) {
            tapping = Dice(seed + static_cast<uint32_t>(running + 100 * ++movies));
        }
    }
    if (fault.empty() && !run->logic->isOver()) {
        fault = "stands still in state " + std::to_string(static_cast<int>(run->logic->state())) +
                whyStill(*run);
    }
    isWon = run->logic->isCleared();
    turns = run->battle->progress.battleTurns;
    damage = run->battle->progress.damage;
}
