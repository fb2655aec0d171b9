#pragma once

#include <functional>

class BoardLayer;
struct BoardMap;
class RZNormalScene;

// What somebody explains on the board to who meets it for the first time. Each is held once; when
// it isn't due, the play goes on at once.
namespace BoardLessons {

using Done = std::function<void()>;

void teachBoard(RZNormalScene& screen, BoardLayer& board, const BoardMap& map, const Done& done);
void teachCards(RZNormalScene& screen, const Done& done);
void teachFights(RZNormalScene& screen, const Done& done);
void teachLastBoss(RZNormalScene& screen);

}  // namespace BoardLessons
