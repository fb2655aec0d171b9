/*
 * Decodes small stored JPEG XR files and compares their size and bytes with tables written out
 * here, then hands the decoder input that it must refuse.
 */
#include <gtest/gtest.h>

#include "engine/ImageDecoders.h"
#include "tests/kit/DeviceFolder.h"

namespace {

std::string readPicture(const std::string& name) {
    return readFile("tests/engine/pictures/" + name);
}

TEST(JpegXrTest, givesTightRgbaWhateverTheSourceIs) {
    // Wide channels leave room between the rows that the decoder writes.
    const std::pair<const char*, std::vector<uint8_t>> cases[] = {
        {"gray.jxr", {10,  10,  10,  255, 200, 200, 200, 255, 0,  0,  0,  255,
                      255, 255, 255, 255, 1,   1,   1,   255, 90, 90, 90, 255}},
        {"rgb16.jxr", {10,  20,  30,  255, 200, 100, 50, 255, 0,  255, 0,  255,
                       255, 255, 255, 255, 1,   2,   3,  255, 90, 80,  70, 255}},
        {"rgba.jxr", {10,  20,  30,  40,  200, 100, 50, 80,  0,  255, 0,  120,
                      255, 255, 255, 160, 1,   2,   3,  200, 90, 80,  70, 255}},
    };
    // A table holds 3 * 2 pixels of 4 bytes, 24 in all. A gap left between the rows would make the
    // vector longer or shift the second row, and the comparison would fail.
    for (const auto& [name, pixels] : cases) {
        engine::Image::Decoded picture;
        ASSERT_TRUE(engine::decodeJpegXr(readPicture(name), picture)) << name;
        EXPECT_EQ(picture.width, 3);
        EXPECT_EQ(picture.height, 2);
        EXPECT_EQ(picture.rgba, pixels) << name;
    }
}

TEST(JpegXrTest, refusesWhatIsNoPicture) {
    engine::Image::Decoded picture;
    EXPECT_FALSE(engine::decodeJpegXr("", picture));
    EXPECT_FALSE(engine::decodeJpegXr("no picture at all", picture));
    // The first 60 bytes of a file that decodes in full above: a proper beginning alone must not
    // pass.
    EXPECT_FALSE(engine::decodeJpegXr(readPicture("gray.jxr").substr(0, 60), picture));
}

}  // namespace
