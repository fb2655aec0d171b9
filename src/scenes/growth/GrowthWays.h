#pragma once

#include <initializer_list>

#include "data/character/CharacterBox.h"
#include "data/growth/ReinforceManager.h"
#include "ui/growth/ReinforceMenuLayer.h"

class RZNormalScene;
class RZSceneBase;

// The ways through the screens of growth.
namespace GrowthWays {

using Context = ReinforceManager::Context;

// Where a button of the menu leads the context's base; null where he can't go.
RZSceneBase* create(GrowthWay way, const Context& context);

// Back to where he came from, with the menu open again.
RZSceneBase* createOrigin(const Context& context);

// Materials that the lessons themselves spend.
constexpr int LESSON_SHELL = 82;    // for an evolution
constexpr int LESSON_TURTLE = 118;  // for experience

// The player's characters. In lessons without those of these kinds, who have a part of their own.
LiteCharacterList listCharacters(std::initializer_list<int> kindsWithPart);

// Asks the server for one of the player's characters, unless that was done since the login. Without
// an answer the screen goes on with what is there.
void bringUpToDate(RZNormalScene& screen, uint64_t userCharacterId, std::function<void()> then);

// For screens on which somebody was, or can be, given away elsewhere: says that nothing here holds
// any more, and leaves for the world map, or for another screen.
void leaveInvalid(RZNormalScene& screen, const std::function<RZSceneBase*()>& createNext = {});

// The music steps back while a result is played.
constexpr float QUIET_MUSIC = 0.468f;
constexpr float USUAL_MUSIC = 0.669f;

}  // namespace GrowthWays
