#pragma once

#include <array>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "framework/ui/sequence/SSPartSprite.h"
#include "framework/ui/sequence/SSUserData.h"

// An animation that lists the places of its parts frame by frame. Lengths are pixels, y down.
class SSSequence {
public:
    static constexpr size_t kMaxParts = 512;

    struct Part {
        std::string name;
        int parent = 0;  // an earlier one; the root is its own
        int image = 0;
        bool isDrawn = true;
        int alphaBlend = 0;
    };
    // A part in one frame.
    struct Pose {
        int part = 0;
        bool isHidden = false;
        engine::Rect source;
        engine::Point position;
        engine::Point origin;
        float rotation = 0;  // degrees, counter-clockwise
        float scaleX = 1;
        float scaleY = 1;
        // Source, opacity and colours; the texture is the player's.
        SSPartPicture picture;
        // Top left, top right, bottom left, bottom right.
        std::array<engine::Point, 4> corners;
    };

    // Null for a damaged file.
    static std::shared_ptr<const SSSequence> create(std::string bytes);

    const std::vector<Part>& getParts() const { return m_parts; }
    const std::vector<std::string>& getImages() const { return m_images; }
    int getFrameCount() const { return static_cast<int>(m_frames.size()); }
    int getFrameRate() const { return m_frameRate; }
    // Whether parts move with their parents.
    bool areTransformsInherited() const { return m_areTransformsInherited; }

    // -1 when there is none.
    int indexOfPart(const std::string& name) const;
    // In drawing order; nothing outside the animation.
    std::vector<Pose> getPoses(int frame) const;
    std::vector<SSUserData> getUserData(int frame) const;
    // Indexes of those that any frame shows.
    std::set<int> getUsedImages() const;

private:
    struct Frame {
        int32_t poses = 0;
        int32_t userData = 0;
        int poseCount = 0;
        int userDataCount = 0;
    };

    bool load();

    std::string m_bytes;
    std::vector<Part> m_parts;
    std::vector<Frame> m_frames;
    std::vector<std::string> m_images;
    int m_frameRate = 1;
    bool m_areTransformsInherited = false;
};

// The files of such animations, each in memory once while anybody uses it. Main thread only.
class SSSequenceFiles {
public:
    // Null when the file is missing or damaged.
    static std::shared_ptr<const SSSequence> load(const std::string& name);

    // Those that stay until they are dropped: what a screen asks for, and all that are loaded while
    // the cache is on.
    static bool preload(const std::string& name);
    static void clearPreloaded();
    static void enableAutoCache();
    static void disableAutoCache(bool clears);
};
