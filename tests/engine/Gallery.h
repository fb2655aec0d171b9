#pragma once

#include "engine/Scene.h"

// Everything that the engine can draw, on three pages.
namespace gallery {

// Sprites, batches, colours, blending, clipping, render textures.
engine::Scene* pictures();
// Labels, atlas labels, nine-slices, gauges, menus and controls.
engine::Scene* controls();
// Nodes that lean, the projections and a map of tiles.
engine::Scene* depth();

}  // namespace gallery
