#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TileSet {
    std::string fileName;
    uint32_t firstTile = 0;
    int tileWidth = 0;
    int tileHeight = 0;
    int spacing = 0;
    int margin = 0;
};

// What a ".tmx" file says, as it says it.
struct TileMapFile {
    int width = 0;
    int height = 0;
    int tileWidth = 0;
    int tileHeight = 0;
    std::vector<TileSet> tileSets;
    // Tile numbers of each visible layer, row by row from the top; 0 is an empty place.
    std::vector<std::vector<uint32_t>> layers;
};

// Nothing for a damaged file.
std::optional<TileMapFile> readTileMap(std::string_view text);

}  // namespace engine
