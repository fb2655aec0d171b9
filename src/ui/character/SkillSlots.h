#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Color.h"
#include "ui/character/DetailBoard.h"
#include "ui/label/RZLabelAtlas.h"

// A place for a skill that the player raises.
struct SkillSlot {
    std::string frame;
    std::string icon;  // empty for a free place
    int level = 0;
    bool isLocked = false;
};
std::vector<SkillSlot> getTeamSkillSlots(const ShownCharacter& character);
std::vector<SkillSlot> getPotentialSkillSlots(const ShownCharacter& character);

constexpr int SLOT_LEVEL_FONT = RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S;

constexpr float SLOT_WIDTH = 30;

// In a row that ends left of the place. Each is explained by its number; its level may have a
// colour.
void addSkillSlots(DetailBoard& board, const std::vector<SkillSlot>& skills,
                   const engine::Point& right, Explained what,
                   const std::function<engine::Color3(const SkillSlot& slot)>& colorOf = {},
                   float width = SLOT_WIDTH);
