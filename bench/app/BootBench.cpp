// Processor time of a start on a device that has all already: up to the first picture of the
// opening, with Java's own start, and from the title to the home screen; of a frame of both, of an
// island with many quests, and what is left behind by ways there and back. OpenGL's calls do
// nothing here.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "app/boot/InitializeScene.h"
#include "app/opening/OpeningScene.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/character/CharacterDataFactory.h"
#include "db/master/MstQuest.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "sample/server/GameServer.h"
#include "scenes/gacha/GashaShow.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/world/WorldMapScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/gacha/WatchShow.h"
#include "text/common.h"
#include "text/misc_menu.h"
#include "ui/frame/RZCommonMenu.h"

// Of the address sanitizer, under which the C library counts nothing.
extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

constexpr double kPatience = 20;

struct Player {
    explicit Player(const std::string& device)
        : phone({.dataFolder = device,
                 .assetFolder = KORVEL_RESOURCES "/assets",
                 .server = server.address(),
                 .isHeadless = true,
                 .heldClock = kNoonInJapan}) {}

    // Through the questions and stories on the way.
    bool comesHome() {
        for (int i = 0; i < 1200 && !RZScene<MyPageScene>::current(); ++i) {
            phone.run(0.1);
            // Frames go by faster than data and pictures come.
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            if (!tapText(phone, rzresource::misc_menu::BEGINNING_OF_USE) &&
                !tapText(phone, rzresource::common::OK_STR)) {
                phone.tap(160, 300);
            }
        }
        return RZScene<MyPageScene>::current();
    }

    GameServer server;
    Phone phone;
};

Player& player() {
    static const DeviceFolder device;
    static const bool hasPlayedBefore = [] {
        const pid_t first = ::fork();
        if (first == 0) {
            std::_Exit(Player(device.path()).comesHome() ? 0 : 1);
        }
        int status = 1;
        return ::waitpid(first, &status, 0) == first && status == 0;
    }();
    static Player player(device.path());
    if (!hasPlayedBefore) {
        std::abort();
    }
    return player;
}

Phone& phone() {
    return player().phone;
}

void launch(benchmark::State& state) {
    player();
    for (auto _ : state) {
        phone().runUntil([] { return OpeningScene::current(); }, kPatience);
    }
}
BENCHMARK(launch)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void titleFrame(benchmark::State& state) {
    if (!phone().runUntil([] { return InitializeScene::current(); }, kPatience)) {
        state.SkipWithError("no title");
    }
    for (auto _ : state) {
        phone().frame();
    }
    state.counters["drawCalls"] =
        static_cast<double>(engine::Renderer::instance().getDrawCallCount());
}
BENCHMARK(titleFrame)->Iterations(600)->Unit(benchmark::kMillisecond);

// Data and pictures come in their own time, however fast the frames go by.
void settle(double seconds) {
    phone().runUntil([] { return false; }, seconds);
    phone().run(2);
}

void comeHome(benchmark::State& state) {
    for (auto _ : state) {
        if (!player().comesHome()) {
            state.SkipWithError("no home screen");
        }
    }
}
BENCHMARK(comeHome)->Iterations(1)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

// Nobody touches the phone.
void homeFrame(benchmark::State& state) {
    settle(1);
    phone().tap(160, 240);
    settle(0.5);
    for (auto _ : state) {
        phone().frame();
    }
    state.counters["drawCalls"] =
        static_cast<double>(engine::Renderer::instance().getDrawCallCount());
}
BENCHMARK(homeFrame)->Iterations(600)->Unit(benchmark::kMillisecond);

// A menu of the footer. Somebody may have to tell of something new before.
bool openMenu(FOOTER_OVERLAY menu, float x) {
    for (int i = 0; i < 20; ++i) {
        phone().tap(x, 24);
        phone().run(1);
        const auto* home = RZScene<MyPageScene>::current();
        if (home && home->getCommonMenu()->getFooter().getOverlays().isOpen(menu)) {
            return true;
        }
        if (!tapText(phone(), rzresource::common::OK_STR)) {
            phone().tap(160, 240);
        }
        settle(0.1);
    }
    return false;
}

// On a busy machine a screen may not hear the first one.
bool tapUntil(engine::Point point, const std::function<bool()>& isAnswered) {
    for (int i = 0; i < 10; ++i) {
        phone().run(1);
        phone().tap(point.x, point.y);
        if (phone().runUntil(isAnswered, kPatience / 10)) {
            return true;
        }
    }
    return false;
}

bool visitIsland() {
    if (!openMenu(FOOTER_OVERLAY_CHARACTER, 98)) {
        return false;
    }
    phone().backKey();
    phone().run(1);
    if (!openMenu(FOOTER_OVERLAY_ADVENTURE, 35)) {
        return false;
    }
    phone().tap(160, 337);
    const bool isAtSea = phone().runUntil(
        [] { return RZScene<WorldMapScene>::current() && isScreenFree(); }, kPatience);
    const bool isThere =
        isAtSea &&
        tapUntil({160, 200}, [] { return tapText(phone(), rzresource::common::OK_STR); }) &&
        phone().runUntil(
            [] {
                const auto* map = RZScene<AreaMapScene>::current();
                return map && map->getMenu();
            },
            kPatience);
    const bool isBack = tapUntil({160, 24}, [] { return RZScene<MyPageScene>::current(); });
    settle(0.05);
    player().server.takeRequests();  // it keeps them all
    return isThere && isBack;
}

