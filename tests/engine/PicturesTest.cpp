/*
 * Checks the way of a picture from a file through Image into a texture, and how long TextureCache
 * keeps that texture. Pictures are made with pngOf, read from stored files or painted straight
 * into the cache under a name. Many checks depend on who still holds an object, so the autorelease
 * pool is drained at chosen points before the cache is asked.
 */
#include <gmock/gmock.h>

#include "engine/Director.h"
#include "engine/Image.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextureCache.h"
#include "framework/core/Log.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"

using namespace engine;

namespace {

// Stands at file scope because the log hook is a lambda without captures and can't reach a local
// variable.
int logLines = 0;

// Gives the bytes of a PNG that the engine itself has written; the folder is needed only for the
// way through a file.
std::string pngOf(int width, int height) {
    const DeviceFolder folder;
    std::vector<uint8_t> pixels;
    for (int i = 0; i < width * height; ++i) {
        // Red grows by 40 per pixel and wraps at 256, so pixel 7 gets 280 - 256 = 24. Alpha
        // switches between 128 and 255, which gives the picture some real transparency.
        pixels.insert(pixels.end(), {uint8_t(i * 40), 100, 200, uint8_t(i % 2 ? 255 : 128)});
    }
    EXPECT_TRUE(Image::createFromPixels(width, height, pixels)->saveToPng(folder.path("a.png")));
    return readFile(folder.path("a.png"));
}

}  // namespace

TEST(ImageTest, PngKeepsItsPixels) {
    const Ref<Image> image = Image::createFromMemory(pngOf(3, 2), "png");
    ASSERT_NE(image, nullptr);
    EXPECT_EQ(image->getWidth(), 3);
    EXPECT_EQ(image->getHeight(), 2);
    EXPECT_TRUE(image->hasAlpha());
    // The first pixel comes back with its colours as they were, not multiplied by its alpha of
    // 128.
    EXPECT_THAT(std::vector(image->getPixels().begin(), image->getPixels().begin() + 8),
                testing::ElementsAre(0, 100, 200, 128, 40, 100, 200, 255));
    drainAutoreleasePool();
}

TEST(ImageTest, JpegAndTiffAreRead) {
    for (const char* format : {"jpg", "tif"}) {
        const std::string data = readFile(std::string("tests/engine/pictures/orange.") + format);
        const Ref<Image> image = Image::createFromMemory(data, format);
        ASSERT_NE(image, nullptr) << format;
        EXPECT_EQ(image->getWidth(), 8);
        EXPECT_EQ(image->getHeight(), 4);
        // JPEG doesn't keep exact values, hence the margin of 4. Alpha, which is compared exactly
        // below, has to be full.
        EXPECT_NEAR(image->getPixels()[0], 255, 4);
        EXPECT_NEAR(image->getPixels()[1], 128, 4);
        EXPECT_EQ(image->getPixels()[3], 255);
        // Half a file must give no image at all, not one that is filled in part.
        EXPECT_EQ(Image::createFromMemory(data.substr(0, data.size() / 2), format), nullptr);
    }
    drainAutoreleasePool();
}

TEST(ImageTest, BadPicturesGiveNoTextureAndOneLine) {
    Stage stage;
    const DeviceStorage device;
    const std::string good = pngOf(20, 20);
    // The width stands behind the first 16 bytes; the checksum of that piece doesn't matter here.
    std::string huge = good;
    // Four bytes with the highest first, 0x00010000, make a width of 65536. The length is given
    // because the text would otherwise end at its first zero byte.
    huge.replace(16, 4, std::string("\x00\x01\x00\x00", 4));
    const std::pair<const char*, std::string> cases[] = {
        {"cut.png", good.substr(0, good.size() / 2)},
        {"noise.png", std::string(500, 'x')},
        {"empty.png", ""},
        {"huge.png", huge},
        {"noise.jpg", std::string(500, 'x')},
        {"noise.tif", "II*\0" + std::string(500, 'x')},
    };
    for (const auto& [name, contents] : cases) {
        device.put(std::string("files/Cache/") + name, contents);
    }
    LT_independence_set_hook([](uint32_t, const char*, const char*) -> void* {
        ++logLines;
        return nullptr;
    });
    // The last name has no file behind it yet; that too must cost exactly one line.
    for (const char* name : {"cut.png", "noise.png", "empty.png", "huge.png", "noise.jpg",
                             "noise.tif", "missing.png"}) {
        logLines = 0;
        EXPECT_EQ(Sprite::create(name), nullptr) << name;
        EXPECT_EQ(logLines, 1) << name;
    }
    LT_independence_set_hook(nullptr);
    // A failure is not remembered.
    device.put("files/Cache/missing.png", good);
    EXPECT_NE(Sprite::create("missing.png"), nullptr);
    TextureCache::instance().removeAll();
}

