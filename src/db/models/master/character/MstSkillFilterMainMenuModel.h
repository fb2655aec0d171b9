#pragma once

#include <vector>

#include "db/master/MstSkillFilterMainMenu.h"
#include "db/master/MstSkillFilterSubMenu.h"

// The middle level of the menu that filters characters by their skills.
class MstSkillFilterMainMenuModel : public masterdb9::MstSkillFilterMainMenu {
public:
    using MstSkillFilterMainMenu::MstSkillFilterMainMenu;

    std::vector<masterdb9::MstSkillFilterSubMenu> getSkillFilterSubMenus() const;
};
