/*
 * Measures frames of two kinds of list: one that asks a listener to fill its rows while it
 * scrolls, and one that holds all 100 rows from the start. Both set up a scene, draw some frames
 * to get past the first work and then time single frames through a lambda. The scrolling list
 * reports allocations and quads, the other one uploads and draw calls. The counters are global
 * variables defined elsewhere, so they are read as a difference or set to zero right before the
 * loop.
 */
#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/label/RZLabelTTF.h"

using namespace engine;
using namespace lussetApp::ui;

extern size_t allocations;
// Both are raised by the empty GL calls in NullGl.cpp, once for each call whatever its size.
extern size_t vertexUploads;
extern size_t textureUploads;

namespace {

// With a picture and three shadowed texts, as those of friends.
struct Rows : Object, WNVirtualListViewEventListener {
    // Fills a holder in two steps: an empty one first gets its picture and labels, and after that
    // only colour and texts are changed. Scrolling thus reuses the nodes when a holder comes back
    // for another index.
    void reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) override {
        if (holder->getChildrenCount() == 0) {
            const Ref<Image> image =
                Image::createFromPixels(16, 16, std::vector<uint8_t>(16 * 16 * 4, 255));
            holder->addChild(Sprite::createWithTexture(TextureCache::instance().add(image, "row")));
            for (int line = 1; line <= 3; ++line) {
                RZLabelTTF* label = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
                label->setPosition({160, 15.0f * static_cast<float>(line)});
                holder->addChild(label);
            }
        }
        const auto& parts = holder->getChildren();
        // The casts rely on the order in which the children were added: the picture at 0, the
        // labels at 1 to 3. The colour wraps at 256, so row 300 gets 44.
        static_cast<Sprite*>(parts[0].get())->setColor({static_cast<uint8_t>(index), 0, 0});
        const std::string number = std::to_string(index);
        const char* const texts[] = {"Pirate ", "Lv. ", "Days at sea: "};
        for (int line = 1; line <= 3; ++line) {
            static_cast<RZLabelTTF*>(parts[line].get())->setString(texts[line - 1] + number);
        }
    }
};

// A frame of a list that scrolls by 30 points in each. Its length must not matter.
void scrolledList(benchmark::State& state) {
    Director& director = Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    GLView::instance().setFrameSize(640, 960);
    Scene* scene = Scene::create();
    const auto rows = Ref<Rows>::adopt(new Rows());
    WNVirtualListViewLayoutParam param;
    param.direction = WNScrollView::VERTICAL;
    param.itemSize = {310, 60};
    param.itemCount = static_cast<unsigned>(state.range(0));
    // The list gets a bare pointer to the listener; "rows" keeps it alive until after the
    // director's reset at the end.
    auto* list = WNVirtualListView::create({310, 400}, 8, param, rows.get());
    scene->addChild(list);
    list->start();
    director.runScene(scene);

    WNScrollView* view = list->getScrollView();
    float step = -30;
    // Moves by one step and turns round at either end. From offset 0 the first step of -30 would
    // lead below 0, so it becomes 30 and the offset goes to 30. As rows are 60 high, a new one is
    // reached in about every second frame.
    const auto scroll = [&] {
        const float next = view->getScrollOffsetY() + step;
        step = next < 0 || next > view->getMaxOffset().y ? -step : step;
        view->setScrollOffsetY(view->getScrollOffsetY() + step);
        director.drawFrame();
    };
    for (int i = 0; i < 100; ++i) {
        scroll();
    }
    const size_t before = allocations;
    for (auto _ : state) {
        scroll();
    }
    state.counters["allocations"] =
        benchmark::Counter(allocations - before, benchmark::Counter::kAvgIterations);
    // Read once after the loop, so it is no average.
    state.counters["quads"] = Renderer::instance().getQuadCount();
    director.reset();
}
BENCHMARK(scrolledList)->ArgName("items")->Arg(20)->Arg(10000)->Unit(benchmark::kMicrosecond);

// A frame of a list of friends as players see it, each with a picture, a name, a level and the time
// since the last login, which changes in every tenth frame. The counts hold for a phone too.
void friendList(benchmark::State& state) {
    Director& director = Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    GLView::instance().setFrameSize(640, 960);
    Scene* scene = Scene::create();
    WNListView* list = WNListView::createVertical({310, 400});
    // Bare pointers to labels that belong to the rows; they are used only until the director is
    // reset.
    std::vector<RZLabelTTF*> times;
    for (int i = 0; i < 100; ++i) {
        Sprite* row = Sprite::create();
        row->setTextureRect({0, 0, 310, 60});
        const Ref<Image> image =
            Image::createFromPixels(16, 16, std::vector<uint8_t>(16 * 16 * 4, 255));
        row->addChild(Sprite::createWithTexture(TextureCache::instance().add(image, "face")));
        // Adds a label to the current row and returns it, so that the caller can keep those that
        // change later.
        const auto addText = [&](const std::string& text, float y) {
            RZLabelTTF* label = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_12);
            label->setPosition({160, y});
            row->addChild(label);
            return label;
        };
        addText("Pirate " + std::to_string(i), 45);
        addText("Lv. 99", 30);
        times.push_back(addText("", 15));
        list->addItem(row);
    }
    scene->addChild(list);
    director.runScene(scene);
    int frames = 0;
    const auto frame = [&] {
        // Changes the time labels of all 100 rows, on screen or not. In frame 30, row 5 shows "35
        // s".
        if (++frames % 10 == 0) {
            for (size_t i = 0; i < times.size(); ++i) {
                times[i]->setString(std::to_string(i + frames) + " s");
            }
        }
        director.drawFrame();
    };
    for (int i = 0; i < 20; ++i) {
        frame();
    }
    // Set to zero after the 20 warm-up frames, so that uploads from building the list are left
    // out.
    vertexUploads = textureUploads = 0;
    for (auto _ : state) {
        frame();
    }
    const auto perFrame = [](size_t count) {
        return benchmark::Counter(static_cast<double>(count), benchmark::Counter::kAvgIterations);
    };
    state.counters["vertex uploads"] = perFrame(vertexUploads);
    state.counters["texture uploads"] = perFrame(textureUploads);
    state.counters["draw calls"] = static_cast<double>(Renderer::instance().getDrawCallCount());
    director.reset();
}
// The fixed number keeps the averages comparable: frames 21 to 620 are measured, and the times
// change in exactly 60 of them.
BENCHMARK(friendList)->Iterations(600)->Unit(benchmark::kMicrosecond);

}  // namespace
