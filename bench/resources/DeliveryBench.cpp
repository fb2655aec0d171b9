// An empty device fetches 500 containers of 200 KB, checks and attaches them, while the main thread
// plays 60 frames a second; beside it what bare transfers over as many connections take.
// "longestFrame" is the most that the main thread gave to it in one frame, in milliseconds.
// Containers are only counted as there once the disk has them, which is most of the difference.

#include <benchmark/benchmark.h>
#include <curl/curl.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "framework/archive/Checksums.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/MainThread.h"
#include "resources/ResListComparison.h"
#include "resources/ResourceController.h"
#include "sample/resources/Containers.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/ScriptedServer.h"

namespace {

// Times a whole delivery, and apart from it the bare transfers, the writing to disk and the
// comparison of a list with the disk. The first three benchmarks share one Server, built on the
// first call of server(), which packs the containers once, serves them from memory and describes
// them in list(). In delivery(), Frames drives the controller: one play() until updateResource()
// answers false, a second until the loading calls back Screen::loaded(). The containers are then
// removed with the clock stopped, so that the next round starts empty again.
constexpr int kContainers = 500;
constexpr int kConnections = 4;
constexpr size_t kSize = 200'000;

std::string nameOf(int i) {
    return std::to_string(i) + ".nty";
}

std::string packed(const std::string& path, const std::string& name, const std::string& contents) {
    Container container(path);
    container.add(name, contents);
    container.commit();
    return readFile(path);
}

// Hands out containers that differ only in the name of what they hold.
struct Server {
    Server() {
        std::string noise = "\x89PNG";  // not to be packed
        while (noise.size() < kSize) {
            noise += static_cast<char>(std::rand());
        }
        for (int i = 0; i < kContainers; ++i) {
            containers.push_back(
                packed(device.path("packed"), "picture" + std::to_string(i), noise));
        }
    }

    void serve(ScriptedServer::Connection& connection) const {
        const std::string request = connection.read();
        // From "GET /17.nty HTTP/1.1" the part behind the first slash is "17.nty HTTP/1.1", of
        // which stoul reads up to the dot: 17. at() throws for a number that no container has.
        const std::string& body = containers.at(std::stoul(request.substr(request.find('/') + 1)));
        // Closing after the answer makes the client open a new connection for its next file, so
        // serve() has to read just one request.
        connection.send("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                        std::to_string(body.size()) + "\r\n\r\n");
        connection.send(body);
    }

    std::string list() const {
        std::string items;
        for (int i = 0; i < kContainers; ++i) {
            const std::string& body = containers[i];
            // Size and checksum are of the whole packed container, the same bytes that serve()
            // sends, not of the picture inside.
            items += formatText(
                "%s{\"type\":\"ui\",\"name\":\"%s\",\"url\":\"%s\",\"size\":%d,\"crc32\":%d}",
                i > 0 ? "," : "", nameOf(i), server.url(""), body.size(),
                LT_crc32(0, body.data(), body.size()));
        }
        return "{\"resources\":[" + items + "]}";
    }

    DeviceStorage device;
    std::vector<std::string> containers;
    // Its handler keeps "this", so a Server has to stay where it was made. Declared last, it is
    // the first member to be destroyed, while the containers still exist.
    ScriptedServer server{[this](auto& connection) { serve(connection); }};
};

Server& server() {
    // The keys are loaded before the second static is made, whose constructor packs the
    // containers. The comma turns the call into a value for a static, so that it runs once.
    static const bool areKeysLoaded = (loadKeys(readFile("sample/assets/settings.json")), true);
    static Server server;
    static_cast<void>(areKeysLoaded);
    return server;
}

void bareTransfers(benchmark::State& state) {
    const Server& from = server();
    for (auto _ : state) {
        // Shared by the four threads: next++ gives an index to one thread alone. The indexes 500
        // to 503 end them, one for each thread.
        std::atomic<int> next = 0;
        std::vector<std::thread> connections;
        for (int i = 0; i < kConnections; ++i) {
            connections.emplace_back([&] {
                CURL* const curl = curl_easy_init();
                std::string body;
                // The plus makes a plain function pointer of the lambda, which the variadic
                // curl_easy_setopt needs. A result other than the number of bytes offered would
                // make curl break off the transfer.
                const auto take = +[](char* bytes, size_t size, size_t count, std::string* to) {
                    to->append(bytes, size * count);
                    return size * count;
                };
                curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, take);
                curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);
                for (int file; (file = next++) < kContainers; body.clear()) {
                    curl_easy_setopt(curl, CURLOPT_URL,
                                     from.server.url("/" + nameOf(file)).c_str());
                    curl_easy_perform(curl);
                }
                curl_easy_cleanup(curl);
            });
        }
        for (std::thread& connection : connections) {
            connection.join();
        }
    }
}
BENCHMARK(bareTransfers)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

