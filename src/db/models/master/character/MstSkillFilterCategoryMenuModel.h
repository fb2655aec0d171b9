#pragma once

#include "db/master/MstSkillFilterCategoryMenu.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstSkillFilterMainMenuModel.h"
#include "framework/json/JsonText.h"

// The highest level of the menu that filters characters by their skills.
class MstSkillFilterCategoryMenuModel : public masterdb9::MstSkillFilterCategoryMenu {
public:
    using MstSkillFilterCategoryMenu::MstSkillFilterCategoryMenu;

    std::vector<MstSkillFilterMainMenuModel> getSkillFilterMainMenus() const {
        return findRows<MstSkillFilterMainMenuModel>(
                   MstSkillFilterMainMenuModel::ServerId.in(
                       rizud::alt_json::readIds(skillFilterMainMenuIds)))
            .orderBy(MstSkillFilterMainMenuModel::SortOrder)
            .all();
    }
};
