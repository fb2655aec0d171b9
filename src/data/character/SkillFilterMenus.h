#pragma once

#include <map>

#include "data/character/CharacterFilter.h"

// The menus by which a list is filtered by skills: categories with main menus, whose items each
// stand for some characters and skills.
struct SkillFilterMenu {
    int id = 0;
    std::string name;  // categories have a picture instead
    std::vector<SkillFilterMenu> children;
};
// Read once, until the master data are others.
const std::vector<SkillFilterMenu>& getSkillFilterMenus();

// Chosen items by category, as SortFilterCondition::skillFilterJson keeps them. A text that can't
// be read chooses nothing, nor does an item that no menu has any more.
using ChosenSkillItems = std::map<int, std::set<int>>;
ChosenSkillItems readSkillItems(const std::string& json);
std::string writeSkillItems(const ChosenSkillItems& chosen);

// What a choice in one category means. Items that are no longer there don't count.
SkillFilterCondition makeSkillFilter(int category, const std::set<int>& chosen);
// Makes those of all categories from the text that is kept.
void applySkillItems(SortFilterCondition& condition);