TEST(TextureCacheTest, ForgetsOnlyWhatNobodyHolds) {
    Stage stage;
    TextureCache& cache = TextureCache::instance();
    cache.removeAll();
    paint("held", 4, 4, {1, 2, 3, 255});
    paint("free", 4, 4, {1, 2, 3, 255});
    const Ref<Sprite> sprite = Sprite::create("held");
    // Drops the pool's references, which would otherwise count as holders. After this only the
    // sprite and the cache hold textures.
    drainAutoreleasePool();
    // Each texture takes 4 * 4 pixels of 4 bytes, which is 64.
    EXPECT_EQ(cache.getByteCount(), 2 * 64u);
    cache.removeUnused();
    EXPECT_EQ(cache.getCount(), 1u);
    EXPECT_EQ(cache.get("held"), sprite->getTexture());

    // Purging takes the name, not the picture.
    cache.removeAll();
    EXPECT_EQ(cache.get("held"), nullptr);
    // The sprite's own reference keeps the texture alive without the cache.
    EXPECT_EQ(sprite->getTexture()->getPixelWidth(), 4);
}

TEST(TextureCacheTest, ASceneThatPurgesAsItEndsLeavesNoTexture) {
    // Purges the caches either in cleanup or in its destructor, which runs only when the last
    // reference to the scene is gone. The test goes through both moments.
    class Purging : public Scene {
    public:
        explicit Purging(bool isInCleanup) : m_isInCleanup(isInCleanup) {}
        ~Purging() override {
            if (!m_isInCleanup) {
                Director::instance().purgeCachedData();
            }
        }
        void cleanup() override {
            // The children go before the purge, so that the scene no longer holds on to their
            // textures through them.
            removeAllChildren();
            if (m_isInCleanup) {
                Director::instance().purgeCachedData();
            }
            Scene::cleanup();
        }

    private:
        bool m_isInCleanup;
    };
    Stage stage;
    TextureCache& cache = TextureCache::instance();
    cache.removeAll();
    for (const bool isInCleanup : {true, false}) {
        paint("old", 4, 4, {1, 2, 3, 255});
        Scene* const scene = autoreleased(Ref<Scene>::adopt(new Purging(isInCleanup)));
        scene->addChild(Sprite::create("old"));
        Director::instance().runScene(scene);
        stage.frames();
        Scene* const next = Scene::create();
        // Loaded before the old scene ends, so this texture is already in the cache when the purge
        // comes and must survive it.
        paint("new", 4, 4, {1, 2, 3, 255});
        next->addChild(Sprite::create("new"));
        Director::instance().replaceScene(next);
        stage.frames();
        EXPECT_EQ(cache.get("old"), nullptr) << isInCleanup;
        EXPECT_NE(cache.get("new"), nullptr);
        // The purge was for that moment: what is put aside later stays.
        next->removeAllChildren();
        stage.frames(2);
        EXPECT_NE(cache.get("new"), nullptr);
    }
    cache.removeAll();
}

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();

TEST(TextureCacheTest, ADecodedFileIsGoneOnceItIsATexture) {
    Stage stage;
    const DeviceStorage device;
    device.put("files/Cache/large.png", pngOf(500, 500));
    // Clears away what making the file has left in the pool, so that the difference measured below
    // belongs to the loading alone.
    drainAutoreleasePool();
    const Ref<Sprite> sprite = Sprite::create("large.png");
    const auto atOnce = static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
    drainAutoreleasePool();
    const auto later = static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
    // The decoded picture takes 500 * 500 * 4 = 1000000 bytes. Had it waited in the pool, the
    // second drain would free all of that; a quarter is the limit here.
    EXPECT_LT(atOnce - later, 500 * 500);
    TextureCache::instance().removeAll();
}
#endif

TEST(TextureCacheTest, TheFormatIsThatOfTheMomentOfLoading) {
    Stage stage;
    Texture::setDefaultFormat(PixelFormat::Rgba4444);
    paint("small", 4, 4, {16, 32, 48, 255});
    Texture::setDefaultFormat(PixelFormat::Rgba8888);
    paint("exact", 4, 4, {16, 32, 48, 255});
    // Two bytes per pixel make 4 * 4 * 2 = 32. The default has changed since, but the texture
    // keeps the format it was made with.
    EXPECT_EQ(TextureCache::instance().get("small")->getByteCount(), 32u);
    EXPECT_EQ(TextureCache::instance().get("exact")->getByteCount(), 64u);
}
