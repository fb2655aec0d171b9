/*
 * Reads pairs of PNG files, numbered from 0, and writes each pair as one picture of double width,
 * until a number has no left or no right file.
 */
#include "tests/road/SideBySide.h"

#include <gtest/gtest.h>

#include <array>
#include <fstream>

#include "engine/Image.h"
#include "tests/kit/Stage.h"

void joinPictures(const std::string& name) {
    for (int number = 0;; ++number) {
        std::array<const engine::Image*, 2> halves{};
        for (const bool isRight : {false, true}) {
            const std::string path =
                picturePath(name + (isRight ? "-right-" : "-left-") + std::to_string(number));
            std::ifstream file(path, std::ios::binary);
            const std::string data(std::istreambuf_iterator<char>(file), {});
            if (data.empty()) {
                return;
            }
            halves[isRight] = engine::Image::createFromMemory(data, "png");
            ASSERT_TRUE(halves[isRight]);
        }
        const int width = halves[0]->getWidth();
        const int height = halves[0]->getHeight();
        std::vector<uint8_t> pixels;
        // Pixels are four bytes each, row by row, so each row of the left half is followed by the
        // same row of the right one. Both are read with the size of the left: at a width of 640, a
        // row is 2560 bytes of each.
        for (int row = 0; row < height; ++row) {
            for (const engine::Image* const half : halves) {
                const auto start = half->getPixels().begin() + row * width * 4;
                pixels.insert(pixels.end(), start, start + width * 4);
            }
        }
        const engine::Image* const both =
            engine::Image::createFromPixels(width * 2, height, std::move(pixels));
        EXPECT_TRUE(both->saveToPng(picturePath(name + "-" + std::to_string(number))));
    }
}
