// A fling through a box of 5,000 characters, in processor time. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <ctime>

#include "data/character/CharacterDataLite.h"
#include "data/character/CharacterSort.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/util/UtilityForCharacter.h"

namespace {

using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventListener;

constexpr unsigned kCharacters = 5000;
constexpr unsigned kColumns = 5;
// The characters that have pictures.
const std::vector<int> kFaces{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};

// The character box: each holder keeps its icon, which shows whoever comes next.
class Box : public engine::Object, public WNVirtualListViewEventListener {
public:
    Box() {
        for (unsigned i = 0; i < kCharacters; ++i) {
            auto character = std::make_shared<CharacterDataLite>();
            character->characterId = kFaces[i % kFaces.size()];
            character->level = static_cast<int>(i % 99);
            character->maxLevel = character->baseMaxLevel = 99;
            character->attackDamage = static_cast<int>(1000 + i);
            character->healthPlus = static_cast<int>(i % 3);
            character->characterType = 1 + static_cast<int>(i % 5);
            character->attribute = 1 + static_cast<int>(i % 5);
            m_characters.push_back(character);
        }
    }

    void reuquestedShowItem(WNVirtualListView*, unsigned index, engine::Node* holder) override {
        RZCharacterIconSprite* icon = nullptr;
        if (holder->getChildren().empty()) {
            icon = RZCharacterIconSprite::createNormalSizeWithLazyLoad(m_characters[index]);
            icon->setAnchorPoint({0, 0});
            holder->addChild(icon);
            m_icons.push_back(icon);
        } else {
            icon = static_cast<RZCharacterIconSprite*>(holder->getChildren()[0].get());
            icon->setCharacter(m_characters[index]);
        }
        icon->lazyLoad();
        icon->updateDisplayStyleBySortOrder(SORT_ORDER_ATTACK_DAMAGE, true);
    }

    void animate() {
        for (RZCharacterIconSprite* icon : m_icons) {
            icon->updateAnimation(1.0f / 60);
        }
    }

private:
    std::vector<std::shared_ptr<const CharacterDataLite>> m_characters;
    std::vector<RZCharacterIconSprite*> m_icons;
};

double processorMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

double newPictureMilliseconds() {
    const double start = processorMilliseconds();
    for (const int id : kFaces) {
        engine::TextureCache::instance().add(UtilityForCharacter::getCharacterIconFilename(id));
    }
    return (processorMilliseconds() - start) / static_cast<double>(kFaces.size());
}

void flingThroughIcons(benchmark::State& state) {
    const MasterDatabases master;
    const SampleResources resources;
    engine::Director& director = engine::Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(640, 960);
    const double newPicture = newPictureMilliseconds();
    const engine::Ref<Box> box = new Box();
    WNVirtualListView* list =
        WNVirtualListView::create({300, 360}, 40,
                                  {.direction = lussetApp::ui::WNScrollView::VERTICAL,
                                   .rowSpacing = 4,
                                   .columnSpacing = 4,
                                   .itemCount = kCharacters,
                                   .itemSize = RZCharacterIconSprite::NORMAL_ICON_SIZE,
                                   .columnCount = kColumns},
                                  box.get());
    engine::Scene* scene = engine::Scene::create();
    scene->addChild(list);
    list->start();
    director.runScene(scene);
    for (int i = 0; i < 60; ++i) {
        director.drawFrame();
    }
    double longest = 0;
    size_t drawCalls = 0;
    float offset = 0;
    for (auto _ : state) {
        // Half a row in each frame: the fastest that a finger gets a list to move.
        offset = std::fmod(offset + 30, list->getScrollView()->getMaxOffset().y);
        const double start = processorMilliseconds();
        list->getScrollView()->setScrollOffsetY(offset);
        box->animate();
        director.drawFrame();
        longest = std::max(longest, processorMilliseconds() - start);
        drawCalls = std::max(drawCalls, engine::Renderer::instance().getDrawCallCount());
    }
    state.counters["longest frame in ms"] = longest;
    state.counters["and for each new picture"] = newPicture;
    state.counters["most draw calls"] = static_cast<double>(drawCalls);
    director.reset();
}
BENCHMARK(flingThroughIcons)->Iterations(1800)->Unit(benchmark::kMillisecond);

}  // namespace
