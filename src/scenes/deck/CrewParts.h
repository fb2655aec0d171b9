#pragma once

#include <functional>
#include <vector>

#include "data/character/EventCharacterBoosts.h"
#include "data/deck/Deck.h"
#include "data/deck/TeamSkills.h"
#include "data/event/CrewCoefficient.h"
#include "engine/Geometry.h"
#include "engine/Object.h"
#include "ui/util/UtilityForCharacter.h"

namespace rzlayout {
class Layout;
}
class OneLineText;
class RZNormalScene;
class RZSlideText;
class RZVerticalSlideText;
struct FriendData;
struct ShipData;

// What all screens show of a crew. "origin" is where the parent of the new node lies.
namespace CrewParts {

// A member with all that he can do, as wide as the layout. Null stands for an empty place.
RZCharacterIconSprite* createIcon(const CharacterDataLite* character, const rzlayout::Layout& place,
                                  const engine::Point& origin);
// "Lv.12", in a node that is placed by its middle.
enum class LevelSize { Small, Normal };
engine::Node* createLevel(const CharacterDataLite& character, LevelSize size = LevelSize::Small);
// Where costs are limited it takes turns with the cost.
engine::Node* createLevelWithCost(const CharacterDataLite& character);

// Whether the list of what its members can do has anybody to tell of.
bool hasSkillsToList(const Deck& crew, const CharacterDataDetail* helper = nullptr);

// The team skills of all members, and of a helper, who may be null.
TeamSkills sumTeamSkills(const Deck& crew, const CharacterDataDetail* helper = nullptr);
// Icons of the skills in force, five at a time. The node's origin is the middle of the first one.
engine::Node* createTeamSkillIcons(const TeamSkills& skills);

// A text that moves where it is too long. All of a page begin and end together: see
// slideTogether().
RZSlideText* addText(engine::Node* parent, const std::string& text, const rzlayout::Layout& place,
                     const engine::Point& origin, std::vector<RZSlideText*>& texts);
void slideTogether(const std::vector<RZSlideText*>& texts);

// The effect of a ship on a board, which the screen shows while a finger rests on the ship.
struct ShipSkill {
    engine::Ref<engine::Node> board;
    RZVerticalSlideText* text = nullptr;  // on the board

    void show(RZNormalScene& screen, bool isShown) const;
};
ShipSkill createShipSkill(const ShipData& ship, const rzlayout::Layout& textPlace);

// By what an event makes a member stronger, as the player is told: for usual quests any event
// counts, else only the one given. Null for nothing.
const EventCharacterBoosts::Boost* findToldBoost(EventCharacterBoosts::Event event,
                                                 int characterId);
// How much more the crew wins in the board game or in a raid. Null where nothing is to be told.
engine::Node* createBoardBoost(double coefficient);
engine::Node* createRaidBoost(const CrewCoefficient& coefficient);

}  // namespace CrewParts
