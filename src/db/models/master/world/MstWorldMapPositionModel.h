#pragma once

#include <string>
#include <vector>

#include "db/master/MstWorldMapPosition.h"

// Something that stands on the sea of a world map.
struct WorldMapObjectInfo {
    int64_t id = -1;
    std::string fileName;
    int x = 0;
    int y = 0;
    bool allowTransparent = true;

    // With its dot; empty when there is none.
    std::string getFileExtension() const;
};

// Where such objects stand, and between the clears of which two quests.
class MstWorldMapPositionModel : public masterdb9::MstWorldMapPosition {
public:
    using MstWorldMapPosition::MstWorldMapPosition;

    static std::vector<WorldMapObjectInfo> getWorldMapObjects(int mapTypeId);
};
