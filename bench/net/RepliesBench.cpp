// 200 requests at once, and a long list, that are stored in the player's database: "longestFrame"
// is the most that the main thread gave to them between two frames, in milliseconds.

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "data/user/UserDataManager.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/MainThread.h"
#include "net/http/PagedCall.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/TestServer.h"

namespace {

constexpr int kRequests = 200;
constexpr int kCharacters = 2000;

// Of this thread alone: others may take the processor meanwhile.
double milliseconds() {
    timespec time;
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double runFrame() {
    const double start = milliseconds();
    runPostedWork();
    return milliseconds() - start;
}

// "start" sends requests and gets a counter of those that haven't ended.
void measure(benchmark::State& state, const std::function<void(int& left)>& start) {
    // Opens what the game has open by then.
    UserDataManager::getInstance().saveUserJSON(JsonTree("{}"));
    std::vector<double> frames;
    for (auto _ : state) {
        int left = 0;
        start(left);
        while (left > 0) {
            frames.push_back(runFrame());
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }
    std::sort(frames.begin(), frames.end());
    state.counters["longestFrame"] = frames.back();
    state.counters["secondLongest"] = frames[frames.size() - 2];
    state.counters["usualFrame"] = frames[frames.size() / 2];
    state.counters["frames"] = static_cast<double>(frames.size());
}

void replies(benchmark::State& state) {
    const PlayerDatabase database;
    TestServer server;
    RZHttpAgent& agent = RZHttpAgent::getInstance();
    measure(state, [&agent](int& left) {
        left = kRequests;
        const int batch = agent.createBatchTag();
        for (int i = 0; i < kRequests; ++i) {
            callServer(
                agent, {.path = "/users/mydata.json", .body = "", .batchTag = batch},
                [](yajl_val reply) {
                    UserDataManager::getInstance().saveUserJSON(
                        ServerObject(reply).member("current_user"));
                },
                [&left](RZHttpAgent&, ASYNC_RESULT) { --left; });
        }
        agent.startMultiThreadRequest(batch, {});
    });
}
BENCHMARK(replies)->Iterations(3)->Unit(benchmark::kMillisecond);

// A player with many characters starts the game.
void longList(benchmark::State& state) {
    const PlayerDatabase database;
    TestServer server;
    std::string characters;
    for (int i = 1; i <= kCharacters; ++i) {
        characters += (i > 1 ? ",{\"id\":" : "{\"id\":") + std::to_string(i) + "}";
    }
    server.answer("/user_characters.json", {200, "{\"user_characters\":[" + characters + "]}"});
    measure(state, [](int& left) {
        left = 1;
        downloadTable<UserCharacterModel>(RZHttpAgent::getInstance(),
                                          {"/user_characters.json", "user_characters"},
                                          [&left](RZHttpAgent&, ASYNC_RESULT) { --left; });
    });
}
BENCHMARK(longList)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
