#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "framework/ui/sequence/SSPartSprite.h"
#include "framework/ui/sequence/SSUserData.h"

// A file with many animations and the pictures' cells that they are made of.
class SSProject {
public:
    static constexpr size_t kMaxParts = 512;

    struct Cell {
        int map = 0;
        engine::Rect rect;  // pixels of the map's picture
    };
    struct CellMap {
        std::string name;
        std::string image;
    };
    struct Part {
        std::string name;
        int parent = 0;  // an earlier one; the root is its own
        bool isInstance = false;
        int alphaBlend = 0;
        // The animation that an instance plays in its place.
        std::string animation;
    };
    struct Animation {
        std::string name;
        std::string pack;
        std::vector<Part> parts;
        std::map<std::string, int> labels;
        int frameCount = 0;
        int frameRate = 1;
        // Places in the file.
        int32_t initial = 0;
        int32_t frames = 0;
        int32_t userData = 0;
    };
    // How an instance goes through its animation.
    struct Instance {
        int keyFrame = 0;
        int start = 0;
        int end = 0;
        float speed = 0;
        int loops = 0;
        bool isEndless = false;
        bool isReversed = false;
        bool isPingPong = false;
        bool isIndependent = false;

        // The frame that it shows after so many frames, or -1 while it has not begun.
        int frameAt(float time) const;
    };
    // A part in one frame.
    struct Pose {
        int part = 0;
        bool isHidden = false;
        bool isFlippedX = false;
        bool isFlippedY = false;
        int cell = -1;
        engine::Point position;
        engine::Point anchor;
        std::array<float, 3> rotation{};  // degrees about x, y, z, counter-clockwise
        float scaleX = 1;
        float scaleY = 1;
        int opacity = 255;
        // 0 is the cell's own.
        engine::Size size;
        engine::Point uvMove;
        float uvRotation = 0;
        float uvScaleX = 1;
        float uvScaleY = 1;
        // Top left, top right, bottom left, bottom right; y up.
        std::array<engine::Point, 4> corners;
        std::optional<SSColorBlend> colorBlend;
        std::array<engine::Color4, 4> colors;
        Instance instance;
    };

    // Null for a damaged file.
    static std::shared_ptr<const SSProject> create(std::string bytes);

    // Empty unless the file names one.
    const std::string& getImageFolder() const { return m_imageFolder; }
    const std::vector<Cell>& getCells() const { return m_cells; }
    const std::vector<CellMap>& getCellMaps() const { return m_maps; }
    // By "pack/animation", or by the animation's name alone, which is that of the first such.
    const Animation* find(const std::string& key) const;
    std::vector<std::string> getAnimationNames() const;

    // In drawing order; nothing outside the animation.
    std::vector<Pose> getPoses(const Animation& animation, int frame) const;
    std::vector<SSUserData> getUserData(const Animation& animation, int frame) const;

private:
    bool load();
    bool loadCells(int32_t place, int count);
    bool loadPack(const std::string& pack, int32_t parts, int partCount, int32_t animations,
                  int animationCount);

    std::string m_bytes;
    std::string m_imageFolder;
    std::vector<Cell> m_cells;
    std::vector<CellMap> m_maps;
    std::map<std::string, std::shared_ptr<const Animation>> m_animations;
};
