// A battle of twelve who strike each other all the time, in processor time. OpenGL's calls do
// nothing here. A tick is to stay below 0.5 ms, a frame below 4 ms.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <ctime>
#include <limits>
#include <string>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/effects/DamageNumber.h"
#include "battle/effects/DigitPictures.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "engine/gl/Renderer.h"
#include "framework/json/JsonTree.h"
#include "resources/HeldResources.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"

namespace {

using namespace Quest;

// Battles are built from JSON text, run without a player and measured on the processor clock of
// this thread, so waiting doesn't count. A Phone loads the resources and prepares the director;
// openBattle then makes a run with a fixed seed, hangs its elements into a running scene and
// starts it. From there the benchmarks that fight alternate the run's tick with the director's
// drawFrame. The director is shared by all of them, so each gives up its run first and resets the
// director after it.
double processorMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// Six members in two columns of three: i = 4 gets unique_id 5, column 2, row 2 and y 260, while x
// is the same for all. The text has no brackets around it, those come from openBattle. health goes
// in without quotes, so it must be a number.
std::string party(int characterId, int x, const std::string& health) {
    std::string text;
    for (int i = 0; i < 6; ++i) {
        text += (i ? "," : "") + ("{\"unique_id\":" + std::to_string(i + 1)) +
                ",\"character_id\":" + std::to_string(characterId) +
                ",\"column\":" + std::to_string(i / 3 + 1) +
                ",\"row\":" + std::to_string(i % 3 + 1) + ",\"x\":" + std::to_string(x) +
                ",\"y\":" + std::to_string(230 + 30 * (i % 3)) + ",\"health\":" + health +
                R"(,"scale":1,"attack_damage":50,"attribute":1,"character_type":1,"combo":1,)"
                R"("movement_speed":20,"tap_difficulty":"s","motion_ssd_prefix":"motion",)"
                R"("attack_destination":1,"ai":{"attack_interval":1,"start_at":1}})";
    }
    return text;
}

// The effects benchmark counts on these being twelve that can be shown at once.
constexpr StateKind kStates[]{
    StateKind::AttackUp,    StateKind::HealingUp,    StateKind::DamageCut,
    StateKind::Evasion,     StateKind::Blind,        StateKind::Guts,
    StateKind::EnemyPoison, StateKind::DefenseUp,    StateKind::EnemyAttackUp,
    StateKind::Berserk,     StateKind::EnemyEvasion, StateKind::EnemyDamageCut};

// The callers pass 9999 for states that outlast the measuring, and 0 to have none of them in
// force.
void setStates(TeamStatus& party, int turns) {
    for (const StateKind kind : kStates) {
        party.state(kind).abnormalState = kind;
        party.state(kind).turn = turns;
        party.state(kind).coefficient = 0.5;
    }
}

// What a battle needs around it: the made-up resources and a screen.
struct Phone {
    // Characters 1 and 2 are the ones openBattle gives to the allies and to the enemies, so
    // another id there needs its resources here too. They are loaded at once, before any battle
    // asks for them.
    Phone() {
        for (const int character : {1, 2}) {
            held.add(RESOURCE_CHARACTERS, character);
            held.add(RESOURCE_CHARACTER_SKILL, character);
        }
        held.loadNow();
        engine::Director::instance().reset();
        // A frame stands for a sixtieth of a second however long it really took; otherwise the
        // same seed would not give the same battle.
        engine::Director::instance().setFixedDelta(1.0f / 60);
        engine::GLView::instance().setFrameSize(640, 960);
    }

