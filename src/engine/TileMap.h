#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/gl/Quad.h"

namespace engine {

struct TileMapData;

// A map of tiles from a ".tmx" file: all its layers, one draw call for each tile picture. Maps of
// one file share what was read.
class TileMap : public Node {
public:
    static TileMap* create(const std::string& fileName);

    TileMap();
    ~TileMap() override;
    bool init(const std::string& fileName);
    using Node::init;

    // In tiles.
    const Size& getMapSize() const;
    // In pixels of the tile pictures.
    const Size& getTileSize() const;

    void draw() override;

private:
    std::shared_ptr<const TileMapData> m_data;
    std::vector<QuadBuffer> m_quads;
};

}  // namespace engine
