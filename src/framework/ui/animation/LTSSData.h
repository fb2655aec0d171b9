#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// A sprite animation. Frames are stored whole: each lists where and how its parts are drawn, from
// back to front, in pixels with y down.

struct LTSSPartData {
    enum class Blend : int16_t { None = -1, Normal, Multiply, Add };

    static constexpr int NO_IMAGE = -1;

    std::string name;
    int image = NO_IMAGE;  // in the loader's list of image files
    Blend blend = Blend::None;
};

struct LTSSPartFrameData {
    enum Flip : uint16_t { FLIP_X = 1, FLIP_Y = 2 };

    int16_t part = 0;
    uint16_t flip = 0;
    int16_t sourceX = 0;
    int16_t sourceY = 0;
    int16_t sourceWidth = 0;
    int16_t sourceHeight = 0;
    int16_t x = 0;
    int16_t y = 0;
    // The point about which the part turns and scales; from the top left of the source.
    int16_t originX = 0;
    int16_t originY = 0;
    int16_t opacity = 255;
    float rotation = 0;  // degrees, counter-clockwise
    float scaleX = 1;
    float scaleY = 1;
    // A command or mark that players run and tell; null without one.
    std::unique_ptr<const std::string> userData;

    // Some records only mark a place.
    bool isDrawn() const { return sourceWidth > 0 && sourceHeight > 0; }
};

struct LTSSFrameData {
    std::vector<LTSSPartFrameData> parts;
    bool hasUserData = false;
};

struct LTSSData {
    int frameRate = 0;
    std::vector<LTSSPartData> parts;
    std::vector<LTSSFrameData> frames;  // at least one
};

using LTSSDataHandle = const LTSSData;