    MasterDatabases master;
    SampleResources resources;
    HeldResources held;
};

// With a billion of health against an attack_damage of 50 neither side falls while ticks are
// measured. Only the health of the enemies can be chosen, so that a small number lets the allies
// win.
std::unique_ptr<BattleRun> openBattle(const std::string& enemyHealth = "1000000000") {
    auto run = std::make_unique<BattleRun>();
    run->battle->quest.read(JsonTree("{\"allies\":[" + party(1, 90, "1000000000") +
                                     "],\"enemies\":[{\"characters\":[" +
                                     party(2, 230, enemyHealth) + "]}]}"));
    // Set before start(), so that the whole battle draws from this seed.
    run->battle->random = BattleRandom(1);
    engine::Scene* scene = engine::Scene::create();
    scene->addChild(&run->elements->node());
    engine::Director::instance().runScene(scene);
    run->logic->start();
    run->autoTap->setAutoPlay(true);
    return run;
}

// Both begin at the largest double, so the first measured time replaces them in std::min.
struct Length {
    double tick = std::numeric_limits<double>::max();
    double frame = std::numeric_limits<double>::max();
};

// One seed gives one battle, so it is fought several times, and the quickest run of each tick
// counts: whatever else the machine does holds up another one each time.
void fightOfTwelve(benchmark::State& state) {
    constexpr int kTicks = 20000;
    const Phone phone;
    engine::Director& director = engine::Director::instance();
    // One entry for each tick, kept across the rounds: entry 500 is the same moment of the same
    // battle each time, which is why its times may be compared.
    std::vector<Length> lengths(kTicks);
    double opening = std::numeric_limits<double>::max();
    int turns = 0;
    for (auto _ : state) {
        const double beforeOpening = processorMilliseconds();
        auto run = openBattle();
        director.drawFrame();
        // Opening includes the first frame, not only the building of the run.
        opening = std::min(opening, processorMilliseconds() - beforeOpening);
        TeamStatus& status = run->battle->field.status;
        setStates(status, 9999);
        // All blows are to be seen.
        status.state(StateKind::Evasion).turn = status.state(StateKind::EnemyEvasion).turn = 0;
        // All animations have been read once.
        for (int i = 0; i < 2000; ++i) {
            // These ticks are part of the battle but of no measurement. They must be the same
            // number in every round, or the entries of lengths would no longer match.
            run->tick();
            director.drawFrame();
        }
        for (Length& length : lengths) {
            const double start = processorMilliseconds();
            run->tick();
            length.tick = std::min(length.tick, processorMilliseconds() - start);
            director.drawFrame();
            // Counted from the same start as the tick, so a frame's length contains its tick.
            length.frame = std::min(length.frame, processorMilliseconds() - start);
        }
        // Read while the run still exists, as the battle goes with it.
        turns = run->battle->progress.battleTurns;
        run.reset();
        director.reset();
    }
    state.counters["opening in ms"] = opening;
    // The longest among the quickest: if one tick took 0.3, 0.5 and 0.4 ms and another 0.2, 0.9
    // and 0.2, they count as 0.3 and 0.2, and the result is 0.3. The 0.9 is left out as a
    // disturbance.
    state.counters["longest tick in ms"] = std::ranges::max(lengths, {}, &Length::tick).tick;
    state.counters["longest frame in ms"] = std::ranges::max(lengths, {}, &Length::frame).frame;
    state.counters["turns"] = turns;
}
BENCHMARK(fightOfTwelve)->Iterations(3)->Unit(benchmark::kSecond);

// What each of twenty battles leaves behind, after the first two have filled the caches.
void memoryAfterBattles(benchmark::State& state) {
    const Phone phone;
    engine::Director& director = engine::Director::instance();
    const auto fight = [&director] {
        auto run = openBattle("200");
        // The limit ends a battle that never reaches QuestEnd; isCleared then tells whether it was
        // won.
        for (int i = 0; i < 20000 && run->logic->state() != DirectorState::QuestEnd; ++i) {
            run->tick();
            director.drawFrame();
        }
        const bool isOver = run->logic->isCleared();
        run.reset();
        director.reset();
        return isOver;
    };
    bool areOver = fight() && fight();
    const size_t before = mallinfo2().uordblks;
    for (auto _ : state) {
        // Unlike && this fights even after a failure, so the division by the iterations below
        // stays right.
        areOver &= fight();
    }
    // Converted before subtracting, because the unsigned sizes would wrap around if less memory
    // were in use than before.
    const auto grown = static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before);
    state.counters["bytes left by each"] = grown / static_cast<double>(state.iterations());
    if (!areOver) {
        state.SkipWithError("A battle didn't come to its end");
    }
}
BENCHMARK(memoryAfterBattles)->Iterations(20)->Unit(benchmark::kMillisecond);

