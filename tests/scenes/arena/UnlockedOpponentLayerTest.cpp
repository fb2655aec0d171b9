/*
 * Puts a damaged file in place of the film that unlocks the plate and checks that the layer can
 * still be made, updated and left by the back key.
 */
#include "scenes/arena/UnlockedOpponentLayer.h"

#include <gtest/gtest.h>

#include "scenes/deck/CrewPage.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/Stage.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"

namespace {

struct Card : CrewPage {
    void build() override {}
};

TEST(UnlockedOpponentLayer, GoesOnWithoutAFilmThatIsDamaged) {
    const DeviceStorage storage;
    Stage stage;
    // Stored before the layer is created, so that the layer meets the damaged film from its first
    // moment on.
    storage.put(
        "assets/" +
            std::string(rzlayout::zurovez_eraro_rival_select_scene::S_PLATE_UNLOCK.getFilename()),
        "damaged");
    bool hasEnded = false;
    UnlockedOpponentLayer* const layer = UnlockedOpponentLayer::create(
        engine::make<Card>(), "The next one", [&hasEnded] { hasEnded = true; });
    ASSERT_TRUE(layer);
    stage.scene()->addChild(layer);
    layer->update(0);
    layer->keyBackClicked();
    EXPECT_TRUE(hasEnded);
}

}  // namespace
