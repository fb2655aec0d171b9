/*
 * Runs the engine for tests on one surface of 640 by 960 pixels, twice the design space each way.
 * A Stage resets the director at both ends of its life, scene() sets an empty scene running, and
 * frames() moves the time on for seconds() and linger() too. Touches pass through send(), and
 * expectPicture() measures a picture against a kept one.
 */
#include "tests/kit/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "phone/Window.h"

namespace {

constexpr int kWidth = 640;
constexpr int kHeight = 960;

// Only the presence of the variable counts, so SHOW_STAGE=0 opens a window as well.
const bool isWatched = std::getenv("SHOW_STAGE");

// One surface serves all tests of a program.
Window& window() {
    static Window window(kWidth, kHeight, !isWatched);
    return window;
}

using Send = void (engine::GLView::*)(int, const int*, const float*, const float*);

void send(Send phase, float x, float y, int id) {
    const float pixelX = x * 2;
    // Points count from the bottom and pixels from the top: the point (10, 20) becomes the pixel
    // (20, 920).
    const float pixelY = kHeight - y * 2;
    (engine::GLView::instance().*phase)(1, &id, &pixelX, &pixelY);
}

}  // namespace

Stage::Stage() {
    window();
    engine::Director::instance().reset();
    if (window().makeCurrent()) {
        engine::Director::instance().restoreSurface();
    }
    engine::Director::instance().setFixedDelta(1.0f / 60);
    engine::GLView::instance().setFrameSize(kWidth, kHeight);
}

Stage::~Stage() {
    engine::Director::instance().reset();
}

engine::Scene* Stage::scene() {
    engine::Director& director = engine::Director::instance();
    engine::Scene* scene = engine::Scene::create();
    if (director.getRunningScene()) {
        director.replaceScene(scene);
    } else {
        director.runScene(scene);
    }
    frames();
    // Nobody has tapped before it.
    engine::GLView::instance().cancelTouches();
    return scene;
}

void Stage::frames(int count) {
    for (int i = 0; i < count; ++i) {
        engine::Director::instance().drawFrame();
        if (isWatched) {
            window().present();
            // Holds a watched test to about 60 frames a second; unwatched ones run as fast as they
            // can.
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }
}

void Stage::linger() {
    if (isWatched) {
        seconds(4);
    }
}

void Stage::seconds(float time) {
    // Rounds to the nearest frame, so a product just below a whole number doesn't lose one: 0.5 s
    // makes 30 frames.
    frames(static_cast<int>(std::lround(time * 60)));
}

void Stage::touchBegan(float x, float y, int id) {
    send(&engine::GLView::touchesBegan, x, y, id);
}

void Stage::touchMoved(float x, float y, int id) {
    send(&engine::GLView::touchesMoved, x, y, id);
}

void Stage::touchEnded(float x, float y, int id) {
    send(&engine::GLView::touchesEnded, x, y, id);
}

void Stage::touchCancelled(float x, float y, int id) {
    send(&engine::GLView::touchesCancelled, x, y, id);
}

void Stage::tap(float x, float y) {
    touchBegan(x, y);
    touchEnded(x, y);
}

void Stage::loseSurface() {
    window().renewSurface();
}

engine::Ref<engine::Image> Stage::picture() {
    engine::Director::instance().drawScene();
    return window().picture();
}

std::string colorAt(const engine::Image& picture, float x, float y) {
    const int column = static_cast<int>(x * picture.getWidth() / 320);
    // Rows count from the top. In a picture of 640 by 960 the point (10, 20) is column 20, row
    // 919. x must stay below 320 and y below 480, or the index leaves the picture.
    const int row = picture.getHeight() - 1 - static_cast<int>(y * picture.getHeight() / 480);
    const uint8_t* pixel = &picture.getPixels()[(size_t(row) * picture.getWidth() + column) * 4];
    char text[7];
    std::snprintf(text, sizeof(text), "%02x%02x%02x", pixel[0], pixel[1], pixel[2]);
    return text;
}

std::string picturePath(const std::string& name) {
    std::filesystem::create_directories("build/pictures");
    return "build/pictures/" + name + ".png";
}

void expectPicture(const engine::Image& picture, const std::string& path) {
    if (std::getenv("KEEP_PICTURES")) {
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        EXPECT_TRUE(picture.saveToPng(path));
        return;
    }
    const engine::Ref<engine::Image> kept = engine::Image::createFromFile(path);
    // Graphics processors round differently and smooth edges their own way.
    constexpr int kNoticed = 24;
    // A share of the colour values, not of the pixels: 640 by 960 pixels have 2,457,600 values, so
    // 4,915 noticed ones pass and 4,916 fail.
    constexpr double kShare = 0.002;
    size_t noticed = 0;
    const bool isSameSize =
        kept && kept->getWidth() == picture.getWidth() && kept->getHeight() == picture.getHeight();
    const std::vector<uint8_t>& pixels = picture.getPixels();
    // Without a kept picture of the same size the loop never runs, which also keeps a null one
    // from being read; the failure then speaks of 0 values.
    for (size_t i = 0; isSameSize && i < pixels.size(); ++i) {
        noticed += std::abs(pixels[i] - kept->getPixels()[i]) > kNoticed;
    }
    if (!isSameSize || noticed > pixels.size() * kShare) {
        const std::string now = picturePath(std::filesystem::path(path).stem());
        picture.saveToPng(now);
        ADD_FAILURE() << path << " looks different now, in " << noticed << " values; see " << now;
    }
}
