#pragma once

#include <functional>

#include "battle/data/QuestChoice.h"

class RZNormalScene;
class RZSceneBase;
struct TrailGrid;

// What a beginner is taught on a trail. His first map has three battles with a lent crew, and ends
// with a stronger hero; later maps explain themselves.
namespace TrailLessons {

// The way to a battle, by its lent crew and its helper. Where none is lent, the player's own goes.
RZSceneBase* createCrewEditor(const TrailGrid& grid, Quest::QuestChoice quest);
// The hero's evolution, or the trail's top when he can't evolve.
RZSceneBase* createEnd();

// A map's end; the beginner's praises him.
void explainEnd(RZNormalScene& screen, std::function<void()> then);

// ---- on later maps, each once ----
void explainMap(RZNormalScene& screen, std::function<void()> then);
void explainLoss(RZNormalScene& screen, std::function<void()> then);

}  // namespace TrailLessons
