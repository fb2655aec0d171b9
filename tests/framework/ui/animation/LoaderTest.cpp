/*
 * Builds animation files from short descriptions, reads them back through the loader and compares
 * parts, frames and images with what was written. Damaged files have to be refused, and files in
 * use are shared. The last two tests go through storage, where a file is put under assets/ but
 * asked for by its bare name; the cache they use is reached through static calls.
 */
#include <gtest/gtest.h>

#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "framework/ui/animation/RZSSBinaryLoaderCache.h"
#include "tests/kit/AnimationFile.h"

namespace {

// Values joined by > run from the first frame shown to the last, so frame 2 holds the right-hand
// ones. The opacity goes to 300 on purpose and is read back as 255.
const char* const kSail = R"(
    rate 24
    frames 3
    part ghost ghost.png
    part sail sail.png add
    part rope ../rope.png
    show sail 0-2 rect=4,6,64,32 at=-100,20>100,20 origin=32,16 opacity=0>300 turn=0>90 scale=1,2
    mark 1 hit
)";

TEST(AnimationLoader, ReadsWhatWasWritten) {
    const auto loader = LTSSBinaryLoader::loadFromBinary(makeAnimation(kSail));
    ASSERT_TRUE(loader);
    const LTSSData& data = *loader->getSSData();
    EXPECT_EQ(data.frameRate, 24);
    ASSERT_EQ(data.frames.size(), 3u);
    EXPECT_FALSE(data.frames[0].hasUserData);
    EXPECT_TRUE(data.frames[1].hasUserData);
    // The mark sits in a part entry of its own, behind the visible sail in frame 1.
    EXPECT_EQ(*data.frames[1].parts[1].userData, "hit");

    const LTSSPartFrameData& sail = data.frames[2].parts[0];
    EXPECT_EQ(data.parts[sail.part].name, "sail");
    EXPECT_EQ(data.parts[sail.part].blend, LTSSPartData::Blend::Add);
    EXPECT_EQ(std::tuple(sail.sourceX, sail.sourceY, sail.sourceWidth, sail.sourceHeight),
              std::tuple(4, 6, 64, 32));
    EXPECT_EQ(std::tuple(sail.x, sail.y, sail.originX, sail.originY), std::tuple(100, 20, 32, 16));
    EXPECT_EQ(std::tuple(sail.rotation, sail.scaleX, sail.scaleY), std::tuple(90.f, 1.f, 2.f));
    EXPECT_EQ(sail.opacity, 255);

    // A name that leads out of its folder is none.
    EXPECT_EQ(loader->getImageFiles(), (std::vector<std::string>{"ghost.png", "sail.png", ""}));
    EXPECT_EQ(data.parts.back().image, LTSSPartData::NO_IMAGE);
}

TEST(AnimationLoader, DropsUnusedImages) {
    std::string bytes = makeAnimation("frames 1\npart a a.png\npart b b.png\npart c c.png");
    // The second part takes the third image.
    bytes[bytes.find('b', 40) - 6] = 2;
    const auto loader = LTSSBinaryLoader::loadFromBinary(bytes);
    ASSERT_TRUE(loader);
    EXPECT_EQ(loader->getImageFiles(), (std::vector<std::string>{"a.png", "c.png"}));
    EXPECT_EQ(loader->getSSData()->parts[1].image, 1);
    // With b.png dropped, c.png moves from place 2 to 1, and both parts that use it must be
    // renumbered.
    EXPECT_EQ(loader->getSSData()->parts[2].image, 1);
}

TEST(AnimationLoader, RefusesDamagedFiles) {
    const std::string whole = makeAnimation(kSail);
    for (size_t size = 0; size < whole.size(); ++size) {
        std::string cut = whole.substr(0, size);
        EXPECT_FALSE(LTSSBinaryLoader::loadFromBinary(cut)) << size;
        // The same with an end that fits the new length.
        if (size >= 10) {
            // Writes size - 1 with the low byte first: a cut to 300 bytes gets 299, which is 0x2b
            // and 0x01. The result isn't checked, as such a file might be readable; the loader
            // just has to survive it.
            cut[0] = static_cast<char>((size - 1) & 0xff);
            cut[1] = static_cast<char>((size - 1) >> 8);
            LTSSBinaryLoader::loadFromBinary(cut);
        }
    }
    EXPECT_FALSE(LTSSBinaryLoader::loadFromBinary(makeAnimation("frames 0")));
    std::string strayPart = makeAnimation("frames 1\nmark 0 x");
    strayPart[10] = 1;
    EXPECT_FALSE(LTSSBinaryLoader::loadFromBinary(strayPart));
}

TEST(AnimationLoader, SharesAFileWhileItIsUsed) {
    const DeviceStorage storage;
    storage.put("assets/a.ssd", makeAnimation("frames 1\nrate 0"));
    auto first = LTSSBinaryLoader::loadFromFile("a.ssd");
    ASSERT_TRUE(first);
    EXPECT_EQ(first->getSSData()->frameRate, 1) << "one that stands still would never end";
    // Compares the loaders themselves: while first is held, the same one is handed out.
    EXPECT_EQ(LTSSBinaryLoader::loadFromFile("a.ssd"), first);
    storage.put("assets/a.ssd", makeAnimation("frames 2"));
    // first is still held here, so without this call the old content would be shared again.
    LTSSBinaryLoader::forget("a.ssd");
    EXPECT_EQ(LTSSBinaryLoader::loadFromFile("a.ssd")->getSSData()->frames.size(), 2u);
}

TEST(AnimationFileCache, KeepsFilesWhileSomebodyUsesThem) {
    const DeviceStorage storage;
    const auto isKept = [] { return RZSSBinaryLoaderCache::isLoaded("a.ssd"); };
    EXPECT_FALSE(RZSSBinaryLoaderCache::loadFile("a.ssd", false));
    storage.put("assets/a.ssd", makeAnimation("frames 1"));
    // The failed attempt before is not remembered, so the file loads once it exists.
    EXPECT_TRUE(RZSSBinaryLoaderCache::loadFile("a.ssd", false));
    {
        // A second user beside the direct load. After releaseFile() its hold alone keeps the file,
        // and it ends with this block.
        MemoryRegistSSD screen;
        screen.load({"a.ssd", "missing.ssd"}, true);
        RZSSBinaryLoaderCache::releaseFile("a.ssd");
        EXPECT_TRUE(isKept());
        // Set before screen goes, so the last release is put off. Switching the mode off again
        // carries it out and leaves the shared setting off for other tests.
        RZSSBinaryLoaderCache::setDelayReleaseMode(true);
    }
    EXPECT_TRUE(isKept());
    RZSSBinaryLoaderCache::setDelayReleaseMode(false);
    EXPECT_FALSE(isKept());
}

}  // namespace
