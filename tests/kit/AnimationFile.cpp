/*
 * Makes test assets: an animation file, by piping a description into the project's tool, and a PNG
 * of one opaque color. The tool's path is relative, so the tests must run from the folder that
 * holds tools/.
 */
#include "tests/kit/AnimationFile.h"

#include <gtest/gtest.h>

#include <cstdio>

#include "engine/Image.h"
#include "tests/kit/DeviceFolder.h"

std::string makeAnimation(const std::string& description) {
    const DeviceFolder folder;
    const std::string path = folder.path("made.ssd");
    FILE* tool = ::popen(("tools/make-animation - " + path).c_str(), "w");
    std::fwrite(description.data(), 1, description.size(), tool);
    // This waits for the tool to end; before that the file may still be incomplete.
    EXPECT_EQ(::pclose(tool), 0);
    return readFile(path);
}

void putPicture(const DeviceStorage& storage, const std::string& name, int width, int height,
                const engine::Color3& color) {
    std::vector<uint8_t> pixels;
    for (int i = 0; i < width * height; ++i) {
        pixels.insert(pixels.end(), {color.r, color.g, color.b, 255});
    }
    const engine::Ref<engine::Image> image =
        engine::Image::createFromPixels(width, height, std::move(pixels));
    EXPECT_TRUE(image->saveToPng(storage.path("assets/" + name)));
}
