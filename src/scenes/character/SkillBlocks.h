#pragma once

#include "ui/character/DetailBoard.h"

// The skills for quests, as blocks that the page of a character and the view of all skills share.
namespace SkillBlocks {

// The picture behind the first block: alone, or with the values above it.
enum class Ground { View, Page, RarePage };
engine::Sprite* createGround(const ShownCharacter& character, Ground ground);

// Adds the special skill, the second one of some books, and the captain's skill.
void addMainSkills(DetailBoard& board, const ShownCharacter& character);

// Each block comes with its ground; null where the character lacks such skills in any form.
DetailBoard* createMemberSkills(const ShownCharacter& character, const DetailBoard::Asked& asked);
DetailBoard* createChangeSkills(const ShownCharacter& character, const DetailBoard::Asked& asked);

}  // namespace SkillBlocks
