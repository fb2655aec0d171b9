// Opening a box of 5,000 characters, filtered and sorted, and a fling through it, in processor
// time. OpenGL's calls do nothing here.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <ctime>

#include "data/character/CharacterDataLite.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Scene.h"
#include "engine/TextureCache.h"
#include "engine/gl/Renderer.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "ui/character/CharacterGrid.h"
#include "ui/character/CharacterSort.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/util/UtilityForCharacter.h"

namespace {

// Measures a grid of character icons in two ways: built from a filtered and sorted list up to its
// first picture, and scrolled by hand frame after frame. Both benchmarks start the director
// afresh, load the icons' pictures before their loops, and get their characters from
// createCharacters() and their grid from createGrid(). The fling also finds the scroll view inside
// the grid, moves it itself and keeps the longest frame, in processor time of this thread, so that
// waiting doesn't count.
constexpr unsigned kCharacters = 5000;
// The characters that have pictures.
const std::vector<int> kFaces{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};

LiteCharacterList createCharacters() {
    LiteCharacterList characters;
    for (unsigned i = 0; i < kCharacters; ++i) {
        auto character = std::make_shared<CharacterDataLite>();
        // The 5,000 characters share twelve pictures: numbers 0 and 12 both get the first.
        character->characterId = kFaces[i % kFaces.size()];
        character->level = static_cast<int>(i % 99);
        character->maxLevel = character->baseMaxLevel = 99;
        // From 1000 to 5999, no two alike, so that a sort by attack has one right order.
        character->attackDamage = static_cast<int>(1000 + i);
        character->healthPlus = static_cast<int>(i % 3);
        character->characterType = 1 + static_cast<int>(i % 5);
        character->attribute = 1 + static_cast<int>(i % 5);
        // The odd ones are Anna, so 2,500 of the 5,000 have the letters that openBox() filters by.
        character->name = i % 2 ? "Anna" : "Ben";
        characters.push_back(character);
    }
    return characters;
}

CharacterGrid* createGrid(LiteCharacterList characters) {
    return CharacterGrid::create(
        std::move(characters),
        {.area = {10, 60, 300, 360}, .fill = [](RZCharacterIconSprite& icon) {
             icon.updateDisplayStyleBySortOrder(SORT_ORDER_ATTACK_DAMAGE, true);
         }});
}

// Looks among the grid's direct children alone and gives null if none is a virtual list.
// flingThroughIcons() counts on finding one, so the list has to stay a direct child.
lussetApp::ui::WNScrollView* findScrollView(const CharacterGrid& grid) {
    for (const auto& child : grid.getChildren()) {
        if (const auto* const list = dynamic_cast<lussetApp::ui::WNVirtualListView*>(child.get())) {
            return list->getScrollView();
        }
    }
    return nullptr;
}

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
    // The mean for one picture. openBox() ignores it and makes the call just to have the pictures
    // loaded before its loop.
    return (processorMilliseconds() - start) / static_cast<double>(kFaces.size());
}

void startDirector() {
    engine::Director& director = engine::Director::instance();
    director.reset();
    director.setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(640, 960);
}

// Is to take less than 100 ms.
void openBox(benchmark::State& state) {
    const MasterDatabases master;
    const SampleResources resources;
    startDirector();
    newPictureMilliseconds();
    const LiteCharacterList characters = createCharacters();
    SortFilterCondition condition;
    condition.sortOrder = SORT_ORDER_ATTACK_DAMAGE;
    condition.nameFilter = "ann";
    for (auto _ : state) {
        LiteCharacterList shown = characters;
        // The filter answers how many characters it kept, and these have to be at the front, as
        // resize() drops the rest. It works on a copy, since the next iteration needs the full
        // list again.
        shown.resize(filterAndSortCharacters(shown, condition));
        engine::Scene* const scene = engine::Scene::create();
        scene->addChild(createGrid(std::move(shown)));
        engine::Director::instance().runScene(scene);
        engine::Director::instance().drawFrame();
    }
    engine::Director::instance().reset();
}
BENCHMARK(openBox)->Unit(benchmark::kMillisecond);

void flingThroughIcons(benchmark::State& state) {
    const MasterDatabases master;
    const SampleResources resources;
    engine::Director& director = engine::Director::instance();
    startDirector();
    const double newPicture = newPictureMilliseconds();
    CharacterGrid* const grid = createGrid(createCharacters());
    engine::Scene* scene = engine::Scene::create();
    scene->addChild(grid);
    director.runScene(scene);
    // One second of the director's fixed time, so that the first building of the grid doesn't
    // count as a frame of the fling.
    for (int i = 0; i < 60; ++i) {
        director.drawFrame();
    }
    auto* const view = findScrollView(*grid);
    double longest = 0;
    size_t drawCalls = 0;
    float offset = 0;
    for (auto _ : state) {
        // Half a row in each frame: the fastest that a finger gets a list to move.
        offset = std::fmod(offset + 30, view->getMaxOffset().y);
        const double start = processorMilliseconds();
        view->setScrollOffsetY(offset);
        director.drawFrame();
        // Takes in the scrolling as well as the drawing, whichever of them has to build the new
        // icons.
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
