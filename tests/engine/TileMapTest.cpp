/*
 * Checks the reading of tile maps from text and the drawing of a map on the stage. The reader
 * tests wrap tile data in a small XML map built by mapWith() and look at what readTileMap()
 * returns, which tests as false for damaged text. The drawing test loads a map from a file, gives
 * it a painted picture as its tiles, and reads colours back from the finished frame.
 */
#include "engine/TileMap.h"

#include <gmock/gmock.h>

#include "engine/TileMapReader.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// The default size asks for four tile numbers. Passing another size changes only the map's own
// attributes, so a test can set them at odds with the data.
std::string mapWith(const std::string& data, const std::string& size = "width=\"2\" height=\"2\"") {
    return "<?xml version=\"1.0\"?><map " + size +
           " tilewidth=\"32\" tileheight=\"32\"><tileset firstgid=\"1\" tilewidth=\"32\" "
           "tileheight=\"32\"><image source=\"../art/sea.png\"/></tileset><layer name=\"a\">" +
           data + "</layer></map>";
}

}  // namespace

TEST(TileMapReaderTest, ReadsEachWayOfWritingTiles) {
    // The same four tiles in three encodings. The line breaks and blanks around the data belong to
    // the test and must not count.
    for (const char* data : {
             "<data encoding=\"csv\">\n1,2,\n0,1\n</data>",
             "<data encoding=\"base64\">\n AQAAAAIAAAAAAAAAAQAAAA==\n</data>",
             "<data encoding=\"base64\" compression=\"zlib\">eJxjZGBgYGKAAEYgBgAAPAAF</data>",
         }) {
        const auto map = readTileMap(mapWith(data));
        ASSERT_TRUE(map) << data;
        EXPECT_THAT(map->layers, ElementsAre(ElementsAre(1, 2, 0, 1))) << data;
        // The map names "../art/sea.png"; only the last part of the path is kept.
        EXPECT_EQ(map->tileSets[0].fileName, "sea.png");
    }
}

TEST(TileMapReaderTest, RefusesDamagedMaps) {
    const std::string good = "<data encoding=\"csv\">1,2,0,1</data>";
    // A size of -2 by -2 multiplies to 4, the very number of tiles given, so checking the product
    // alone would let it through. 99999 by 99999 is nearly ten thousand million, more than 32 bits
    // can hold. The cut at 150 characters falls inside the image tag, before any layer.
    for (const std::string& text : {
             std::string(),
             std::string("<map"),
             mapWith(""),
             mapWith("<data encoding=\"csv\">1,2,0</data>"),
             mapWith("<data encoding=\"base64\">AQAAAA==</data>"),
             mapWith("<data encoding=\"base64\" compression=\"zlib\">AQAAAA==</data>"),
             mapWith(good, "width=\"-2\" height=\"-2\""),
             mapWith(good, "width=\"99999\" height=\"99999\""),
             mapWith(good, "width=\"2\" height=\"2\" tilewidth=\"2000000000\""),
             mapWith(good + "</layer><tileset firstgid=\"9\" tilewidth=\"32\" tileheight=\"32\" "
                            "margin=\"2000000000\"><image source=\"a.png\"/></tileset><layer>"),
             mapWith(good).substr(0, 150),
         }) {
        EXPECT_FALSE(readTileMap(text)) << text;
    }
}

TEST(TileMapTest, DrawsItsTilesAndSharesWhatItRead) {
    Stage stage;
    Scene* scene = stage.scene();
    // The picture holds two tiles of 32 pixels side by side: the first is red, the second blue.
    paint("sea.png", 64, 32, [](Point p) {
        return p.x < 0.5f ? Color4{255, 0, 0, 255} : Color4{0, 0, 255, 255};
    });
    TileMap* map = TileMap::create("tests/engine/pictures/sea.tmx");
    ASSERT_NE(map, nullptr);
    EXPECT_EQ(map->getMapSize(), Size(16, 16));
    EXPECT_EQ(map->getTileSize(), Size(32, 32));
    // 16 tiles of 32 pixels are 512 pixels, which come to 256 points. A tile therefore covers 16
    // points on the stage.
    EXPECT_EQ(map->getContentSize(), Size(256, 256));
    scene->addChild(map);
    // The first row of the file, which is the upper one: tiles 2, 2, 1.
    const Ref<Image> picture = stage.picture();
    // The top row lies between 240 and 256, and x = 8, 24 and 40 are the middles of its first
    // three tiles.
    EXPECT_EQ(colorAt(*picture, 8, 250), "0000ff");
    EXPECT_EQ(colorAt(*picture, 24, 250), "0000ff");
    EXPECT_EQ(colorAt(*picture, 40, 250), "ff0000");
    EXPECT_EQ(TileMap::create("missing.tmx"), nullptr);
}
