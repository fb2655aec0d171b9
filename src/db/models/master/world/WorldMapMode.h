/*
 * Gives the three world map modes fixed numbers from 0.
 */
#pragma once

namespace WorldMap {

enum WorldMapMode {
    TUTORIAL = 0,
    STORY = 1,
    VOYAGE = 2,
};

}  // namespace WorldMap
