#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/layout/Layout.h"
#include "ui/tutorial/LessonStep.h"

class CharacterDataDetail;
class RZNormalScene;
class RZSceneBase;

// What a new player is told on the screens of his road, and where he is led from there.
namespace TutorialLessons {

// Character 14435, who becomes 14436. Null when the player lacks him or he has evolved already.
std::shared_ptr<const CharacterDataDetail> findHero();

RZSceneBase* createMapBeforeBattle();
RZSceneBase* createMapAfterBattle();
RZSceneBase* createHome();
RZSceneBase* createPowerUp();
RZSceneBase* createPraise();
RZSceneBase* createEvolution();
RZSceneBase* createWayToGacha();
RZSceneBase* createCrewEditor();
RZSceneBase* createNameEntry();

// To the characters' menu in the footer, and there to a button at this place.
void leadThroughMenu(RZNormalScene& screen, std::vector<LessonStep> steps,
                     const rzlayout::Layout& button, std::function<void()> then);

}  // namespace TutorialLessons
