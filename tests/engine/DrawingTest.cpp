#include <gtest/gtest.h>

#include "engine/ColorLayer.h"
#include "engine/TextLabel.h"
#include "tests/kit/Stage.h"

using namespace engine;

TEST(Drawing, ColorLayerFillsItsRectangle) {
    Stage stage;
    Scene* scene = stage.scene();
    Node* layer = ColorLayer::create({255, 0, 0, 255}, {100, 50});
    layer->setPosition({20, 30});
    scene->addChild(layer);
    scene->addChild(TextLabel::create("海賊 Hello", "none", 30));
    scene->getChildren().back()->setPosition({160, 240});
    const Ref<Image> picture = stage.picture();
    EXPECT_EQ(colorAt(*picture.get(), 70, 55), "ff0000");
    EXPECT_EQ(colorAt(*picture.get(), 10, 55), "000000");
}
