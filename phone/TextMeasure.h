#pragma once

// Lets the Java side measure texts with the rasteriser that draws them.
void registerTextMeasure();
