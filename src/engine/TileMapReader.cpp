/*
 * Turns the text of a tile map into a TileMapFile, or into nothing when a check fails.
 * readTileMap() walks the text once with a single TagReader, which readTileSet() also moves on,
 * and fills in sizes, tile sets and layers as their tags come by. The map tag therefore has to
 * come before the layer data, whose tile count follows from it. Failed checks are gathered in one
 * flag, and the map is handed out only at the end.
 */
#include "engine/TileMapReader.h"

#include <zlib.h>

#include <algorithm>
#include <charconv>

#include "framework/core/Base64.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/FileName.h"
#include "framework/core/Path.h"

namespace engine {
namespace {

// In tiles. A layer has at most 1024 * 1024 = 1048576 of them, so inflateTo() never reserves more
// than 4 MiB.
constexpr int kMaxSide = 1024;
// In pixels; the largest pictures are not larger.
constexpr int kMaxTile = 4096;
// Above it stand marks for mirrored tiles.
constexpr uint32_t kTileMask = 0x1FFFFFFF;

// Reads the leading digits and ignores the rest, so "32px" gives 32; text without a number, such
// as that of a missing attribute, gives 0.
int toNumber(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// Steps from tag to tag.
class TagReader {
public:
    // Only views are held and returned, so the text has to outlive them.
    explicit TagReader(std::string_view text) : m_text(text) {}

    bool next() {
        const size_t start = m_text.find('<', m_end);
        const size_t end = start == m_text.npos ? start : m_text.find('>', start);
        if (end == m_text.npos) {
            return false;
        }
        m_tag = m_text.substr(start + 1, end - start - 1);
        m_end = end + 1;
        return true;
    }

    // The name has to end where that of the tag does: "image" fits "image/" but not "imagelayer".
    bool is(std::string_view name) const {
        return m_tag.starts_with(name) &&
               (m_tag.size() == name.size() ||
                std::string_view(" \t\r\n/").find(m_tag[name.size()]) != std::string_view::npos);
    }

    std::string_view attribute(std::string_view name) const {
        // The leading space keeps "width" from being found inside "tilewidth".
        const std::string mark = " " + std::string(name) + "=\"";
        const size_t start = m_tag.find(mark);
        if (start == m_tag.npos) {
            return {};
        }
        const std::string_view value = m_tag.substr(start + mark.size());
        return value.substr(0, value.find('"'));
    }
    int number(std::string_view name) const { return toNumber(attribute(name)); }

    // What stands between this tag and the next.
    std::string_view content() const {
        return m_text.substr(m_end, m_text.find('<', m_end) - m_end);
    }

private:
    std::string_view m_text;
    std::string_view m_tag;
    size_t m_end = 0;
};

// Inflates zlib and gzip data of a known length; empty when it is not so long.
std::string inflateTo(std::string_view packed, size_t size) {
    std::string data(size, '\0');
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(data.data());
    stream.avail_out = static_cast<uInt>(size);
    constexpr int kFindHeader = 32;
    // With 32 added to the window bits, zlib tells zlib and gzip headers apart by itself.
    if (inflateInit2(&stream, MAX_WBITS + kFindHeader) != Z_OK) {
        return {};
    }
    // Z_FINISH reaches Z_STREAM_END only if everything fits the buffer, so longer data fails there
    // and shorter data fails on total_out.
    const bool isWhole = inflate(&stream, Z_FINISH) == Z_STREAM_END && stream.total_out == size;
    inflateEnd(&stream);
    return isWhole ? data : std::string();
}

std::vector<uint32_t> readBinaryTiles(const TagReader& tag, size_t count) {
    std::string data = decodeBase64(tag.content());
    if (!tag.attribute("compression").empty()) {
        data = inflateTo(data, count * 4);
    }
    std::vector<uint32_t> tiles;
    // A rest of fewer than four bytes is dropped: 10 bytes give two tiles.
    for (size_t i = 0; i + 3 < data.size(); i += 4) {
        tiles.push_back(readLittleEndian<uint32_t>(&data[i]));
    }
    return tiles;
}

std::vector<uint32_t> readListedTiles(std::string_view text) {
    std::vector<uint32_t> tiles;
    while (!text.empty()) {
        uint32_t tile = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), tile);
        if (error == std::errc()) {
            tiles.push_back(tile);
            text.remove_prefix(end - text.data());
        } else {
            // Steps over commas and line breaks one character at a time, so "5,0,7" gives 5, 0 and
            // 7.
            text.remove_prefix(1);
        }
    }
    return tiles;
}

bool isTileSize(int width, int height) {
    return width > 0 && width <= kMaxTile && height > 0 && height <= kMaxTile;
}

// Takes the caller's reader on to the closing tag, so the caller never meets the tags inside the
// set.
bool readTileSet(TagReader& tag, TileMapFile& map) {
    TileSet set;
    set.firstTile = tag.number("firstgid");
    set.tileWidth = tag.number("tilewidth");
    set.tileHeight = tag.number("tileheight");
    set.spacing = tag.number("spacing");
    set.margin = tag.number("margin");
    while (tag.next() && !tag.is("/tileset")) {
        if (tag.is("image")) {
            // Pictures are found by their plain names, wherever the map was drawn.
            set.fileName = lussetBase::IO::Path::getFileName(tag.attribute("source"));
        }
    }
    // Has to be worked out before the set is moved away. clamp() leaves a number as it is only
    // from 0 to 4096; a missing spacing counts as 0 and passes, while a missing tile width is 0
    // and fails.
    const bool isGood = set.firstTile > 0 && isTileSize(set.tileWidth, set.tileHeight) &&
                        std::clamp(set.spacing, 0, kMaxTile) == set.spacing &&
                        std::clamp(set.margin, 0, kMaxTile) == set.margin &&
                        isSafeFileName(set.fileName);
    map.tileSets.push_back(std::move(set));
    return isGood;
}

bool hasGoodSize(const TileMapFile& map) {
    return map.width > 0 && map.width <= kMaxSide && map.height > 0 && map.height <= kMaxSide &&
           isTileSize(map.tileWidth, map.tileHeight);
}

}  // namespace

std::optional<TileMapFile> readTileMap(std::string_view text) {
    TileMapFile map;
    TagReader tag(text);
    bool isGood = true;
    bool isVisible = true;
    while (tag.next()) {
        if (tag.is("map")) {
            map.width = tag.number("width");
            map.height = tag.number("height");
            map.tileWidth = tag.number("tilewidth");
            map.tileHeight = tag.number("tileheight");
        } else if (tag.is("tileset")) {
            isGood &= readTileSet(tag, map);
        } else if (tag.is("layer")) {
            // Holds for the data up to the next layer tag; a layer without the attribute is
            // visible.
            isVisible = tag.attribute("visible") != "0";
        } else if (tag.is("data") && isVisible && hasGoodSize(map)) {
            const bool isBinary = tag.attribute("encoding") == "base64";
            const size_t count = size_t(map.width) * map.height;
            map.layers.push_back(isBinary ? readBinaryTiles(tag, count)
                                          : readListedTiles(tag.content()));
        }
    }
    for (std::vector<uint32_t>& layer : map.layers) {
        // Also turns down a layer that could not be unpacked, as it is empty here.
        isGood &= layer.size() == size_t(map.width) * map.height;
        for (uint32_t& tile : layer) {
            // 0x80000005 becomes tile 5.
            tile &= kTileMask;
        }
    }
    isGood &= hasGoodSize(map) && !map.layers.empty();
    return isGood ? std::optional(std::move(map)) : std::nullopt;
}

}  // namespace engine
