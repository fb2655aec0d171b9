#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// A decoded JPEG XR picture: rows from the top, four bytes RGBA for each pixel.
struct JpegXrPicture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba;
};

// False for damaged data, for pictures of one bit per pixel and for oversized ones.
bool decodeJpegXr(std::string_view data, JpegXrPicture& picture);
