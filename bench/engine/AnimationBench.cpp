/*
 * Measures how long a frame takes when 100 animation players run at once, and how often memory is
 * allocated in it. Each player builds its own animation data in memory and shows it with two
 * shared textures. The scene is drawn a few times before the loop, so that work done only at first
 * does not count. The allocation counter is defined elsewhere and only read here, as a difference.
 */
#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "engine/Scene.h"
#include "engine/TextureCache.h"
#include "ui/animation/LTSSPlayer.h"

using namespace engine;

extern size_t allocations;

namespace {

constexpr int kPlayers = 100;
constexpr int kParts = 40;
// At 60 frames per second this is one second of animation. The director's fixed step of 1/60 s
// matches that rate.
constexpr int kFrames = 60;

class Player : public LTSSPlayer {
public:
    // Every part moves and turns in every frame; two pictures take turns every ten parts.
    void play(const Textures& textures) {
        const auto data = std::make_shared<LTSSData>();
        data->frameRate = 60;
        data->frames.resize(kFrames);
        for (int i = 0; i < kParts; ++i) {
            // The second value picks the texture by its place in the list: parts 0 to 9 and 20 to
            // 29 use 0, the others 1.
            data->parts.push_back({"part", i / 10 % 2});
            for (int frame = 0; frame < kFrames; ++frame) {
                LTSSPartFrameData part;
                part.part = static_cast<int16_t>(i);
                part.sourceWidth = part.sourceHeight = 16;
                part.originX = part.originY = 8;
                part.x = static_cast<int16_t>(i * 7 + frame);
                // Six degrees a frame make 354 in frame 59, so the turn goes on evenly when the
                // animation starts over.
                part.rotation = static_cast<float>(frame * 6);
                part.opacity = static_cast<int16_t>(100 + frame);
                data->frames[frame].parts.push_back(std::move(part));
            }
        }
        showAnimation(data, textures);
    }
};

// The goal is less than 3 ms.
void animations(benchmark::State& state) {
    Director& director = Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    GLView::instance().setFrameSize(640, 960);
    Scene* scene = Scene::create();
    std::vector<Ref<Texture>> textures;
    // Different names keep the two equal white pictures apart in the cache.
    for (const char* name : {"one", "other"}) {
        const Ref<Image> image =
            Image::createFromPixels(16, 16, std::vector<uint8_t>(16 * 16 * 4, 255));
        textures.emplace_back(TextureCache::instance().add(image, name));
    }
    for (int i = 0; i < kPlayers; ++i) {
        const auto player = Ref<Player>::adopt(new Player());
        player->initWithBatching(true);
        player->play(textures);
        scene->addChild(player);
    }
    director.runScene(scene);
    for (int i = 0; i < 3; ++i) {
        director.drawFrame();
    }
    // Taken after the warm-up; kAvgIterations then divides the difference by the number of frames.
    const size_t before = allocations;
    for (auto _ : state) {
        director.drawFrame();
    }
    state.counters["allocations"] =
        benchmark::Counter(allocations - before, benchmark::Counter::kAvgIterations);
    director.reset();
}
BENCHMARK(animations)->Unit(benchmark::kMillisecond);

}  // namespace