// Plays frames until the work of each answers false.
class Frames {
public:
    template <class Work>
    void play(const Work& work) {
        bool goesOn = true;
        while (goesOn) {
            const double start = milliseconds();
            runPostedWork();
            goesOn = work();
            m_longest = std::max(m_longest, milliseconds() - start);
            // A late frame isn't made up for. If one was due at 100 ms and its work ends at 105,
            // the next is due at 116.7; if it ends at 130, the next starts at once.
            m_next = std::max(m_next + std::chrono::microseconds(16'667),
                              std::chrono::steady_clock::now());
            // No sleep after the last frame, as it could add up to 16.7 ms to the measured real
            // time.
            if (goesOn) {
                std::this_thread::sleep_until(m_next);
            }
        }
    }
    double longest() const { return m_longest; }

private:
    // Of this thread alone: others may take the processor meanwhile.
    static double milliseconds() {
        timespec time;
        ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    }

    std::chrono::steady_clock::time_point m_next = std::chrono::steady_clock::now();
    double m_longest = 0;
};

struct Screen : WeakTarget {
    void updated(UpdateCallbackMessage* message) { failures += message->entry != nullptr; }
    void loaded() { isLoaded = true; }
    int failures = 0;
    bool isLoaded = false;
    HeldResources resources;
};

void delivery(benchmark::State& state) {
    const Server& from = server();
    ResourceController controller;
    controller.initialize();
    ResList::current = ResList::parse(from.list());
    // Made outside the loop, so its longest frame is taken over both play() calls of all the
    // rounds.
    Frames frames;
    for (auto _ : state) {
        Screen screen;
        controller.setUpdateResourceParams({}, {&screen, &Screen::updated});
        controller.startUpdateResource(false);
        controller.setMultiThreadDownload(true);
        frames.play([&] { return controller.updateResource(); });
        screen.resources.add(RESOURCE_UI);
        screen.resources.load({&screen, &Screen::loaded});
        frames.play([&] { return !screen.isLoaded; });
        state.PauseTiming();
        if (screen.failures > 0 || !screen.resources.isComplete()) {
            state.SkipWithError("not all has come");
        }
        controller.initRemoveAll();
        while (controller.removeResource()) {
        }
        state.ResumeTiming();
    }
    state.counters["longestFrame"] = frames.longest();
}
BENCHMARK(delivery)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

// What the disk alone needs for them.
void writing(benchmark::State& state) {
    const Server& from = server();
    for (auto _ : state) {
        const DeviceStorage device;
        for (int i = 0; i < kContainers; ++i) {
            if (!writeFileSafely(device.path(nameOf(i)), from.containers[i])) {
                state.SkipWithError("the disk is full");
            }
        }
    }
}
BENCHMARK(writing)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

// What a start asks when nothing is missing: 20,000 entries, all there.
void comparison(benchmark::State& state) {
    constexpr int kEntries = 20'000;
    const DeviceStorage device;
    std::string items;
    for (int i = 0; i < kEntries; ++i) {
        // The entries are spread over 30 folders: 0, 30 and 60 share "type0", which gets 667 of
        // the 20,000, while "type29" gets 666.
        const std::string type = "type" + std::to_string(i % 30);
        const std::string folder = device.cache("container/" + type);
        std::filesystem::create_directories(folder);
        // The nine bytes match the size of 9 in the list. The unnamed stream closes at the end of
        // the statement, so the file is complete before the comparison.
        std::ofstream(folder + '/' + nameOf(i)) << "container";
        items += formatText("%s{\"type\":\"%s\",\"name\":\"%s\",\"size\":9,\"crc32\":1}",
                            i > 0 ? "," : "", type, nameOf(i));
    }
    const auto list = ResList::parse("{\"resources\":[" + items + "]}");
    for (auto _ : state) {
        if (!ResListComparison(list, {}, false, true).isComplete()) {
            state.SkipWithError("something is missing");
        }
    }
}
BENCHMARK(comparison)->Unit(benchmark::kMillisecond);

}  // namespace
