#pragma once

#include <string>

class RZSSPlayer;
namespace engine {
class Node;
}

// The films over a run are there from its start, and move on with its steps. Any may be missing.

// Hidden until it begins.
RZSSPlayer* addRunFilm(engine::Node& parent, const std::string& file, int loop, int depth);
void beginRunFilm(RZSSPlayer* film);
void hideRunFilm(RZSSPlayer* film);
// One picture further, while it is seen.
void moveRunFilm(RZSSPlayer* film);

// Keeps the pictures of all digits loaded; "format" makes their names.
void keepDigits(engine::Node& parent, const char* format);
