#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"
#include "framework/ui/list/WNVirtualListView.h"

using namespace engine;
using namespace lussetApp::ui;

extern size_t allocations;

namespace {

struct Rows : Object, WNVirtualListViewEventListener {
    void reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) override {
        if (holder->getChildrenCount() == 0) {
            const Ref<Image> image =
                Image::createFromPixels(16, 16, std::vector<uint8_t>(16 * 16 * 4, 255));
            holder->addChild(Sprite::createWithTexture(TextureCache::instance().add(image, "row")));
        }
        auto* row = static_cast<Sprite*>(holder->getChildren()[0].get());
        row->setColor({static_cast<uint8_t>(index), 0, 0});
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
    auto* list = WNVirtualListView::create({310, 400}, 8, param, rows.get());
    scene->addChild(list);
    list->start();
    director.runScene(scene);

    WNScrollView* view = list->getScrollView();
    float step = -30;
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
    state.counters["quads"] = Renderer::instance().getQuadCount();
    director.reset();
}
BENCHMARK(scrolledList)->ArgName("items")->Arg(20)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
