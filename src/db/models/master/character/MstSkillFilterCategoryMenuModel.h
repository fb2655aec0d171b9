#pragma once

#include "db/master/MstSkillFilterCategoryMenu.h"
#include "db/models/master/character/MstSkillFilterMainMenuModel.h"

// The highest level of the menu that filters characters by their skills.
class MstSkillFilterCategoryMenuModel : public masterdb9::MstSkillFilterCategoryMenu {
public:
    using MstSkillFilterCategoryMenu::MstSkillFilterCategoryMenu;

    std::vector<MstSkillFilterMainMenuModel> getSkillFilterMainMenus() const {
        return listedMenus<MstSkillFilterMainMenuModel>(skillFilterMainMenuIds);
    }
};