size_t allocatedBytes() {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes()
                                                   : ::mallinfo2().uordblks;
}

// Two menus, an island and back, again and again. What is left behind would add up.
void rounds(benchmark::State& state) {
    constexpr int kFirst = 20;
    size_t before = 0;
    int round = 0;
    for (auto _ : state) {
        if (round++ == kFirst) {
            before = allocatedBytes();
        }
        // The day must not end on the way.
        Clock::hold(kNoonInJapan * 1'000'000);
        if (!visitIsland()) {
            state.SkipWithError("lost on the way");
            break;
        }
    }
    const auto left = static_cast<double>(allocatedBytes()) - static_cast<double>(before);
    state.counters["bytesLeftEach"] = left / std::max(round - kFirst, 1);
}
BENCHMARK(rounds)->Iterations(200)->Unit(benchmark::kMillisecond);

// Shows somebody who was drawn.
bool watchDraw(int character) {
    const auto drawn = std::make_shared<Drawn>();
    drawn->characters.push_back(
        {.character = CharacterDataFactory::createCharacterDataFromMasterData(character)});
    HeldResources pictures;
    bool hasEnded = false;
    RZScene<RZNormalScene>::current()->addLayerAboveAllFront(
        GashaShow::create({.drawn = drawn,
                           .type = GashaType::Friends,
                           .resources = pictures,
                           .showDetail = [](const CharacterDataDetail&,
                                            const std::function<void()>& then) { then(); },
                           .finished = [&] { hasEnded = true; }}));
    return watchShow(phone(), [&] { return hasEnded; });
}

// An island, a draw, a battle and home again. The pictures that are left in memory must not become
// more.
void picturesLeft(benchmark::State& state) {
    const auto go = [](RZSceneBase* next, const std::function<bool()>& isThere) {
        return RZScene<RZSceneBase>::current()->topScene(next) &&
               phone().runUntil(isThere, kPatience);
    };
    const auto countAtHome = [&] {
        const bool isHome = go(new MyPageScene(ScreenEntries::CREATE_FROM_SCREEN),
                               [] { return RZScene<MyPageScene>::current(); });
        settle(0.5);
        return isHome ? engine::TextureCache::instance().getByteCount() : 0;
    };
    const size_t before = countAtHome();
    std::vector<double> left;
    for (auto _ : state) {
        const int round = static_cast<int>(left.size()) + 1;
        // The day must not end on the way.
        Clock::hold(kNoonInJapan * 1'000'000);
        const auto hasMenu = [] {
            const auto* map = RZScene<AreaMapScene>::current();
            return map && map->getMenu();
        };
        const auto isFighting = [] {
            auto* const quest = RZScene<Quest::QuestScene>::current();
            return quest && quest->run().logic->mayPlayerAct();
        };
        const char* const missing =
            !go(new AreaMapScene({.areaId = 1}), hasMenu) ? "no island"
            : !watchDraw(round)                           ? "no draw"
            : !go(new Quest::QuestScene({.questId = 101, .areaId = 1, .deckPosition = 1}),
                  isFighting)
                ? "no battle"
                : nullptr;
        if (missing) {
            state.SkipWithError(missing);
            break;
        }
        left.push_back((static_cast<double>(countAtHome()) - static_cast<double>(before)) / 1e6);
    }
    state.counters["megabytesBefore"] = static_cast<double>(before) / 1e6;
    if (!left.empty()) {
        state.counters["megabytesAfterFirst"] = left.front();
        state.counters["megabytesAfterLast"] = left.back();
    }
}
BENCHMARK(picturesLeft)->Iterations(5)->Unit(benchmark::kMillisecond);

// An island with two hundred quests, until the player can choose.
void openIsland(benchmark::State& state) {
    std::string rows;
    for (int id = 1; id <= 200; ++id) {
        const std::string number = std::to_string(id);
        rows += (id == 1 ? "(7, " : ", (7, ") + number + ", " + number + ", 1, " + number +
                ", 'Quest', 1, 5, 1, 100, 200, 0, 1, -1, -1, '')";
    }
    addRows<masterdb3::MstQuest>(
        "areaId, questId, sortNo, episodeType, episodeNumber, questName, battle, stamina, "
        "iconColorId, x, y, repeatable, enable, colosseumGroupBossId, jewelGroupId, "
        "clientVersionLimit",
        rows);
    for (auto _ : state) {
        const auto* last = RZScene<AreaMapScene>::current();
        RZScene<RZNormalScene>::current()->replaceScene(new AreaMapScene({.areaId = 7}));
        const bool isOpen = phone().runUntil(
            [&] {
                const auto* map = RZScene<AreaMapScene>::current();
                return map && map != last && map->getMenu();
            },
            kPatience);
        if (!isOpen) {
            state.SkipWithError("no island");
        }
    }
}
BENCHMARK(openIsland)->Iterations(10)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
