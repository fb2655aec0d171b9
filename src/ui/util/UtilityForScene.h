#pragma once

#include <string>

namespace engine {
class ColorLayer;
class Sprite;
}  // namespace engine
namespace rzlayout {
class Layout;
}
class RZLabelTTF;

// The pieces around a screen's own content; SceneTitle.h has the titles.
namespace UtilityForScene {

inline constexpr const char* BACKGROUND = "reinforce_base_background.png";
engine::Sprite* createBackGroundSprite(const std::string& fileName = BACKGROUND);
// Dims what lies below, from 0 to 1.
engine::ColorLayer* createBlackBackground(float opacity);

// A bar whose text runs by; without a frame it is the one above the footer.
engine::Sprite* createBottomInformationSprite(const std::string& text,
                                              const rzlayout::Layout* frame = nullptr);
engine::Sprite* createBottomInformationSprite(RZLabelTTF* label,
                                              const rzlayout::Layout* frame = nullptr);

}  // namespace UtilityForScene
