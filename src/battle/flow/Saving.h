#pragma once

#include <optional>

namespace Quest {

class Actor;
class BattleRun;
struct BattleSave;

// Now: it waits until the battle is written, before something that can't be taken back.
enum class SaveWay { Later, Now };

// Keeps the battle for a player who may leave the game at any moment. One that nobody plays isn't
// kept. False on a full disk: then it is lost with the application.
bool saveBattle(BattleRun& run, SaveWay way = SaveWay::Later);
// As a long skill begins: whoever leaves the game meanwhile comes back to it, as if he had skipped
// its movie.
void saveBeforeSkill(BattleRun& run, const Actor& user);
// How well its movie was tapped, which stays so when he comes back.
void keepMovieScore(BattleRun& run, int score);
std::optional<int> keptMovieScore(const BattleSave& save);

}  // namespace Quest
