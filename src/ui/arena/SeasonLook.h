#pragma once

#include <cstdint>
#include <string>

namespace engine {
class Sprite;
}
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

}  // namespace SeasonLook
