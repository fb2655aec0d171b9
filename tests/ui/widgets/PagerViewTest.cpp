/*
 * Gives a pager ten pages and checks that the dots for them stay within the width of a page,
 * however many there are.
 */
#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "tests/kit/StageTest.h"
#include "ui/widgets/RZPagerView.h"

namespace {

using PagerViewTest = StageTest;

TEST_F(PagerViewTest, KeepsTheDotsOfManyPagesBelowThem) {
    constexpr engine::Size kPage{247, 250};
    std::vector<engine::Node*> pages;
    for (int i = 0; i < 10; ++i) {
        pages.push_back(engine::Node::create());
        pages.back()->setContentSize(kPage);
    }
    RZPagerView* const view = RZPagerView::create(pages);
    scene->addChild(view);
    stage.frames(1);

    int dots = 0;
    for (const engine::Node* const part : view->getChildren()) {
        const engine::Rect box = part->getBoundingBox();
        // The pages are plain nodes, so the cast passes over them. Of the sprites, those that end
        // below 62.5, a quarter of the page's height, count as dots.
        if (dynamic_cast<const engine::Sprite*>(part) && box.maxY() < kPage.height / 4) {
            ++dots;
            EXPECT_GE(box.minX(), 22);
            EXPECT_LE(box.maxX(), 22 + kPage.width);
        }
    }
    EXPECT_EQ(dots, 20) << "one that is lit and one that isn't, for each page";
}

}  // namespace
