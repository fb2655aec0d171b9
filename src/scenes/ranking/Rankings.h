#pragma once

#include "data/event/EventStanding.h"
#include "scenes/ranking/RankingScene.h"

class RZNormalScene;

// The rankings of the game. Each belongs to an event that its caller names, where there can be two.
namespace Rankings {

Ranking bounty();
// Of the stage that the player fights in, or another one that runs beside it.
Ranking arena();
Ranking arenaStage(int64_t stageId);
// Of the season before.
Ranking lastArena();
Ranking lastArenaStage(bool isFinal);
Ranking festival();
// One league, or the player's own.
Ranking boardGame(int leagueId);
Ranking ownBoardGame();
// Lets the player choose one of its leagues; the button bears the name of the one that is shown.
void pickLeague(RZNormalScene& screen, const std::function<RZSceneBase*(int leagueId)>& create);
Ranking::Picture leagueButton(int leagueId);
Ranking::Picture leagueTabsGround();
// How the board game's leagues work, also for their rewards.
Ranking::Help boardGameHelp();
// A part of the run's own screen.
Ranking runGame();
// Raids and the alliances' arena event.
Ranking event(const EventStanding& standing);
// Players and alliances are only ranked where places give something.
bool isHeld(const EventStanding& standing);
// Asks first how the player stands. "leave" plays what hides the screen, and goes on.
void openEvent(RZNormalScene& screen, AllianceRank::Event event, int64_t eventId,
               const std::function<void(std::function<void()> then)>& leave = {});

}  // namespace Rankings

// A ranking's screen as a type, for the buttons that lead there.
template <Ranking (*CREATE)()>
class RankingOf : public RankingScene {
public:
    RankingOf() : RankingScene(CREATE()) {}
};
