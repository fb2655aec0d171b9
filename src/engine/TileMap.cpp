/*
 * Shows a tile map by drawing prepared quads. loadMap reads the file, and makeBatches turns it
 * into one batch for each pair of layer and tile set; living maps of the same file share the
 * result. init copies the quads into the node's own buffers, and draw sends them off in batch
 * order, so later layers cover earlier ones.
 */
#include "engine/TileMap.h"

#include <map>

#include "engine/Director.h"
#include "engine/FileUtils.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/TileMapReader.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Log.h"

namespace engine {

// One tile picture of one layer, with all that it draws.
struct TileBatch {
    Ref<Texture> texture;
    std::vector<Quad> quads;
};

// mapSize counts tiles, tileSize is in pixels. The batches follow the layers, and within a layer
// the tile sets.
struct TileMapData {
    Size mapSize;
    Size tileSize;
    std::vector<TileBatch> batches;
};

namespace {

// Cuts the tiles out of one picture.
class TileCutter {
public:
    // The last column has no spacing behind it, so one spacing is added before dividing: a picture
    // 136 wide with margin 1, spacing 2 and tiles of 32 holds (136 - 2 + 2) / 34 = 4 columns.
    TileCutter(const TileSet& set, const Texture& texture)
        : m_set(set),
          m_width(static_cast<float>(texture.getPixelWidth())),
          m_height(static_cast<float>(texture.getPixelHeight())),
          m_columns((texture.getPixelWidth() - 2 * set.margin + set.spacing) /
                    (set.tileWidth + set.spacing)) {}

    // False for a tile that the picture does not hold.
    bool cut(uint32_t tile, Quad& quad) const {
        // The picture is narrower than one tile; with 0 columns the modulo below would divide by
        // zero.
        if (m_columns <= 0) {
            return false;
        }
        // With 4 columns, tile 5 lies in column 1 and row 1; at margin 1 and a step of 34 its left
        // edge is 35.
        const uint32_t column = tile % m_columns;
        const uint32_t row = tile / m_columns;
        const float left = m_set.margin + float(column) * (m_set.tileWidth + m_set.spacing);
        const float top = m_set.margin + float(row) * (m_set.tileHeight + m_set.spacing);
        setTexCoords(quad, left / m_width, top / m_height, (left + m_set.tileWidth) / m_width,
                     (top + m_set.tileHeight) / m_height);
        // Numbers beyond the last row end below the picture.
        return top + m_set.tileHeight <= m_height;
    }

private:
    const TileSet& m_set;
    float m_width;
    float m_height;
    int m_columns;
};

// The tiles of a layer that belong to one set, whose numbers end before the given one.
std::vector<Quad> makeQuads(const TileMapFile& file, const std::vector<uint32_t>& layer,
                            const TileSet& set, uint32_t end, const Texture& texture) {
    const float scale = Director::instance().getContentScaleFactor();
    const TileCutter cutter(set, texture);
    std::vector<Quad> quads;
    for (size_t i = 0; i < layer.size(); ++i) {
        Quad quad;
        if (layer[i] < set.firstTile || layer[i] >= end ||
            !cutter.cut(layer[i] - set.firstTile, quad)) {
            continue;
        }
        const int column = static_cast<int>(i) % file.width;
        // Cells run from the top left, while y points up in the node. In a map 20 wide and 10
        // high, cell 45 lies in column 5 and row 9 - 2 = 7 from the bottom.
        const int row = file.height - 1 - static_cast<int>(i) / file.width;
        // The place goes by the map's tile size, the extent by the set's: larger tiles reach over
        // the cells to the right and above.
        setPositions(quad, {column * file.tileWidth / scale, row * file.tileHeight / scale,
                            set.tileWidth / scale, set.tileHeight / scale});
        quads.push_back(quad);
    }
    return quads;
}

std::vector<TileBatch> makeBatches(const TileMapFile& file) {
    std::vector<TileBatch> batches;
    for (const std::vector<uint32_t>& layer : file.layers) {
        for (size_t i = 0; i < file.tileSets.size(); ++i) {
            const TileSet& set = file.tileSets[i];
            // A set ends where the next begins, so the sets must come in rising order of
            // firstTile.
            const uint32_t end =
                i + 1 < file.tileSets.size() ? file.tileSets[i + 1].firstTile : UINT32_MAX;
            // When a picture can't be loaded, the tiles of its set are left out and the map still
            // loads.
            if (Texture* texture = TextureCache::instance().add(set.fileName)) {
                batches.push_back({texture, makeQuads(file, layer, set, end, *texture)});
            }
        }
    }
    return batches;
}

std::shared_ptr<const TileMapData> loadMap(const std::string& fileName) {
    // Weak pointers let the data go with its last map; the file is then read again. A failed read
    // is not remembered.
    static auto& known = *new std::map<std::string, std::weak_ptr<const TileMapData>>();
    if (auto data = known[fileName].lock()) {
        return data;
    }
    std::string text;
    const std::optional<TileMapFile> file =
        FileUtils::read(fileName, text) ? readTileMap(text) : std::nullopt;
    if (!file) {
        logMessage(LogLevel::Warning, "TileMap", "%s can't be read", fileName.c_str());
        return nullptr;
    }
    const auto data = std::make_shared<const TileMapData>(
        TileMapData{{float(file->width), float(file->height)},
                    {float(file->tileWidth), float(file->tileHeight)},
                    makeBatches(*file)});
    known[fileName] = data;
    return data;
}

}  // namespace

TileMap* TileMap::create(const std::string& fileName) {
    return make<TileMap>(fileName);
}

TileMap::TileMap() = default;
TileMap::~TileMap() = default;

bool TileMap::init(const std::string& fileName) {
    m_data = loadMap(fileName);
    if (!m_data) {
        return false;
    }
    const float scale = Director::instance().getContentScaleFactor();
    setContentSize({m_data->mapSize.width * m_data->tileSize.width / scale,
                    m_data->mapSize.height * m_data->tileSize.height / scale});
    for (const TileBatch& batch : m_data->batches) {
        // Quads are placed with this node's matrix, so maps that share the data need buffers of
        // their own.
        QuadBuffer quads(batch.quads.size());
        std::copy(batch.quads.begin(), batch.quads.end(), quads.edit().begin());
        m_quads.push_back(std::move(quads));
    }
    return true;
}

const Size& TileMap::getMapSize() const {
    return m_data->mapSize;
}

const Size& TileMap::getTileSize() const {
    return m_data->tileSize;
}

void TileMap::draw() {
    for (size_t i = 0; i < m_quads.size(); ++i) {
        Texture* texture = m_data->batches[i].texture;
        Renderer::instance().draw(
            m_quads[i].place(getWorldMatrix(), getWorldRevision()),
            {texture, ProgramCache::instance().forTextures(texture->getFormat()),
             Blending::kPremultiplied});
    }
}

}  // namespace engine
