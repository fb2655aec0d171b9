#pragma once

#include <memory>
#include <string>

class BoardGame;

// A board game's map as the server sends it: one way in rows over the whole sea, with spots of
// every kind.
std::string createBoardMap(int spots);

// A voyage over it that has begun, without a server.
std::unique_ptr<BoardGame> beginVoyage(const std::string& map);
