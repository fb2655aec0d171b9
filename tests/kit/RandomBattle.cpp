#include "tests/kit/RandomBattle.h"

#include <gtest/gtest.h>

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
#include "framework/json/JsonTree.h"
#include "tests/kit/BattleTroubles.h"
#include "tests/kit/RandomQuest.h"

namespace Quest {
namespace {

constexpr int kMostTicks = 60'000;
constexpr int kMostTurns = 25;
constexpr int kMostStateTurns = 99;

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
    madeUp.read(JsonTree(randomQuest(dice)));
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

}  // namespace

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
    std::pair<int, DirectorState> leftAt;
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
        // Who leaves it each time goes on once he is back.
        const std::pair moment(running, run->logic->mainState());
        if (comesBack && (interruptions < 100 ? interrupting.happens(interruptions)
                                              : std::exchange(leftAt, moment) != moment)) {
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
