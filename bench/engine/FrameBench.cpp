/*
 * Measures the time, allocations and draw calls of frames with 5,000 sprites, and the cost of
 * making labels and drawing text. The frame benchmarks first call showSprites(), which sets up and
 * runs a scene, and then measureFrames(), which draws whatever scene the director is running. That
 * order is needed, since the two share only the director. The text benchmarks at the end need no
 * scene of their own.
 */
#include <benchmark/benchmark.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextLabel.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"

using namespace engine;

// Stands outside the unnamed namespace, as inside it the name would mean another variable and fail
// to link.
extern size_t allocations;

namespace {

constexpr int kSprites = 5000;
constexpr int kTextures = 20;

// The number as text is the key in the cache, so equal numbers name the same entry.
Texture* texture(int number) {
    const Ref<Image> image =
        Image::createFromPixels(16, 16, std::vector<uint8_t>(16 * 16 * 4, 255));
    return TextureCache::instance().add(image, std::to_string(number));
}

// Both moves cancel out, so a sprite that repeats this stays around its place. At 1/60 s a frame,
// a round takes 60 frames.
IntervalAction* swing() {
    return Sequence::create({MoveBy::create(0.5f, {20, 5}), MoveBy::create(0.5f, {-20, -5})});
}

// So many sprites, neighbours of one texture in rows, of which some move.
void showSprites(int moving, bool isMixed) {
    Director& director = Director::instance();
    // Clears what an earlier benchmark left, as those here do not tidy up after themselves.
    director.reset();
    director.setFixedDelta(1.0f / 60);
    GLView::instance().setFrameSize(640, 960);
    Scene* scene = Scene::create();
    for (int i = 0; i < kSprites; ++i) {
        // Mixed, each sprite has another texture than the one before. Otherwise 250 in a row share
        // one: i = 249 gives 4980 / 5000 = 0 and i = 250 gives 1.
        const int number = isMixed ? i % kTextures : i * kTextures / kSprites;
        Sprite* sprite = Sprite::createWithTexture(texture(number));
        sprite->setPosition({static_cast<float>(i % 320), static_cast<float>(i % 480)});
        scene->addChild(sprite);
        // The sprites added first are the ones that move: with 50, those from 0 to 49.
        if (i % kSprites < moving) {
            sprite->runAction(RepeatForever::create(swing()));
        }
    }
    director.runScene(scene);
    for (int i = 0; i < 5; ++i) {
        director.drawFrame();
    }
}

void measureFrames(benchmark::State& state) {
    const size_t before = allocations;
    for (auto _ : state) {
        Director::instance().drawFrame();
    }
    state.counters["allocations"] =
        benchmark::Counter(allocations - before, benchmark::Counter::kAvgIterations);
    state.counters["draw calls"] = Renderer::instance().getDrawCallCount();
}

}  // namespace

// The goal is less than 3 ms with half of them moving.
static void frame(benchmark::State& state) {
    showSprites(static_cast<int>(state.range(0)), false);
    measureFrames(state);
}
BENCHMARK(frame)->ArgName("moving")->Arg(0)->Arg(50)->Arg(2500)->Arg(5000)->Unit(
    benchmark::kMicrosecond);

static void frameOfMixedTextures(benchmark::State& state) {
    showSprites(2500, true);
    measureFrames(state);
}
BENCHMARK(frameOfMixedTextures)->Unit(benchmark::kMicrosecond);

// Side by side, as in large lists: they can be joined by texture, which takes looking for.
static void frameOfNeighbours(benchmark::State& state) {
    showSprites(0, true);
    constexpr int kInRow = 40;
    constexpr float kSide = 8;
    const auto& sprites = Director::instance().getRunningScene()->getChildren();
    // Lays 40 columns of 8 points by 60 rows over 320 by 480 points and hides the other 2,600
    // sprites. Sprite 41 is in column 1 of row 1, so at (12, 12). Nothing moves here, so no action
    // changes these places.
    for (int i = 0; i < kSprites; ++i) {
        sprites[i]->setVisible(i < kInRow * 60);
        sprites[i]->setPosition({kSide * (0.5f + static_cast<float>(i % kInRow)),
                                 kSide * (0.5f + static_cast<float>(i / kInRow))});
    }
    measureFrames(state);
}
BENCHMARK(frameOfNeighbours)->Unit(benchmark::kMicrosecond);

static void newLabel(benchmark::State& state) {
    int number = 0;
    for (auto _ : state) {
        // Counts from 1 to 999 and then on from 0, so the text differs from that of the pass
        // before.
        TextLabel::create("残り " + std::to_string(++number % 1000) + " / 1000", "", 14);
        // No frame is drawn in this loop, so the pool is emptied by hand; otherwise labels could
        // pile up in it.
        drainAutoreleasePool();
    }
}
BENCHMARK(newLabel)->Unit(benchmark::kMicrosecond);

static void drawnText(benchmark::State& state) {
    TextStyle style;
    style.size = 28;
    for (auto _ : state) {
        benchmark::DoNotOptimize(drawText("海賊たちは新しい島を目指した。", style));
    }
}
BENCHMARK(drawnText)->Unit(benchmark::kMicrosecond);
