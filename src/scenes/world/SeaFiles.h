#pragma once

#include "framework/core/TextFormat.h"

// What each world map looks and sounds like, by its number.
namespace SeaFiles {

constexpr const char* kTiles = "worldmap_%03d_sea_tile_data.tmx";
constexpr const char* kOverlay = "worldmap_%03d_sea_overwrap.png";
constexpr const char* kHighlight = "worldmap_%03d_highlight.png";
constexpr const char* kWaves = "worldmap_%03d_wave_anim.ssd";
constexpr const char* kShadow = "worldmap_%03d_shadow.png";
constexpr const char* kSky = "worldmap_%03d_sky.png";
constexpr const char* kBlur = "worldmap_%03d_blur.png";
constexpr const char* kWindForward = "worldmap_%03d_wind_forward_anim.ssd";
constexpr const char* kWindBack = "worldmap_%03d_wind_backward_anim.ssd";
constexpr const char* kFog = "worldmap_%03d_fog_anim.ssd";
constexpr const char* kBuoy = "worldmap_%03d_buoy_anim.ssd";
constexpr const char* kMusic = "bgm_worldmap_%03d.ogg";
constexpr const char* kSurf = "se_worldmap_environment_%03d_loop.ogg";
constexpr const char* kCall = "se_worldmap_environment_%03d_random_%d.ogg";  // 1 to 3
// From one map to another: leaving the first, and coming into the second.
constexpr const char* kLeaving = "worldmap_transition_%03d_to_%03d_in_anim.ssd";
constexpr const char* kComing = "worldmap_transition_%03d_to_%03d_out_anim.ssd";

template <class... Numbers>
std::string name(const char* pattern, Numbers... numbers) {
    return formatText(pattern, numbers...);
}

}  // namespace SeaFiles
