#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"
#include "tests/kit/Tidiness.h"

// A fixture for parts of screens: an empty scene without a phone, and the made-up resources.
class StageTest : public testing::Test {
protected:
    // Keeps a picture of it, and finds nothing at which a player would frown.
    void lookTidy(const std::string& name) {
        EXPECT_TRUE(stage.picture()->saveToPng(picturePath(name)));
        EXPECT_EQ(untidyTexts(scene), std::vector<std::string>()) << name;
    }

    const SampleResources resources;
    Stage stage;
    engine::Scene* scene = stage.scene();
};
