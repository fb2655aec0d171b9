/*
 * Builds node trees from JSON layout data and changes their parts afterwards by tag. The text goes
 * through parseLayoutData to createItem; the helpers then search the finished tree for a tag, and
 * some for a class too. The fixture's scene and stage are needed for the button, which has to be
 * in a running scene to be tapped.
 */
#include <gtest/gtest.h>

#include "engine/Menu.h"
#include "tests/kit/StageTest.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/RZPartsGenerator.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/widgets/TapAction.h"

namespace {

using namespace RZPartsGenerator;
using engine::Node;

// Of the six direct children four are built: gone.png cannot be found and Whale is no known class,
// and neither spoils the rest of the panel.
constexpr const char* kPanel = R"({
  "className": "Layer", "tag": 1, "position": "{10,20}", "children": [
    {"className": "Node", "tag": 0, "children": [
      {"className": "RZSlideText", "tag": 5, "contentSize": "{80,20}", "defaultText": "deep"}]},
    {"className": "RZSlideText", "tag": 6, "contentSize": "{80,20}", "fontSize": "FONT_3",
     "zOrder": 7},
    {"className": "RZLabelAtlas", "tag": 8, "atlasType": "FONT_TYPE_NUMBER_14",
     "contentSize": "{100,0}", "fontAlignment": "RIGHT", "defaultText": "12"},
    {"className": "RZMenuWithCommonImageButton", "tag": 9,
     "imageFileName": "common_button_brown_medium.png", "position": "{50,60}"},
    {"className": "Sprite", "imageFileName": "gone.png"},
    {"className": "Whale", "tag": 10}]})";

using PartsGenerator = StageTest;

TEST_F(PartsGenerator, MakesPanelsWhosePartsAreFoundByTag) {
    Node* panel = createItem(parseLayoutData(kPanel));
    ASSERT_TRUE(panel);
    scene->addChild(panel);
    EXPECT_EQ(panel->getPosition(), engine::Point(10, 20));
    EXPECT_EQ(panel->getTag(), 1);
    EXPECT_EQ(panel->getChildrenCount(), 4);
    // Tag 6 comes second in the data, but its zOrder of 7 sorts it behind its siblings.
    EXPECT_EQ(panel->getChildren().back()->getTag(), 6);

    // Tag 5 sits one level down, inside the node with tag 0, so only a recursive search reaches
    // it.
    auto* deep = getChildByTagRecursiveWithClass<RZSlideText>(panel, 5);
    ASSERT_TRUE(deep);
    slideTextChange(panel, 5, "deeper");
    EXPECT_EQ(deep->getText(), "deeper");
    visibleChange(panel, 6, false);
    EXPECT_FALSE(panel->getChildByTag(6)->isVisible());
    // Tag 8 exists but is a label atlas, so asking for it as slide text gives null.
    EXPECT_FALSE(getChildByTagRecursiveWithClass<RZSlideText>(panel, 8));
    auto* number = getChildByTagRecursiveWithClass<RZLabelAtlas>(panel, 8);
    ASSERT_TRUE(number);
    // Aligned right, the digits end at the content width of 100; a third digit must make them grow
    // to the left.
    EXPECT_EQ(number->getBoundingBox().maxX(), 100);
    labelAtlasTextChange(panel, 8, "123");
    EXPECT_EQ(number->getBoundingBox().maxX(), 100);

    int taps = 0;
    commonButtonConfigChange(panel, 9, -500, [&taps] { ++taps; });
    stage.frames();
    // Adds the panel's own place (10, 20) to a point 5 right of and 5 above the button's position
    // (50, 60).
    stage.tap(10 + 55, 20 + 65);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(getChildByTagRecursiveWithClass<engine::Menu>(panel, 9)->getTouchPriority(), -500);
    // There is no tag 99, and the call has to cope with that.
    visibleChange(panel, 99, false);
}

TEST_F(PartsGenerator, BuildsNothingFromWhatItDoesNotKnow) {
    // In turn: no text, text that is no JSON, an array, a class name that is a number, and an
    // object without a class name.
    for (const char* json : {"", "no json", "[]", R"({"className": 7})", R"({"tag": 3})"}) {
        EXPECT_FALSE(createItem(parseLayoutData(json))) << json;
    }
}

}  // namespace
