#pragma once

#include <vector>

#include "db/models/master/character/MstCharacterTagModel.h"

class RZMenuItemSprite;
namespace engine {
class Node;
class Sprite;
}  // namespace engine

// The ribbons with the words that characters can be searched by.
namespace CharacterTags {

engine::Sprite* createTag(const MstCharacterTagModel& tag, bool isSmall);
// In two columns, from the upper left.
engine::Node* createTags(const std::vector<MstCharacterTagModel>& tags, bool isSmall);
// The same with any nodes of one size.
engine::Node* alignNodes(const std::vector<engine::Node*>& nodes, int columns, float spacingX,
                         float spacingY);

// A ribbon that can be tapped again and again, and shows whether it is chosen.
RZMenuItemSprite* createTagButton(const MstCharacterTagModel& tag);
void setShadowVisible(RZMenuItemSprite* button, bool isVisible);

// All in a frame, as the screens of skills have them; they scroll.
engine::Node* createTagsForSkillDetailWithFrame(const std::vector<MstCharacterTagModel>& tags,
                                                int touchPriority);

}  // namespace CharacterTags