// Thirty numbers, twelve states and ten effects at once are to cost less than 1 ms of a frame.
void effectsAtOnce(benchmark::State& state) {
    const Phone phone;
    engine::Director& director = engine::Director::instance();
    auto run = openBattle();
    // openBattle has switched it on; here the measured effects are those added by hand.
    run->autoTap->setAutoPlay(false);
    BattleField& field = run->battle->field;
    const auto showFrames = [&](int count) {
        // Gives the mean for one frame, tick included, so results for different counts can be
        // compared.
        const double start = processorMilliseconds();
        for (int i = 0; i < count; ++i) {
            run->tick();
            director.drawFrame();
        }
        return (processorMilliseconds() - start) / count;
    };
    const auto countDraws = [] { return engine::Renderer::instance().getDrawCallCount(); };
    const auto showEffects = [&] {
        // Five numbers on each of the six enemies, from the allies in turn: i = 13 goes from ally
        // 1 to enemy 2 with 12,345,691.
        for (int i = 0; i < 30; ++i) {
            run->elements->add<DamageNumber>(Blow{.attacker = field.allies.at(i % 6),
                                                  .target = field.enemies.at(i / 5),
                                                  .amount = 12'345'678 + i});
        }
        // Ten on six enemies, so the first four get two each.
        for (int i = 0; i < 10; ++i) {
            run->elements->add<Effect>("lite_attack_blow_single.ssd",
                                       standOf(*field.enemies.at(i % 6)), FieldDepth::Hit);
        }
    };
    showFrames(600);
    // All that they show has been read once.
    showEffects();
    showFrames(60);
    double before = 0;
    double with = 0;
    size_t drawsBefore = 0;
    size_t draws = 0;
    for (auto _ : state) {
        constexpr int kFrames = 15;
        // The bare frames are measured anew in each round, right before the full ones, so that
        // slow changes of the battle or the machine touch both sums alike.
        setStates(field.status, 0);
        before += showFrames(kFrames);
        drawsBefore = countDraws();
        setStates(field.status, 3);
        showEffects();
        with += showFrames(kFrames);
        draws = countDraws();
        // In neither sum: time for the numbers and effects to pass before the next round takes its
        // bare frames.
        showFrames(30);
    }
    const auto rounds = static_cast<double>(state.iterations());
    // Both sums hold means for a frame, so only the rounds divide them: 100 and 140 ms after 50
    // rounds make 0.8 ms.
    state.counters["ms more for a frame"] = (with - before) / rounds;
    // From the last round alone, not a mean.
    state.counters["more draw calls"] =
        static_cast<double>(draws) - static_cast<double>(drawsBefore);
    run.reset();
    director.reset();
}
BENCHMARK(effectsAtOnce)->Iterations(50)->Unit(benchmark::kMillisecond);

// What it would take to read the animations of all numbers before a battle.
void readNumbers(benchmark::State& state) {
    const Phone phone;
    for (auto _ : state) {
        state.PauseTiming();
        engine::Director::instance().reset();
        state.ResumeTiming();
        // Three sizes, three styles and fifteen lengths make 135 animations.
        for (const std::string size : {"s", "m", "l"}) {
            for (const std::string style : {"", "equal_", "fade_"}) {
                for (int digits = 1; digits <= 15; ++digits) {
                    RZSSPlayer::create("damage_" + style + size + "_" + zeros(digits) + ".ssd", 1);
                }
            }
        }
        // No frame is drawn here, so the pool is emptied by hand, and that counts into the time.
        engine::drainAutoreleasePool();
    }
}
BENCHMARK(readNumbers)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
