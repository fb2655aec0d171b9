/*
 * Shows the gallery pages one after another on a single stage and compares each with the stored
 * picture of the same name.
 */
#include "tests/engine/Gallery.h"

#include <gtest/gtest.h>

#include "engine/Director.h"
#include "tests/kit/Stage.h"

using namespace engine;

TEST(Gallery, LooksAsItDid) {
    Stage stage;
    const std::pair<const char*, Scene* (*)()> pages[] = {
        {"gallery-pictures.png", gallery::pictures},
        {"gallery-controls.png", gallery::controls},
        {"gallery-depth.png", gallery::depth},
    };
    // Called only for its effect, so that a scene is in place before the first replaceScene.
    stage.scene();
    for (const auto& [name, makePage] : pages) {
        Director::instance().replaceScene(makePage());
        stage.frames(2);
        stage.linger();
        expectPicture(*stage.picture(), std::string("tests/engine/pictures/") + name);
    }
}
