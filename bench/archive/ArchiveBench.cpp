// Reads a stored entry and, over the same bytes, runs its cipher alone; "speedOfCipher" is the
// ratio. Finds a known name among few and among many attached archives.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "framework/archive/GlobalNtyPool.h"
#include "framework/archive/LT159ReadStream.h"
#include "framework/archive/LT_MD40.h"
#include "framework/archive/NtyWriter.h"
#include "framework/core/AndroidContext.h"
#include "framework/core/Directory.h"

using namespace lussetBase;
using Clock = std::chrono::steady_clock;

namespace {

// Each benchmark writes its archives into a scratch folder and times the reading side against
// them. readEntry deciphers a buffer by itself and then reads the stored entry through a stream,
// in the same round, so both sums come from the same conditions. findName fills the pool, which
// all share, and asks it for one name. A Device has to exist before either writes, since it makes
// the folder and sets the context's filesDir to it.
constexpr size_t kSize = 8 << 20;
const Data::LT159::LussetKey kKey("sampleRK");

struct Device {
    Device() {
        // Whatever an earlier run left there goes first. The folder's name is ready here, though
        // declared further down, because members are initialized before the body runs.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        LT_android_get_context()->filesDir = folder;
        IO::Directory::getIMP()->initialize();
    }
    ~Device() { std::filesystem::remove_all(folder); }

    const std::string folder = std::filesystem::temp_directory_path() / "bench-archive";
};

void readEntry(benchmark::State& state, NTY_CIPHER cipher) {
    const Device device;
    const std::string path = device.folder + "/a.nty";
    std::string bytes(kSize, 'x');
    Data::NtyWriter writer(path);
    writer.add("entry", bytes, false, cipher, &kKey);
    writer.commit();
    Data::NtyReader reader;
    reader.open(path);

    // A copy that isn't const, as the cipher calls below work on the context inside the key.
    Data::LT159::LussetKey key(kKey);
    Clock::duration bare{};
    Clock::duration read{};
    for (auto _ : state) {
        const auto start = Clock::now();
        if (cipher == NTY_CIPHER_MD159) {
            // In place, and on whatever the buffer holds: only the length matters for the time.
            LT_MD159_decrypt_ex(key.context, bytes.data(), bytes.data(), kSize);
        } else {
            LT_MD40_round_bytes(key.context, bytes.data(), bytes.data(), kSize);
        }
        const auto middle = Clock::now();
        Data::LT159::LT159ReadStream stream;
        stream.bindNty(reader, 0, &kKey);
        if (stream.read(bytes.data(), kSize) != kSize) {
            state.SkipWithError("not read");
        }
        bare += middle - start;
        read += Clock::now() - middle;
    }
    // Twice kSize, since a round takes the bytes through the cipher alone and once more through
    // the stream.
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * kSize * 2));
    // 8 ms for the cipher alone and 10 ms for the stream give 0.8; at 1 the stream would add
    // nothing to its cipher.
    state.counters["speedOfCipher"] =
        static_cast<double>(bare.count()) / static_cast<double>(read.count());
}

// isThere counts as 1 or 0 in the name: with 1000 archives it asks for "entry999", the last
// attached, or for "entry1000", which none has.
void findName(benchmark::State& state, bool isThere) {
    const Device device;
    util::GlobalNtyPool::initalize(&kKey);
    for (int i = 0; i < state.range(0); ++i) {
        const std::string path = device.folder + "/" + std::to_string(i) + ".nty";
        Data::NtyWriter writer(path);
        writer.add("entry" + std::to_string(i), "x");
        writer.commit();
        util::GlobalNtyPool::attach(path, nullptr, util::GNP::ATTACH_NOW);
    }
    // The last one, or one that lies outside of all.
    const std::string name = "entry" + std::to_string(state.range(0) - isThere);
    for (auto _ : state) {
        if (util::GlobalNtyPool::isContainsName(name) != isThere) {
            state.SkipWithError("the wrong answer");
        }
    }
    // The pool outlives this call, so it is closed before the next count attaches its own
    // archives, and before the Device deletes the files.
    util::GlobalNtyPool::terminate();
}

BENCHMARK_CAPTURE(readEntry, MD159, NTY_CIPHER_MD159)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(readEntry, MD40, NTY_CIPHER_MD40)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(findName, known, true)->Arg(1)->Arg(1000);
BENCHMARK_CAPTURE(findName, missing, false)->Arg(1)->Arg(1000);

}  // namespace
