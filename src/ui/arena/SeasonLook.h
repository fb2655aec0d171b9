#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Node;
class Sprite;
}  // namespace engine
namespace rzlayout {
class Layout;
}
class RZMenuItemSprite;
class RZSSPlayer;

// What the homes of the arena, of the grand party and of the alliances' event have in common.
namespace SeasonLook {

// What moves with a background, by its picture's name: flags, and what lies before the character.
// Null without one.
constexpr const char* FLAGS = "_flag.ssd";
constexpr const char* OVERLAY = "_overlay.ssd";
RZSSPlayer* createFilm(const std::string& background, const char* ending);

// A light that comes and goes.
engine::Sprite* createGlow(const std::string& picture, uint8_t lowest);
// Somebody falls into the picture from near by.
void letFall(engine::Sprite& figure);

// A button that grows where it stands.
engine::Node* createGrowing(RZMenuItemSprite& button);
// The large one that leads to fights: it shines, in a glow whose middle is its place.
engine::Node* createMatchButton(RZMenuItemSprite& button, const rzlayout::Layout& picture,
                                const rzlayout::Layout& light, const rzlayout::Layout& glow);

}  // namespace SeasonLook
